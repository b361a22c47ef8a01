/*
 * Translates trigger zone events into ExitZoneInteractionEventArgs on the event manager, on
 * clients and servers alike. OnUpdate goes through entries first and departures second, and
 * doesn't destroy the event entities. Publish does the filtering for both, so the loops may hand
 * it any trigger zone and any entity.
 */
#include "battle/rules/zones/ExitZoneEventHandlerSystem.h"

#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/zones/ExitZones.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using meta::LocationInteractionType;

void ExitZoneEventHandlerSystem::Describe(engine::TypeBuilder<ExitZoneEventHandlerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ExitZoneEventHandlerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup")
      .After("TriggerZoneUpdateSystem")
      .On(engine::WorldKind::Client, engine::WorldKind::Server)
      .NeedsServices();
}

void ExitZoneEventHandlerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
}

void ExitZoneEventHandlerSystem::OnCreate() {
  _entered = NewQuery().All<EnterTriggerZoneEvent>();
  _gone = NewQuery().All<LeaveTriggerZoneEvent>();
}

void ExitZoneEventHandlerSystem::OnUpdate() {
  Each(_entered, [this](Entity entity) {
    const auto& event = *GetWorld().Get<EnterTriggerZoneEvent>(entity);
    if (GetWorld().Has<ExitZoneActiveTag>(event.TriggerZone))
      Publish(event.TriggerZone, event.EnteredEntity, LocationInteractionType::Enter);
  });
  // Leaving isn't checked against ExitZoneActiveTag, so a player who entered an open exit is still
  // reported as gone if it closed meanwhile. A Leave can therefore come without an Enter before
  // it.
  Each(_gone, [this](Entity entity) {
    const auto& event = *GetWorld().Get<LeaveTriggerZoneEvent>(entity);
    Publish(event.TriggerZone, event.GoneEntity, LocationInteractionType::Leave);
  });
}

void ExitZoneEventHandlerSystem::Publish(Entity exitZone, Entity character, LocationInteractionType interactionType) {
  const auto* zone = GetWorld().Get<ExitZone>(exitZone);
  const auto* player = GetWorld().Get<net::PlayerId>(character);
  // Other trigger zones and entities without a player id are dropped here.
  if (zone && player)
    _eventManager->Publish(meta::ExitZoneInteractionEventArgs(player->Value, zone->ExitZoneId, interactionType));
}

}  // namespace battle
