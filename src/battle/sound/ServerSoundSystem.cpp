/*
 * Keeps account of what could be heard, with no audio output of its own. Play fills one of a fixed
 * number of slots with place, volume, range and end time, and Visit reads the playing slots out to
 * a listener. Initialize makes the slots, so it comes before any Play. Update empties slots whose
 * time has run out, Stop empties one by its handle. Slots are emptied through ResetSoundSource,
 * which also moves the hash by which listeners learn that something changed.
 */
#include "battle/sound/ServerSoundSystem.h"

#include <algorithm>

#include "battle/sound/SoundEvent.h"
#include "battle/sound/TrackableSoundEventsPlayer.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"

namespace battle {

namespace {

const engine::Logger _logger = engine::Logger::Get("ServerSoundSystem");

constexpr size_t kSourcesCount = 150;

double Now() {
  return engine::FrameClock::Get().SinceStart();
}

}  // namespace

bool ServerSoundSystem::SoundSource::IsPlaying() const {
  // A looping source ignores EndTime and lasts until it is stopped. A delayed one counts as
  // playing from the moment of Play.
  return Version != kNoneVersion && (Loop || Now() < EndTime);
}

void ServerSoundSystem::Initialize() {
  _soundSources.assign(kSourcesCount, {});
  _versionCounter = 1;
}

void ServerSoundSystem::Update() {
  // Empty slots are passed over, so a frame in which nothing ends leaves the hash alone.
  for (SoundSource& source : _soundSources)
    if (source.Version != kNoneVersion && !source.IsPlaying()) ResetSoundSource(source);
}

core::Handle ServerSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                                     const SoundOverrideParameters& overrideParameters,
                                     const TrackableSoundEventsPlayer* owner) {
  return Play(soundEvent, delay, parent.Position(), parent.Rotation(), overrideParameters, owner);
}

core::Handle ServerSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat,
                                     const SoundOverrideParameters& overrideParameters,
                                     const TrackableSoundEventsPlayer* owner) {
  SoundSource* source = Allocate();
  if (!source) {
    _logger.Warn("Can't allocate new sound source for: {SoundEventName}", soundEvent.Object().Name());
    return core::Handle::Null;
  }
  const engine::AudioSource& setup = soundEvent.SourceSetup();
  const engine::AssetRef<engine::AudioClip> clip = soundEvent.GetRandomClip();
  const SoundOverrideParameters& changed = overrideParameters;
  source->Event = &soundEvent;
  source->OverrideParameters = changed;
  source->Owner = owner;
  // A new number for each play: a handle to the sound that had this slot before no longer matches
  // in Stop.
  source->Version = _versionCounter++;
  source->Position = position;
  source->Volume = changed.Volume.value_or(setup.Volume()) * changed.VolumeScale.value_or(1);
  source->MaxDistance = changed.MaxDistance.value_or(setup.MaxDistance()) * changed.MaxDistanceScale.value_or(1);
  // Looping needs a clip; without one the slot would be held until somebody stops it.
  source->Loop = clip && setup.IsLooping();
  // At time 10 with a delay of 0.5, a clip of 2 seconds ends at 12.5; without a clip the end is
  // 10.5.
  source->EndTime = Now() + static_cast<double>(delay + (clip ? clip->Length() : 0));
  return {static_cast<int32_t>(source - _soundSources.data()), source->Version};
}

ServerSoundSystem::SoundSource* ServerSoundSystem::Allocate() {
  const auto free = std::ranges::find_if(_soundSources, [](const auto& source) { return !source.IsPlaying(); });
  SoundSource* source = free != _soundSources.end() ? &*free : FindLessImportantSoundSource();
  // Done for a free slot, too: this reset is what moves the hash for a new sound, as Play doesn't
  // count the change itself.
  if (source) ResetSoundSource(*source);
  return source;
}

// An old one that ends soon.
ServerSoundSystem::SoundSource* ServerSoundSystem::FindLessImportantSoundSource() {
  SoundSource* best = nullptr;
  for (SoundSource& source : _soundSources) {
    if (source.Loop) continue;
    // Both must be lower. If the best so far ends at 12 with version 7, one ending at 11 with
    // version 9 is passed over, and one ending at 11 with version 5 is taken.
    if (!best || (source.EndTime < best->EndTime && source.Version < best->Version)) best = &source;
  }
  if (best) _logger.Warn("Reuse sound idx: {SourceIndex}", best - _soundSources.data());
  return best;
}

void ServerSoundSystem::ResetSoundSource(SoundSource& source) {
  source = {};
  CountChange();
}

void ServerSoundSystem::Stop(core::Handle soundHandle) {
  // A negative index becomes a huge size_t and fails the range check.
  if (!soundHandle.IsValid() || static_cast<size_t>(soundHandle.Index) >= _soundSources.size()) return;
  SoundSource& source = _soundSources[static_cast<size_t>(soundHandle.Index)];
  if (source.Version == soundHandle.Version) ResetSoundSource(source);
}

void ServerSoundSystem::StopAll() {
  for (SoundSource& source : _soundSources) ResetSoundSource(source);
}

void ServerSoundSystem::Visit(ISoundSystemVisitor& visitor) const {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const SoundSource& source = _soundSources[i];
    const SoundEvent* soundEvent = source.Event.Get();
    if (!soundEvent || !source.IsPlaying()) continue;
    visitor.VisitPlayingEvent({static_cast<int32_t>(i), source.Version}, *soundEvent, source.OverrideParameters,
                              source.Owner.Get(), source.Position, source.Volume, source.MaxDistance);
  }
  visitor.VisitHash = _hashForVisitor;
}

}  // namespace battle
