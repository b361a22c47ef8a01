/*
 * Keeps a limited number of LOD groups in one engine culling group and forwards its events to
 * them. A LOD group, its bounding sphere and the index in culling events share one position, which
 * adding, removing and ticking all have to preserve. Each LOD group also points back to its owner
 * and stores its index, so that removal needs no search.
 */
#include "battle/stage/culling/ScriptableCullingGroup.h"

#include <algorithm>

#include "battle/stage/culling/ScriptableLodGroup.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("ScriptableCullingGroup");

void ScriptableCullingGroupData::Describe(engine::TypeBuilder<ScriptableCullingGroupData>& t) {
  t.Field("Id", &ScriptableCullingGroupData::Id);
  t.Field("Alias", &ScriptableCullingGroupData::Alias);
  t.Field("MaxObjectsCount", &ScriptableCullingGroupData::MaxObjectsCount);
  t.Field("IsDynamic", &ScriptableCullingGroupData::IsDynamic);
  t.Field("Distances", &ScriptableCullingGroupData::Distances);
}

ScriptableCullingGroup::ScriptableCullingGroup(int32_t groupId, int32_t baseCapacity, std::vector<float> distances,
                                               bool isDynamic)
    : _groupId(groupId), _isDynamic(isDynamic), _boundingSpheres(static_cast<size_t>(std::max(baseCapacity, 0))) {
  // The array of spheres gets its full size at once, and that size is the limit that AddLodGroup
  // enforces. A negative capacity becomes 0, so nothing can be added.
  _scriptableLodGroups.reserve(_boundingSpheres.size());
  _cullingGroup.SetDistances(std::move(distances));
  _cullingGroup.SetSpheres(_boundingSpheres);
  _cullingGroup.onChanged = [this](const engine::CullingEvent& event) {
    // The event's index is used directly for the list of LOD groups, so both have to be in the
    // same order. A LOD group without a handler is skipped.
    const auto& handler = _scriptableLodGroups[event.index]->OnCullingStateChanged;
    if (handler) handler(event);
  };
}

ScriptableCullingGroup::~ScriptableCullingGroup() {
  // LOD groups may outlive this object. Without the reset they would keep a dangling pointer, and
  // AddLodGroup of another group would ignore them.
  for (ScriptableLodGroup* lodGroup : _scriptableLodGroups) lodGroup->_scriptableCullingGroup = nullptr;
}

void ScriptableCullingGroup::AddLodGroup(ScriptableLodGroup& lodGroup) {
  // A LOD group belongs to one culling group at most. To move it, remove it from the old one
  // first; otherwise this call does nothing.
  if (lodGroup._scriptableCullingGroup) return;
  const size_t index = _scriptableLodGroups.size();
  // With a capacity of 2, the indices 0 and 1 are taken and the third call fails here, before
  // anything changes: the LOD group stays without an owner.
  if (index == _boundingSpheres.size())
    return kLog.Error("Exceeded the maximum number of objects {MaxObjectsCount} of ScriptableCullingGroup {GroupId}",
                      _boundingSpheres.size(), _groupId);
  _boundingSpheres[index] = {lodGroup.Position, lodGroup.Radius};
  _scriptableLodGroups.push_back(&lodGroup);
  lodGroup._scriptableCullingGroup = this;
  lodGroup._boundingIndex = index;
  _cullingGroup.SetSphereCount(index + 1);
}

void ScriptableCullingGroup::RemoveLodGroup(ScriptableLodGroup& lodGroup) {
  const size_t index = lodGroup._boundingIndex;
  if (lodGroup._scriptableCullingGroup != this)
    return kLog.Error(
        "Trying to remove ScriptableLodGroup ID: {LogGroupId} from different ScriptableCullingGroup {CurrentGroupId} "
        "or index is out of bounts {LogGroupIndex} {CurrentMaxIndex}",
        lodGroup.GroupId, _groupId, index, _scriptableLodGroups.size());
  // The last entry fills the gap: removing A from [A, B, C] gives [C, B], and C gets index 0. If
  // the removed entry is itself the last, it is assigned to itself, which is why the index is
  // updated before pop_back.
  _scriptableLodGroups[index] = _scriptableLodGroups.back();
  _scriptableLodGroups[index]->_boundingIndex = index;
  _scriptableLodGroups.pop_back();
  // The culling group has to make the same swap, or later events would reach the wrong LOD group.
  _cullingGroup.EraseSwapBack(index);
  lodGroup._scriptableCullingGroup = nullptr;
}

void ScriptableCullingGroup::SetTargetCamera(engine::Camera* camera) {
  _cullingGroup.SetCamera(camera);
  // Distance bands are measured from the camera's own transform. Without a camera, both are set to
  // null.
  _cullingGroup.SetReference(camera ? &camera->GetTransform() : nullptr);
}

void ScriptableCullingGroup::Tick() {
  // In a group that isn't dynamic, the spheres keep the position and radius from AddLodGroup, even
  // if the objects move.
  if (!_isDynamic) return;
  for (size_t i = 0; i < _scriptableLodGroups.size(); ++i) {
    ScriptableLodGroup& lodGroup = *_scriptableLodGroups[i];
    lodGroup.RefreshPosition();
    _boundingSpheres[i] = {lodGroup.Position, lodGroup.Radius};
  }
}

}  // namespace battle
