#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core
namespace items {
class Item;
}

namespace battle {

class BattleSession;
class IInGameUiController;

// On a client's own character: the search that the character was about to begin has been refused, here or by the
// server. The input then ends the character's interaction, as if the player had done so.
struct SearchRefusedTag {};

// Opens the screen for a container or a body that the player has chosen, or that was just cut open; the screen searches
// it. Clients without screens begin the search here. Requests the changes of a container searched before.
class ItemInteractionClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemInteractionClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void StartInspectItemContainerOperation(const core::UniqueId& itemId, engine::Entity character);
  void OnItemChanged(const core::UniqueId& itemId);

  engine::EntityQuery _inspected;
  BattleSession* _battleSession = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
  core::EventManager* _eventManager = nullptr;
  IInGameUiController* _inGameUiController = nullptr;  // null for clients without screens
};

// Has players use items in the world: takes the item that has to be placed, counts the use, and executes the result, at
// once or after the item's process. A refused use takes nothing from the player. An item that has to be held is checked
// at the start and again at the end, and takes everything at the end.
//
// For the other actions, sets the item as the character's InteractableId; the client requests the operation by itself.
class ItemInteractionServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                          public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemInteractionServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void HandleAction(engine::Entity entity);

  bool IsInteractionPossible(engine::Entity entity, int32_t playerId) const;
  void Use(engine::Entity entity, int32_t playerId, bool isCountable);
  bool TryPlaceItemIfRequired(const items::Item& item, int32_t playerId) const;
  // Executes the result, or starts the process for it. False when there is no result.
  bool OnItemInteractionComplete(items::Item& item, int32_t playerId) const;
  void IncreaseInteractionCount(engine::Entity entity, items::Item& item);

  engine::EntityQuery _searchedOrDissected, _used, _held, _performedEvents;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
