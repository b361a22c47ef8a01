#pragma once

#include "ui/framework/data/BaseView.h"

namespace items {
class Item;
}

namespace ui {

// Shows what one component adds to an item, for example the class of armor. Hides itself for items without it.
class ItemComponentView : public BaseView {
 public:
  ENGINE_TYPE(ItemComponentView)
  virtual void InitializeFrom(const items::Item& item) = 0;
};

}  // namespace ui
