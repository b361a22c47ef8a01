#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/account/IAccountStorage.h"
#include "items/containers/ItemSlot.h"

namespace items {

class AccountCounters;
class IAccountItemsProvider;

// A player's account, as far as the rules of items need it.
class IAccount : public IAccountStorage {
 public:
  virtual const core::UniqueId& GetId() const = 0;
  virtual const core::UniqueId& GetInventoryId() const = 0;  // the stash
  virtual const core::UniqueId& GetCharacterTemplateId() const = 0;
  virtual int32_t GetLevel() const = 0;
  virtual const AccountCounters& GetCounters() const = 0;

  virtual IAccountItemsProvider& GetItemsProvider() const = 0;

  // The access that this player has to the slots of an equipment (may be null): as its owner, or as another player.
  ItemSlotAccess GetEquipmentAccess(const Equipment* equipment) const;
};

}  // namespace items
