/*
 * Turns an index into a clip from the list and drives the clip player by that clip's name. Play
 * and SetAnimationTime share FindClip, so an unknown index or an empty clip reference ends both
 * quietly. The two OnAnimation methods are described by name and forward to Play and Stop.
 */
#include "battle/stage/effects/AnimationFxController.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace battle {

void AnimationFxController::AnimationFx::Describe(engine::TypeBuilder<AnimationFx>& t) {
  t.Field("Clip", &AnimationFx::Clip);
  t.Field("StopOnDeath", &AnimationFx::StopOnDeath);
}
void AnimationFxController::Describe(engine::TypeBuilder<AnimationFxController>& t) {
  t.Base<engine::Component>();
  t.Field("_animation", &AnimationFxController::_animation);
  t.Field("_animationFx", &AnimationFxController::_animationFx);
  t.Method("OnAnimationPlayAnimationFx", &AnimationFxController::OnAnimationPlayAnimationFx);
  t.Method("OnAnimationStopAnimationFx", &AnimationFxController::OnAnimationStopAnimationFx);
}

const engine::Clip* AnimationFxController::FindClip(int32_t index) const {
  // A negative index becomes a huge unsigned number, so the single comparison below rejects both
  // ends: with three entries, -1 and 3 both give null.
  const auto i = static_cast<size_t>(index);
  return i < _animationFx.size() ? _animationFx[i].Clip.Get() : nullptr;
}

void AnimationFxController::Play(int32_t index) {
  if (const engine::Clip* clip = FindClip(index)) _animation->Play(clip->Name());
}

void AnimationFxController::Stop(int32_t /*index*/) {
  _animation->StopAll();
}
void AnimationFxController::StopOnDeath() {
  _animation->StopAll();
}

void AnimationFxController::SetAnimationTime(int32_t index, float time) {
  const engine::Clip* clip = FindClip(index);
  if (!clip || _animation->DefaultClip().Get() != clip) return;
  engine::ClipPlayer::State* state = _animation->Find(clip->Name());
  if (!state) return;
  // A time past the end holds the last pose: for a clip of 2 seconds, 3.5 becomes 2.
  state->time = std::min(time, clip->Length());
  state->enabled = true;
  // Comes after the time and the enabled flag are set, as the pose is taken from them.
  _animation->Sample();
}

}  // namespace battle
