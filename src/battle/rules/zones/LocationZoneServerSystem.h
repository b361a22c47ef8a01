#pragma once

#include <cstdint>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "meta/session/SessionEvents.h"

namespace core {
class EventManager;
}

namespace battle {

// Publishes events for quests and scripts when a player enters or leaves a Location. Several zones can make up one
// location: the player leaves it with the last of them.
class LocationZoneServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(LocationZoneServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsInLocation(int32_t locationId, engine::Entity entity) const;
  void HandleEvent(int32_t locationId, engine::Entity interactEntity, meta::LocationInteractionType interactionType);

  engine::EntityQuery _entered, _gone, _locations;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
