/*
 * Unbinds in a fixed order: the subscriptions end, then the scroll view lets go of the cells, to
 * which it got a plain pointer, and only then are they freed.
 */
#include "ui/framework/lists/RecyclableListController.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void RecyclableListController::Describe(engine::TypeBuilder<RecyclableListController>& t) {
  t.Field("_scroll", &RecyclableListController::_scroll);
}

void RecyclableListController::Clear() {
  if (!_cells) return;
  _added.End();
  _removed.End();
  if (_scroll) _scroll->Reload(nullptr);
  _cells.reset();
}

}  // namespace ui
