/*
 * Registers the abstract component view with BaseView as its base.
 */
#include "ui/items/views/item/ItemComponentView.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ItemComponentView::Describe(engine::TypeBuilder<ItemComponentView>& t) {
  t.Base<BaseView>();
}

}  // namespace ui
