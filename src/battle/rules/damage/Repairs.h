#pragma once

#include "battle/rules/damage/Health.h"
#include "engine/scope/EntryPoints.h"
#include "items/damage/IHealthDataProvider.h"

namespace core {
class EventManager;
}
namespace items {
class ItemChangedEventArgs;
class RepairBodyPartEventArgs;
}  // namespace items

namespace battle {

class BattleSession;

// The health of a player's character in a session, as screens and rules about items see it. Everything is 0 or nothing
// while there is no character.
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
  // Repairs take their time here: both throw.
  bool ApplyRepair(const items::RepairScheduler& repairScheduler, const items::RepairStrategy& strategy) override;
  bool ApplyRepairTask(const items::RepairTask& task, const core::UniqueId& bodyPartItemId) override;

 private:
  BodyPartsList* Parts() const;

  const BattleSession& _battleSession;
  const int32_t _playerId;
};

// Servers: what operations repair of a body is whole again in the world.
class BodyPartsRepairManager final : public engine::IStartable {
 public:
  // Both have to outlive it.
  BodyPartsRepairManager(const BattleSession& battleSession, core::EventManager& eventManager)
      : _battleSession(battleSession), _eventManager(eventManager) {}
  ~BodyPartsRepairManager() override;
  void Start() override;

 private:
  void OnRepairBodyPart(const items::RepairBodyPartEventArgs& eventArgs);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
};

// The same for armor.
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
