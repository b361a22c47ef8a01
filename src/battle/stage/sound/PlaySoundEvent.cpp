/*
 * Plays a chosen sound event through the component's sound system and remembers the handle and
 * index of the last one. OnStart and OnEnable trigger the sound automatically if configured, and
 * OnDisable uses the remembered pair to stop it if it loops.
 */
#include "battle/stage/sound/PlaySoundEvent.h"

#include <utility>

#include "battle/stage/sound/SoundEvent.h"
#include "engine/log/Log.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("PlaySoundEvent");

}

void PlaySoundEvent::Describe(engine::TypeBuilder<PlaySoundEvent>& t) {
  t.Base<engine::Component>();
  t.Field("_soundEvents", &PlaySoundEvent::_soundEvents);
  t.Field("_playOnEnable", &PlaySoundEvent::_playOnEnable);
  t.Field("_attachToOwner", &PlaySoundEvent::_attachToOwner);
  t.Field("_overrideMaxDistance", &PlaySoundEvent::_overrideMaxDistance);
  t.Field("_maxDistanceOverride", &PlaySoundEvent::_maxDistanceOverride);
  t.Field("_overrideMinDistance", &PlaySoundEvent::_overrideMinDistance);
  t.Field("_minDistanceOverride", &PlaySoundEvent::_minDistanceOverride);
  t.Method("Play", &PlaySoundEvent::Play);
}

ISoundSystem& PlaySoundEvent::TrackableSoundSystem() const {
  return SoundSystem::Of(_soundSystem);
}

// Bad input is logged and plays nothing, leaving the handle and index of the previous sound as
// they were. With three events, indexes 0 to 2 are accepted.
void PlaySoundEvent::Play(int32_t eventIndex) {
  if (_soundEvents.empty()) return kLog.Error("Sound events are not defined (possibly not configured)");
  if (eventIndex < 0 || static_cast<size_t>(eventIndex) >= _soundEvents.size())
    return kLog.Error(
        "Event index sould be inside bounds (eventIndex={eventIndex}, soundEvents.Length={_soundEvents.Length})",
        eventIndex, _soundEvents.size());
  const SoundEvent* soundEvent = _soundEvents[static_cast<size_t>(eventIndex)].Get();
  if (!soundEvent) return kLog.Error("Sound event is missing (eventIndex={eventIndex})", eventIndex);
  // Stored together with the handle, so that OnDisable can find the event that the sound came
  // from.
  _eventIndex = eventIndex;
  SoundOverrideParameters parameters;
  // An optional left unset means no override, whereas a plain 0 would count as one.
  if (_overrideMaxDistance) parameters.MaxDistance = _maxDistanceOverride;
  if (_overrideMinDistance) parameters.MinDistance = _minDistanceOverride;
  engine::Transform& place = GetTransform();
  // An attached sound gets the transform itself; otherwise the pose is read once, now, and later
  // movement has no effect.
  _soundHandle = _attachToOwner
                     ? TrackableSoundSystem().Play(*soundEvent, place, parameters)
                     : TrackableSoundSystem().Play(*soundEvent, place.Position(), place.Rotation(), parameters);
}

void PlaySoundEvent::OnStart() {
  _started = true;
  if (_playOnEnable) Play();
}

void PlaySoundEvent::OnEnable() {
  // Does nothing before OnStart, which plays the sound itself; without the flag, an enable
  // followed by the start would play it twice.
  if (_started && _playOnEnable) Play();
}

void PlaySoundEvent::OnDisable() {
  // Guards the lookup below too: a valid handle comes from Play, which has checked the index,
  // while before that the list may be empty.
  if (!_soundHandle.IsValid()) return;
  const SoundEvent* soundEvent = _soundEvents[static_cast<size_t>(_eventIndex)].Get();
  // Clears the handle as it is passed on, so a second disable doesn't stop the sound again. A
  // sound that doesn't loop plays on.
  if (soundEvent && soundEvent->Loop()) TrackableSoundSystem().Stop(std::exchange(_soundHandle, core::Handle::Null));
}

}  // namespace battle
