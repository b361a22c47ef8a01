/*
 * Grants a product's rewards on the meta server and repeats the result on the client.
 * PurchaseItems makes a PurchaseItemsOperation, which sorts the rewards, applies the safe stash
 * and the counters, announces inventory pages, mails the items and answers with a
 * PurchaseAcknowledgedOperation for the client to execute. The stash and counter steps can refuse,
 * so they run first and push their undo steps onto one RevertStack, which OperationFailed reverts.
 * Pages and mail push no undo, so a step that can fail must not be placed after them.
 */
#include "meta/purchases/PurchaseItemsOperation.h"

#include <algorithm>
#include <iterator>

#include "core/data/LoadableRepositoryManager.h"
#include "core/utils/RevertStack.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/OriginComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/spawn/ItemPresets.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/shelter/InventoryManagerUtils.h"

namespace meta {

using items::CounterRewardData;
using items::Equipment;
using items::EquipmentSlotType;
using items::IItemsContainer;
using items::Item;
using items::ItemPtr;

static const engine::Logger kLog = engine::Logger::Get("PurchaseItemsOperation");

// Both concrete operations name this type as their base, so TrackingId is described here and not
// again in theirs.
void InAppOperation::Describe(engine::TypeBuilder<InAppOperation>& t) {
  t.TypeId("InAppOperation").Base<AbstractItemOperation>();
  t.Field("TrackingId", &InAppOperation::TrackingId);
}
void PurchaseAcknowledgedOperation::Describe(engine::TypeBuilder<PurchaseAcknowledgedOperation>& t) {
  t.TypeId("PurchaseAcknowledgedOperation").Base<InAppOperation>();
  t.Field("InventoryPagesTemplates", &PurchaseAcknowledgedOperation::InventoryPagesTemplates);
  t.Field("NewSafeStash", &PurchaseAcknowledgedOperation::NewSafeStash);
  t.Field("CountersValues", &PurchaseAcknowledgedOperation::CountersValues);
}
void PurchaseItems::Describe(engine::TypeBuilder<PurchaseItems>& t) {
  t.TypeId("PurchaseItems").Implements<IPurchase>();
  t.Field("Rewards", &PurchaseItems::Rewards);
  t.Field("LetterDescription", &PurchaseItems::LetterDescription);
}
void PurchaseItemsOperation::Describe(engine::TypeBuilder<PurchaseItemsOperation>& t) {
  t.TypeId("PurchaseItemsOperation").Base<InAppOperation>();
  t.Field("Rewards", &PurchaseItemsOperation::Rewards);
  t.Field("LetterDescription", &PurchaseItemsOperation::LetterDescription);
}

// Copies the product's data, so the operation doesn't refer back to the PurchaseItems object.
// Copying the list copies pointers, though: the reward objects themselves stay shared with the
// product.
items::ItemOperationPtr PurchaseItems::CreateOperation(const core::UniqueId& trackingId) const {
  auto operation = std::make_shared<PurchaseItemsOperation>();
  operation->TrackingId = trackingId;
  operation->Rewards = Rewards;
  operation->LetterDescription = LetterDescription;
  return operation;
}

// --- On the meta side

items::ItemOperationPtr PurchaseItemsOperation::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                     const core::ConnectionIdPtr& sender) {
  // The tracking id ends up in the answer, on the created items and in the letter's origin, so a
  // purchase without one is refused before anything is touched.
  if (TrackingId.IsEmpty() || Rewards.empty()) {
    kLog.Error("Incorrect operation parameters (TrackingId={TrackingId};ItemsCount={ItemsCount})", TrackingId,
               Rewards.size());
    return OperationFailed(nullptr);
  }
  // Sorting comes before any change to the account, so one bad reward refuses the whole purchase
  // and there is nothing to revert yet.
  const std::optional<Splitted> rewards = SplitRewards();
  if (!rewards) return OperationFailed(nullptr);

  AccountContext& accountContext = *context.GetAccountContext(sender);
  auto answer = std::make_shared<PurchaseAcknowledgedOperation>();
  answer->TrackingId = TrackingId;
  // Collects the undo steps of both the stash and the counters. If a counter is refused after the
  // stash was replaced, the stash is therefore put back, too.
  core::RevertStack revertChanges;
  if (rewards->StashReward) {
    const ItemPtr safeStash = TryApplySafeStash(context, accountContext, *rewards->StashReward, revertChanges);
    if (!safeStash) return OperationFailed(&revertChanges);
    // The DTO is made only now, when the items of the old stash are already inside the new one, so
    // that the client receives the stash together with its contents.
    answer->NewSafeStash = items::ItemFactory::CreateDtoWithContainerFrom(*safeStash);
  }
  if (!rewards->CounterRewards.empty()) {
    answer->CountersValues = TryApplyCounters(accountContext, rewards->CounterRewards, revertChanges);
    // This tests the optional, not the list. An empty list means that the account already had all
    // the values, which counts as success; only nullopt is a refusal.
    if (!answer->CountersValues) return OperationFailed(&revertChanges);
  }
  for (const items::InventoryPagesRewardData* pages : rewards->InventoryPagesRewards)
    answer->InventoryPagesTemplates.push_back(pages->PageTemplateId);
  // On this side the pages are granted by publishing the event. The same template ids travel in
  // the answer, from which the client publishes its own event.
  if (!answer->InventoryPagesTemplates.empty()) {
    InventoryPagesUpgradeEventArgs upgrade;
    upgrade.InventoryPagesTemplates = answer->InventoryPagesTemplates;
    accountContext.PublishEvent(std::move(upgrade));
  }
  // The letter comes last because it has no undo: by now the stash and the counters have been
  // accepted.
  if (!rewards->ItemRewards.empty()) SendRewardsToMailbox(accountContext, rewards->ItemRewards);
  return answer;
}

