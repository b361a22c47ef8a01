#pragma once

#include <cstdint>
#include <memory>

#include "engine/types/TypeInfo.h"

namespace items {

class AbstractItemOperation;
class Item;
class ItemsOperationContext;

// The result of using or dissecting an item in the world, as design data describes it.
class IProcessResult {
 public:
  ENGINE_INTERFACE(IProcessResult)
  // Returns the operation for the server; null when nothing happens.
  virtual std::shared_ptr<AbstractItemOperation> CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                                     const Item* targetItem) const = 0;
  // Whether dissecting cuts parts off a dead character.
  virtual bool DismembersBody() const { return false; }
};

}  // namespace items
