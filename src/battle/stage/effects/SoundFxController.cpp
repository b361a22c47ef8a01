/*
 * Plays and stops the sounds of an object by their index in a list, on calls from animations, on
 * death and on disabling. Each list entry has a slot in _playingSounds that keeps the handle of
 * its latest playback. Play fills the slot and ForceStop empties it, while Stop is a milder form
 * that leaves sounds that don't loop alone.
 */
#include "battle/stage/effects/SoundFxController.h"

#include <utility>

#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("SoundFxController");

}

void SoundFxController::SoundFx::Describe(engine::TypeBuilder<SoundFx>& t) {
  t.Field("Event", &SoundFx::Event);
  t.Field("AttachToOwner", &SoundFx::AttachToOwner);
  t.Field("StopOnDeath", &SoundFx::StopOnDeath);
}
void SoundFxController::Describe(engine::TypeBuilder<SoundFxController>& t) {
  t.Base<engine::Component>();
  t.Field("_soundEventsPlayer", &SoundFxController::_soundEventsPlayer);
  t.Field("_sounds", &SoundFxController::_sounds);
  t.Method("OnAnimationPlaySound", &SoundFxController::OnAnimationPlaySound);
  t.Method("OnAnimationStopSound", &SoundFxController::OnAnimationStopSound);
}

const SoundFxController::SoundFx* SoundFxController::FindSound(int32_t index) {
  // Gives each sound a slot before callers index the handles; existing handles are kept.
  _playingSounds.resize(_sounds.size());
  // A negative index becomes a huge unsigned number, so -1 fails the one comparison below as well.
  const auto i = static_cast<size_t>(index);
  if (i < _sounds.size()) return &_sounds[i];
  kLog.Error("Can't find sound with index {Index} for object {Name}", index, Object().Name());
  return nullptr;
}

void SoundFxController::Play(int32_t index) {
  const SoundFx* sound = FindSound(index);
  const SoundEvent* event = sound ? sound->Event.Get() : nullptr;
  if (!event || !IsActiveAndEnabled()) return;
  core::Handle& playing = _playingSounds[static_cast<size_t>(index)];
  // A loop that already has a handle isn't started again, or two copies would overlap. Other
  // sounds may overlap; the slot then keeps only the newest handle.
  if (playing.IsValid() && (event->Loop() || event->RandomLoop())) return;
  engine::Transform& place = GetTransform();
  // An attached sound is given the transform itself, the other just the current position and
  // rotation.
  playing = sound->AttachToOwner ? _soundEventsPlayer->Play(*event, place, {})
                                 : _soundEventsPlayer->Play(*event, place.Position(), place.Rotation(), {});
}

void SoundFxController::Stop(int32_t index) {
  const SoundFx* sound = FindSound(index);
  const SoundEvent* event = sound ? sound->Event.Get() : nullptr;
  if (event && event->Loop()) ForceStop(index);
}

void SoundFxController::ForceStop(int32_t index) {
  if (!FindSound(index)) return;
  // The slot is emptied even if the player is already gone, so a loop can be started again later.
  const core::Handle playing = std::exchange(_playingSounds[static_cast<size_t>(index)], core::Handle::Null);
  const TrackableSoundEventsPlayer* player = _soundEventsPlayer.Get();
  if (playing.IsValid() && player) player->Stop(playing);
}

void SoundFxController::StopOnDeath() {
  // Uses ForceStop because a marked sound has to end even if it doesn't loop.
  for (size_t i = 0; i < _sounds.size(); ++i)
    if (_sounds[i].StopOnDeath) ForceStop(static_cast<int32_t>(i));
}

void SoundFxController::OnDisable() {
  // Goes through Stop, so one-shot sounds aren't cut off when the object is disabled.
  for (size_t i = 0; i < _sounds.size(); ++i) Stop(static_cast<int32_t>(i));
}

}  // namespace battle
