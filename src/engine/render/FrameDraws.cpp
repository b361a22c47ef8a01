/*
 * Collects the meshes and debug lines that are requested during a frame. The drawing functions
 * only append to the shared lists, and only if the current renderer draws; EndFrame removes all
 * meshes and the expired lines. Circles and spheres are made of such lines.
 */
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
  // A line with 0 seconds ends at the time of its request and so goes at the end of that frame.
  // One requested at time 10 for 2 seconds stays until the first EndFrame at 12 or later.
  std::erase_if(lines, [now = FrameClock::Get().Time()](const Line& line) { return line.until <= now; });
}

void DrawMesh(AssetRef<Mesh> mesh, AssetRef<Material> material, const Mat4& matrix, int layer, DrawFlags flags) {
  // A missing mesh is ignored, whereas a missing material is passed on in the request.
  if (!IRenderer::Current().IsDrawing() || !mesh) return;
  FrameDraws::Get().meshes.push_back({std::move(mesh), std::move(material), matrix, layer, flags});
}

void DrawDebugLine(Vec3 from, Vec3 to, const Color& color, float seconds) {
  if (!IRenderer::Current().IsDrawing()) return;
  FrameDraws::Get().lines.push_back({from, to, color, FrameClock::Get().Time() + seconds});
}

// Draws a circle. `first` and `second` lead from the center to the circle, at a right angle.
static void DrawCircle(Vec3 center, Vec3 first, Vec3 second, const Color& color, float seconds) {
  constexpr int kSides = 20;
  Vec3 from = center + first;
  for (int i = 1; i <= kSides; ++i) {
    // Each of the 20 sides spans 18 degrees. The last step reaches 360 degrees and so closes the
    // circle at its starting point.
    const float angle = 2 * std::numbers::pi_v<float> / kSides * static_cast<float>(i);
    const Vec3 to = center + first * std::cos(angle) + second * std::sin(angle);
    DrawDebugLine(from, to, color, seconds);
    from = to;
  }
}

void DrawDebugCircle(Vec3 center, float radius, const Color& color, float seconds) {
  DrawCircle(center, {radius, 0, 0}, {0, 0, radius}, color, seconds);
}

// One circle for each pair of axes, 60 lines in total.
void DrawDebugSphere(Vec3 center, float radius, const Color& color, float seconds) {
  const Vec3 x(radius, 0, 0), y(0, radius, 0), z(0, 0, radius);
  DrawCircle(center, x, y, color, seconds);
  DrawCircle(center, z, y, color, seconds);
  DrawCircle(center, x, z, color, seconds);
}

}  // namespace engine
