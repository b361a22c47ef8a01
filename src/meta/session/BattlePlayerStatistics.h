#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_set>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {
class Equipment;
}

// The statistics of a player for a raid.
namespace meta {

enum class FinishedBattleResult : int32_t { Escaped = 0, Died = 1, LostSignal = 2 };
void Describe(engine::TypeBuilder<FinishedBattleResult>& t);

// Filled by the server during the raid.
class BattlePlayerStatistics {
 public:
  struct Data {
    ENGINE_RECORD(Data)
    // For items that the player has taken out, but not brought in.
    int32_t LootCollected = 0;
    int32_t LootPriceCollected = 0;
    int32_t KilledEntities = 0;
    int32_t OrdersComplete = 0;  // always 0
    float DistancePassed = 0;    // metres
    float LootWeightCollected = 0;
  };

  void SetInitialEquipment(const items::Equipment& equipment);
  // Call it when a part of an item has become an item of its own: it was brought in if the whole was.
  void AddSplitOffItem(const core::UniqueId& itemId, const core::UniqueId& sourceItemId);
  // For dead players, only items that can't be lost count.
  void SetFinalEquipment(const items::Equipment& equipment, bool isDead);
  void AddKilledPlayer(int32_t) { ++_data.KilledEntities; }
  void AddDistance(float distance) { _data.DistancePassed += distance; }

  const Data& GetRawData() const { return _data; }
  void InitializeFrom(const Data& data) { _data = data; }

 private:
  std::unordered_set<core::UniqueId> _initialItems;
  Data _data;
};

// The killer of a player, and the weapon.
struct BattleKillerInfo {
  ENGINE_RECORD(BattleKillerInfo)
  bool SelfDestruct = false;
  std::string KillerNickname;
  core::UniqueId KillerCharacterPlatformTemplateId;
  core::UniqueId KillerAuthenticatorChipTemplateId;
  core::UniqueId AssaultingItemTemplateId;
  core::UniqueId AssaultingItemId;
  core::UniqueId CartridgeTemplateId;
  float Distance = 0;
  int32_t BodyPart = 0;
  std::optional<core::LocalizedReference> KillerFirstName;  // the names are only set for bots
  std::optional<core::LocalizedReference> KillerLastName;

  std::string ToString() const;
};

}  // namespace meta
