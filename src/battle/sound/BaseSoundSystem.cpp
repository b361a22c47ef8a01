/*
 * Plays sounds through a fixed number of slots, set up in Initialize. A slot is either queued as
 * free or holds a sound with a version number. Play takes a free slot or one from a less important
 * sound, fills its audio source from the sound event and returns index and version as a handle.
 * Update has to run regularly: it starts the next random clip or puts finished slots back into the
 * queue. Since versions aren't shared between sounds, an outdated handle can't stop the slot's
 * next one.
 */
#include "battle/sound/BaseSoundSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/sound/SoundEvent.h"
#include "core/config/ConfigVarManager.h"
#include "engine/audio/AudioListener.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"

namespace battle {

using engine::AudioSource;

namespace {

const engine::Logger _logger = engine::Logger::Get("BaseSoundSystem");

constexpr int32_t kMaxSoundSourceCount = 150;

// Null until RegisterConfigVars has run; Initialize then falls back to the constant.
core::ConfigVar* _maxSoundSourceCount;

// Works on the values just copied from the sound event, so it must run after that copy. Scales
// multiply what is there: a volume of 0.8 with a scale of 0.5 gives 0.4.
void Override(AudioSource& source, const SoundOverrideParameters& parameters) {
  source.SetVolume(parameters.Volume.value_or(source.Volume()) * parameters.VolumeScale.value_or(1));
  source.SetPitch(source.Pitch() * parameters.PitchScale.value_or(1));
  source.SetTime(parameters.PlayFromTime.value_or(0));
  // A distance from the caller turns even a sound without a place into a fully spatial one with
  // linear falloff.
  if (parameters.MinDistance || parameters.MaxDistance) {
    source.SetRollOff(engine::RollOff::Linear);
    source.SetSpatialBlend(1);
    source.SetCurve(engine::SourceCurve::SpatialBlend, {});
  }
  if (parameters.MinDistance) {
    source.SetMinDistance(*parameters.MinDistance);
    // A minimum beyond the maximum pushes the maximum out: a source of 1 to 20 with a MinDistance
    // of 30 gets 30 for both.
    source.SetMaxDistance(std::max(source.MaxDistance(), *parameters.MinDistance));
  }
  if (parameters.MaxDistance) source.SetMaxDistance(*parameters.MaxDistance);
  source.SetMaxDistance(source.MaxDistance() * parameters.MaxDistanceScale.value_or(1));
  // Last, because an explicit or scaled maximum may have dropped below the minimum: 5 to 20 with a
  // scale of 0.1 gives a maximum of 2, and the minimum follows to 2.
  source.SetMinDistance(std::min(source.MinDistance(), source.MaxDistance()));
}

}  // namespace

void BaseSoundSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxSoundSourceCount, {"sound.max_sound_source_count", std::to_string(kMaxSoundSourceCount),
                                                "Max number of simultaneous sound sources"});
}

void BaseSoundSystem::Initialize() {
  // The variable is read only here, so a later change doesn't resize the slots. A negative value
  // counts as 0, and then every Play returns the null handle.
  const int32_t count = _maxSoundSourceCount ? std::max(_maxSoundSourceCount->IntValue(), 0) : kMaxSoundSourceCount;
  _soundSources.resize(static_cast<size_t>(count));
  for (int32_t i = 0; i < count; ++i) _freeSoundIndexes.push_back(i);
  _audioMixerController.Initialize();
}

void BaseSoundSystem::Shutdown() {
  engine::Destroy(_soundSourcesRoot.Get());
  _soundSources.clear();
  _freeSoundIndexes.clear();
  _audioMixerController.Shutdown();
}

// --- One source

bool BaseSoundSystem::RealSoundSource::IsPlaying() const {
  // A source that no longer exists counts as silent, so Update frees its slot.
  const AudioSource* source = Source.Get();
  return source && source->IsPlaying();
}

bool BaseSoundSystem::RealSoundSource::ShouldPlayNextRandomClip() const {
  const SoundEvent* soundEvent = Event.Get();
  // A negative RepeatCount goes on until stopped. With 3, the clip started by Play is the first
  // and Update adds two more.
  return Source && soundEvent && soundEvent->RandomLoop() &&
         (soundEvent->RepeatCount() < 0 || StartedClips < soundEvent->RepeatCount());
}

void BaseSoundSystem::RealSoundSource::PlayRandomClip(const SoundEvent& soundEvent) {
  Source.Get()->SetClip(soundEvent.GetRandomClip());
  Source.Get()->Play();
  ++StartedClips;
}

AudioSource& BaseSoundSystem::GetOrCreateSource(RealSoundSource& source) {
  // A slot gets its source on first use and keeps it for later sounds.
  if (AudioSource* existing = source.Source.Get()) return *existing;
  if (!_soundSourcesRoot) {
    _soundSourcesRoot = &engine::CreateObject("SoundSources");
    // Otherwise loading another scene would take the sources, and the sounds on them, away.
    engine::KeepAcrossLoads(*_soundSourcesRoot.Get());
  }
  AudioSource& created = engine::CreateObject("SoundSource", _soundSourcesRoot.Get()).AddComponent<AudioSource>();
  source.Source = &created;
  return created;
}

void BaseSoundSystem::ResetSoundSource(RealSoundSource& source) {
  if (AudioSource* audioSource = source.Source.Get()) {
    audioSource->SetClip({});
    audioSource->SetEnabled(false);
  }
  // Everything but the source falls back to its default. The version becomes kNoneVersion, which
  // marks the slot as idle and outdates its handle. The queue of free slots is left to the caller.
  source = {.Source = source.Source};
  CountChange();
}

// --- All of them

