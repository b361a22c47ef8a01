#pragma once

#include <optional>
#include <unordered_map>

#include "battle/rules/items/DroppedItem.h"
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
// For every world that takes part in a battle, after the layouts and before it has connections.
void AddDroppedItemTemplate(engine::World& world);
// Of what the item is made in the world.
engine::Entity FindDroppedItemTemplate(engine::World& world, const items::Item& item);

// Makes the dropped items that were asked for. Some have a template of their own, which the map lists.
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

// Items that the client shows by itself, without waiting for the server, until it hears that they are gone.
class DroppedItemRequestHandlerClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemRequestHandlerClientSystem)
  static void Place(engine::SystemPlace& p);

  // The player's own character is gone, and all of them with it.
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

// Ties new dropped items to what they are, in every world, and gives them what players can reach for. On clients that
// happens when the server has told what the item is like.
class DroppedItemSpawnHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemSpawnHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct ErroredDroppedItemTag {};  // nobody knows what it is

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void InitializeItem(engine::Entity entity, BattleSession& session);
  void OnItemChanged(const core::UniqueId& itemId);

  engine::EntityQuery _newItems;
  core::EventManager* _eventManager = nullptr;
  std::unordered_map<core::UniqueId, engine::Entity> _pendingItems;  // the server was asked about
};

// Lets falling items come to rest: then players can pick them up.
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
