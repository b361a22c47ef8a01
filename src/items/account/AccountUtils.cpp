/*
 * Finds the money of an account and takes prices or items out of lists of stacks. A payment is
 * first checked as a whole and only then taken stack by stack, with an undo step recorded for each
 * change. TryRemoveItems is simpler: it lowers quantities and sorts the items into two lists, but
 * records no undo and leaves the containers alone.
 */
#include "items/account/AccountUtils.h"

#include <algorithm>

#include "core/utils/RevertStack.h"
#include "engine/log/Log.h"
#include "items/account/IAccountStorage.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "items/resources/ShoppingUtils.h"

namespace items::AccountUtils {

static const engine::Logger kLog = engine::Logger::Get("AccountUtils");

std::vector<Item*> GetCurrencies(const IAccountStorage& account) {
  std::vector<Item*> currencies;
  for (Item& item : ItemsEnumerable(account.GetInventory(), true))
    if (item.HasComponent<CurrencyComponent>()) currencies.push_back(&item);
  return currencies;
}

static bool CanDecreaseCurrencies(std::span<Item* const> accountCurrencies, const ShoppingUtils::Amounts& delta) {
  return std::ranges::all_of(delta, [&](const auto& entry) {
    // Amounts below 1 need no money and pass; the payment loop takes nothing for them either.
    return entry.second < 1 ||
           ItemAsResourceUtils::DoesInventoryContainRequiredResource({entry.first, entry.second}, accountCurrencies);
  });
}

bool CanDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price) {
  return CanDecreaseCurrencies(accountCurrencies, ShoppingUtils::ToDictionary(price));
}

static bool TakeOut(Item& item, core::RevertStack& revert) {
  IItemsContainer* container = item.HasParent() ? item.Parent()->Container() : nullptr;
  // The position has to be read while the item is still in the container, because undoing puts it
  // back in the same cell.
  const Cell position = container ? container->GetItemPosition(item) : Cell::None;
  const ItemPtr kept = container ? container->RemoveItem(item) : nullptr;
  if (!kept) {
    kLog.Error("Can't remove item from container (ItemId={ItemId},ContainerId={ContainerId})", item.Id(),
               item.HasParent() ? std::optional(item.Parent()->Id()) : std::nullopt);
    return false;
  }
  // The step holds a shared pointer, which keeps the removed item alive until it may be put back.
  // The container is held by plain pointer and has to live as long.
  revert.Push([=] { return container->AddItem(*kept, position); });
  return true;
}

std::optional<Payment> TryDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price,
                                             core::RevertStack* revert) {
  const ShoppingUtils::Amounts delta = ShoppingUtils::ToDictionary(price);
  if (!CanDecreaseCurrencies(accountCurrencies, delta)) return std::nullopt;
  core::RevertStack own;
  core::RevertStack& undo = revert ? *revert : own;
  Payment payment;
  for (const auto& [templateId, amount] : delta) {
    int32_t left = amount;
    // Example: a price of 120 with stacks of 50 and 100 uses up the first, which goes to
    // DeletedItemIds, and leaves 30 in the second, which goes to ChangedItems.
    for (Item* item : accountCurrencies) {
      auto* stack = item->TemplateId() == templateId ? item->GetComponent<StackableComponent>() : nullptr;
      const int32_t taken = stack ? std::min(stack->Quantity, left) : 0;
      if (taken < 1) continue;
      stack->Quantity -= taken;
      left -= taken;
      // Holding the item keeps its stack component valid for the undo step, even after the item
      // has left its container.
      undo.Push([stack, taken, kept = item->shared_from_this()] { stack->Quantity += taken; });
      if (stack->Quantity > 0) {
        payment.ChangedItems.Set(item->Id(), item);
        continue;
      }
      if (!TakeOut(*item, undo)) {
        // With the caller's stack, `own` is empty and this does nothing, so the undoing is left to
        // the caller.
        own.RevertAll();
        return std::nullopt;
      }
      payment.DeletedItemIds.push_back(item->Id());
    }
  }
  return payment;
}

bool TryRemoveItems(std::span<Item* const> accountItems, const core::UniqueId& itemTemplateId, int32_t quantity,
                    std::vector<Item*>& deletedItems, std::vector<Item*>& changedItems) {
  if (quantity < 1) return true;
  if (!ItemAsResourceUtils::DoesInventoryContainRequiredResource({itemTemplateId, quantity}, accountItems))
    return false;
  for (Item* item : accountItems) {
    // Only the last stack touched can keep a rest, so at most one item goes to changedItems.
    // Taking 5 from stacks of 3 and 4 deletes the first and leaves 2 in the second.
    if (quantity == 0) break;
    if (item->TemplateId() != itemTemplateId) continue;
    const int32_t taken = std::min(ItemUtils::GetQuantity(*item), quantity);
    quantity -= taken;
    auto* stack = item->GetComponent<StackableComponent>();
    // An item without a stack has no quantity to lower and goes to deletedItems whole.
    if (stack) stack->Quantity -= taken;
    (stack && stack->Quantity > 0 ? changedItems : deletedItems).push_back(item);
  }
  return true;
}

}  // namespace items::AccountUtils
