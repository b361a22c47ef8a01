#pragma once

#include <optional>
#include <string>
#include <vector>

#include "items/data/LetterDescription.h"
#include "items/data/RewardData.h"
#include "items/dto/ItemDto.h"
#include "meta/purchases/InAppPurchaseComponent.h"

namespace core {
class RevertStack;
}
namespace items {
struct LetterToSendDescription;
}

namespace meta {

class AccountContext;

// The base of operations that grant purchases.
class InAppOperation : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(InAppOperation)
  core::UniqueId TrackingId;  // the purchase's id, also on all items that it creates
};

// Tells the client the changes by a purchase. The client requests new letters separately.
class PurchaseAcknowledgedOperation final : public InAppOperation {
 public:
  ENGINE_TYPE(PurchaseAcknowledgedOperation)
  std::vector<core::UniqueId> InventoryPagesTemplates;
  std::optional<items::ItemWithContainerDto> NewSafeStash;
  std::optional<std::vector<items::CounterRewardData::Counter>> CountersValues;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return Failed();
  }

 private:
  bool TryApplyNewSafeStash(items::ItemsOperationContext& context, AccountContext* accountContext) const;
};

// A product that consists of rewards.
class PurchaseItems final : public IPurchase {
 public:
  ENGINE_TYPE(PurchaseItems)
  std::vector<items::RewardDataPtr> Rewards;
  items::LetterDescription LetterDescription;  // of the letter that contains the items

  items::ItemOperationPtr CreateOperation(const core::UniqueId& trackingId) const override;
};

// Grants paid rewards to an account: all of them or none. Only the meta server runs it.
class PurchaseItemsOperation final : public InAppOperation {
 public:
  ENGINE_TYPE(PurchaseItemsOperation)
  std::vector<items::RewardDataPtr> Rewards;
  items::LetterDescription LetterDescription;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  // Returns a PurchaseAcknowledgedOperation.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // The rewards, sorted by their kinds.
  struct Splitted {
    std::vector<items::CounterRewardData::Counter> CounterRewards;
    std::vector<const items::ItemsRewardData*> ItemRewards;
    std::vector<const items::InventoryPagesRewardData*> InventoryPagesRewards;
    const items::SafeStashRewardData* StashReward = nullptr;
  };

  std::optional<Splitted> SplitRewards() const;
  // Null when it was refused. Moves the items of the old safe stash into the new one.
  items::ItemPtr TryApplySafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                                   const items::SafeStashRewardData& reward, core::RevertStack& revertChanges) const;
  static bool ReplaceSafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                               const items::ItemPtr& oldStash, items::Item& newStash, int32_t slotIndex,
                               core::RevertStack& revertChanges);
  static bool MoveItems(items::ItemsOperationContext& context, items::IItemsContainer& from, items::IItemsContainer& to,
                        core::RevertStack& revertChanges);
  // Returns the changed counters; nothing when the rewards were refused.
  static std::optional<std::vector<items::CounterRewardData::Counter>> TryApplyCounters(
      AccountContext& accountContext, const std::vector<items::CounterRewardData::Counter>& rewards,
      core::RevertStack& revertChanges);
  void SendRewardsToMailbox(AccountContext& accountContext,
                            const std::vector<const items::ItemsRewardData*>& itemRewards) const;
  items::ItemOperationPtr OperationFailed(core::RevertStack* revertChanges) const;
};

}  // namespace meta
