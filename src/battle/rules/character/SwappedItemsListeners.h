#pragma once

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct UniqueId;
}  // namespace core
namespace items {
class ItemsSwapEvent;
}

// Characters keep up when items have changed places. Who makes these keeps session and events longer.
namespace battle {

class BattleSession;

// A part of a body that has come from another one works as well as its health allows. Taken to a dead body it is one
// more part cut off.
class BodyPartReplacementListener final : public engine::IStartable {
 public:
  BodyPartReplacementListener(core::EventManager& eventManager, BattleSession& battleSession)
      : _eventManager(eventManager), _battleSession(battleSession) {}
  ~BodyPartReplacementListener() override;
  void Start() override;

 private:
  void OnItemSwap(const items::ItemsSwapEvent& swap);
  void RefreshBodyParts(int32_t ownerId, const core::UniqueId& itemId, bool isDismembered);

  core::EventManager& _eventManager;
  BattleSession& _battleSession;
};

// Servers: the weapon that takes the place of the one in hand is in hand.
class EquipJustSwappedWeaponListener final : public engine::IStartable {
 public:
  EquipJustSwappedWeaponListener(core::EventManager& eventManager, BattleSession& battleSession)
      : _eventManager(eventManager), _battleSession(battleSession) {}
  ~EquipJustSwappedWeaponListener() override;
  void Start() override;

 private:
  void OnItemSwap(const items::ItemsSwapEvent& swap);
  void RefreshActiveWeapon(int32_t ownerId, const core::UniqueId& newItemId, const core::UniqueId& oldItemId);

  core::EventManager& _eventManager;
  BattleSession& _battleSession;
};

}  // namespace battle
