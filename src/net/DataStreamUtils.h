#pragma once

#include "engine/math/Types.h"

namespace engine {
class BitWriter;
class BitReader;
}  // namespace engine

// Write and read vectors in packets: the components in the order x, y, z.
namespace net::DataStreamUtils {

void WriteFloat3(engine::BitWriter& writer, const engine::Vec3& value);
engine::Vec3 ReadFloat3(engine::BitReader& reader);

// The components are sent as whole numbers of 1 / quantization, see core::Quantization.
void WriteQuantizedFloat3(engine::BitWriter& writer, const engine::Vec3& value, float quantization);
engine::Vec3 ReadQuantizedFloat3(engine::BitReader& reader, float quantization);

}  // namespace net::DataStreamUtils
