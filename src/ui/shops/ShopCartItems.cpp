/*
 * Keeps a container item filled with copies of what is in the cart, and registers each copy with
 * the UI's item manager. Copies get new ids, so Remove looks them up by template and amount
 * instead of by the id of the original. InitializeFrom comes first; until there is a container,
 * adding, removing and clearing do nothing.
 */
#include "ui/shops/ShopCartItems.h"

#include <algorithm>
#include <vector>

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/events/ItemEvents.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("ShopCartController");

void ShopCartItems::InitializeFrom(items::ItemPtr cartItem, IUiItemsManager& uiItemsManager,
                                   core::IEventPublisher& events) {
  // Empties the previous container while its manager is still known; the new values replace both.
  Clear();
  _cartItem = std::move(cartItem);
  _uiItemsManager = &uiItemsManager;
  _events = &events;
}

void ShopCartItems::Add(const items::Item& item, int32_t count) {
  if (!IsReady()) return;
  const auto* stackable = item.GetComponent<items::StackableComponent>();
  const int32_t capacity = stackable ? std::max(stackable->StackCapacity(), 1) : 1;
  for (int32_t left = count; left > 0;) {
    const items::ItemPtr copy = _uiItemsManager->CreateItemCopyForUi(core::UniqueId::New(), item);
    if (!copy)
      return kLog.Error("Can't create item for shop cart (ItemId={ItemId};TemplateId={TemplateId})", item.Id(),
                        item.TemplateId());
    // With a capacity of 100, a count of 250 gives copies of 50, 100 and 100. Items that don't
    // stack have a capacity of 1, so each copy stands for one unit.
    const int32_t quantity = left % capacity == 0 ? capacity : left % capacity;  // the incomplete stack comes first
    if (auto* stack = copy->GetComponent<items::StackableComponent>()) stack->SetQuantity(quantity);
    left -= quantity;
    items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*_cartItem->Container(), *copy);
  }
  // Sent once after the loop, so that listeners find all copies in place.
  _events->Publish(items::ContainerChangedEventArgs(_cartItem->Id()));
}

// Needs a ready container, which the caller has to check. Copies with the same template and amount
// are interchangeable, so the first match will do; an item without stacks counts as 1.
items::Item* ShopCartItems::Find(const core::UniqueId& templateId, int32_t count) const {
  for (items::Item& copy : _cartItem->Container()->GetItems(false)) {
    const auto* stack = copy.GetComponent<items::StackableComponent>();
    if (copy.TemplateId() == templateId && (stack ? stack->Quantity : 1) == count) return &copy;
  }
  return nullptr;
}

void ShopCartItems::Remove(const core::UniqueId& templateId, int32_t count) {
  if (!IsReady()) return;
  const items::Item* copy = Find(templateId, count);
  if (!copy) return kLog.Error("Can't find item in shop cart (ItemId={ItemId})", templateId);
  // Taken by value, because the copy may no longer exist after RemoveItem and its id is still
  // needed for the manager.
  const core::UniqueId id = copy->Id();
  _cartItem->Container()->RemoveItem(id);
  _uiItemsManager->Remove(id);
  _events->Publish(items::ContainerChangedEventArgs(_cartItem->Id()));
}

void ShopCartItems::Clear() {
  if (!IsReady()) return;
  std::vector<core::UniqueId> ids;
  // The ids are collected first, since the container can't list its items once it is emptied.
  for (const items::Item& copy : _cartItem->Container()->GetItems(false)) ids.push_back(copy.Id());
  _cartItem->Container()->RemoveAllItems();
  for (const core::UniqueId& id : ids) _uiItemsManager->Remove(id);
}

}  // namespace ui
