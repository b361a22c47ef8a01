/*
 * Simulates playback with the clock alone: Play stores a start time, and the queries compare it
 * with the current time and the clip's length.
 */
#include "battle/stage/sound/EmptyAudioSource.h"

#include <algorithm>

#include "battle/stage/sound/SoundEvent.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"

namespace battle {

static double Now() {
  return engine::FrameClock::Get().SinceStart();
}

EmptyAudioSource::EmptyAudioSource(const SoundEvent& soundEvent, const SoundOverrideParameters& overrideParameters)
    : _clip(soundEvent.GetRandomClip()) {
  const engine::AudioSource& setup = soundEvent.SourceSetup();
  const SoundOverrideParameters& changed = overrideParameters;
  _loop = setup.IsLooping();
  // An override replaces the setup's value, then the scale multiplies it: volume 0.5 with scale 2
  // gives 1.
  _volume = changed.Volume.value_or(setup.Volume()) * changed.VolumeScale.value_or(1);
  _maxDistance = changed.MaxDistance.value_or(setup.MaxDistance()) * changed.MaxDistanceScale.value_or(1);
}

void EmptyAudioSource::Play(float delay) {
  _timeStarted = Now() + static_cast<double>(delay);
}

bool EmptyAudioSource::IsPlaying() const {
  return !HasEnded() && Now() >= _timeStarted;
}

bool EmptyAudioSource::HasEnded() const {
  // Without a clip the source counts as ended, even if it loops.
  return !_clip || (!_loop && TimeToEnd() <= 0);
}

float EmptyAudioSource::TimeToEnd() const {
  if (!_clip) return 0;
  // Right after Play with a delay of 2 and a clip of 3 seconds this is 5, and it stays 0 once they
  // have passed.
  return std::max(0.0f, static_cast<float>(_timeStarted + static_cast<double>(_clip->Length()) - Now()));
}

engine::Vec3 EmptyAudioSource::Position() const {
  const engine::Transform* parent = _transform.Get();
  return parent ? parent->Position() : _position;
}

}  // namespace battle
