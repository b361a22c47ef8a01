#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

class IItemsContainer;
class MagazineComponent;

// Takes cartridges out of a magazine between raids, without taking time: the top cartridges of the same template, at
// most a full stack. They fill up stacks that the player has; the rest becomes a new stack.
//
// Before the response, the client only fills up the existing stacks. The response has the new stack.
class UnloadCartridgesRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(UnloadCartridgesRequest)
  UnloadCartridgesRequest() = default;
  explicit UnloadCartridgesRequest(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;  // a magazine or a firearm; after the execution, the magazine

  void Dispose() override { _filledStacks.clear(); }
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  MagazineComponent* FindMagazine(const ItemsOperationContext& context);
  Item* FindPlace(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, Item& magazine,
                  const Item& cartridges) const;
  // Moves as many of these cartridges as possible to other stacks.
  void FillStacks(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Item& cartridges);
  void FillStacksIn(const IItemsContainer& container, bool recursively, ItemsOperationContext& context,
                    Item& cartridges);

  std::vector<std::pair<ItemPtr, int32_t>> _filledStacks;  // with their previous quantities
};

class UnloadCartridgesResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(UnloadCartridgesResponse)
  ItemDto Cartridge;  // the new stack; empty when other stacks took all cartridges
  core::UniqueId MagazineId;
  int32_t CartridgesLeft = 0;  // the number that is left in the magazine

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace items
