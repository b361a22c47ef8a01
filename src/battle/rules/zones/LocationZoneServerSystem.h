#pragma once

#include <cstdint>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "meta/session/SessionEvents.h"

namespace core {
class EventManager;
}

namespace battle {

// Publishes events for quests and scripts when a player enters or leaves a Location.
class LocationZoneServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(LocationZoneServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void HandleEvent(int32_t locationId, engine::Entity interactEntity, meta::LocationInteractionType interactionType);

  engine::EntityQuery _entered, _gone;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
