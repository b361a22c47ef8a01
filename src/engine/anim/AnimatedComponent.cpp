#include "engine/anim/AnimatedComponent.h"

#include "engine/process/FrameHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

AnimationHost* current = nullptr;

}  // namespace

void AnimatedComponent::Describe(TypeBuilder<AnimatedComponent>& t) {
  t.Base<Component>();
}

void AnimatedComponent::OnEnable() {
  if (current) current->_enabled.push_back(this);
}
void AnimatedComponent::OnDisable() {
  if (current) std::erase(current->_enabled, this);
}

AnimationHost::AnimationHost(FrameHost& frames)
    : _step(frames.Attach(FrameStep::Animation, "animation", [this] { Advance(); })),
      _previous(std::exchange(current, this)) {}

AnimationHost::~AnimationHost() {
  current = _previous;
}

void AnimationHost::Advance() {
  const float seconds = FrameClock::Get().Delta();
  _running = _enabled;
  SceneHost::Current().Life().CallAll(_running, "Advance", [&](Component& component) {
    if (component.IsActiveAndEnabled()) static_cast<AnimatedComponent&>(component).Advance(seconds);
  });
}

}  // namespace engine
