#pragma once

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct UniqueId;
}  // namespace core
namespace items {
class ItemsSwapEvent;
}

// Listeners that update characters when items have changed places. Session and events have to outlive them.
namespace battle {

class BattleSession;

// Updates a character's body part that another part has replaced: its status follows the health of the new item. A part
// that is put into a dead body counts as cut off.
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

// For servers: when another weapon takes the place of the weapon in hand, the character holds the new weapon.
class EquipJustSwappedWeaponListener final : public engine::IStartable {
 public:
  EquipJustSwappedWeaponListener(core::EventManager& eventManager, BattleSession& battleSession)
      : _eventManager(eventManager), _battleSession(battleSession) {}
  ~EquipJustSwappedWeaponListener() override;
  void Start() override;

 private:
  void OnItemSwap(const items::ItemsSwapEvent& swap);
  // Whether the new weapon is worn where the old one was, and the owner's hands held that one or nothing.
  bool IsTakenInstead(std::optional<int32_t> ownerId, const core::UniqueId& newItemId,
                      const core::UniqueId& oldItemId) const;

  core::EventManager& _eventManager;
  BattleSession& _battleSession;
};

}  // namespace battle
