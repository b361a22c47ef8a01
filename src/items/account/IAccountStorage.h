#pragma once

namespace items {

class Equipment;
class IItemsContainer;

// The containers in which an account keeps its items.
class IAccountStorage {
 public:
  virtual ~IAccountStorage() = default;

  virtual Equipment* GetEquipment() const = 0;        // null before it is set
  virtual IItemsContainer* GetInventory() const = 0;  // null in a raid
};

}  // namespace items
