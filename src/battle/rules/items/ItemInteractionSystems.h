#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class OperationProcessor;
}

namespace battle {

class BattleSession;

// Has the player look into a container that he has chosen to search. What he has searched before is brought up to date.
class ItemInteractionClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemInteractionClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void StartInspectItemContainerOperation(engine::Entity entity);

  engine::EntityQuery _inspected;
  BattleSession* _battleSession = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
};

// Remembers what the character is busy with. The client asks for the rest.
class ItemInteractionServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemInteractionServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _inspected;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
