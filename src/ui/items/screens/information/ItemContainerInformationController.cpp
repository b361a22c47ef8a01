/*
 * Fills a window with the grid, picture and tabs of one container, and redraws the picture when an
 * event reports a change in that container. InitializeFrom starts the subscription and Clear ends
 * it, together with the grid and the pending picture request. A flag tells whether there is
 * anything to end, so Clear can be called from initialization, closing and destruction alike.
 */
#include "ui/items/screens/information/ItemContainerInformationController.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"

namespace ui {

void ItemContainerInformationController::Describe(engine::TypeBuilder<ItemContainerInformationController>& t) {
  using C = ItemContainerInformationController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_closeButton", &C::_closeButton);
  t.Field("_contentContainer", &C::_contentContainer);
  t.Field("_itemView", &C::_itemView);
  t.Field("_itemsContainerController", &C::_itemsContainerController);
  t.Field("_tabBarController", &C::_tabBarController);
}

void ItemContainerInformationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _photoStudioManager);
}

void ItemContainerInformationController::OnCreate() {
  OnClose().Add(this, [this] { SetVisible(false); });
}

engine::EventList& ItemContainerInformationController::OnClose() const {
  return _closeButton->OnClick();
}

void ItemContainerInformationController::InitializeFrom(items::Item& item,
                                                        IItemSelectionController& itemSelectionController,
                                                        bool selfDropBanned) {
  // Ends the work for the previous container, so the window can get another item without being
  // closed in between.
  Clear();
  _isFollowing = true;
  ItemsContainerController& grid = *_itemsContainerController;
  // The item must have a container, as it is dereferenced without a check.
  grid.InitializeFrom(*item.Container(), itemSelectionController, {.SelfDropBanned = selfDropBanned});
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this, &grid](const auto& eventArgs) {
        // Asks the grid for the owner at each event instead of capturing the item. Changes in
        // other containers, and grids without an owner, are ignored.
        const items::Item* owner = grid.ItemsContainer()->Owner();
        if (owner && owner->Id() == eventArgs.ContainerItemId) ShowPicture(*owner);
      },
      this);
  ShowPicture(item);
  _tabBarController->InitializeFrom(/*initializeNested=*/true);
  _tabBarController->SetSelected(0);
}

void ItemContainerInformationController::Clear() {
  // The first call after an initialization does the work; repeated ones, such as destruction after
  // closing, end here.
  if (!std::exchange(_isFollowing, false)) return;
  _eventManager->UnsubscribeByKey(this);
  _itemsContainerController->Clear();
  _photoStudioManager->CancelRequestForItemView(*_itemView);
}

void ItemContainerInformationController::ShowPicture(const items::Item& item) const {
  ItemView& picture = *_itemView;
  picture.InitializeFrom(&item, /*setupSize=*/false, /*enableClickInteraction=*/false);
  _photoStudioManager->SetItemIcon(&item, picture, true);
}

void ItemContainerInformationController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  // Layouts are rebuilt at once on showing, the grid before the content around it; hiding needs
  // none of this.
  if (!value) return;
  engine::RebuildNow(*engine::RectTransform::Of(_itemsContainerController->Object()));
  engine::RebuildNow(*_contentContainer);
}

}  // namespace ui
