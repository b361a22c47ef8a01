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

// Has players pick up what lies around, and clears away what they have taken, whichever way.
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
  // When nothing of the item lies in the world any more.
  void ClearAway(const core::UniqueId& itemId);

  engine::EntityQuery _interactions;
  engine::EntityQuery _pickableItems;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// On a client's item that its player has taken, as far as he sees: it is hidden until the server agrees.
struct PickupPredictionState {
  uint32_t Tick = 0;
};

// Hides what the player takes at once. Items that only he sees, and exchanges for what he wears, are asked for from
// here; the rest the server does by itself.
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
  // For the item in one of the slots that would do: the first or the second of them.
  bool TrySwap(const core::UniqueId& itemId, const items::Equipment& equipment, bool second);

  engine::EntityQuery _interactions;
  engine::EntityQuery _predictions;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
