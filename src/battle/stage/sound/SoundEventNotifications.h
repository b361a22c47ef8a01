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

// Sounds of the map that scripts of the server play to players (PlaySoundEventNode.h), such as a siren. An object of
// the map with a SoundEventNotificationsListenerAuthoring and a companion gets them; a
// SoundEventNotificationsController on the companion lists those that it knows.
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

  // Seconds have passed since it began: it is joined there. One that loops isn't begun twice.
  void HandleSoundNotification(const meta::SoundEventNotification& soundEventNotification, float durationSinceStart);

  void OnDisable() override { StopAndClear(); }

 private:
  void Play(const SoundEventData& data, const meta::SoundEventNotification& notification, float durationSinceStart);
  void Stop(const SoundEventData& data);
  void StopAndClear();

  engine::Ref<TrackableSoundEventsPlayer> _soundEventsPlayer;
  std::vector<SoundEventData> _soundEvents;
  std::map<int32_t, core::Handle> _playingSounds;  // by SoundEventId: what was begun last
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
  std::vector<std::shared_ptr<const meta::SoundEventNotification>> _soundNotifications;  // as they arrived
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
