#pragma once

#include <cstdint>

#include "items/model/Item.h"

namespace core {
class IEventPublisher;
}

namespace ui {

class IUiItemsManager;

// Copies of all that lies in a cart, in an item of their own: quests that ask for things in a cart look there, and are
// told of changes as by any container. Of what doesn't stack there is a copy for each unit, of the rest one for each
// stack.
class ShopCartItems {
 public:
  // All of them have to outlive it. An item that is no container stays empty.
  void InitializeFrom(items::ItemPtr cartItem, IUiItemsManager& uiItemsManager, core::IEventPublisher& events);

  void Add(const items::Item& item, int32_t count);
  void Remove(const core::UniqueId& templateId, int32_t count);
  void Clear();  // tells nobody

 private:
  bool IsReady() const { return _cartItem && _cartItem->IsContainer(); }
  items::Item* Find(const core::UniqueId& templateId, int32_t count) const;

  items::ItemPtr _cartItem;
  IUiItemsManager* _uiItemsManager = nullptr;
  core::IEventPublisher* _events = nullptr;
};

}  // namespace ui
