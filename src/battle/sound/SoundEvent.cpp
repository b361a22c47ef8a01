/*
 * Answers what a designed sound is made of: the AudioSource found beside it, the loudness of its
 * clips, and one clip picked at random for a play.
 */
#include "battle/sound/SoundEvent.h"

#include <cmath>

#include "engine/base/Error.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void SoundEvent::Describe(engine::TypeBuilder<SoundEvent>& t) {
  t.Base<engine::Component>();
  t.Field("_soundId", &SoundEvent::_soundId);
  t.Field("_category", &SoundEvent::_category);
  t.Field("_clips", &SoundEvent::_clips);
}

const engine::AudioSource& SoundEvent::SourceSetup() const {
  if (const auto* source = Find<engine::AudioSource>()) return *source;
  throw engine::InvalidOperation("No AudioSource beside the sound event " + std::string(Object().Name()));
}

// The root mean square of the clips' mean levels, with empty entries left out of sum and count.
// Levels 0.3 and 0.4 give sqrt((0.09 + 0.16) / 2), about 0.35.
float SoundEvent::ClipRms() const {
  float sum = 0;
  int count = 0;
  for (const auto& clip : _clips) {
    if (!clip) continue;
    sum += clip->MeanLevel() * clip->MeanLevel();
    ++count;
  }
  return count ? std::sqrt(sum / static_cast<float>(count)) : 0;
}

const engine::AudioClip* SoundEvent::GetRandomClip() const {
  if (_clips.empty()) return nullptr;
  return _clips[static_cast<size_t>(engine::PresentationRandom::Int(0, static_cast<int32_t>(_clips.size())))].Get();
}

}  // namespace battle
