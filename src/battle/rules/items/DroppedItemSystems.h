#pragma once

#include <optional>
#include <unordered_map>

#include "battle/rules/state/DroppedItem.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace engine {
class LayoutRegistry;
}
namespace items {
class Item;
}
namespace battle {

class BattleSession;

void RegisterDroppedItemLayouts(engine::LayoutRegistry& layouts);
// Call it for every world of a battle, after the layouts are registered and before the world has connections.
void AddDroppedItemTemplate(engine::World& world);
// The entity that is copied for the dropped item.
engine::Entity FindDroppedItemTemplate(engine::World& world, const items::Item& item);

// Makes a dropped item for each DroppedItemSpawnRequest. The map lists the items that have a template of their own.
class DroppedItemRequestHandlerServerSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemRequestHandlerServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity requestEntity, const BattleSession& session);
  void TellWhatIsGone();

  engine::EntityQuery _requests;
  engine::EntityQuery _gone;
};

// Makes the dropped items that a client shows without waiting for the server, and removes them when the server says so.
class DroppedItemRequestHandlerClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemRequestHandlerClientSystem)
  static void Place(engine::SystemPlace& p);

  // Removes all these items, since the player's own character is gone.
  void OnPlayerDespawned();

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity requestEntity, const BattleSession& session);
  void DestroyPredictedItemEntity(const core::UniqueId& itemId);

  engine::EntityQuery _requests;
  engine::EntityQuery _hiddenAndGone;
  engine::EntityQuery _notifications;
  std::unordered_map<core::UniqueId, engine::Entity> _predictedItems;
};

// Links new dropped items to their items::Item in every world. DroppedItemVisualSystem then gives them a visual and a
// body; clients wait with that until the server has sent the item.
class DroppedItemSpawnHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemSpawnHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct ErroredDroppedItemTag {};  // the item is unknown
  struct DroppedItemChangedTag {};  // the item is known or has changed: its visual and its body have to follow

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void InitializeItem(engine::Entity entity, BattleSession& session);
  void OnItemChangedHandler(const core::UniqueId& itemId);
  void OnPartsChanged(const core::UniqueId& itemId);

  engine::EntityQuery _newItems;
  core::EventManager* _eventManager = nullptr;
  std::unordered_map<core::UniqueId, engine::Entity> _pendingItems;  // items that were requested from the server
};

// Ends the fall of items that lie still, so that players can pick them up, and of those that fell out of the map.
class DroppedItemUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _fallingItems;
};

}  // namespace battle
