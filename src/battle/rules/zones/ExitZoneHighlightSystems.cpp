/*
 * Shows the player the state of exits, with marks in the world and with popups. The highlight
 * system turns ExitZoneActiveTag into enabled waypoints, zone markers and attention markers, while
 * the notification system chooses the popup text for a closed exit. Both run after
 * ExitZoneClientSystem, which sets the tags they read and creates some of the notification events.
 * They use up what they are given: ExitZoneChangedTag is removed and each notification event is
 * destroyed once handled.
 */
#include "battle/rules/zones/ExitZoneHighlightSystems.h"

#include <algorithm>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/zones/ExitZoneClientSystem.h"
#include "battle/rules/zones/Highlights.h"
#include "core/events/EventManager.h"
#include "engine/base/TextFormat.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/notifications/ShowPopupNotificationEventArgs.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

// --- Highlights

void ExitZoneHighlightUpdateSystem::Describe(engine::TypeBuilder<ExitZoneHighlightUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ExitZoneHighlightUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("ExitZoneClientSystem").On(engine::WorldKind::Client).NeedsServices();
}

void ExitZoneHighlightUpdateSystem::InjectFrom(engine::Scope& scope) {
  const auto& constants = scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  _enableExitZoneHighlight = constants.BattleSessionSettings.AlwaysHighlightActiveExitZone;
}

void ExitZoneHighlightUpdateSystem::OnCreate() {
  _waypoints = NewQuery().All<ExitZone, HighlightWaypoint>();
  _changedZones = NewQuery().All<ExitZone, ExitZoneChangedTag>();
  _disabledMarkers = NewQuery().All<ExitZone, DisabledHighlightAttentionMarker, ExitZoneActiveTag>();
  _markers = NewQuery().All<ExitZone, HighlightAttentionMarker>().None<ExitZoneActiveTag>();
}

void ExitZoneHighlightUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Waypoints are set anew in each update, unlike the zone markers below, which are touched only
  // after a change.
  Each(_waypoints,
       [&](Entity zone) { world.Get<HighlightWaypoint>(zone)->Enabled = world.Has<ExitZoneActiveTag>(zone); });
  Each(_changedZones, [&](Entity zone) {
    // Taken off even if the exit has no marker, so the query doesn't find it again until the next
    // status message.
    world.Remove<ExitZoneChangedTag>(zone);
    if (auto* marker = world.Get<HighlightZoneMarker>(zone)) UpdateExitZone(zone, *marker);
  });
  // Attention markers are swapped rather than switched: a closed exit's marker is parked in
  // DisabledHighlightAttentionMarker with its data, and comes back unchanged when the exit opens.
  // ExitZoneActiveTag decides which of the two loops an exit can match, so they can't undo each
  // other.
  Each(_disabledMarkers, [&](Entity zone) {
    world.Add(zone, HighlightAttentionMarker(world.Get<DisabledHighlightAttentionMarker>(zone)->Data));
    world.Remove<DisabledHighlightAttentionMarker>(zone);
  });
  Each(_markers, [&](Entity zone) {
    world.Add(zone, DisabledHighlightAttentionMarker{*world.Get<HighlightAttentionMarker>(zone)});
    world.Remove<HighlightAttentionMarker>(zone);
  });
}

// Chooses the exit's highlight. An open exit without a template of its own keeps the highlight that the map gave it.
void ExitZoneHighlightUpdateSystem::UpdateExitZone(Entity exitZone, HighlightZoneMarker& marker) const {
  const ExitZone& zone = *GetWorld().Get<ExitZone>(exitZone);
  const bool isActive = GetWorld().Has<ExitZoneActiveTag>(exitZone);
  const core::UniqueId& templateId =
      isActive ? zone.ActiveZoneHighlightItemTemplateId : zone.DisabledZoneHighlightItemTemplateId;
  // A closed exit without a disabled template gets no mark, even if the marker still has a
  // template of its own.
  marker.Enabled =
      _enableExitZoneHighlight && (!templateId.IsEmpty() || (isActive && !marker.HighlightTemplateId.IsEmpty()));
  if (_enableExitZoneHighlight && !templateId.IsEmpty()) marker.HighlightTemplateId = templateId;
  // An ExitZoneId of -1 becomes 0.
  marker.Number = std::max(zone.ExitZoneId, 0);  // as on signs and doors, and the same for all players
}

// --- Notifications

void ExitZoneNotificationsClientSystem::Describe(engine::TypeBuilder<ExitZoneNotificationsClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ExitZoneNotificationsClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("ExitZoneClientSystem").On(engine::WorldKind::Client).NeedsServices();
  p.Requires<net::GlobalGameTime>();
}

void ExitZoneNotificationsClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
}

void ExitZoneNotificationsClientSystem::OnCreate() {
  _entered = NewQuery().All<EnterTriggerZoneEvent>();
  _notifications = NewQuery().All<ExitZoneNotificationEvent>();
}

void ExitZoneNotificationsClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_entered, [&](Entity event) {
    const auto [zone, character, locationId] = *world.Get<EnterTriggerZoneEvent>(event);
    // Entering tells the player something only if the conditions are met but the exit is closed;
    // with unmet conditions, entering makes no event.
    if (world.Has<ExitZone>(zone) && world.Has<net::UnderPlayerControlTag>(character) &&
        !world.Has<ExitZoneActiveTag>(zone) && world.Has<ExitZoneConditionsAreMetTag>(zone))
      world.Create(ExitZoneNotificationEvent{zone});
  });
  Each(_notifications, [&](Entity event) {
    const Entity zone = world.Get<ExitZoneNotificationEvent>(event)->ExitZoneEntity;
    world.Destroy(event);
    // Looks at the exit again, because it may have opened since the event was created; the event
    // is used up either way.
    if (world.Has<ExitZone>(zone) && !world.Has<ExitZoneActiveTag>(zone)) ShowExitZoneDisabledPopupNotification(zone);
  });
}

void ExitZoneNotificationsClientSystem::ShowExitZoneDisabledPopupNotification(Entity exitZone) const {
  const engine::World& world = GetWorld();
  const LocalizationConstantsAsset& texts = *LocalizationConstantsAsset::Instance();
  if (const auto* delayed = world.Get<ExitZoneActivateByTimer>(exitZone)) {
    const auto* timer = GetWorld().Single<BattleSessionTimer>();
    const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
    // Counted from the start of the session timer, or from tick 0 without one. With a delay of 300
    // and 180 seconds gone, 120 remain and the text shows two minutes.
    const float remaining = delayed->ActivationDelay - time.DurationSinceTick(timer ? timer->StartTick : 0);
    // Once the delay has passed but the exit is still closed, the general texts below are used.
    if (remaining > 0) {
      meta::ShowPopupNotificationEventArgs eventArgs(texts.ExitZoneDisabledByTimer);
      eventArgs.Variables.Set("time", std::make_shared<engine::StringVariable>(engine::FormatDuration(
                                          engine::Duration::FromSeconds(remaining), R"(mm\:ss)")));
      return _eventManager->Publish(std::move(eventArgs));
    }
  }
  const bool conditionsAreMet = world.Has<ExitZoneConditionsAreMetTag>(exitZone);
  _eventManager->Publish(
      meta::ShowPopupNotificationEventArgs(conditionsAreMet ? texts.ExitZoneDisabled : texts.ExitZoneConditionsNotMet));
}

}  // namespace battle
