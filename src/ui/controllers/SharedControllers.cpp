/*
 * Hands controllers that are held in named fields to a scope, and sets how they start out.
 * RegisterInstances comes first, while the scope is being built. InjectFrom then hides the panels,
 * and Shutdown reaches only the item action list.
 */
#include "ui/controllers/SharedControllers.h"

#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeBuilder.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace ui {

void SharedControllers::Describe(engine::TypeBuilder<SharedControllers>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_draggableItemController", &SharedControllers::_draggableItemController);
  t.Field("_dropItemViewAnimation", &SharedControllers::_dropItemViewAnimation);
  t.Field("_splitItemController", &SharedControllers::_splitItemController);
  t.Field("_itemMessageBoxController", &SharedControllers::_itemMessageBoxController);
  t.Field("_itemActionListController", &SharedControllers::_itemActionListController);
}

void SharedControllers::RegisterInstances(engine::ScopeBuilder& builder) {
  // Unlike the others, this one has no field here: the scope makes it, and it is asked for by its
  // interface.
  builder.Single<ItemHighlightingManager>().As<IItemHighlightingManager>().EntryPoint();
  // These objects exist already, so the scope gets references to them. Each field must be set by
  // now, since it is dereferenced here.
  builder.Instance(*_draggableItemController.Get());
  builder.Instance(*_dropItemViewAnimation.Get());
  builder.Instance(*_splitItemController.Get());
  builder.Instance(*_itemMessageBoxController.Get());
  builder.Instance(*_itemActionListController.Get());
}

void SharedControllers::InjectFrom(engine::Scope&) {
  _dropItemViewAnimation.Get()->SetVisible(false);
  _splitItemController.Get()->SetVisible(false);
  _itemMessageBoxController.Get()->SetVisible(false);
  _itemActionListController.Get()->SetVisible(false);
}

void SharedControllers::Shutdown() {
  _itemActionListController.Get()->Shutdown();
}

}  // namespace ui
