#pragma once

#include "engine/scope/EntryPoints.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class ScopeBuilder;
}

namespace ui {

class DraggableItemController;
class DropItemViewAnimation;
class ItemActionListController;
class ItemMessageBoxController;
class SplitItemController;

// Controllers that all screens of a place have in common: what is dragged, the panel of the item that was tapped, the
// question how many. The state that loads the place makes them known to its scope, and InjectScreen prepares them with
// the screens.
class SharedControllers final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(SharedControllers)

  // While the scope is being built.
  void RegisterInstances(engine::ScopeBuilder& builder);
  // Hides them all until they are needed.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

 private:
  engine::Ref<DraggableItemController> _draggableItemController;
  engine::Ref<DropItemViewAnimation> _dropItemViewAnimation;
  engine::Ref<SplitItemController> _splitItemController;
  engine::Ref<ItemMessageBoxController> _itemMessageBoxController;
  engine::Ref<ItemActionListController> _itemActionListController;
};

}  // namespace ui
