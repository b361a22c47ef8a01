/*
 * Packs 3D vectors into bit streams, either as raw floats or as quantized 32-bit integers. Nothing
 * in the stream marks the format, so a reader must match its writer, including the quantization.
 */
#include "net/DataStreamUtils.h"

#include "core/values/MathUtils.h"
#include "engine/replication/BitStream.h"

namespace net::DataStreamUtils {

void WriteFloat3(engine::BitWriter& writer, const engine::Vec3& value) {
  for (float component : {value.x, value.y, value.z}) writer.F32(component);
}

engine::Vec3 ReadFloat3(engine::BitReader& reader) {
  // Braces evaluate left to right, so x is read first.
  return {reader.F32(), reader.F32(), reader.F32()};
}

void WriteQuantizedFloat3(engine::BitWriter& writer, const engine::Vec3& value, float quantization) {
  for (float component : {value.x, value.y, value.z}) writer.I32(core::Quantization::Do(component, quantization));
}

engine::Vec3 ReadQuantizedFloat3(engine::BitReader& reader, float quantization) {
  auto read = [&] { return core::Quantization::Restore(reader.I32(), quantization); };
  return {read(), read(), read()};
}

}  // namespace net::DataStreamUtils
