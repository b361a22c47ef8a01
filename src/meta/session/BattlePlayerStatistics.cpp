/*
 * Works out what a player gained in a raid by comparing the items held at the end with the ids of
 * those brought in. SetInitialEquipment stores these ids in _initialItems, AddSplitOffItem extends
 * the set during the raid, and SetFinalEquipment adds each item outside the set to the totals in
 * _data. The initial set must therefore be complete before the final equipment is evaluated, or
 * the player's own items count as loot. The Describe functions register the types' fields and
 * values under names and keys.
 */
#include "meta/session/BattlePlayerStatistics.h"

#include <algorithm>
#include <vector>

#include "engine/base/TextFormat.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/resources/ShoppingUtils.h"

namespace meta {

void Describe(engine::TypeBuilder<FinishedBattleResult>& t) {
  t.Value("Escaped", FinishedBattleResult::Escaped);
  t.Value("Died", FinishedBattleResult::Died);
  t.Value("LostSignal", FinishedBattleResult::LostSignal);
}

void BattlePlayerStatistics::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("LootCollected", &Data::LootCollected).Key(0);
  t.Field("LootPriceCollected", &Data::LootPriceCollected).Key(1);
  t.Field("KilledEntities", &Data::KilledEntities).Key(2);
  t.Field("OrdersComplete", &Data::OrdersComplete).Key(3);
  t.Field("DistancePassed", &Data::DistancePassed).Key(4);
  t.Field("LootWeightCollected", &Data::LootWeightCollected).Key(5);
}

void BattlePlayerStatistics::SetInitialEquipment(const items::Equipment& equipment) {
  std::vector<items::Item*> items;
  equipment.GatherItems(items, true);
  // Makes a repeated call replace the set instead of merging two loadouts. The totals in _data are
  // left as they are.
  _initialItems.clear();
  for (const items::Item* item : items) _initialItems.insert(item->Id());
}

void BattlePlayerStatistics::AddSplitOffItem(const core::UniqueId& itemId, const core::UniqueId& sourceItemId) {
  // If 20 rounds are split from a stack that was brought in, their new id joins the set and they
  // aren't loot. Splitting a looted stack adds nothing, so both parts count.
  if (_initialItems.contains(sourceItemId)) _initialItems.insert(itemId);
}

void BattlePlayerStatistics::SetFinalEquipment(const items::Equipment& equipment, bool isDead) {
  std::vector<items::Item*> items;
  if (isDead) {
    // The item in the slot isn't counted itself, only what its container holds. Empty slots and
    // items that aren't containers are skipped.
    for (const items::EquipmentSlotType slotType : equipment.Settings().UnlosableItemSlots)
      if (const items::Item* item = equipment.GetItemFromSlot(slotType); item && item->IsContainer())
        for (items::Item& inside : item->Container()->GetItems(false)) items.push_back(&inside);
  } else {
    equipment.GatherItems(items, true);
  }
  for (const items::Item* item : items) {
    if (_initialItems.contains(item->Id())) continue;
    // Counts items, not units: a stack of 30 adds 1. The totals are added to and never reset here,
    // so a second call would count the same loot twice.
    ++_data.LootCollected;
    // Contents of containers are in the list as items of their own, except for dead players.
    _data.LootWeightCollected +=
        isDead ? items::ItemUtils::CalculateWeight(*item) : items::ItemUtils::CalculateItemSelfWeight(*item);
    // The price of a weapon includes its parts. That of a commodity is for one unit.
    const items::Item* whole = item->Parent();
    // A looted part on a looted weapon adds no price, as the weapon's price covers it. On a weapon
    // that was brought in, the weapon itself is skipped above, so the part must be priced
    // separately.
    const bool isPaidFor = whole && items::GetSlots(*whole) && !_initialItems.contains(whole->Id());
    if (const auto* commodity = isPaidFor ? nullptr : item->GetComponent<items::CommodityComponent>()) {
      // A count of 0 is priced as one unit. The loop then sums the amounts of all resources in the
      // price, whatever their kind: 5 of one and 2 of another, for 3 units, add 15 + 6 = 21.
      const items::PriceDto worth = items::ShoppingUtils::Multiply(commodity->Price, std::max(commodity->Count, 1));
      for (const items::ItemAsResource& price : worth.Items) _data.LootPriceCollected += price.Count;
    }
  }
}

void BattleKillerInfo::Describe(engine::TypeBuilder<BattleKillerInfo>& t) {
  t.Field("SelfDestruct", &BattleKillerInfo::SelfDestruct).Key(0);
  t.Field("KillerNickname", &BattleKillerInfo::KillerNickname).Key(1);
  t.Field("KillerCharacterPlatformTemplateId", &BattleKillerInfo::KillerCharacterPlatformTemplateId).Key(2);
  t.Field("KillerAuthenticatorChipTemplateId", &BattleKillerInfo::KillerAuthenticatorChipTemplateId).Key(3);
  t.Field("AssaultingItemTemplateId", &BattleKillerInfo::AssaultingItemTemplateId).Key(4);
  t.Field("AssaultingItemId", &BattleKillerInfo::AssaultingItemId).Key(5);
  t.Field("CartridgeTemplateId", &BattleKillerInfo::CartridgeTemplateId).Key(6);
  t.Field("Distance", &BattleKillerInfo::Distance).Key(7);
  t.Field("BodyPart", &BattleKillerInfo::BodyPart).Key(8);
  t.Field("KillerFirstName", &BattleKillerInfo::KillerFirstName).Key(9);
  t.Field("KillerLastName", &BattleKillerInfo::KillerLastName).Key(10);
}

std::string BattleKillerInfo::ToString() const {
  // The arguments fill placeholders 0 to 8 by position, so a new value needs both at the same
  // place. KillerFirstName and KillerLastName are left out of the text.
  return engine::Format(
      "(selfDestruct={0};killerNickname={1};killerCharacterPlatformTemplateId={2};"
      "killerAuthenticatorChipTemplateId={3};assaultingItemTemplateId={4};assaultingItemId={5};cartridgeTemplateId={6};"
      "distance={7};bodyPart={8})",
      SelfDestruct, KillerNickname, KillerCharacterPlatformTemplateId.ToString(),
      KillerAuthenticatorChipTemplateId.ToString(), AssaultingItemTemplateId.ToString(), AssaultingItemId.ToString(),
      CartridgeTemplateId.ToString(), Distance, BodyPart);
}

}  // namespace meta