// Pass null when nothing has been changed yet. The result is Failed() even if reverting doesn't
// succeed; the account may then be left half changed, and only the log tells.
items::ItemOperationPtr PurchaseItemsOperation::OperationFailed(core::RevertStack* revertChanges) const {
  kLog.Error("Purchase operation failed, reverting");
  if (revertChanges && !revertChanges->RevertAll())
    kLog.Error("Can't revert fail operation, account context probably has broken");
  return Failed();
}

// Goes on after a bad reward, so that the log names each of them, and only then returns nullopt.
// Counters are copied, but the other kinds are kept as pointers into Rewards, which must stay
// unchanged while the result is in use.
std::optional<PurchaseItemsOperation::Splitted> PurchaseItemsOperation::SplitRewards() const {
  Splitted splitted;
  bool isRight = true;
  for (const items::RewardDataPtr& reward : Rewards) {
    if (const auto* counters = engine::As<CounterRewardData>(reward.get())) {
      std::ranges::copy(counters->Counters, std::back_inserter(splitted.CounterRewards));
    } else if (const auto* itemsReward = engine::As<items::ItemsRewardData>(reward.get())) {
      splitted.ItemRewards.push_back(itemsReward);
    } else if (const auto* pages = engine::As<items::InventoryPagesRewardData>(reward.get())) {
      splitted.InventoryPagesRewards.push_back(pages);
    } else if (const auto* stash = engine::As<items::SafeStashRewardData>(reward.get())) {
      // The stash goes into a single equipment slot, so a purchase can't grant two of them.
      if (splitted.StashReward) {
        kLog.Error("Second safe stash in purchase");
        isRight = false;
      } else {
        splitted.StashReward = stash;
      }
    } else {
      // A null entry in Rewards also counts as unknown and refuses the purchase.
      kLog.Error("Unknown reward (type={type})", reward ? reward->GetType().Name() : "null");
      isRight = false;
    }
  }
  return isRight ? std::optional(std::move(splitted)) : std::nullopt;
}

