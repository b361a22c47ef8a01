#include "ui/SharedControllers.h"

#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

void SharedControllers::Describe(engine::TypeBuilder<SharedControllers>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_npcMessageController", &SharedControllers::_npcMessageController);
  t.Field("_draggableItemController", &SharedControllers::_draggableItemController);
  t.Field("_popupNotificationController", &SharedControllers::_popupNotificationController);
  t.Field("_itemMessageBoxController", &SharedControllers::_itemMessageBoxController);
  t.Field("_dropItemViewAnimation", &SharedControllers::_dropItemViewAnimation);
  t.Field("_splitItemController", &SharedControllers::_splitItemController);
  t.Field("_imageInformationController", &SharedControllers::_imageInformationController);
  t.Field("_levelUpAndQuestCompletedController", &SharedControllers::_levelUpAndQuestCompletedController);
  t.Field("_itemActionListController", &SharedControllers::_itemActionListController);
}

void SharedControllers::RegisterInstances(engine::ScopeBuilder& builder, RegistrationMode registrationMode) {
  _currentRegistrationMode = registrationMode;
  builder.Single<ItemHighlightingManager>().As<IItemHighlightingManager>().EntryPoint();
  builder.Instance(*_draggableItemController.Get());
  builder.Instance(*_popupNotificationController.Get());
  builder.Instance(*_itemMessageBoxController.Get());
  builder.Instance(*_dropItemViewAnimation.Get());
  builder.Instance(*_splitItemController.Get());
  // The settings lie over all screens, and belong to what those stand on.
  builder.Instance(*Object().FindAbove<UiManager>()->Object().FindBelow<GamePreferencesController>());
  builder.Instance(*_imageInformationController.Get());
  builder.Instance(*_levelUpAndQuestCompletedController.Get());
  builder.Instance(*_npcMessageController.Get());
  if (registrationMode == RegistrationMode::ItemOperationsAvailable) builder.Instance(*_itemActionListController.Get());
}

void SharedControllers::InjectFrom(engine::Scope&) {
  _itemMessageBoxController.Get()->SetVisible(false);
  _dropItemViewAnimation.Get()->SetVisible(false);
  _splitItemController.Get()->SetVisible(false);
  _imageInformationController.Get()->SetVisible(false);
  _levelUpAndQuestCompletedController.Get()->SetVisible(false);
  _npcMessageController.Get()->SetVisible(false);
  if (_currentRegistrationMode == RegistrationMode::ItemOperationsAvailable)
    _itemActionListController.Get()->SetVisible(false);
}

void SharedControllers::Shutdown() {
  if (ItemActionListController* itemActions = _itemActionListController.Get()) itemActions->Shutdown();
}

}  // namespace ui
