#pragma once

#include <cstdint>

#include "engine/scope/EntryPoints.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class ScopeBuilder;
}

namespace ui {

class DraggableItemController;
class DropItemViewAnimation;
class GamePreferencesController;
class ImageInformationController;
class ItemActionListController;
class ItemMessageBoxController;
class LevelUpAndQuestCompletedController;
class NpcMessageController;
class PopupNotificationController;
class SplitItemController;

// The controllers that all screens of a place share: for characters who speak to the player, for dragged items, for the
// panel of the selected item, and for the choice of a number of items. The state that loads the place registers these
// controllers in its scope, and InjectScreen prepares them with the screens.
class SharedControllers final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(SharedControllers)
  enum class RegistrationMode : int32_t {
    Default = 0,
    ItemOperationsAvailable = 1,  // with the panel of actions on items
  };

  // Call it while the scope is being built.
  void RegisterInstances(engine::ScopeBuilder& builder, RegistrationMode registrationMode);
  // Hides all controllers until they are needed.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

 private:
  engine::Ref<NpcMessageController> _npcMessageController;
  engine::Ref<DraggableItemController> _draggableItemController;
  engine::Ref<PopupNotificationController> _popupNotificationController;
  engine::Ref<ItemMessageBoxController> _itemMessageBoxController;
  engine::Ref<DropItemViewAnimation> _dropItemViewAnimation;
  engine::Ref<SplitItemController> _splitItemController;
  engine::Ref<ImageInformationController> _imageInformationController;
  engine::Ref<LevelUpAndQuestCompletedController> _levelUpAndQuestCompletedController;
  engine::Ref<ItemActionListController> _itemActionListController;
  RegistrationMode _currentRegistrationMode = RegistrationMode::Default;
};

}  // namespace ui
