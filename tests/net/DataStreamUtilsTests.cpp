/*
 * Writes vectors to a bit stream and reads them back in the same order, plain and quantized.
 */
#include <gtest/gtest.h>

#include "engine/replication/BitStream.h"
#include "net/DataStreamUtils.h"

namespace net {

TEST(DataStreamUtils, VectorsComeBack) {
  engine::BitWriter writer;
  DataStreamUtils::WriteFloat3(writer, {1.5f, -2, 3e20f});
  // Quantizing cuts towards zero: 0.0019 * 1000 = 1.9 becomes 1 and returns as 0.001.
  DataStreamUtils::WriteQuantizedFloat3(writer, {0.0019f, -0.0019f, 5}, 1000);
  ASSERT_EQ(writer.LengthInBytes(), 24u);

  engine::BitReader reader(writer.Data());
  EXPECT_EQ(DataStreamUtils::ReadFloat3(reader), (engine::Vec3{1.5f, -2, 3e20f}));
  EXPECT_EQ(DataStreamUtils::ReadQuantizedFloat3(reader, 1000), (engine::Vec3{0.001f, -0.001f, 5}));
}

}  // namespace net
