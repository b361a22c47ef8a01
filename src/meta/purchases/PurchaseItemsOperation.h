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

// Base class of what grants purchases.
class InAppOperation : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(InAppOperation)
  core::UniqueId TrackingId;  // of the purchase, and on every item that it makes
};

// Tells the client what a purchase has changed. Letters are fetched anew.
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

// Rewards, as a product.
class PurchaseItems final : public IPurchase {
 public:
  ENGINE_TYPE(PurchaseItems)
  std::vector<items::RewardDataPtr> Rewards;
  items::LetterDescription LetterDescription;  // of the letter that brings the items

  items::ItemOperationPtr CreateOperation(const core::UniqueId& trackingId) const override;
};

// Gives an account rewards that were paid for: all or nothing. Only the meta side runs it.
class PurchaseItemsOperation final : public InAppOperation {
 public:
  ENGINE_TYPE(PurchaseItemsOperation)
  std::vector<items::RewardDataPtr> Rewards;
  items::LetterDescription LetterDescription;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  // Gives a PurchaseAcknowledgedOperation.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // The rewards by kind.
  struct Splitted {
    std::vector<items::CounterRewardData::Counter> CounterRewards;
    std::vector<const items::ItemsRewardData*> ItemRewards;
    std::vector<const items::InventoryPagesRewardData*> InventoryPagesRewards;
    const items::SafeStashRewardData* StashReward = nullptr;
  };

  std::optional<Splitted> SplitRewards() const;
  // Null when it was refused. The old one's items move into it.
  items::ItemPtr TryApplySafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                                   const items::SafeStashRewardData& reward, core::RevertStack& revertChanges) const;
  static bool ReplaceSafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                               const items::ItemPtr& oldStash, items::Item& newStash, int32_t slotIndex,
                               core::RevertStack& revertChanges);
  static bool MoveItems(items::ItemsOperationContext& context, items::IItemsContainer& from, items::IItemsContainer& to,
                        core::RevertStack& revertChanges);
  // Nothing when it was refused, else those that changed.
  static std::optional<std::vector<items::CounterRewardData::Counter>> TryApplyCounters(
      AccountContext& accountContext, const std::vector<items::CounterRewardData::Counter>& rewards,
      core::RevertStack& revertChanges);
  void SendRewardsToMailbox(AccountContext& accountContext,
                            const std::vector<const items::ItemsRewardData*>& itemRewards) const;
  items::ItemOperationPtr OperationFailed(core::RevertStack* revertChanges) const;
};

}  // namespace meta
