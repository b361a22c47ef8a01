/*
 * Lets animator states start weight blends and publish tags. SetIKWeight passes its values to the
 * IKWeightAnimator found through the animator, while SetLayerWeight runs a task of its own that
 * moves the weight frame by frame. Tags stores the hashes of its state in the animator's
 * TagsContainer on entry and removes them on exit, so ContainsTag answers for the states that are
 * active at that moment.
 */
#include "battle/stage/animation/AnimatorStateBehaviours.h"

#include <algorithm>
#include <cmath>

#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/IKWeightAnimator.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Animator;
using engine::AnimatorStateInfo;

void SetIKWeight::Describe(engine::TypeBuilder<SetIKWeight>& t) {
  t.Base<engine::OnceBehaviour>();
  t.Field("_event", &SetIKWeight::_event);
  t.Field("_startDelay", &SetIKWeight::_startDelay);
  t.Field("_ikGoal", &SetIKWeight::_ikGoal);
  t.Field("_positionWeight", &SetIKWeight::_positionWeight);
  t.Field("_rotationWeight", &SetIKWeight::_rotationWeight);
  t.Field("_duration", &SetIKWeight::_duration);
}

void SetIKWeight::UpdateLogic(Animator& animator, const AnimatorStateInfo&, int) {
  static const engine::Logger kLog = engine::Logger::Get("SetIKWeight");
  if (auto* weights = animator.Find<IKWeightAnimator>()) {
    // This only starts the blend. IKWeightAnimator advances it in its own updates, whether or not
    // the state is still active.
    weights->SetIKWeight(_ikGoal, _positionWeight, _rotationWeight, _duration);
  } else {
    kLog.Error("Animator {Name} missing {ClassName}. Please add it on GO with animator to use SetIkWeight",
               animator.Object().Name(), IKWeightAnimator::StaticType().Name());
  }
}

// --- SetLayerWeight

void SetLayerWeight::Describe(engine::TypeBuilder<SetLayerWeight>& t) {
  t.Base<engine::OnceBehaviour>();
  t.Field("_event", &SetLayerWeight::_event);
  t.Field("_startDelay", &SetLayerWeight::_startDelay);
  t.Field("_layerName", &SetLayerWeight::_layerName);
  t.Field("_weight", &SetLayerWeight::_weight);
  t.Field("_duration", &SetLayerWeight::_duration);
}

void SetLayerWeight::UpdateLogic(Animator& animator, const AnimatorStateInfo&, int layer) {
  static const engine::Logger kLog = engine::Logger::Get("SetLayerWeight");
  const int changed = animator.LayerIndex(_layerName);
  if (changed < 0) {
    // An empty name is passed over silently; only a name that the animator doesn't know is worth a
    // warning.
    if (!_layerName.empty()) kLog.Warn("Layer {0} not found. Triggered in layer: {1}", _layerName, layer);
    return;
  }
  // An earlier blend of this behaviour would go on writing its own weights over the new one, so it
  // ends first, even if the new weight is set at once.
  _changeLayerWeightRoutine.Stop();
  // With no duration the loop in ChangeLayerWeight wouldn't run even once, so the weight is set
  // here.
  if (_duration <= 0) return animator.SetLayerWeight(changed, _weight);
  if (!engine::NearlyEqual(animator.LayerWeight(changed), _weight))
    _changeLayerWeightRoutine = ChangeLayerWeight(&animator, changed);
}

// Starts from the layer's present weight, so replacing an unfinished blend causes no jump. From 0
// to 1 in 0.5 s with frames of 0.2 s, the weights are 0.4, 0.8 and, capped, 1.
engine::Task<> SetLayerWeight::ChangeLayerWeight(engine::Ref<Animator> animator, int layer) {
  const float from = animator->LayerWeight(layer);
  float time = 0;
  // The animator is tested again after each wait, because it may be gone by the next frame.
  while (time < _duration && animator) {
    time += engine::FrameClock::Get().Delta();
    animator->SetLayerWeight(layer, std::lerp(from, _weight, std::min(time / _duration, 1.0f)));
    co_await engine::NextFrame();
  }
}

// --- TagsContainer

void TagsContainer::Describe(engine::TypeBuilder<TagsContainer>& t) {
  t.Base<engine::StateBehaviour>();
}

void TagsContainer::EnterStateWithTags(int32_t stateHash, std::vector<int32_t> tagHashes) {
  // Replaces the state's earlier list instead of adding to it, so all tags of a state have to come
  // in one call.
  _tags[stateHash] = std::move(tagHashes);
}
void TagsContainer::ExitStateWithTags(int32_t stateHash) {
  // Other states keep their entries: a tag shared by two active states is still found after one of
  // them is left.
  _tags.erase(stateHash);
}
bool TagsContainer::ContainsTag(int32_t tagHash) const {
  return std::ranges::any_of(_tags, [&](const auto& state) { return std::ranges::count(state.second, tagHash) > 0; });
}

void Tags::Describe(engine::TypeBuilder<Tags>& t) {
  t.Base<engine::StateBehaviour>();
  t.Field("_tags", &Tags::_tags);
}

static TagsContainer* FindTagsContainer(const Animator& animator) {
  static const engine::Logger kLog = engine::Logger::Get("Tags");
  auto* container = animator.GetBehaviour<TagsContainer>();
  if (!container)
    kLog.Error("Animator {Name} missing TagContainer behaviour. Please add it on any state to use Tags",
               animator.Object().Name());
  return container;
}

void Tags::OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int) {
  // Once filled, both lists have the same size, so entering again doesn't append the hashes twice.
  if (_hashedTags.size() != _tags.size())
    for (const std::string& tag : _tags) _hashedTags.push_back(Utils::StringToHash(tag));
  if (TagsContainer* container = FindTagsContainer(animator)) container->EnterStateWithTags(state.path, _hashedTags);
}
void Tags::OnStateExit(Animator& animator, const AnimatorStateInfo& state, int) {
  if (TagsContainer* container = FindTagsContainer(animator)) container->ExitStateWithTags(state.path);
}

}  // namespace battle
