/*
 * Drives one reusable AudioSource through the life of a sound. InitializeFrom loads the event's
 * settings and a clip, OverrideWith adjusts them, and Play starts the source. When a clip ends,
 * ShouldPlayNextRandomClip decides between PlayNextRandomClip and Clear. The overrides must come
 * after the setup is copied, because copying overwrites volume, pitch and distances.
 */
#include "battle/stage/sound/RealSoundSource.h"

#include <algorithm>

#include "battle/stage/sound/AudioMixerController.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/scene/SceneObject.h"

namespace battle {

using engine::AudioSource;

// Source becomes null when its object is destroyed, which counts as not playing.
bool RealSoundSource::IsPlaying() const {
  const AudioSource* source = Source.Get();
  return source && source->IsPlaying();
}

void RealSoundSource::InitializeFrom(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController) {
  Event = &soundEvent;
  StartedClips = 0;
  CopySetup(soundEvent, audioMixerController);
  Source->SetClip(soundEvent.GetRandomClip());
  // Has to come before OverrideWith, which may choose another start time.
  Source->SetTime(0);
}

void RealSoundSource::CopySetup(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController) const {
  AudioSource& source = *Source;
  soundEvent.CopyAudioSourceDataTo(source);
  // Must follow the copy, which puts the setup's own group into the source for this lookup.
  source.SetGroup(audioMixerController.FindMixerGroup(source.Group()));
  // Added to the freshly copied pitch, so deviations don't pile up over calls: pitch 1 with a
  // deviation of -0.1 gives 0.9.
  source.SetPitch(source.Pitch() + soundEvent.GetPitchDeviation());
}

void RealSoundSource::OverrideWith(const SoundOverrideParameters& parameters) {
  OverrideParameters = parameters;
  AudioSource& source = *Source;
  // Scales work on what the source holds now, so a second call without CopySetup in between scales
  // again: volume 0.8 with scale 0.5 gives 0.4, then 0.2.
  source.SetVolume(parameters.Volume.value_or(source.Volume()) * parameters.VolumeScale.value_or(1));
  source.SetPitch(source.Pitch() * parameters.PitchScale.value_or(1));
  if (parameters.PlayFromTime) source.SetTime(*parameters.PlayFromTime);
  // Overriding either distance makes the sound fully spatial with a linear roll-off, whatever the
  // setup says.
  if (parameters.MinDistance || parameters.MaxDistance) {
    source.SetRollOff(engine::RollOff::Linear);
    source.SetSpatialBlend(1);
    source.SetCurve(engine::SourceCurve::SpatialBlend, {});
  }
  if (parameters.MinDistance) {
    source.SetMinDistance(*parameters.MinDistance);
    // Keeps the range from inverting. With a setup maximum of 20, a minimum override of 30 and a
    // scale of 0.5, the maximum becomes 30, then 15, and the last line lowers the minimum to 15.
    source.SetMaxDistance(std::max(source.MaxDistance(), *parameters.MinDistance));
  }
  if (parameters.MaxDistance) source.SetMaxDistance(*parameters.MaxDistance);
  source.SetMaxDistance(source.MaxDistance() * parameters.MaxDistanceScale.value_or(1));
  source.SetMinDistance(std::min(source.MinDistance(), source.MaxDistance()));
}

void RealSoundSource::SetTransform(engine::Vec3 position, engine::Quat rotation) const {
  Source->GetTransform().SetPose(position, rotation);
}

void RealSoundSource::SetParent(engine::Transform& parent) const {
  engine::SceneObject& object = Source->Object();
  object.SetParent(&parent.Object(), false);
  // Drops any offset left from an earlier place.
  object.GetTransform().SetLocalPose({}, {});
}

void RealSoundSource::Play(float delay) {
  // Needed for reuse, since Clear disables the source.
  Source->SetEnabled(true);
  Source->PlayDelayed(delay);
  ++StartedClips;
}

bool RealSoundSource::ShouldPlayNextRandomClip() const {
  // Also covers what PlayNextRandomClip uses unchecked: it dereferences both Source and Event.
  const SoundEvent* soundEvent = Event.Get();
  return Source && Source->Clip() && soundEvent && soundEvent->HasNextClip(StartedClips);
}

void RealSoundSource::PlayNextRandomClip() {
  // Changes just the clip, so pitch, volume and overrides stay as they were for the first one.
  Source->SetClip(Event->GetRandomClip());
  Play(0);
}

// Resets everything but Source, so the version returns to kNoneVersion and the AudioSource can
// serve another sound.
void RealSoundSource::Clear() {
  if (AudioSource* source = Source.Get()) {
    source->SetClip({});
    source->SetEnabled(false);
  }
  *this = {.Source = Source};
}

}  // namespace battle
