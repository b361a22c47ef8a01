#pragma once

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "items/model/Item.h"

namespace items {

struct ItemDto;

// The items of one context: an account, a battle session, a screen. Every item in the context is registered under its
// id, also items inside other items.
class IItemsManager {
 public:
  virtual ~IItemsManager() = default;

  // Whether this side decides about items, or only shows the decisions of the server.
  virtual bool IsAuthoritative() const = 0;
  // Raised after an item was made and registered, and after an item was removed.
  virtual engine::Event<Item&>& ItemAdded() = 0;
  virtual engine::Event<Item&>& ItemRemoved() = 0;

  // Makes a new item; null on an error. An item from a DTO is put into the parent that the DTO names.
  virtual ItemPtr Create(const core::UniqueId& templateId) = 0;
  virtual ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) = 0;
  virtual ItemPtr Create(const ItemDto& dto) = 0;
  virtual ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) = 0;
  virtual ItemPtr CreateWithoutRegistration(const ItemDto& dto) = 0;
  // Updates the item with the DTO's id, or makes it.
  virtual ItemPtr CreateOrUpdate(const ItemDto& dto) = 0;
  // False when there is no such item, or the DTO can't be applied.
  virtual bool TryUpdate(const ItemDto& dto) = 0;

  virtual Item* Find(const core::UniqueId& id) const = 0;
  bool Has(const core::UniqueId& id) const { return Find(id) != nullptr; }

  // Removes the item and its content from the manager. The items stay in their containers, and can be added again.
  virtual void Remove(const core::UniqueId& id) = 0;
  // Removes the item and also forgets its id, so that a new item can use the id.
  virtual void Erase(const core::UniqueId& id) = 0;
  // Adds an item that was removed before, with its content.
  virtual bool AddPreviouslyRemovedItem(Item& item) = 0;

  // For an unknown template, TryGetTemplate returns null and FindTemplate throws.
  virtual const Item* TryGetTemplate(const core::UniqueId& templateId) const = 0;
  virtual const Item& FindTemplate(const core::UniqueId& templateId) const = 0;
};

}  // namespace items
