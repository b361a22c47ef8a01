#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace items {
class Equipment;
}

namespace battle {

class BattleSession;

// For servers: lets players pick up dropped items, and removes the entities of items that players have taken.
class DroppedItemPickupServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemPickupServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void PickUp(engine::Entity entity);
  // Call it when no part of the item lies in the world any more.
  void ClearAway(const core::UniqueId& itemId);

  engine::EntityQuery _interactions;
  engine::EntityQuery _items;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// On a client's dropped item that the player has taken: it is hidden until the server confirms that.
struct PickupPredictionState {
  uint32_t Tick = 0;
};

// Hides items as soon as the player takes them. Sends requests only for items that this player alone sees, and for
// swaps with an equipped item; the server handles all other pickups by itself.
class DroppedItemPickupClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemPickupClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  static constexpr uint32_t kConfirmationTickTolerance = 10;

  void OnCreate() override;
  void OnUpdate() override;
  bool TryPickUp(engine::Entity entity, const items::Equipment& equipment);
  // Swaps the item with the one in the first or the second of the slots that fit.
  bool TrySwap(const core::UniqueId& itemId, const items::Equipment& equipment, bool second);

  engine::EntityQuery _interactions;
  engine::EntityQuery _predictions;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
