#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/Item.h"

namespace items {

class IItemsManager;
class ItemsOperationContext;

// The reason why items were sent in a letter.
class IRewardOrigin {
 public:
  ENGINE_INTERFACE(IRewardOrigin)
  virtual core::UniqueId GetOriginId() const = 0;
};

class QuestCompleteRewardOrigin final : public IRewardOrigin {
 public:
  ENGINE_TYPE(QuestCompleteRewardOrigin)
  core::UniqueId QuestDataId;

  core::UniqueId GetOriginId() const override { return QuestDataId; }
};

// Items that a quest took from the player and now returns.
class QuestItemsOrigin final : public IRewardOrigin {
 public:
  ENGINE_TYPE(QuestItemsOrigin)
  core::UniqueId QuestDataId;

  core::UniqueId GetOriginId() const override { return QuestDataId; }
};

class GlobalMapMissionRewardOrigin final : public IRewardOrigin {
 public:
  ENGINE_TYPE(GlobalMapMissionRewardOrigin)
  core::UniqueId MissionDataId;

  core::UniqueId GetOriginId() const override { return MissionDataId; }
};

class PurchaseItemsOrigin final : public IRewardOrigin {
 public:
  ENGINE_TYPE(PurchaseItemsOrigin)
  core::UniqueId TrackingId;

  core::UniqueId GetOriginId() const override { return TrackingId; }
};

class MarketOrigin final : public IRewardOrigin {
 public:
  ENGINE_TYPE(MarketOrigin)
  core::UniqueId LotId;
  core::UniqueId TraderId;

  core::UniqueId GetOriginId() const override { return LotId; }
};

// The items in a letter. They are stored as DTOs: taking an item makes a new one.
class ItemsReward final : public ILetterReward {
 public:
  ENGINE_TYPE(ItemsReward)
  std::shared_ptr<const IRewardOrigin> RewardOrigin;  // null for gifts after a death and others
  std::vector<ItemWithContainerDto> Items;
  std::vector<ItemWithContainerDto> RemovedItems;  // the items that were taken, in the order of taking

  bool HasRewards() const override { return !Items.empty(); }
  int32_t GetCount() const override { return static_cast<int32_t>(Items.size()); }
  bool IsRemovedItem(const core::UniqueId& itemId) const;
};

namespace ItemsRewardUtils {

// The items of that letter in the context's mailbox. Null, with an error in the log, without such a letter.
ItemsReward* TryGetItemsReward(const ItemsOperationContext& context, const core::UniqueId& letterId);
// The manager's item with that id, or a new one, with its content, which nobody has to search. Null, with an error in
// the log, when the item can't be made.
ItemPtr CreateItemFrom(const ItemWithContainerDto& itemDto, IItemsManager& itemsManager);
// Marks the item at that index as taken.
void RemoveItemFromRewards(ItemsReward& itemsReward, size_t index);

}  // namespace ItemsRewardUtils
}  // namespace items
