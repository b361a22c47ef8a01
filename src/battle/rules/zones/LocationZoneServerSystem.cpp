#include "battle/rules/zones/LocationZoneServerSystem.h"

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/TriggerZone.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using meta::LocationInteractionType;

void LocationZoneServerSystem::Describe(engine::TypeBuilder<LocationZoneServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void LocationZoneServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Server).NeedsServices();
}

void LocationZoneServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
}

void LocationZoneServerSystem::OnCreate() {
  _entered = NewQuery().All<EnterTriggerZoneEvent>();
  _gone = NewQuery().All<LeaveTriggerZoneEvent>();
}

void LocationZoneServerSystem::OnUpdate() {
  Each(_entered, [this](Entity entity) {
    const auto& event = *GetWorld().Get<EnterTriggerZoneEvent>(entity);
    HandleEvent(event.LocationId, event.EnteredEntity, LocationInteractionType::Enter);
  });
  Each(_gone, [this](Entity entity) {
    const auto& event = *GetWorld().Get<LeaveTriggerZoneEvent>(entity);
    HandleEvent(event.LocationId, event.GoneEntity, LocationInteractionType::Leave);
  });
}

void LocationZoneServerSystem::HandleEvent(int32_t locationId, Entity interactEntity,
                                           LocationInteractionType interactionType) {
  const engine::World& world = GetWorld();
  if (locationId == -1 || !world.Has<CharacterBase>(interactEntity) || world.Has<CharacterBotOwner>(interactEntity))
    return;
  _eventManager->Publish(
      meta::LocationInteractionEventArgs(world.Get<net::PlayerId>(interactEntity)->Value, locationId, interactionType));
}

}  // namespace battle
