/*
 * Compares each watched sphere with its state from the previous report and calls the handler when
 * visibility or distance band differ. The size of _states is the number of watched spheres, and a
 * state belongs to the sphere at the same index. Groups are listed in RenderLists while they
 * exist, which also tells Report whether a handler has destroyed its group.
 */
#include "engine/render/CullingGroup.h"

#include "engine/base/Error.h"
#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/Frustum.h"
#include "engine/render/RenderLists.h"
#include "engine/scene/Transform.h"

namespace engine {

CullingGroup::CullingGroup() {
  RenderLists::Get().cullingGroups.push_back(this);
}
CullingGroup::~CullingGroup() {
  std::erase(RenderLists::Get().cullingGroups, this);
}

// Added spheres start with an unknown state and are therefore reported. The spheres have to be set
// before the count.
void CullingGroup::SetSphereCount(size_t count) {
  if (count > _spheres.size()) throw Argument("the group has fewer spheres");
  _states.resize(count);
}

// Writes to the caller's array. The state moves along with the last sphere, so the move itself
// doesn't count as a change.
void CullingGroup::EraseSwapBack(size_t index) {
  if (index >= _states.size()) throw Argument("the group has no such sphere");
  _spheres[index] = _spheres[_states.size() - 1];
  _states[index] = _states.back();
  _states.pop_back();
}

void CullingGroup::Report() {
  const Camera* camera = _camera.Get();
  if (!_isEnabled || !camera) return;
  const Frustum frustum(camera->ProjectionMatrix() * camera->ViewMatrix());
  const Transform* reference = _reference.Get();
  const Vec3 from = reference ? reference->Position() : camera->GetTransform().Position();

  for (size_t i = 0; i < _states.size(); ++i) {
    const BoundingSphere& sphere = _spheres[i];
    // With the limits 10 and 20, a distance of 5 gives band 0, exactly 10 gives band 1, and 25
    // gives band 2.
    const auto band = std::ranges::upper_bound(_distances, Distance(sphere.position, from)) - _distances.begin();
    const State state = {frustum.Overlaps(sphere.position, sphere.radius), true, static_cast<int>(band)};
    // Stored even without a handler, so one that is set later hears only of later changes.
    const State before = std::exchange(_states[i], state);
    if (!onChanged || (before.isKnown && before.isVisible == state.isVisible && before.band == state.band)) continue;
    const auto handler = onChanged;  // copied: the handler may replace itself
    handler({i, state.isVisible, state.band});
    // The handler may have erased spheres, or ended the group.
    if (!std::ranges::count(RenderLists::Get().cullingGroups, this)) return;
  }
}

}  // namespace engine
