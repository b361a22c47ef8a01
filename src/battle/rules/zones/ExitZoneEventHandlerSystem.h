#pragma once

#include <cstdint>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "meta/session/SessionEvents.h"

namespace core {
class EventManager;
}

namespace battle {

// Publishes events for quests when somebody enters an open exit, or leaves any exit.
class ExitZoneEventHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneEventHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Publish(engine::Entity exitZone, engine::Entity character, meta::LocationInteractionType interactionType);

  engine::EntityQuery _entered, _gone;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
