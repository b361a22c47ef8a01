#pragma once

#include <vector>

#include "items/operations/moving/ParentCache.h"

namespace items {

// The items that an operation has moved, with their former places. A moved item may occupy the former place of another
// one. So undoing first takes out all items, and then returns them in the order in which they were moved.
class MovedItems {
 public:
  // `formerPlace` has to be from before the move. The operation may also remove the item from the manager.
  void Add(Item& item, const ParentCache& formerPlace) { _moves.push_back({item.shared_from_this(), formerPlace}); }
  bool IsEmpty() const { return _moves.empty(); }

  // Returns all items to their former places and empties the list. False when any item can't return.
  bool TakeBack(ItemsOperationContext& context);

 private:
  struct Move {
    ItemPtr item;
    ParentCache formerPlace;
  };

  std::vector<Move> _moves;
};

}  // namespace items
