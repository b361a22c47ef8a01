/*
 * Writes values with a BitWriter, reads them back with a BitReader, and checks sizes in bits, byte
 * order and failures. The stream carries no types, so a reader has to repeat the writer's calls in
 * the same order, with the same widths and baselines. Failures stay in the reader as flags that
 * are queried after reading.
 */
#include <limits>
#include <random>

#include <gtest/gtest.h>

#include "engine/replication/BitStream.h"

namespace engine {
namespace {

TEST(BitStream, PackedDifferencesCostByTheirSize) {
  struct Case {
    int32_t value, baseline;
    size_t bits;
  };
  constexpr int32_t kMin = std::numeric_limits<int32_t>::min();
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  // The cost follows the wrapped difference: kMin against kMax is a step of +1 and takes 5 bits,
  // while kMin against 0 is the largest distance and takes 36.
  for (const Case& c :
       {Case{5, 5, 4}, {6, 5, 5}, {4, 5, 5}, {1000, 0, 16}, {kMin, 0, 36}, {kMin, kMax, 5}, {-70, 0, 12}}) {
    BitWriter writer;
    // Three bits in front make the packed value start inside a byte; they are subtracted again
    // below.
    writer.Bits(1, 3);
    writer.PackedInt(c.value, c.baseline);
    EXPECT_EQ(writer.LengthInBits() - 3, c.bits) << c.value << " against " << c.baseline;
    BitReader reader(writer.Data());
    reader.Bits(3);
    EXPECT_EQ(reader.PackedInt(c.baseline), c.value);
    EXPECT_FALSE(reader.Failed());
  }
}

TEST(BitStream, ValuesReadBack) {
  std::mt19937 random(5);
  BitWriter writer;
  std::vector<std::pair<uint32_t, uint32_t>> pairs;
  for (int i = 0; i < 10'000; ++i) {
    // The random shift spreads the values over all magnitudes instead of mostly huge ones.
    pairs.emplace_back(random() >> (random() % 32), random() >> (random() % 32));
    const auto [value, baseline] = pairs.back();
    writer.PackedUInt(value, baseline);
    writer.Bits(value, static_cast<int>(value % 33));
    if (i == 5000) {  // bits that are taken back must leave no trace
      const size_t before = writer.LengthInBits();
      writer.U64(~0ull);
      writer.Truncate(before);
    }
  }
  writer.Align();
  writer.Text("Duskhaul", 8);
  writer.F32(-0.5f);

  BitReader reader(writer.Data());
  for (const auto& [value, baseline] : pairs) {
    ASSERT_EQ(reader.PackedUInt(baseline), value);
    const int count = static_cast<int>(value % 33);
    // The mask is made in 64 bits because count can be 32, a shift that a 32-bit type doesn't
    // allow.
    ASSERT_EQ(reader.Bits(count), value & ((1ull << count) - 1));
  }
  reader.Align();
  EXPECT_EQ(reader.Text(8), "Duskhaul");
  EXPECT_EQ(reader.F32(), -0.5f);
  EXPECT_EQ(reader.BitsLeft(), 0u);
  EXPECT_FALSE(reader.Failed());
  EXPECT_EQ(reader.U8(), 0);
  EXPECT_TRUE(reader.Failed());
}

TEST(BitStream, WholeValuesAreLittleEndianBytes) {
  BitWriter writer;
  writer.U16(0x0201);
  writer.Text("ab", 8);
  const std::vector<uint8_t> bytes(writer.Data().begin(), writer.Data().end());
  EXPECT_EQ(bytes, (std::vector<uint8_t>{1, 2, 2, 0, 'a', 'b'}));
  EXPECT_THROW(writer.Text("longer than three", 3), std::exception);
}

// Without this check, a command could keep a float for which the command before was refused.
TEST(BitStream, UnchangedFloatsAreCheckedToo) {
  constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
  BitWriter writer;
  writer.PackedFloat(kNone, 0);
  // A false bit is read as a float equal to its baseline, so the second read returns the NaN in
  // first again.
  writer.Bool(false);
  writer.Bool(false);
  BitReader reader(writer.Data());
  const float first = reader.PackedFloat(0);
  EXPECT_TRUE(reader.TakeNotFinite());
  reader.PackedFloat(first);
  EXPECT_TRUE(reader.TakeNotFinite());
  reader.PackedFloat(1);
  EXPECT_FALSE(reader.TakeNotFinite());
}

TEST(BitStream, TextAboveItsCapacityFails) {
  BitWriter writer;
  writer.Text(std::string(600, 'x'), 600);
  BitReader reader(writer.Data());
  EXPECT_EQ(reader.Text(512), "");
  EXPECT_TRUE(reader.Failed());
}

}  // namespace
}  // namespace engine
