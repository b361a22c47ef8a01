/*
 * Keeps a fixed pool of simulated sounds and reports to visitors those that would be playing now.
 * Play takes a free place or replaces an old sound, and returns a handle made of the place's index
 * and a version. Update has to run regularly: it notices the end of delays, starts follow-up clips
 * and frees ended sounds. Stop compares versions, so an outdated handle doesn't affect the place's
 * next sound.
 */
#include "battle/stage/sound/ServerSoundSystem.h"

#include <algorithm>
#include <limits>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerSoundSystem");

constexpr size_t kSourcesCount = 150;

}  // namespace

void ServerSoundSystem::SoundSource::Play(float delay) {
  Source.Play(delay);
  ++StartedClips;
  // A sound without delay is covered by the change that Allocate counts; a delayed one is counted
  // in Update once it becomes audible.
  IsAwaited = delay > 0;
}

bool ServerSoundSystem::SoundSource::ShouldPlayNextRandomClip() const {
  const battle::SoundEvent* soundEvent = SoundEvent.Get();
  // StartedClips already includes the clip that has just ended: with a repeat count of 3, clips
  // follow at 1 and 2 but not at 3.
  return soundEvent && soundEvent->HasNextClip(StartedClips);
}

void ServerSoundSystem::Initialize() {
  // New sources have no clip, so they count as ended and Allocate finds them free.
  _soundSources.assign(kSourcesCount, {});
  _versionCounter = 1;
}

core::Handle ServerSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat,
                                     const SoundOverrideParameters& overrideParameters,
                                     const TrackableSoundEventsPlayer* owner) {
  SoundSource* source = Allocate();
  if (!source) {
    kLog.Warn("Can't allocate new sound source for: {SoundEventName}", soundEvent.Object().Name());
    return core::Handle::Null;
  }
  *source = {.Source = EmptyAudioSource(soundEvent, overrideParameters),
             .SoundEvent = &soundEvent,
             .SoundOverrideParameters = overrideParameters,
             .Owner = owner,
             .Version = _versionCounter++};
  // The assignment above gave the place a new version, so handles to its previous sound no longer
  // match.
  source->Source.SetPosition(position);
  source->Play(delay);
  // The index is the distance from the start of the pool: the fourth place with version 9 gives
  // {3, 9}.
  return {static_cast<int32_t>(source - _soundSources.data()), source->Version};
}

core::Handle ServerSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                                     const SoundOverrideParameters& overrideParameters,
                                     const TrackableSoundEventsPlayer* owner) {
  // Starts as a placed sound, which stores the parent's current position as the fallback. A null
  // handle has no source to attach.
  const core::Handle handle = Play(soundEvent, delay, parent.Position(), parent.Rotation(), overrideParameters, owner);
  if (handle.IsValid()) _soundSources[static_cast<size_t>(handle.Index)].Source.SetParent(parent);
  return handle;
}

ServerSoundSystem::SoundSource* ServerSoundSystem::Allocate() {
  // An ended sound counts as free even before Update has reset it.
  const auto free = std::ranges::find_if(_soundSources, [](const auto& source) { return source.Source.HasEnded(); });
  SoundSource* source = free != _soundSources.end() ? &*free : FindLessImportantSoundSource();
  if (source) ResetSoundSource(*source);
  return source;
}

// Returns an old sound to be replaced, preferably one that ends soon. Loops are never replaced.
ServerSoundSystem::SoundSource* ServerSoundSystem::FindLessImportantSoundSource() {
  SoundSource* best = nullptr;
  int32_t bestVersion = std::numeric_limits<int32_t>::max();
  float bestTime = std::numeric_limits<float>::max();
  for (SoundSource& source : _soundSources) {
    const float time = source.Source.TimeToEnd();
    // A candidate must be both older and nearer its end than the best so far. From version 5 with
    // 4 seconds left, version 3 with 6 seconds is passed over, and version 2 with 1 second is
    // taken. Loops need their own check because TimeToEnd ignores looping and reaches 0 after the
    // first pass.
    if (source.Source.Loop() || time >= bestTime || source.Version >= bestVersion) continue;
    best = &source;
    bestVersion = source.Version;
    bestTime = time;
  }
  if (best) kLog.Warn("Reuse sound idx: {SourceIndex}", best - _soundSources.data());
  return best;
}

// Brings the version back to kNoneVersion and drops the clip, so old handles stop matching and the
// place is free.
void ServerSoundSystem::ResetSoundSource(SoundSource& source) {
  source = {};
  CountChange();
}

void ServerSoundSystem::Stop(core::Handle soundHandle) {
  // After Shutdown the pool is empty, and the bounds check rejects handles that are still around.
  if (!soundHandle.IsValid() || static_cast<size_t>(soundHandle.Index) >= _soundSources.size()) return;
  SoundSource& source = _soundSources[static_cast<size_t>(soundHandle.Index)];
  // A different version means the place now holds another sound, which must go on.
  if (source.Version == soundHandle.Version) ResetSoundSource(source);
}

void ServerSoundSystem::StopAll() {
  for (SoundSource& source : _soundSources) ResetSoundSource(source);
}

void ServerSoundSystem::Update() {
  for (SoundSource& source : _soundSources) {
    // Unused places also count as ended, so without this they would be reset and counted as a
    // change in each update.
    if (source.Version == kNoneVersion) continue;
    if (source.IsAwaited && source.Source.IsPlaying()) {
      source.IsAwaited = false;
      CountChange();  // the sound becomes audible now
    }
    if (!source.Source.HasEnded()) continue;
    if (source.ShouldPlayNextRandomClip()) {
      // The version stays, so the caller's handle remains valid through the whole series of clips.
      source.Source.SetClip(source.SoundEvent->GetRandomClip());
      source.Play(0);
    } else {
      ResetSoundSource(source);
    }
  }
}

void ServerSoundSystem::Visit(ISoundSystemVisitor& visitor) const {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const SoundSource& source = _soundSources[i];
    const SoundEvent* soundEvent = source.SoundEvent.Get();
    // Skips sounds still in their delay and those whose event has been destroyed. The owner passed
    // below may be null.
    if (!soundEvent || !source.Source.IsPlaying()) continue;
    visitor.VisitPlayingEvent({static_cast<int32_t>(i), source.Version}, *soundEvent, source.SoundOverrideParameters,
                              source.Owner.Get(), source.Source.Position(), source.Source.Volume(),
                              source.Source.MaxDistance());
  }
  visitor.VisitHash = _hashForVisitor;
}

}  // namespace battle
