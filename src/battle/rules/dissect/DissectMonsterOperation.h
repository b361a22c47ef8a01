#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/components/IProcessResult.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {
class Equipment;
}

namespace battle {

// Turns a dead monster into loot, body parts included. Most body parts are destroyed; chance decides how many are still
// of use.
class DissectMonsterOperation final : public items::AbstractServerOnlyItemOperation {
 public:
  ENGINE_TYPE(DissectMonsterOperation)
  struct DropChance {
    ENGINE_RECORD(DropChance)
    int32_t BodyPartsCount = 0;  // the body parts that are still of use
    float Chance = 0;            // relative to the other chances
  };
  struct Settings {
    std::vector<DropChance> DropChances;
    core::UniqueId ItemsPresetId;
    bool IsDynamic = false;           // the items fall to the ground
    std::optional<float> SpawnDelay;  // seconds between two items; nothing: the usual delay
  };

  DissectMonsterOperation() = default;
  DissectMonsterOperation(const core::UniqueId& itemId, int32_t playerId, Settings settings)
      : _itemId(itemId), _playerId(playerId), _settings(std::move(settings)) {}

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  using Items = std::vector<items::ItemPtr>;
  bool Execute(items::ItemsOperationContext& context);
  std::optional<Items> GenerateItems(items::ItemsOperationContext& context) const;
  // Decides which of the body parts are still of use, and puts all of them before the rest of the loot.
  static void AddBodyParts(Items bodyParts, int32_t usableCount, items::Equipment& monster, Items& loot);
  // Removes the monster's own body part; what hangs on it becomes loot.
  static void RemoveBodyPart(const items::Item& generated, items::Equipment& monster, Items& loot);
  void Spawn(const Items& loot, items::ItemsOperationContext& context) const;

  core::UniqueId _itemId;  // the monster
  int32_t _playerId = -1;  // who dissects it
  Settings _settings;
};

class MonsterDissectResult final : public items::IProcessResult {
 public:
  ENGINE_TYPE(MonsterDissectResult)
  std::shared_ptr<items::AbstractItemOperation> CreateItemOperation(items::ItemsOperationContext& context,
                                                                    int32_t playerId,
                                                                    const items::Item* targetItem) const override;
  bool DismembersBody() const override { return true; }

 private:
  core::UniqueId ItemsPresetId;
  std::vector<DissectMonsterOperation::DropChance> DropChances;
  bool IsDynamic = false;
  bool CustomizeSpawnDelay = false;
  float SpawnDelay = 0;  // seconds
};

}  // namespace battle
