/*
 * Forwards plays and stops to the sound system of the component's world and names this component
 * as the owner of the sounds. Through the owner, a visitor such as SoundEventsOwner can tell whose
 * sound it hears and skip the listener's own. The overloads without a delay go through those with
 * one, so the owner is passed in just two places.
 */
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void TrackableSoundEventsPlayer::Describe(engine::TypeBuilder<TrackableSoundEventsPlayer>& t) {
  t.Base<engine::Component>();
}

ISoundSystem& TrackableSoundEventsPlayer::TrackableSoundSystem() const {
  // Looked up on each call, not cached, because the world's system can end before this component
  // does.
  return SoundSystem::Of(_soundSystem);
}

core::Handle TrackableSoundEventsPlayer::Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position,
                                              engine::Quat rotation,
                                              const SoundOverrideParameters& overrideParameters) const {
  return TrackableSoundSystem().Play(soundEvent, delay, position, rotation, overrideParameters, this);
}
core::Handle TrackableSoundEventsPlayer::Play(const SoundEvent& soundEvent, engine::Vec3 position,
                                              engine::Quat rotation,
                                              const SoundOverrideParameters& overrideParameters) const {
  // A delay of 0 starts the sound at once.
  return Play(soundEvent, 0, position, rotation, overrideParameters);
}
core::Handle TrackableSoundEventsPlayer::Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                                              const SoundOverrideParameters& overrideParameters) const {
  return TrackableSoundSystem().Play(soundEvent, delay, parent, overrideParameters, this);
}
core::Handle TrackableSoundEventsPlayer::Play(const SoundEvent& soundEvent, engine::Transform& parent,
                                              const SoundOverrideParameters& overrideParameters) const {
  return Play(soundEvent, 0, parent, overrideParameters);
}

void TrackableSoundEventsPlayer::Stop(core::Handle soundHandle) const {
  // The handle has a meaning only in the system that issued it, so Stop looks the system up the
  // same way as Play.
  TrackableSoundSystem().Stop(soundHandle);
}

}  // namespace battle
