/*
 * Turns sound notifications from the event manager into playing sounds. The client system queues
 * them as they arrive, and its update hands those whose start tick has been reached to the
 * controller on each listener's companion. The controller looks the id up in its list and starts
 * or stops the sound through its player, remembering the handle by id. A due notification leaves
 * the queue after that one update, whether or not a controller took it.
 */
#include "battle/stage/sound/SoundEventNotifications.h"

#include <algorithm>
#include <utility>

#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/events/EventManager.h"
#include "engine/bridge/Conversion.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/SoundEventNotification.h"
#include "net/time/GameTime.h"

namespace battle {

using meta::SoundEventNotification;

void SoundEventNotificationsListenerAuthoring::Describe(
    engine::TypeBuilder<SoundEventNotificationsListenerAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
}
void SoundEventNotificationsListenerAuthoring::Convert(engine::ConvertContext& context) {
  // This tag is what the system's _listeners query looks for.
  context.Add<SoundEventNotificationsListener>();
}

// --- SoundEventNotificationsController

void SoundEventNotificationsController::SoundEventData::Describe(engine::TypeBuilder<SoundEventData>& t) {
  t.Field("SoundEventId", &SoundEventData::SoundEventId);
  t.Field("Event", &SoundEventData::Event);
}
void SoundEventNotificationsController::Describe(engine::TypeBuilder<SoundEventNotificationsController>& t) {
  t.Base<Component>();
  t.Field("_soundEventsPlayer", &SoundEventNotificationsController::_soundEventsPlayer);
  t.Field("_soundEvents", &SoundEventNotificationsController::_soundEvents);
}

void SoundEventNotificationsController::HandleSoundNotification(const SoundEventNotification& soundEventNotification,
                                                                float durationSinceStart) {
  const auto data = std::ranges::find(_soundEvents, soundEventNotification.SoundEventId, &SoundEventData::SoundEventId);
  // Play and Stop dereference the event and the player without checks, so they rely on this line.
  if (data == _soundEvents.end() || !data->Event || !_soundEventsPlayer) return;
  if (soundEventNotification.Active) {
    Play(*data, soundEventNotification, durationSinceStart);
  } else {
    Stop(*data);
  }
}

void SoundEventNotificationsController::Play(const SoundEventData& data, const SoundEventNotification& notification,
                                             float durationSinceStart) {
  const SoundEvent& soundEvent = *data.Event;
  // The first play of an id inserts an empty handle here, which the assignment below fills through
  // the reference.
  core::Handle& playing = _playingSounds[data.SoundEventId];
  // A one-shot sound starts again even if an old handle is stored. A loop starts again only after
  // Stop has reset its handle.
  if (playing.IsValid() && soundEvent.Loop()) return;
  playing = _soundEventsPlayer->Play(soundEvent, core::ToVector3(notification.Position), engine::Quat(),
                                     {.Volume = notification.Volume, .PlayFromTime = durationSinceStart});
}

void SoundEventNotificationsController::Stop(const SoundEventData& data) {
  // A one-shot sound plays to its end; a notification that is not active doesn't cut it off.
  if (!data.Event->Loop()) return;
  if (const auto playing = _playingSounds.find(data.SoundEventId); playing != _playingSounds.end())
    _soundEventsPlayer->Stop(std::exchange(playing->second, core::Handle::Null));
}

void SoundEventNotificationsController::StopAndClear() {
  // Unlike Stop, this also ends one-shot sounds. If the player is already gone, the handles are
  // just forgotten.
  if (const TrackableSoundEventsPlayer* player = _soundEventsPlayer.Get())
    for (const auto& [soundEventId, playing] : _playingSounds) player->Stop(playing);
  _playingSounds.clear();
}

// --- SoundEventNotificationsClientHandleSystem

void SoundEventNotificationsClientHandleSystem::Describe(
    engine::TypeBuilder<SoundEventNotificationsClientHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void SoundEventNotificationsClientHandleSystem::Place(engine::SystemPlace& p) {
  // OnUpdate dereferences the GlobalGameTime singleton without a check, hence the requirement.
  p.In("PresentationGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>().NeedsServices();
}

void SoundEventNotificationsClientHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
  // Without this, a second injection would subscribe twice and queue each notification twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const meta::NewNotificationsEventArgs& eventArgs) {
        // The cast shares ownership with the event's data, so a queued notification outlives the
        // event arguments.
        for (const meta::Notification& notification : eventArgs.Notifications)
          if (engine::As<SoundEventNotification>(notification.Data.get()))
            _soundNotifications.push_back(std::static_pointer_cast<const SoundEventNotification>(notification.Data));
      },
      this);
}

void SoundEventNotificationsClientHandleSystem::OnCreate() {
  _listeners = NewQuery().All<SoundEventNotificationsListener, HybridCompanionLink>();
}

void SoundEventNotificationsClientHandleSystem::OnUpdate() {
  if (_soundNotifications.empty()) return;
  // Read once, so that the same tick decides what is handled and what is erased below.
  const net::GameTime time = GetWorld().Single<net::GlobalGameTime>()->Time;
  Each(_listeners, [&](engine::Entity listener) {
    const engine::SceneObject* companion = FindCompanion(GetWorld(), listener);
    auto* controller = companion ? companion->Find<SoundEventNotificationsController>() : nullptr;
    if (!controller) return;
    // Arrival order matters: a start and a stop of one loop that fall due in the same update are
    // applied in the order they came.
    for (const auto& notification : _soundNotifications)
      if (notification->TickStarted <= time.Tick)
        controller->HandleSoundNotification(*notification, time.DurationSinceTick(notification->TickStarted));
  });
  // At tick 100, notifications for ticks 98 and 100 have been handled and go, while one for 105
  // waits. The one for 98 began partway in, by the time since its tick.
  std::erase_if(_soundNotifications, [&](const auto& notification) { return notification->TickStarted <= time.Tick; });
}

void SoundEventNotificationsClientHandleSystem::OnDestroy() {
  // The pointer is null if the system was never injected. The handler captures this system, so it
  // must not outlive it.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

}  // namespace battle
