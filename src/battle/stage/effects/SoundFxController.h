#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/sound/SoundEvent.h"
#include "core/values/Handle.h"

namespace battle {

class TrackableSoundEventsPlayer;

// Plays sounds of its object by their index. Logs an error for unknown indexes.
class SoundFxController final : public engine::Component {
 public:
  ENGINE_TYPE(SoundFxController)

  // Does nothing for a loop that was started already, or while the component is disabled.
  void Play(int32_t index);
  // Only stops loops: all others end by themselves.
  void Stop(int32_t index);
  void ForceStop(int32_t index);
  void StopOnDeath();

  // For the events of clips.
  void OnAnimationPlaySound(int32_t index) { Play(index); }
  void OnAnimationStopSound(int32_t index) { Stop(index); }

  void OnDisable() override;

 private:
  struct SoundFx {
    ENGINE_RECORD(SoundFx)
    engine::Ref<const SoundEvent> Event;
    bool AttachToOwner = false;  // the sound follows the object
    bool StopOnDeath = false;
  };

  // Null, with an error in the log, for an unknown index.
  const SoundFx* FindSound(int32_t index);

  engine::Ref<const TrackableSoundEventsPlayer> _soundEventsPlayer;
  std::vector<SoundFx> _sounds;
  std::vector<core::Handle> _playingSounds;  // the newest of each sound
};

}  // namespace battle
