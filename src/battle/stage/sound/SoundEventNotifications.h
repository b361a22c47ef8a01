#pragma once

#include <map>
#include <vector>

#include "battle/stage/sound/SoundEvent.h"
#include "core/values/Handle.h"
#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace meta {
class SoundEventNotification;
}

// Sounds of the map, such as a siren, that the server's scripts play for players (PlaySoundEventNode.h). The sounds
// come from map objects with a SoundEventNotificationsListenerAuthoring and a companion, if the companion's
// SoundEventNotificationsController lists the sound.
namespace battle {

class TrackableSoundEventsPlayer;

struct SoundEventNotificationsListener {};

class SoundEventNotificationsListenerAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SoundEventNotificationsListenerAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

class SoundEventNotificationsController final : public engine::Component {
 public:
  ENGINE_TYPE(SoundEventNotificationsController)

  struct SoundEventData {
    ENGINE_RECORD(SoundEventData)
    int32_t SoundEventId = 0;
    engine::Ref<SoundEvent> Event;
  };

  // Starts the sound `durationSinceStart` seconds after its beginning. Ignores a looping sound that is playing already.
  void HandleSoundNotification(const meta::SoundEventNotification& soundEventNotification, float durationSinceStart);

  void OnDisable() override { StopAndClear(); }

 private:
  void Play(const SoundEventData& data, const meta::SoundEventNotification& notification, float durationSinceStart);
  void Stop(const SoundEventData& data);
  void StopAndClear();

  engine::Ref<TrackableSoundEventsPlayer> _soundEventsPlayer;
  std::vector<SoundEventData> _soundEvents;
  std::map<int32_t, core::Handle> _playingSounds;  // by SoundEventId: the sound that was started last
};

// Keeps notifications until their time has come.
class SoundEventNotificationsClientHandleSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(SoundEventNotificationsClientHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  engine::EntityQuery _listeners;
  std::vector<std::shared_ptr<const meta::SoundEventNotification>> _soundNotifications;  // in the order of arrival
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
