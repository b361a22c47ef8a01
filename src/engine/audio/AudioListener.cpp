/*
 * Keeps the enabled listeners in a list that OnEnable and OnDisable maintain, so that Current
 * moves on to the next oldest one when the first is disabled.
 */
#include "engine/audio/AudioListener.h"

#include <vector>

#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

std::vector<AudioListener*> enabled;  // in the order of enabling

}  // namespace

void AudioListener::Describe(TypeBuilder<AudioListener>& t) {
  t.Base<Component>();
}

AudioListener* AudioListener::Current() {
  return enabled.empty() ? nullptr : enabled.front();
}

void AudioListener::OnEnable() {
  enabled.push_back(this);
}
void AudioListener::OnDisable() {
  std::erase(enabled, this);
}

}  // namespace engine
