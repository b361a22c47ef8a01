#include "engine/render/FrameDraws.h"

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

}  // namespace engine
