#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class OperationProcessor;
}

namespace battle {

class BattleSession;
class IInGameUiController;

// On a client's own character: the search that the character was about to begin has been refused, here or by the
// server. The input then ends the character's interaction, as if the player had done so.
struct SearchRefusedTag {};

// Opens the screen for a container or a body that the player has chosen; the screen searches it. Clients without
// screens begin the search here. Requests the changes of a container searched before.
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
  IInGameUiController* _inGameUiController = nullptr;  // null for clients without screens
};

// Sets the item that the character searches, as its InteractableId. The client requests the contents by itself.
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
