#include "engine/render/FrameDraws.h"

#include <cmath>
#include <numbers>

#include "engine/process/FrameClock.h"
#include "engine/render/DebugLine.h"
#include "engine/render/IRenderer.h"

namespace engine {

FrameDraws& FrameDraws::Get() {
  static FrameDraws draws;
  return draws;
}

void FrameDraws::EndFrame() {
  meshes.clear();
  std::erase_if(lines, [now = FrameClock::Get().Time()](const Line& line) { return line.until <= now; });
}

void DrawMesh(AssetRef<Mesh> mesh, AssetRef<Material> material, const Mat4& matrix, int layer, DrawFlags flags) {
  if (!IRenderer::Current().IsDrawing() || !mesh) return;
  FrameDraws::Get().meshes.push_back({std::move(mesh), std::move(material), matrix, layer, flags});
}

void DrawDebugLine(Vec3 from, Vec3 to, const Color& color, float seconds) {
  if (!IRenderer::Current().IsDrawing()) return;
  FrameDraws::Get().lines.push_back({from, to, color, FrameClock::Get().Time() + seconds});
}

void DrawDebugSphere(Vec3 center, float radius, const Color& color, float seconds) {
  constexpr int kSides = 12;
  constexpr float kAngle = 2 * std::numbers::pi_v<float> / kSides;
  for (int i = 0; i < kSides; ++i) {
    const auto at = [&](int side) {
      const float angle = kAngle * static_cast<float>(side);
      return Vec2{std::cos(angle), std::sin(angle)} * radius;
    };
    const Vec2 a = at(i), b = at(i + 1);
    DrawDebugLine(center + Vec3{a.x, a.y, 0}, center + Vec3{b.x, b.y, 0}, color, seconds);
    DrawDebugLine(center + Vec3{a.x, 0, a.y}, center + Vec3{b.x, 0, b.y}, color, seconds);
    DrawDebugLine(center + Vec3{0, a.x, a.y}, center + Vec3{0, b.x, b.y}, color, seconds);
  }
}

}  // namespace engine
