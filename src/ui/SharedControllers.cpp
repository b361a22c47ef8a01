/*
 * Offers one set of existing UI controllers to a scope under construction, hides most of them at
 * injection, and shuts down the item action list at the end. RegisterInstances has to run before
 * InjectFrom, because it stores the mode that InjectFrom reads. That mode decides whether the item
 * action list takes part; the other controllers are handled alike in both modes.
 */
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

// A new controller reference needs a line here besides its field in the header.
// _currentRegistrationMode is not described, since its value comes from RegisterInstances.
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

// The references are dereferenced, so all of them except _itemActionListController must be set in
// either mode. This object must also sit below a UiManager that has a GamePreferencesController
// beneath it.
void SharedControllers::RegisterInstances(engine::ScopeBuilder& builder, RegistrationMode registrationMode) {
  _currentRegistrationMode = registrationMode;
  builder.Single<ItemHighlightingManager>().As<IItemHighlightingManager>().EntryPoint();
  builder.Instance(*_draggableItemController);
  builder.Instance(*_popupNotificationController);
  builder.Instance(*_itemMessageBoxController);
  builder.Instance(*_dropItemViewAnimation);
  builder.Instance(*_splitItemController);
  // The settings screen lies over all screens, so the UiManager's object holds it, not this one.
  builder.Instance(*Object().FindAbove<UiManager>()->Object().FindBelow<GamePreferencesController>());
  builder.Instance(*_imageInformationController);
  builder.Instance(*_levelUpAndQuestCompletedController);
  builder.Instance(*_npcMessageController);
  // In Default mode _itemActionListController may stay empty: neither this method nor InjectFrom
  // touches it then.
  if (registrationMode == RegistrationMode::ItemOperationsAvailable) builder.Instance(*_itemActionListController);
}

// _draggableItemController and _popupNotificationController are not touched here and keep the
// visibility they have.
void SharedControllers::InjectFrom(engine::Scope&) {
  _itemMessageBoxController->SetVisible(false);
  _dropItemViewAnimation->SetVisible(false);
  _splitItemController->SetVisible(false);
  _imageInformationController->SetVisible(false);
  _levelUpAndQuestCompletedController->SetVisible(false);
  _npcMessageController->SetVisible(false);
  if (_currentRegistrationMode == RegistrationMode::ItemOperationsAvailable)
    _itemActionListController->SetVisible(false);
}

// Tests the reference rather than the mode, so an action list that is set gets shut down even
// after a registration in Default mode.
void SharedControllers::Shutdown() {
  if (ItemActionListController* itemActions = _itemActionListController.Get()) itemActions->Shutdown();
}

}  // namespace ui
