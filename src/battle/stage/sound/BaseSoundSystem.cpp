/*
 * Plays sound events on a fixed number of reusable slots and identifies each running sound by a
 * handle made of slot index and version. Play passes static ambient events to the ambient
 * processor; for others, Prepare takes and fills a slot and Start gives it a new version. Stop,
 * StopAll and Update put slots back into the queue of free indexes, and when that queue is empty,
 * an older sound may have to give way. Initialize has to run before anything is played, since it
 * makes the slots and the ambient processor.
 */
#include "battle/stage/sound/BaseSoundSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/config/ConfigVarManager.h"
#include "engine/audio/AudioListener.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"

namespace battle {

using engine::AudioSource;

namespace {

const engine::Logger kLog = engine::Logger::Get("BaseSoundSystem");

constexpr int32_t kMaxSoundSourceCount = 150;

core::ConfigVar* _maxSoundSourceCount;

}  // namespace

void BaseSoundSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxSoundSourceCount, {"sound.max_sound_source_count", std::to_string(kMaxSoundSourceCount),
                                                "Max number of simultaneous sound sources"});
}

void BaseSoundSystem::Initialize() {
  // The variable is null until RegisterConfigVars has run, and then the constant applies. A
  // negative setting becomes 0, which leaves no slots, so that Play returns the null handle for
  // all but static ambient events.
  const int32_t count = _maxSoundSourceCount ? std::max(_maxSoundSourceCount->IntValue(), 0) : kMaxSoundSourceCount;
  _soundSources.resize(static_cast<size_t>(count));
  for (int32_t i = 0; i < count; ++i) _freeSoundIndexes.push_back(i);
  _audioMixerController.Initialize();
  _ambientSoundProcessor.emplace(count, _audioMixerController,
                                 [this]() -> AudioSource& { return CreateAudioSource(); });
}

void BaseSoundSystem::Shutdown() {
  // The processor goes first, because it was given the mixer controller and a callback into this
  // object.
  _ambientSoundProcessor.reset();
  // Sources are destroyed one by one, since a source attached to another parent isn't below the
  // root and wouldn't go away with it.
  for (const RealSoundSource& source : _soundSources)
    if (const AudioSource* audioSource = source.Source.Get()) engine::Destroy(&audioSource->Object());
  engine::Destroy(_soundSourcesRoot.Get());
  _soundSources.clear();
  _freeSoundIndexes.clear();
  _audioMixerController.Shutdown();
}

void BaseSoundSystem::SetAudioListener(engine::AudioListener* listener) {
  _currentAudioListener = listener;
}

engine::Vec3 BaseSoundSystem::ListenerPosition() const {
  const engine::AudioListener* listener = _currentAudioListener.Get();
  // Without a listener, distances are measured from the origin.
  return listener ? listener->GetTransform().Position() : engine::Vec3();
}

// --- Sound sources, created on demand

engine::Transform& BaseSoundSystem::Root() {
  // Made on first use, and again if the object has been destroyed. It is kept across scene loads
  // so that the sources below it survive them.
  if (!_soundSourcesRoot) {
    _soundSourcesRoot = &engine::CreateObject("SoundSources");
    engine::KeepAcrossLoads(*_soundSourcesRoot);
  }
  return _soundSourcesRoot->GetTransform();
}

AudioSource& BaseSoundSystem::CreateAudioSource() {
  return engine::CreateObject("SoundSource", &Root().Object()).AddComponent<AudioSource>();
}

void BaseSoundSystem::ResetSoundSource(RealSoundSource& source, bool restoreParent) {
  if (restoreParent && source.Source) source.SetParent(Root());
  source.Clear();
  CountChange();
}

// --- Playing

