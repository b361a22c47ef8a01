/*
 * Components put themselves on the newest host's list when enabled; once per frame, the host
 * advances them with the frame's time.
 */
#include "engine/anim/AnimatedComponent.h"

#include "engine/process/FrameHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void AnimatedComponent::Describe(TypeBuilder<AnimatedComponent>& t) {
  t.Base<Component>();
}

void AnimatedComponent::OnEnable() {
  if (AnimationHost* host = Newest<AnimationHost>::Get()) host->_enabled.push_back(this);
}
void AnimatedComponent::OnDisable() {
  if (AnimationHost* host = Newest<AnimationHost>::Get()) std::erase(host->_enabled, this);
}

AnimationHost::AnimationHost(FrameHost& frames)
    : _step(frames.Attach(FrameStep::Animation, "animation", [this] { Advance(); })) {}

void AnimationHost::Advance() {
  const float seconds = FrameClock::Get().Delta();
  _running = _enabled;
  SceneHost::Current().Life().CallAll(_running, "Advance", [&](Component& component) {
    // The copy still holds components that an earlier one disabled during this step, so each is
    // checked again right before its turn.
    if (component.IsActiveAndEnabled()) static_cast<AnimatedComponent&>(component).Advance(seconds);
  });
}

}  // namespace engine
