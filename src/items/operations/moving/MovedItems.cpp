/*
 * Undoes a series of moves in two passes over the list, using each item's present place in the
 * first and its remembered place in the second.
 */
#include "items/operations/moving/MovedItems.h"

#include <utility>

#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("MovedItems");

bool MovedItems::TakeBack(ItemsOperationContext& context) {
  // The list is emptied first, so a second call does nothing and returns true. The local copy
  // keeps the items alive meanwhile.
  const std::vector<Move> moves = std::exchange(_moves, {});
  for (const Move& move : moves) {
    if (move.item->HasParent()) {
      move.item->Parent()->Container()->RemoveItem(*move.item);
    } else if (Equipment* equipment = context.FindOwner(move.item->Id())) {
      equipment->RemoveItem(*move.item);
    }
  }
  bool areAllBack = true;
  for (const Move& move : moves) {
    IItemsManager& itemsManager = context.ItemsManager();
    // The item must be back in the manager before its place is restored, because RestoreParent
    // looks it up by id. A failure doesn't keep the other items from returning.
    if (!itemsManager.Has(move.item->Id()) && !itemsManager.AddPreviouslyRemovedItem(*move.item)) {
      kLog.Error("Can't restore removed item");
      areAllBack = false;
    } else if (!move.formerPlace.RestoreParent(context)) {
      areAllBack = false;
    }
  }
  return areAllBack;
}

}  // namespace items
