#pragma once

#include "battle/rules/damage/Health.h"
#include "engine/scope/EntryPoints.h"
#include "items/damage/IHealthDataProvider.h"

namespace core {
class EventManager;
}
namespace items {
class Item;
class ItemChangedEventArgs;
class RepairBodyPartEventArgs;
}  // namespace items

namespace battle {

class BattleSession;

// The health of a player's character in a session, for screens and rules about items. All values are 0 or empty while
// the player has no character.
class CharacterHealthDataProvider final : public items::IHealthDataProvider {
 public:
  CharacterHealthDataProvider(const BattleSession& battleSession, int32_t playerId)
      : _battleSession(battleSession), _playerId(playerId) {}

  engine::OrderedMap<int32_t, core::UniqueId> GetBodyPartsItemsIds() const override;
  float GetHealth() const override;
  float GetMaxHealth() const override;
  bool IsFullHealth() const override;
  void SetBodyPartState(int32_t bodyPartId, const items::BodyPartState& state) override;
  std::optional<items::BodyPartState> TryGetBodyPartState(int32_t bodyPartId) const override;
  std::optional<items::BodyPartState> CanRepairBodyPart(int32_t bodyPartId) const override;
  // Both throw: repairs in a raid take time, so operations do them.
  bool ApplyRepair(const items::RepairScheduler& repairScheduler, const items::RepairStrategy& strategy) override;
  bool ApplyRepairTask(const items::RepairTask& task, const core::UniqueId& bodyPartItemId) override;

 private:
  BodyPartsList* Parts() const;
  const items::Item* FindItem(const BodyPart& part) const;

  const BattleSession& _battleSession;
  const int32_t _playerId;
};

// For servers: applies repairs that operations do on body part items to the character's body parts.
class BodyPartsRepairManager final : public engine::IStartable {
 public:
  // Both arguments have to outlive the manager.
  BodyPartsRepairManager(const BattleSession& battleSession, core::EventManager& eventManager)
      : _battleSession(battleSession), _eventManager(eventManager) {}
  ~BodyPartsRepairManager() override;
  void Start() override;

 private:
  void OnRepairBodyPart(const items::RepairBodyPartEventArgs& eventArgs);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
};

// For servers: applies repairs that operations do on armor items to the character's armor.
class ArmorRepairManager final : public engine::IStartable {
 public:
  ArmorRepairManager(const BattleSession& battleSession, core::EventManager& eventManager)
      : _battleSession(battleSession), _eventManager(eventManager) {}
  ~ArmorRepairManager() override;
  void Start() override;

 private:
  void OnItemConditionChanged(const core::UniqueId& itemId);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
};

}  // namespace battle
