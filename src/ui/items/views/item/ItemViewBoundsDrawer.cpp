/*
 * Sizes a mask to the area an item of the given number of cells covers. The size and spacing of a
 * cell are read from the ItemView inside a template, so the mask follows that template.
 */
#include "ui/items/views/item/ItemViewBoundsDrawer.h"

#include "core/utils/CheckUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void ItemViewBoundsDrawer::Describe(engine::TypeBuilder<ItemViewBoundsDrawer>& t) {
  t.Base<engine::Component>();
  t.Field("_widthInCells", &ItemViewBoundsDrawer::_widthInCells);
  t.Field("_heightInCells", &ItemViewBoundsDrawer::_heightInCells);
  t.Field("_itemViewTemplate", &ItemViewBoundsDrawer::_itemViewTemplate);
  t.Field("_rectMask", &ItemViewBoundsDrawer::_rectMask);
}

void ItemViewBoundsDrawer::SetSize(int32_t width, int32_t height) {
  _widthInCells = width;
  _heightInCells = height;
  core::CheckUtils::ReferenceExistOrThrow(_itemViewTemplate, "_itemViewTemplate", "ItemViewBoundsDrawer");
  const auto& itemView = *_itemViewTemplate->Root().FindBelow<ItemView>();
  const auto length = [&itemView](int32_t cells) {
    // Spacing lies only between cells, so there is one gap fewer than cells: a cell size of 100
    // and a spacing of 2 give 304 for three cells.
    return itemView.CellSize() * static_cast<float>(cells) + itemView.CellSpacing() * static_cast<float>(cells - 1);
  };
  engine::RectTransform::Of(_rectMask->Object())->SetSizeDelta({length(width), length(height)});
}

}  // namespace ui