// Checks the template and the slot first, then creates the item and puts it into the slot,
// directly or through ReplaceSafeStash. After a null result the caller must revert, since the new
// item may already exist and the old stash may be out of its slot.
ItemPtr PurchaseItemsOperation::TryApplySafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                                                  const items::SafeStashRewardData& reward,
                                                  core::RevertStack& revertChanges) const {
  const core::UniqueId& templateId = reward.SafeStashTemplateId;
  items::IItemsManager& itemsManager = accountContext.ItemsManager();
  const Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
  if (!itemTemplate) {
    kLog.Error("Can't find template of safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return nullptr;
  }
  Equipment* equipment = accountContext.Account().GetEquipment();
  // Missing equipment gives -1 as well, so the test below covers both cases and reaches the
  // equipment only if there is one. Asking with the template avoids creating an item that the slot
  // wouldn't take.
  const int32_t slotIndex = equipment ? equipment->GetSlotTypeIndex(EquipmentSlotType::SafeStash) : -1;
  if (slotIndex < 0 || !equipment->IsAcceptItemInSlot(*itemTemplate, slotIndex)) {
    kLog.Error("Unacceptable safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return nullptr;
  }
  const ItemPtr newStash = itemsManager.Create(templateId);
  // ReplaceSafeStash and the lines below use Container() of the new stash without another check
  // and rely on this one.
  if (!newStash || !newStash->IsContainer()) {
    kLog.Error("Can't create new safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return nullptr;
  }
  // Pushed before the stash is equipped, so that a refusal by the slot also removes the new item
  // from the manager. The captured pointer keeps the item alive for as long as the undo step
  // exists.
  revertChanges.Push([&itemsManager, newStash] { itemsManager.Remove(newStash->Id()); });
  newStash->Container()->SetInspected(true);
  if (auto* tracking = newStash->GetComponent<items::TrackingComponent>())
    tracking->InitializeFrom(items::TrackingComponent(items::TrackingType::InAppPurchase, TrackingId));

  Item* worn = equipment->GetItemFromSlot(slotIndex);
  // An owning pointer is needed because the old stash is going to leave both its slot and the
  // manager, yet the undo steps must still be able to put it back.
  const ItemPtr oldStash = worn ? worn->shared_from_this() : nullptr;
  if (oldStash) {
    const bool isReplaced = ReplaceSafeStash(context, accountContext, oldStash, *newStash, slotIndex, revertChanges);
    return isReplaced ? newStash : nullptr;
  }
  if (!equipment->EquipItem(*newStash, slotIndex)) {
    kLog.Error("Can't equip new safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return nullptr;
  }
  revertChanges.Push([equipment, newStash] {
    const bool isOut = equipment->RemoveItem(*newStash);
    if (!isOut) kLog.Error("Can't revert equip of new safe stash while reverting");
    return isOut;
  });
  kLog.Info("No old safe stash, equipped new safe stash (NewTemplateId={NewTemplateId};NewItemId={NewItemId})",
            templateId, newStash->Id());
  return newStash;
}

// Works in a fixed order: compare sizes, take the old stash out, equip the new one, move the
// items, and remove the old stash from the manager. Each change is followed by its undo step, so a
// failure at any point leaves the stack matching what was done.
bool PurchaseItemsOperation::ReplaceSafeStash(items::ItemsOperationContext& context, AccountContext& accountContext,
                                              const ItemPtr& oldStash, Item& newStash, int32_t slotIndex,
                                              core::RevertStack& revertChanges) {
  IItemsContainer* from = oldStash->Container();
  IItemsContainer& to = *newStash.Container();
  // Both sides must be at least as long as before; the number of cells doesn't matter. A new stash
  // of 1x10 can't replace one of 2x2, although it has more room. An old stash without a container
  // skips this check and the moving of items.
  if (from && (to.Width() < from->Width() || to.Height() < from->Height())) {
    kLog.Error(
        "New safe stash has inacceptable size "
        "(OldSafeStashTemplateId={OldSafeStashTemplateId};NewSafeStashTemplateId={NewSafeStashTemplateId})",
        oldStash->TemplateId(), newStash.TemplateId());
    return false;
  }
  Equipment* equipment = accountContext.Account().GetEquipment();
  // The slot has to be emptied before the new stash can be equipped in it.
  equipment->RemoveItemFromSlot(slotIndex);
  revertChanges.Push([equipment, oldStash, slotIndex] {
    const bool isBack = equipment->ReturnItem(*oldStash, slotIndex);
    if (!isBack) kLog.Error("Can't return old stash to slot while reverting");
    return isBack;
  });
  if (!equipment->EquipItem(newStash, slotIndex)) {
    kLog.Error("Can't equip new safe stash (ItemTemplateId={ItemTemplateId})", newStash.TemplateId());
    return false;
  }
  revertChanges.Push([equipment, stash = newStash.shared_from_this()] {
    const bool isOut = equipment->RemoveItem(*stash);
    if (!isOut) kLog.Error("Can't remvoe new safe stash from slot while reverting");
    return isOut;
  });
  if (from && !MoveItems(context, *from, to, revertChanges)) return false;

  items::IItemsManager& itemsManager = accountContext.ItemsManager();
  // The old stash leaves the manager last, when its items have already moved. The undo step holds
  // the pointer, so the same item with the same id can be added again.
  itemsManager.Remove(oldStash->Id());
  revertChanges.Push([&itemsManager, oldStash] {
    const bool isBack = itemsManager.AddPreviouslyRemovedItem(*oldStash);
    if (!isBack) kLog.Error("Can't add previously removed old safe stash while reverting");
    return isBack;
  });
  kLog.Info(
      "Old safe stash replaced with new "
      "(OldTemplateId={OldTemplateId};OldItemId={OldItemId};NewTemplateId={NewTemplateId};NewItemId={NewItemId})",
      oldStash->TemplateId(), oldStash->Id(), newStash.TemplateId(), newStash.Id());
  return true;
}

// Moves the items one by one and stops at the first failure. Items moved until then stay in the
// new stash until the caller reverts.
bool PurchaseItemsOperation::MoveItems(items::ItemsOperationContext& context, IItemsContainer& from,
                                       IItemsContainer& to, core::RevertStack& revertChanges) {
  // Collected first because the loop below takes items out of the container, which must not happen
  // while iterating over it.
  std::vector<Item*> inside;
  for (Item& item : from.GetItems(false)) inside.push_back(&item);
  for (Item* each : inside) {
    const ItemPtr item = each->shared_from_this();
    // Has to be made before the removal, while the item still has the parent that RestoreParent is
    // to bring back. The undo step keeps its own copy.
    const items::ParentCache place(*item, context, items::ItemSlotAccess::ForEveryone);
    items::ErrorCodes errorCode = items::ErrorCodes::None;
    if (!place.RemoveFromParent(context, errorCode)) {
      kLog.Error("Can't remove item from old safe stash (errorCode={errorCode})", errorCode);
      return false;
    }
    // Removal and insertion have separate undo steps. If the new stash has no place for the item,
    // only the removal is undone for it.
    revertChanges.Push([&context, item, place] {
      const bool isBack = place.RestoreParent(context);
      if (!isBack) kLog.Error("Can't return item to old safe stash while reverting");
      return isBack;
    });
    // No position is passed, so items aren't asked to keep the places they had in the old stash.
    if (!to.AddItem(*item)) {
      kLog.Error("Can't move item from old safe stash to new (ItemTemplateId={ItemTemplateId})", item->TemplateId());
      return false;
    }
    revertChanges.Push([&to, item] {
      const bool isOut = to.RemoveItem(*item) != nullptr;
      if (!isOut) kLog.Error("Can't remove item from new safe stash while reverting");
      return isOut;
    });
  }
  return true;
}

// Reward values are totals to reach, not amounts to add. With a reward of 3, an account at 2 is
// set to 3 and its undo restores 2, an account at 3 is skipped, and an account at 5 refuses the
// purchase.
std::optional<std::vector<CounterRewardData::Counter>> PurchaseItemsOperation::TryApplyCounters(
    AccountContext& accountContext, const std::vector<CounterRewardData::Counter>& rewards,
    core::RevertStack& revertChanges) {
  std::vector<CounterRewardData::Counter> changed;
  items::AccountCounters& counters = accountContext.Account().Counters();
  for (const CounterRewardData::Counter& reward : rewards) {
    const int64_t present = counters.GetValue(reward.Key);
    if (present == reward.Value) {
      kLog.Warn("Counter already applied, maybe reapply purchase (counterKey={counterKey})", reward.Key);
      // Equal values are accepted so that a repeated purchase doesn't fail here. They are left out
      // of the result, so the client isn't told about them.
      continue;
    }
    if (present > reward.Value) {
      kLog.Error(
          "Reward counter must be not less than account has "
          "(counterKey={counterKey};rewardValue={rewardValue};accountValue={accountValue})",
          reward.Key, reward.Value, present);
      // Setting the value would take progress from the account. Counters set earlier in this loop
      // stay changed until the caller reverts.
      return std::nullopt;
    }
    counters.SetValue(reward.Key, reward.Value);
    changed.push_back(reward);
    // The old value is captured by copy, because the counter has already been overwritten when the
    // undo step runs.
    revertChanges.Push([&counters, key = reward.Key, present] { counters.SetValue(key, present); });
  }
  return changed;
}

// Gathers the items of all item rewards in one ItemsReward, so a purchase sends one letter however
// many such rewards it has. The tracking component marks the items with the purchase's id.
void PurchaseItemsOperation::SendRewardsToMailbox(AccountContext& accountContext,
                                                  const std::vector<const items::ItemsRewardData*>& itemRewards) const {
  const items::TrackingComponent tracking(items::TrackingType::InAppPurchase, TrackingId);
  const core::ILoadableRepositoryManager& repositories = accountContext.GetRepositories().LoadableRepositoryManager;
  const auto* templates = repositories.GetRepository<items::IItemTemplatesRepository>();
  const auto* presets = repositories.GetRepository<items::IItemPresetDataRepository>();
  items::IItemsManager& itemsManager = accountContext.ItemsManager();
  auto reward = std::make_shared<items::ItemsReward>();
  for (const items::ItemsRewardData* data : itemRewards) {
    std::ranges::move(
        items::ItemWithOptionalContainerUtils::CreateRewardsDto(data->ItemRewards, itemsManager, &tracking),
        std::back_inserter(reward->Items));
    // Only presets need the two repositories. The plain items of this reward have already been
    // added above.
    if (!templates || !presets) continue;
    std::ranges::move(items::ItemPresetUtils::CreateRewardsDto(data->ItemPresetRewards, *presets, *templates,
                                                               itemsManager, &tracking),
                      std::back_inserter(reward->Items));
  }
  // The origin carries the tracking id for the reward as a whole, in addition to the mark on the
  // single items.
  auto origin = std::make_shared<items::PurchaseItemsOrigin>();
  origin->TrackingId = TrackingId;
  reward->RewardOrigin = std::move(origin);
  items::MailboxUtils::AddLetter(accountContext.Mailbox(), {{std::move(reward)},
                                                            items::MailboxUtils::CreateEternalLetter(
                                                                LetterDescription.From, LetterDescription.Message)});
}

// --- On the client

bool PurchaseAcknowledgedOperation::ExecuteLocally(items::ItemsOperationContext& context,
                                                   const core::ConnectionIdPtr& owner) {
  // The answer doesn't contain the mailed items, so the client is told to fetch its mailbox. This
  // is published for every acknowledged purchase, even one without item rewards.
  context.EventPublisher().Publish(RequestMailboxRefreshEventArgs());
  if (!InventoryPagesTemplates.empty()) {
    InventoryPagesUpgradeEventArgs upgrade;
    upgrade.InventoryPagesTemplates = InventoryPagesTemplates;
    context.EventPublisher().Publish(std::move(upgrade));
  }
  AccountContext* accountContext = context.GetAccountContext(owner);
  // Without a new stash there is nothing that can fail. The result depends on the stash alone: the
  // counters below are set even if it couldn't be applied, as the server has already granted them.
  const bool succeeded = !NewSafeStash || TryApplyNewSafeStash(context, accountContext);
  if (CountersValues && accountContext)
    for (const auto& [key, value] : *CountersValues) accountContext->Account().Counters().SetValue(key, value);
  return succeeded;
}

// Unlike the server, the client moves no items: the DTO brings the new stash with its contents.
// Nothing is reverted on failure, so the old stash stays out of its slot if the new one can't be
// created or equipped.
bool PurchaseAcknowledgedOperation::TryApplyNewSafeStash(items::ItemsOperationContext& context,
                                                         AccountContext* accountContext) const {
  Equipment* equipment = accountContext ? accountContext->Account().GetEquipment() : nullptr;
  // A missing account context ends here as well, since it gives null equipment.
  if (!equipment) {
    kLog.Error("No equipment");
    return false;
  }
  const core::UniqueId& templateId = NewSafeStash->Item.TemplateId;
  const int32_t slotIndex = equipment->GetSlotTypeIndex(EquipmentSlotType::SafeStash);
  // The old stash has to leave first, because the new one goes into the same slot. An index below
  // 0 means that there is no such slot; the new stash is then still created, but equipping fails
  // below.
  const ItemPtr oldStash = slotIndex < 0 ? nullptr : equipment->RemoveItemFromSlot(slotIndex);
  const ItemPtr newStash = items::ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), *NewSafeStash, true);
  if (!newStash) {
    kLog.Error("Can't create new safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return false;
  }
  if (slotIndex < 0 || !equipment->EquipItem(*newStash, slotIndex)) {
    kLog.Error("Can't equip new safe stash (ItemTemplateId={ItemTemplateId})", templateId);
    return false;
  }
  return true;
}

}  // namespace meta
