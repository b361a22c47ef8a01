#pragma once

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "items/model/Item.h"

namespace items {

struct ItemDto;

// The items of one context: an account, a battle session, a screen. Every item that the context knows is registered
// under its id, those inside other items as well.
class IItemsManager {
 public:
  virtual ~IItemsManager() = default;

  // Whether this side decides, or only shows what another one has decided.
  virtual bool IsAuthoritative() const = 0;
  // After an item was made and registered, and after it was removed.
  virtual engine::Event<Item&>& ItemAdded() = 0;
  virtual engine::Event<Item&>& ItemRemoved() = 0;

  // A new item, null when it can't be made. One from a DTO is put where the DTO says.
  virtual ItemPtr Create(const core::UniqueId& templateId) = 0;
  virtual ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) = 0;
  virtual ItemPtr Create(const ItemDto& dto) = 0;
  virtual ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) = 0;
  virtual ItemPtr CreateWithoutRegistration(const ItemDto& dto) = 0;
  // Changes the item of that id, or makes it.
  virtual ItemPtr CreateOrUpdate(const ItemDto& dto) = 0;
  // False when there is no such item, or it can't be as the DTO says.
  virtual bool TryUpdate(const ItemDto& dto) = 0;

  virtual Item* Find(const core::UniqueId& id) const = 0;
  bool Has(const core::UniqueId& id) const { return Find(id) != nullptr; }

  // Forgets the item and everything inside it. They stay where they are, in one piece, and can come back.
  virtual void Remove(const core::UniqueId& id) = 0;
  // Forgets also that it was there, so that its id can be used anew.
  virtual void Erase(const core::UniqueId& id) = 0;
  // Only for items that were removed: brings them back with everything inside.
  virtual bool AddPreviouslyRemovedItem(Item& item) = 0;

  // Null when there is none; the other one throws.
  virtual const Item* TryGetTemplate(const core::UniqueId& templateId) const = 0;
  virtual const Item& FindTemplate(const core::UniqueId& templateId) const = 0;
};

}  // namespace items
