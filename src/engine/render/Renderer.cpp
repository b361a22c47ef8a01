/*
 * Does what all renderers have in common: they are in the shared list while enabled, get materials
 * of their own on demand, and derive world bounds from local ones. It also remembers the frame in
 * which something was last seen.
 */
#include "engine/render/Renderer.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/IRenderer.h"
#include "engine/render/OwnMaterial.h"
#include "engine/render/RenderLists.h"
#include "engine/render/RendererGroup.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<ShadowMode>& t) {
  t.Value("Off", ShadowMode::Off).Value("On", ShadowMode::On).Value("Only", ShadowMode::Only);
}

void LastSeen::Mark() {
  _frame = FrameClock::Get().FrameNumber();
}
bool LastSeen::IsRecent() const {
  if (!IRenderer::Current().IsDrawing()) return true;
  // Something marked in frame 41 is recent in frames 41 and 42, but not in 43. Frame 0 stands for
  // never seen and needs its own check, or it would count as recent in frame 1.
  return _frame != 0 && _frame + 1 >= FrameClock::Get().FrameNumber();
}

void Renderer::Describe(TypeBuilder<Renderer>& t) {
  t.Base<Component>().Implements<ISeen>();
  t.Field("shadows", &Renderer::_shadows);
  t.Field("materials", &Renderer::_materials);
}

Aabb Renderer::WorldBounds() const {
  return TransformBounds(GetTransform().WorldMatrix(), LocalBounds());
}

Material& Renderer::GetMaterial(size_t place) {
  if (_materials.size() <= place) _materials.resize(place + 1);
  if (_ownMaterials.size() <= place) _ownMaterials.resize(place + 1);
  // A copied renderer starts with the original's material, and with none of its own.
  return OwnMaterial(_materials[place], _ownMaterials[place]);
}

void Renderer::OnEnable() {
  RenderLists::Get().Add(*this);
}
void Renderer::OnDisable() {
  RenderLists::Get().Remove(*this);
}

void Renderer::JoinGroup() {
  _group = RendererGroup::Of(Object());
}

// Gives the upright box around the turned box. Along each world axis, the half size is the sum of
// what the three local axes contribute, as absolute values so that they can't cancel out. Half
// sizes of 2, 1 and 0, turned by 45 degrees about z, reach (2 + 1) * 0.707 = 2.12 in both x and y.
// Turning that box back doesn't restore the original, but a larger one.
Aabb TransformBounds(const Mat4& matrix, const Aabb& bounds) {
  const Vec3 center = TransformPoint(matrix, bounds.Center()), half = bounds.Size() * 0.5f;
  const auto reach = [&](auto axis) {
    return std::abs(axis(matrix.columns[0])) * half.x + std::abs(axis(matrix.columns[1])) * half.y +
           std::abs(axis(matrix.columns[2])) * half.z;
  };
  const Vec3 size = {reach([](Vec4 c) { return c.x; }), reach([](Vec4 c) { return c.y; }),
                     reach([](Vec4 c) { return c.z; })};
  return {center - size, center + size};
}

}  // namespace engine
