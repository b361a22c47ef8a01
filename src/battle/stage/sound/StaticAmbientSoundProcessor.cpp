/*
 * Shares a few audio sources per event among its many placed instances. Play only records an
 * instance; Update then finds the instances in range of the listener and assigns the event's
 * sources to them. Sources refer to instances by number, not by pointer, because the instance list
 * grows and shrinks. An event's place in _ambientSounds is part of its handles, so events are not
 * removed one by one.
 */
#include "battle/stage/sound/StaticAmbientSoundProcessor.h"

#include <algorithm>
#include <utility>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"

namespace battle {

StaticAmbientSoundProcessor::StaticAmbientSoundProcessor(int32_t handleIndexOffset,
                                                         const AudioMixerController& audioMixerController,
                                                         AudioSourceFactory audioSourceFactory)
    : _handleIndexOffset(handleIndexOffset),
      _audioMixerController(audioMixerController),
      _audioSourceFactory(std::move(audioSourceFactory)) {}

core::Handle StaticAmbientSoundProcessor::Play(const SoundEvent& soundEvent, engine::Vec3 position,
                                               engine::Quat rotation,
                                               const SoundOverrideParameters& overrideParameters) {
  AmbientSound& sound = GetOrAddSound(soundEvent);
  // An override replaces the event's distance before scaling: 20 metres with a scale of 1.5 gives
  // 30.
  const float maxDistance = overrideParameters.MaxDistance.value_or(soundEvent.MaxDistance()) *
                            overrideParameters.MaxDistanceScale.value_or(1);
  // Numbers are not reused after a Stop, so an old handle can't match a later instance of the
  // event.
  const int32_t number = sound.CurrentHandleIndex++;
  sound.SoundInstances.push_back({position, rotation, overrideParameters, maxDistance, number});
  // With an offset of 1000, the third instance of the second event gets index 1002 and version 1.
  // The third instance of another event has the same index, so only the version tells them apart.
  return {_handleIndexOffset + number, static_cast<int32_t>(&sound - _ambientSounds.data())};
}

StaticAmbientSoundProcessor::AmbientSound& StaticAmbientSoundProcessor::GetOrAddSound(const SoundEvent& soundEvent) {
  const engine::Ref<const SoundEvent> searched(&soundEvent);
  const auto found = std::ranges::find(_ambientSounds, searched, &AmbientSound::Event);
  if (found != _ambientSounds.end()) return *found;
  // Growing the vector can move the sounds, so a reference returned earlier must not be used after
  // this.
  AmbientSound& sound = _ambientSounds.emplace_back();
  sound.Event = searched;
  // The number of sources is fixed when the event is first played. A negative limit becomes 0, as
  // it would otherwise convert to a huge size.
  sound.ActiveInstances.resize(static_cast<size_t>(std::max(soundEvent.ActiveSourceLimit(), 0)));
  return sound;
}

void StaticAmbientSoundProcessor::Stop(core::Handle soundHandle) {
  // A negative version becomes a huge number in the cast and fails the range check too.
  if (!IsAmbientSoundHandle(soundHandle) || static_cast<size_t>(soundHandle.Version) >= _ambientSounds.size()) return;
  std::erase_if(_ambientSounds[static_cast<size_t>(soundHandle.Version)].SoundInstances,
                [&](const auto& instance) { return instance.HandleIndex == soundHandle.Index - _handleIndexOffset; });
}

void StaticAmbientSoundProcessor::Update(engine::Vec3 listenerPosition) {
  for (AmbientSound& sound : _ambientSounds) UpdateAmbientSound(sound, listenerPosition);
}

void StaticAmbientSoundProcessor::UpdateAmbientSound(AmbientSound& sound, engine::Vec3 listenerPosition) {
  const SoundEvent* soundEvent = sound.Event.Get();
  // Without instances there are no candidates, so the dereference of soundEvent further down isn't
  // reached.
  if (!soundEvent) sound.SoundInstances.clear();  // the object that brought the sound was destroyed
  _candidates.clear();
  for (const AmbientSoundInstance& instance : sound.SoundInstances) {
    const float distance = engine::Distance(instance.Position, listenerPosition);
    if (distance < instance.MaxDistance) _candidates.push_back({&instance, distance});
  }
  // Instances that already have a source and are still in range keep it, even if others are
  // nearer. They leave the candidates, so that no instance gets two sources.
  for (ActiveInstance& active : sound.ActiveInstances) {
    const auto kept = std::ranges::find(_candidates, active.HandleIndex,
                                        [](const Candidate& candidate) { return candidate.Instance->HandleIndex; });
    if (kept == _candidates.end()) {
      active.HandleIndex = -1;
    } else {
      _candidates.erase(kept);
    }
  }
  // With candidates at 12, 5 and 9 metres and one free source, the order is 12, 9, 5 and the
  // source takes the one at 5.
  std::ranges::sort(_candidates, std::greater(), &Candidate::Distance);  // the nearest is the last
  for (ActiveInstance& active : sound.ActiveInstances) {
    if (active.HandleIndex != -1) continue;
    // Sources are silenced only here, after candidates have run out, so a freed source can pass
    // straight to another instance.
    if (_candidates.empty()) {
      if (active.Source.IsPlaying()) active.Source.Clear();
      continue;
    }
    // Refers to the instance in the sound's list, so it stays valid after the candidate is popped.
    const AmbientSoundInstance& nearest = *_candidates.back().Instance;
    _candidates.pop_back();
    active.HandleIndex = nearest.HandleIndex;
    ActivateSoundSource(active.Source, *soundEvent, nearest);
  }
}

// Plays the instance on the source. A source that is already playing moves there without starting again.
void StaticAmbientSoundProcessor::ActivateSoundSource(RealSoundSource& source, const SoundEvent& soundEvent,
                                                      const AmbientSoundInstance& instance) {
  // A source is created when first needed and then reused.
  if (!source.Source) source.Source = &_audioSourceFactory();
  const bool isPlaying = source.IsPlaying();
  if (isPlaying) {
    source.CopySetup(soundEvent, _audioMixerController);
  } else {
    source.InitializeFrom(soundEvent, _audioMixerController);
  }
  // The overrides go on top of the event's settings, so they follow either setup.
  source.OverrideWith(instance.OverrideParameters);
  source.SetTransform(instance.Position, instance.Rotation);
  if (!isPlaying) source.Play(0);
}

void StaticAmbientSoundProcessor::DestroyAmbientSounds() {
  // Destroys the sources' whole objects; slots that never got a source are skipped.
  for (AmbientSound& sound : _ambientSounds)
    for (ActiveInstance& active : sound.ActiveInstances)
      if (const engine::AudioSource* source = active.Source.Source.Get()) engine::Destroy(&source->Object());
  _ambientSounds.clear();
}

}  // namespace battle
