#pragma once

#include <vector>

#include "items/operations/moving/ParentCache.h"

namespace items {

// The items that an operation has moved, with their former places. One may lie now where another one was, or keep a
// slot open that a third one needs: so to go back all leave first, and then return in the order in which they left.
class MovedItems {
 public:
  // The place was taken before the item left it. The operation may also remove the item from the manager.
  void Add(Item& item, const ParentCache& formerPlace) { _moves.push_back({item.shared_from_this(), formerPlace}); }
  bool IsEmpty() const { return _moves.empty(); }

  // Puts all of them back and forgets them. False when one can't return; the others do.
  bool TakeBack(ItemsOperationContext& context);

 private:
  struct Move {
    ItemPtr item;
    ParentCache formerPlace;
  };

  std::vector<Move> _moves;
};

}  // namespace items
