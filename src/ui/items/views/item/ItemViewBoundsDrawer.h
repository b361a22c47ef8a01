#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

namespace ui {

// Gives a mask the size of an item with that number of cells.
class ItemViewBoundsDrawer final : public engine::Component {
 public:
  ENGINE_TYPE(ItemViewBoundsDrawer)

  void SetSize(int32_t width, int32_t height);
  void OnCreate() override { SetSize(_widthInCells, _heightInCells); }

 private:
  int32_t _widthInCells = 1;
  int32_t _heightInCells = 1;
  engine::AssetRef<engine::Template> _itemViewTemplate;  // provides the size of a cell
  engine::Ref<engine::RectMask> _rectMask;
};

}  // namespace ui
