/*
 * Checks that value types survive their JSON, MsgPack and compressed forms, and that the
 * arithmetic on ranges, colours, times and angles holds at its edges. Most tests compare against a
 * literal result, so a change of format or rounding shows up at once. The last two read small JSON
 * texts, as the design data would be read, and look things up in what they get.
 */
#include <gtest/gtest.h>

#include "core/values/DataRecords.h"
#include "core/values/LeveledWrapperType.h"
#include "core/values/LocalizedReference.h"
#include "core/values/MathUtils.h"
#include "core/values/NamedIds.h"
#include "core/values/UniqueId.h"
#include "engine/base/Encoding.h"
#include "engine/serial/Json.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/testing/LogCapture.h"

namespace core {

TEST(UniqueId, TravelsAsItsText) {
  const std::string text = "00112233-4455-6677-8899-aabbccddeeff";
  const UniqueId id = UniqueId::Parse(text).value();

  // An id is written as a bare string rather than an object, which is what lets it serve as a map
  // key below.
  EXPECT_EQ(engine::ToJson(id, engine::JsonOptions::Meta()), '"' + text + '"');
  const engine::OrderedMap<UniqueId, int> counts{{id, 3}};
  const std::string json = engine::ToJson(counts, engine::JsonOptions::Meta());
  EXPECT_EQ(json, "{\"" + text + "\":3}");
  EXPECT_EQ((engine::FromJson<engine::OrderedMap<UniqueId, int>>(json, engine::JsonOptions::Meta())), counts);

  EXPECT_EQ(engine::FromJson<UniqueId>("\"\"", engine::JsonOptions::Meta()), UniqueId::Empty);
  EXPECT_THROW(engine::FromJson<UniqueId>("\"x\"", engine::JsonOptions::Meta()), engine::JsonError);

  const std::vector<uint8_t> bytes = engine::ToMsgPack(id);
  ASSERT_EQ(bytes.size(), 39u);
  // In MsgPack, 0x91 opens an array of one element and 0xD9 a string whose length follows in one
  // byte. With the 36 characters of the text that makes 39 bytes.
  EXPECT_EQ((std::vector<uint8_t>(bytes.begin(), bytes.begin() + 3)), (std::vector<uint8_t>{0x91, 0xD9, 36}));
  EXPECT_EQ(engine::FromMsgPack<UniqueId>(bytes), id);
}

TEST(LocalizedReference, IsEmptyWithoutTableOrKey) {
  EXPECT_TRUE((LocalizedReference{"UI", 0}.IsEmpty()));
  EXPECT_TRUE((LocalizedReference{"", 1}.IsEmpty()));
  EXPECT_TRUE((LocalizedTableEntry::New(LocalizedReference{"UI", 0}).IsEmpty()));
  // 0x92 opens an array of two: nil for the table, then the key 0.
  EXPECT_EQ(engine::ToMsgPack(LocalizedReference()), (std::vector<uint8_t>{0x92, 0xC0, 0}));

  // This key is larger than 32 bits can hold, so both round trips would change it if it were
  // narrowed.
  const LocalizedReference reference{"UI", 5'000'000'000};
  EXPECT_EQ(LocalizedTableEntry::New(reference).GetLocalizedReference(), reference);
  EXPECT_EQ(reference.GetCompressed().GetUncompressed(), reference);
}

TEST(LocalizedTableEntry, RefusesTooLongTables) {
  engine::LogCapture log;
  // A table name of 126 characters gives a default entry and one logged error, not an exception.
  const LocalizedTableEntry entry = LocalizedTableEntry::New(LocalizedReference{std::string(126, 'x'), 1});
  EXPECT_EQ(entry, LocalizedTableEntry());
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

TEST(MinMaxRange, MapsBetweenRangeAndFactor) {
  const MinMaxRange range{10, 20}, empty{5, 5};
  // Factors are clamped to 0..1 and so are multipliers: 15 gives (15 - 10) / (20 - 10) = 0.5, and
  // 0 gives 0. The empty range has a width of 0 and must not divide by it. InRange includes the
  // lower bound but not the upper.
  EXPECT_EQ(range.Lerp01(0.5f), 15);
  EXPECT_EQ(range.Lerp01(2), 20);
  EXPECT_EQ(range.GetMultiplier(15), 0.5f);
  EXPECT_EQ(range.GetMultiplier(0), 0);
  EXPECT_EQ(empty.GetMultiplier(9), 0);
  EXPECT_TRUE(range.InRange(10));
  EXPECT_FALSE(range.InRange(20));
}

TEST(ColorData, RoundsAndClampsChannels) {
  // 0.5 * 255 = 127.5 rounds up to 128, and 0.1 * 255 = 25.5 to 26. A missing colour becomes
  // opaque black.
  EXPECT_EQ(ToColorData({0.5f, -1, 2, 0.1f}), (ColorData{128, 0, 255, 26}));
  EXPECT_EQ(ToColor(std::nullopt), (engine::Color{0, 0, 0, 1}));
  EXPECT_EQ(ToColorData(ToColor(ColorData{1, 2, 3, 4})), (ColorData{1, 2, 3, 4}));
}

TEST(TimeData, CarriesOver) {
  // 61 minutes are 1 hour and 60 seconds, so the sum is 26 hours and 61 seconds; hours don't wrap
  // at 24.
  EXPECT_EQ((TimeData{25, 61, 1}.GetTime()), engine::Duration::FromSeconds(26 * 3600 + 61));
}

TEST(Quantization, CutsTowardZero) {
  // Rounding down instead would turn -0.0019 into -0.002.
  EXPECT_EQ(Quantization::Trim(engine::Vec3{0.0019f, -0.0019f, 2}, Quantization::kTranslationQuantization),
            (engine::Vec3{0.001f, -0.001f, 2}));
}

TEST(RotationUtils, ReadsAnglesOfRotations) {
  // Yaw keeps its sign: -120 comes back as -120, not as 240.
  for (float yaw : {-120.0f, 0.0f, 90.0f})
    EXPECT_NEAR(RotationUtils::GetYaw(engine::Quat::Euler(0, yaw, 0)), yaw, 1e-3);
  for (float pitch : {-90.0f, 30.0f, 90.0f})
    EXPECT_NEAR(RotationUtils::GetPitch(engine::Quat::Euler(pitch, 0, 0)), pitch, 0.05f);
  EXPECT_EQ(RotationUtils::ClampTo360(-30), 330);
  EXPECT_EQ(RotationUtils::ClampTo360(720), 0);
}

TEST(RotationUtils, ClampsAcrossNorth) {
  struct Case {
    float target, clamp, current, result;
  };
  // The result is the current angle, shifted by whole turns to fit target ± clamp, so it may leave
  // 0..360. For 350 ± 20 the range is 330..370: 5 becomes 365, while 30 becomes 390 and is cut to
  // 370. For 10 ± 20, 300 becomes -60 and is cut to -10. NAN ends at the upper bound.
  for (const Case& c : {Case{350, 20, 5, 365}, Case{350, 20, 30, 370}, Case{10, 20, 355, -5}, Case{10, 20, 300, -10},
                        Case{90, 10, 95, 95}, Case{90, 10, NAN, 100}})
    EXPECT_EQ(RotationUtils::ClampToCustomAngle(c.target, c.clamp, c.current), c.result)
        << "target " << c.target << ", current " << c.current;
}

TEST(LeveledWrapper, FindsTheFirstThatFits) {
  using Row = LeveledWrapper<TimeData>;
  // Level 5 fits both rows and the first one wins, so the order of rows matters. The second row
  // has no MaxLevel and still fits level 6.
  const auto rows = engine::FromJson<std::vector<Row>>(
      R"([{"MinLevel":5,"MaxLevel":5,"Data":{"Hour":1}},{"MinLevel":4,"Data":{"Hour":2}}])",
      engine::JsonOptions::Design());
  EXPECT_EQ(LeveledWrapperUtils::TryGetDataForLevel(rows, 3), nullptr);
  EXPECT_EQ(LeveledWrapperUtils::TryGetDataForLevel(rows, 5)->Hour, 1);
  EXPECT_EQ(LeveledWrapperUtils::TryGetDataForLevel(rows, 6)->Hour, 2);
}

TEST(NamedIds, ReadsItsFile) {
  // Serves the JSON from memory, so no file on disk is needed. First ignores the requested size
  // and returns everything.
  struct File : engine::AssetFile {
    File() : AssetFile("Calibers") {}
    std::vector<uint8_t> Bytes() override {
      const auto bytes = engine::BytesOf(R"({"format":1,"type":"NamedIds","Entries":[{"Id":0,"Name":"9x19"}]})");
      return {bytes.begin(), bytes.end()};
    }
    std::vector<uint8_t> First(size_t) override { return Bytes(); }
  } file;
  // The using declaration makes Read public here, so the test can call it directly.
  struct Readable : NamedIds {
    using NamedIds::Read;
  } ids;
  ids.Read(file);
  // ASSERT ends the test here if the list is empty, before the index below would read past its
  // end.
  ASSERT_EQ(ids.Entries().size(), 1u);
  EXPECT_EQ(ids.Entries()[0].Name, "9x19");
}

}  // namespace core
