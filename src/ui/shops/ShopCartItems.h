#pragma once

#include <cstdint>

#include "items/model/Item.h"

namespace core {
class IEventPublisher;
}

namespace ui {

class IUiItemsManager;

// Copies of all items in a cart, inside an item of their own: quests about items in a cart search there, and are told
// of changes as for any container. Items that don't stack have a copy for each unit, all others a copy for each
// stack.
class ShopCartItems {
 public:
  // All arguments have to outlive this object. If the item isn't a container, it gets no copies.
  void InitializeFrom(items::ItemPtr cartItem, IUiItemsManager& uiItemsManager, core::IEventPublisher& events);

  void Add(const items::Item& item, int32_t count);
  void Remove(const core::UniqueId& templateId, int32_t count);
  void Clear();  // publishes no events

 private:
  bool IsReady() const { return _cartItem && _cartItem->IsContainer(); }
  items::Item* Find(const core::UniqueId& templateId, int32_t count) const;

  items::ItemPtr _cartItem;
  IUiItemsManager* _uiItemsManager = nullptr;
  core::IEventPublisher* _events = nullptr;
};

}  // namespace ui
