#include <gtest/gtest.h>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/serial/Json.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/testing/LogCapture.h"

namespace core {

TEST(UniqueId, TravelsAsItsText) {
  const std::string text = "00112233-4455-6677-8899-aabbccddeeff";
  const UniqueId id = UniqueId::Parse(text).value();

  EXPECT_EQ(engine::ToJson(id, engine::JsonOptions::Meta()), '"' + text + '"');
  const engine::OrderedMap<UniqueId, int> counts{{id, 3}};
  const std::string json = engine::ToJson(counts, engine::JsonOptions::Meta());
  EXPECT_EQ(json, "{\"" + text + "\":3}");
  EXPECT_EQ((engine::FromJson<engine::OrderedMap<UniqueId, int>>(json, engine::JsonOptions::Meta())), counts);

  const std::vector<uint8_t> bytes = engine::ToMsgPack(id);
  ASSERT_EQ(bytes.size(), 39u);
  EXPECT_EQ((std::vector<uint8_t>(bytes.begin(), bytes.begin() + 3)), (std::vector<uint8_t>{0x91, 0xD9, 36}));
  EXPECT_EQ(engine::FromMsgPack<UniqueId>(bytes), id);
}

TEST(LocalizedReference, IsEmptyWithoutTableOrKey) {
  EXPECT_TRUE((LocalizedReference{"UI", 0}.IsEmpty()));
  EXPECT_TRUE((LocalizedReference{"", 1}.IsEmpty()));
  EXPECT_TRUE((LocalizedTableEntry::New(LocalizedReference{"UI", 0}).IsEmpty()));
  EXPECT_EQ(engine::ToMsgPack(LocalizedReference()), (std::vector<uint8_t>{0x92, 0xC0, 0}));

  const LocalizedReference reference{"UI", 5'000'000'000};
  EXPECT_EQ(LocalizedTableEntry::New(reference).GetLocalizedReference(), reference);
  EXPECT_EQ(reference.GetCompressed().GetUncompressed(), reference);
}

TEST(LocalizedTableEntry, RefusesTooLongTables) {
  engine::LogCapture log;
  const LocalizedTableEntry entry = LocalizedTableEntry::New(LocalizedReference{std::string(126, 'x'), 1});
  EXPECT_EQ(entry, LocalizedTableEntry());
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

}  // namespace core