core::Handle BaseSoundSystem::Play(const SoundEvent& soundEvent, engine::Vec3 position,
                                   const SoundOverrideParameters& overrideParameters, int32_t ownerId) {
  const int32_t index = Allocate();
  // Happens when every slot holds a loop, or when there are no slots.
  if (index == kNoneIndex) {
    _logger.Warn("Can't allocate new sound source for: {SoundEventName}", soundEvent.Object().Name());
    return core::Handle::Null;
  }
  RealSoundSource& source = _soundSources[static_cast<size_t>(index)];
  AudioSource& audioSource = GetOrCreateSource(source);
  soundEvent.CopyAudioSourceDataTo(audioSource);
  audioSource.SetGroup(_audioMixerController.FindMixerGroup(audioSource.Group()));
  // The order matters: the copy above would overwrite the deviation, and Override scales the sum.
  // A pitch of 1 with a deviation of 0.1 and a scale of 2 ends at 2.2.
  audioSource.SetPitch(audioSource.Pitch() + soundEvent.GetPitchDeviation());
  audioSource.GetTransform().SetPosition(position);
  audioSource.SetEnabled(true);
  Override(audioSource, overrideParameters);
  source.Event = &soundEvent;
  source.OverrideParameters = overrideParameters;
  source.OwnerId = ownerId;
  // Versions rise with each sound, so a smaller one means an older sound.
  source.Version = _versionCounter++;
  source.PlayRandomClip(soundEvent);
  return {index, source.Version};
}

int32_t BaseSoundSystem::Allocate() {
  int32_t index = kNoneIndex;
  if (_freeSoundIndexes.empty()) {
    // A slot taken this way isn't in the queue and stays out of it; the reset below cuts its sound
    // off.
    index = FindLessImportantSoundSource();
  } else {
    index = _freeSoundIndexes.front();
    _freeSoundIndexes.pop_front();
  }
  if (index != kNoneIndex) ResetSoundSource(_soundSources[static_cast<size_t>(index)]);
  return index;
}

// An old one, and of these one that is far away.
int32_t BaseSoundSystem::FindLessImportantSoundSource() const {
  // One pass over the slots, moving on only to an older sound that is farther away or nearly as
  // far. From version 7 at distance 5 it moves to version 4 at 4.8, but not to version 4 at 3. The
  // outcome therefore depends on the order of the slots too.
  constexpr float kDistanceEpsilon = 0.5f;
  const engine::AudioListener* listener = engine::AudioListener::Current();
  const engine::Vec3 ears = listener ? listener->GetTransform().Position() : engine::Vec3();
  int32_t best = kNoneIndex;
  int32_t bestVersion = std::numeric_limits<int32_t>::max();
  float bestDistance = std::numeric_limits<float>::lowest();
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const AudioSource* source = _soundSources[i].Source.Get();
    const SoundEvent* soundEvent = _soundSources[i].Event.Get();
    // Loops are never taken, not even random ones with a limited RepeatCount.
    if ((source && source->IsLooping()) || (soundEvent && soundEvent->RandomLoop())) continue;
    const bool hasPlace = source && source->SpatialBlend() > 0;
    // Sounds without a place count as near. Distances are halved, so the epsilon of 0.5 is one
    // unit in the scene.
    const float distance = hasPlace ? engine::Distance(source->GetTransform().Position(), ears) / 2 : 0;
    if (_soundSources[i].Version >= bestVersion) continue;
    if (distance <= bestDistance && std::abs(distance - bestDistance) >= kDistanceEpsilon) continue;
    best = static_cast<int32_t>(i);
    bestVersion = _soundSources[i].Version;
    bestDistance = distance;
  }
  if (best != kNoneIndex) _logger.Warn("Reuse sound idx: {SourceIndex} distance: {Distance}", best, bestDistance);
  return best;
}

void BaseSoundSystem::Stop(core::Handle soundHandle) {
  if (!soundHandle.IsValid() || static_cast<size_t>(soundHandle.Index) >= _soundSources.size()) return;
  RealSoundSource& source = _soundSources[static_cast<size_t>(soundHandle.Index)];
  // Covers a finished sound, a second Stop and a slot that now plays something else. Without it
  // the index could enter the queue twice, and two sounds would share a slot.
  if (source.Version != soundHandle.Version) return;
  ResetSoundSource(source);
  _freeSoundIndexes.push_back(soundHandle.Index);
}

void BaseSoundSystem::StopAll() {
  // Emptied first, since every index is added again below.
  _freeSoundIndexes.clear();
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    ResetSoundSource(_soundSources[i]);
    _freeSoundIndexes.push_back(static_cast<int32_t>(i));
  }
}

void BaseSoundSystem::Update() {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    RealSoundSource& source = _soundSources[i];
    // Idle slots are already queued and must not be added again.
    if (source.Version == kNoneVersion || source.IsPlaying()) continue;
    if (source.ShouldPlayNextRandomClip()) {
      source.PlayRandomClip(*source.Event.Get());
    } else {
      ResetSoundSource(source);
      _freeSoundIndexes.push_back(static_cast<int32_t>(i));
    }
  }
}

void BaseSoundSystem::Visit(ISoundSystemVisitor& visitor) const {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const RealSoundSource& source = _soundSources[i];
    const SoundEvent* soundEvent = source.Event.Get();
    // IsPlaying also proves that the source exists, which the dereference below relies on.
    if (!soundEvent || !source.IsPlaying()) continue;
    const AudioSource& audioSource = *source.Source.Get();
    visitor.VisitPlayingEvent({static_cast<int32_t>(i), source.Version}, *soundEvent, source.OverrideParameters,
                              source.OwnerId, audioSource.GetTransform().Position(), audioSource.Volume(),
                              audioSource.MaxDistance());
  }
  visitor.VisitHash = _hashForVisitor;
}

}  // namespace battle
