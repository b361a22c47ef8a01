#include "engine/math/Types.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

std::string Join(std::initializer_list<float> values) {
  std::string out;
  for (float value : values) AppendNumber(out += out.empty() ? "(" : ", ", value);
  return out + ')';
}

}  // namespace

std::string Vec2::ToString() const {
  return Join({x, y});
}
std::string Vec3::ToString() const {
  return Join({x, y, z});
}
std::string Vec4::ToString() const {
  return Join({x, y, z, w});
}
std::string Quat::ToString() const {
  return Join({x, y, z, w});
}

}  // namespace engine