core::Handle BaseSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position,
                                   engine::Quat rotation, const SoundOverrideParameters& overrideParameters,
                                   const TrackableSoundEventsPlayer* owner) {
  if (soundEvent.IsStaticAmbientSoundEvent())
    return _ambientSoundProcessor->Play(soundEvent, position, rotation, overrideParameters);
  RealSoundSource* source = Prepare(soundEvent, overrideParameters, owner);
  // This happens when no slot is free and every running sound is a loop.
  if (!source) return core::Handle::Null;
  source->SetTransform(position, rotation);
  return Start(*source, delay);
}

core::Handle BaseSoundSystem::Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                                   const SoundOverrideParameters& overrideParameters,
                                   const TrackableSoundEventsPlayer* owner) {
  if (soundEvent.IsStaticAmbientSoundEvent()) {
    kLog.Warn(
        "Static ambient sound can't be attached to transform. Playing in fixed position (soundEvent={soundEvent})",
        soundEvent.Object().Name());
    return _ambientSoundProcessor->Play(soundEvent, parent.Position(), parent.Rotation(), overrideParameters);
  }
  RealSoundSource* source = Prepare(soundEvent, overrideParameters, owner);
  if (!source) return core::Handle::Null;
  source->SetParent(parent);
  return Start(*source, delay);
}

RealSoundSource* BaseSoundSystem::Prepare(const SoundEvent& soundEvent,
                                          const SoundOverrideParameters& overrideParameters,
                                          const TrackableSoundEventsPlayer* owner) {
  const int32_t index = Allocate();
  if (index == kNoneIndex) {
    kLog.Warn("Can't allocate new sound source for: {SoundEventName}", soundEvent.Object().Name());
    return nullptr;
  }
  RealSoundSource& source = _soundSources[static_cast<size_t>(index)];
  // A slot gets its audio source on first use and keeps it for later sounds. If the source was
  // destroyed, for example together with the parent it was attached to, a new one is made here.
  if (!source.Source) source.Source = &CreateAudioSource();
  source.Owner = owner;
  source.InitializeFrom(soundEvent, _audioMixerController);
  // The overrides have to come after the values of the event, or the event would replace them.
  source.OverrideWith(overrideParameters);
  return &source;
}

// The source has to be an element of _soundSources, because its index is worked out from its
// address: the third element gives 2. Versions count upwards, so they tell old handles from new
// ones and also show which sound started earlier.
core::Handle BaseSoundSystem::Start(RealSoundSource& source, float delay) {
  source.Version = _versionCounter++;
  source.Play(delay);
  return {static_cast<int32_t>(&source - _soundSources.data()), source.Version};
}

int32_t BaseSoundSystem::Allocate() {
  int32_t index = kNoneIndex;
  if (_freeSoundIndexes.empty()) {
    index = FindLessImportantSoundSource();
  } else {
    // Indexes are taken from the front and returned at the back, so the slot that has been free
    // the longest is used first.
    index = _freeSoundIndexes.front();
    _freeSoundIndexes.pop_front();
  }
  // A slot taken from a running sound still carries that sound's state and parent, so it is reset
  // before it is filled again.
  if (index != kNoneIndex) ResetSoundSource(_soundSources[static_cast<size_t>(index)], true);
  return index;
}

