/*
 * Supports taking items out of a letter: one helper finds the letter's ItemsReward, one turns a
 * stored DTO into a live item, and one moves the entry from Items to RemovedItems. That move
 * lowers the letter's count of remaining rewards but keeps a record of what was taken. Copies of a
 * letter share the reward object, so they all see the change.
 */
#include "items/mailbox/ItemsReward.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

void QuestCompleteRewardOrigin::Describe(engine::TypeBuilder<QuestCompleteRewardOrigin>& t) {
  t.TypeId("QuestCompleteRewardOrigin").Implements<IRewardOrigin>();
  t.Field("QuestDataId", &QuestCompleteRewardOrigin::QuestDataId);
}

void QuestItemsOrigin::Describe(engine::TypeBuilder<QuestItemsOrigin>& t) {
  t.TypeId("QuestItemsOrigin").Implements<IRewardOrigin>();
  t.Field("QuestDataId", &QuestItemsOrigin::QuestDataId);
}

void GlobalMapMissionRewardOrigin::Describe(engine::TypeBuilder<GlobalMapMissionRewardOrigin>& t) {
  t.TypeId("GlobalMapMissionRewardOrigin").Implements<IRewardOrigin>();
  t.Field("MissionDataId", &GlobalMapMissionRewardOrigin::MissionDataId);
}

void PurchaseItemsOrigin::Describe(engine::TypeBuilder<PurchaseItemsOrigin>& t) {
  t.TypeId("PurchaseItemsOrigin").Implements<IRewardOrigin>();
  t.Field("TrackingId", &PurchaseItemsOrigin::TrackingId);
}

void MarketOrigin::Describe(engine::TypeBuilder<MarketOrigin>& t) {
  t.TypeId("MarketOrigin").Implements<IRewardOrigin>();
  // GetOriginId returns this id, so a market letter is matched by its lot and not by its trader.
  t.Field("LotId", &MarketOrigin::LotId);
  t.Field("TraderId", &MarketOrigin::TraderId);
}

void ItemsReward::Describe(engine::TypeBuilder<ItemsReward>& t) {
  t.TypeId("ItemsReward").Implements<ILetterReward>();
  t.Field("RewardOrigin", &ItemsReward::RewardOrigin);
  t.Field("Items", &ItemsReward::Items);
  t.Field("RemovedItems", &ItemsReward::RemovedItems);
}

// Looks only at taken entries: an id that is still in Items gives false, just like an unknown one.
bool ItemsReward::IsRemovedItem(const core::UniqueId& itemId) const {
  return std::ranges::any_of(RemovedItems, [&](const ItemWithContainerDto& entry) { return entry.Item.Id == itemId; });
}

namespace ItemsRewardUtils {

static const engine::Logger kLog = engine::Logger::Get("ItemsRewardUtils");

ItemsReward* TryGetItemsReward(const ItemsOperationContext& context, const core::UniqueId& letterId) {
  const Mailbox* mailbox = context.GetMailbox();
  if (!mailbox) {
    kLog.Error("Can't get mailbox");
    return nullptr;
  }
  const Letter* letter = mailbox->GetLetter(letterId);
  if (!letter) {
    kLog.Error("Mailbox does not contain letter {LetterId}", letterId);
    return nullptr;
  }
  // The mailbox and the letter are const, but the reward they point to is not, so the result can
  // be passed to RemoveItemFromRewards.
  if (auto* itemsReward = letter->GetReward<ItemsReward>()) return itemsReward;
  kLog.Error("Letter {LetterId} does not have items reward", letterId);
  return nullptr;
}

ItemPtr CreateItemFrom(const ItemWithContainerDto& itemDto, IItemsManager& itemsManager) {
  // An item that the manager already has is returned unchanged: the DTO is not applied to it and
  // no second item gets the same id.
  if (Item* item = itemsManager.Find(itemDto.Item.Id)) return item->shared_from_this();
  ItemPtr item = ItemFactory::CreateOrUpdateInstance(itemsManager, itemDto, true);
  if (item && item->IsContainer()) item->Container()->SetInspected(true);
  return item;
}

void RemoveItemFromRewards(ItemsReward& itemsReward, size_t index) {
  const auto item = itemsReward.Items.begin() + static_cast<ptrdiff_t>(index);
  // The index has to be below Items.size(). The entry is moved out before the erase shifts the
  // later ones: with A, B, C and index 1, RemovedItems gains B and Items becomes A, C, so C now
  // has index 1.
  itemsReward.RemovedItems.push_back(std::move(*item));
  itemsReward.Items.erase(item);
}

}  // namespace ItemsRewardUtils
}  // namespace items
