#pragma once

#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"
#include "items/model/IdProvider.h"

namespace items {

class IItemIdCollisionResolver {
 public:
  virtual ~IItemIdCollisionResolver() = default;
  virtual void ReassignIdsIfNecessary(EquipmentDto& equipment) = 0;
};

// Prepares a foreign equipment for a manager: its items get new ids where the manager already has an item of that id.
class ItemIdCollisionResolver final : public IItemIdCollisionResolver {
 public:
  ItemIdCollisionResolver(const IItemsManager& itemsManager, IIdProvider& idProvider)
      : _itemsManager(itemsManager), _idProvider(idProvider) {}

  void ReassignIdsIfNecessary(EquipmentDto& equipment) override;

 private:
  const IItemsManager& _itemsManager;
  IIdProvider& _idProvider;
};

}  // namespace items