// Returns the index of an old sound to be replaced, preferably of one far away. Loops are never replaced.
int32_t BaseSoundSystem::FindLessImportantSoundSource() const {
  constexpr float kDistanceEpsilon = 0.5f;
  const engine::Vec3 ears = ListenerPosition();
  int32_t best = kNoneIndex;
  int32_t bestVersion = std::numeric_limits<int32_t>::max();
  float bestDistance = std::numeric_limits<float>::lowest();
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const AudioSource* source = _soundSources[i].Source.Get();
    const SoundEvent* soundEvent = _soundSources[i].Event.Get();
    // An event with a random loop plays clip after clip, so the source alone may not show that it
    // is a loop; the event is asked as well.
    if ((source && source->IsLooping()) || (soundEvent && soundEvent->RandomLoop())) continue;
    const bool hasPlace = source && source->SpatialBlend() > 0;
    // Sounds without a place in space count as distance 0, like sounds right at the listener.
    // Other distances are halved, so the epsilon of 0.5 stands for one unit in the scene.
    const float distance = hasPlace ? engine::Distance(source->GetTransform().Position(), ears) / 2 : 0;
    // A candidate has to be older than the best so far and must not be nearer by the epsilon or
    // more. Say the best has version 10 at distance 10: version 5 at distance 2 is passed over as
    // too near, version 7 at 9.75 takes its place, and version 12 at 50 is passed over as newer.
    // The start values let the first sound that isn't a loop win.
    if (_soundSources[i].Version >= bestVersion) continue;
    if (distance <= bestDistance && std::abs(distance - bestDistance) >= kDistanceEpsilon) continue;
    best = static_cast<int32_t>(i);
    bestVersion = _soundSources[i].Version;
    bestDistance = distance;
  }
  if (best != kNoneIndex) kLog.Warn("Reuse sound idx: {SourceIndex} distance: {Distance}", best, bestDistance);
  return best;
}

void BaseSoundSystem::Stop(core::Handle soundHandle) {
  if (!soundHandle.IsValid()) return;
  // Ambient handles belong to the processor, so they have to be sorted out before the index is
  // used on _soundSources.
  if (_ambientSoundProcessor->IsAmbientSoundHandle(soundHandle)) return _ambientSoundProcessor->Stop(soundHandle);
  RealSoundSource& source = _soundSources[static_cast<size_t>(soundHandle.Index)];
  // The slot may have gone to another sound since. If slot 7 was reused and now has version 90, a
  // late Stop with index 7 and version 41 leaves the new sound alone.
  if (source.Version != soundHandle.Version) return;
  ResetSoundSource(source, false);  // the source leaves its parent, which may be about to be destroyed
  _freeSoundIndexes.push_back(soundHandle.Index);
}

void BaseSoundSystem::StopAll() {
  // Every index is added again below. Without clearing, a free slot would be in the queue twice
  // and could be given to two sounds.
  _freeSoundIndexes.clear();
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    ResetSoundSource(_soundSources[i], true);
    _freeSoundIndexes.push_back(static_cast<int32_t>(i));
  }
  _ambientSoundProcessor->DestroyAmbientSounds();
}

void BaseSoundSystem::Update() {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    RealSoundSource& source = _soundSources[i];
    // Slots without a version are free and already in the queue; adding them again in each update
    // would hand out the same slot more than once.
    if (source.Version == RealSoundSource::kNoneVersion || source.IsPlaying()) continue;
    if (source.ShouldPlayNextRandomClip()) {
      // The next clip plays in the same slot without passing through Start, so no new version is
      // given and the caller's handle still matches.
      source.PlayNextRandomClip();
    } else {
      ResetSoundSource(source, true);
      _freeSoundIndexes.push_back(static_cast<int32_t>(i));
    }
  }
  _ambientSoundProcessor->Update(ListenerPosition());
}

void BaseSoundSystem::Visit(ISoundSystemVisitor& visitor) const {
  for (size_t i = 0; i < _soundSources.size(); ++i) {
    const RealSoundSource& source = _soundSources[i];
    const SoundEvent* soundEvent = source.Event.Get();
    // Free slots and sounds that have ended are left out, and so are the ambient sounds, which the
    // processor keeps.
    if (!soundEvent || !source.IsPlaying()) continue;
    const AudioSource& audioSource = *source.Source;
    visitor.VisitPlayingEvent({static_cast<int32_t>(i), source.Version}, *soundEvent, source.OverrideParameters,
                              source.Owner.Get(), audioSource.GetTransform().Position(), audioSource.Volume(),
                              audioSource.MaxDistance());
  }
  visitor.VisitHash = _hashForVisitor;
}

}  // namespace battle
