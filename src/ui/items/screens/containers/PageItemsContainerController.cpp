#include "ui/items/screens/containers/PageItemsContainerController.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/rules/world/InteractionData.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/UsageComponents.h"
#include "items/containers/IItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/sorting/ItemsContainerSorter.h"
#include "ui/controllers/InteractionProgressController.h"
#include "ui/framework/ScrollViewAutoScrollTo.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"

namespace ui {

void PageItemsContainerController::Describe(engine::TypeBuilder<PageItemsContainerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PageItemsContainerController::_view);
  t.Field("_itemsContainerController", &PageItemsContainerController::_itemsContainerController);
  t.Field("_autoScrollTo", &PageItemsContainerController::_autoScrollTo);
  t.Field("_inspectionView", &PageItemsContainerController::_inspectionView);
  t.Field("_inspectionProgressController", &PageItemsContainerController::_inspectionProgressController);
  t.Field("_containerItemViewParent", &PageItemsContainerController::_containerItemViewParent);
  t.Field("_containerView", &PageItemsContainerController::_containerView);
}

void PageItemsContainerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
  _photoStudioManager = &scope.Get<battle::IPhotoStudio>();
  _interactionDataRepository = &scope.Get<battle::IInteractionDataRepository>();
  _draggableItemController = &scope.Get<DraggableItemController>();
}

void PageItemsContainerController::InitializeFrom(items::IItemsContainer& originItemsContainer,
                                                  IItemSelectionController& itemSelectionController,
                                                  ItemsContainerController::Options options) {
  _originItemsContainer = &originItemsContainer;
  _itemSelectionController = &itemSelectionController;
  _itemsContainerController.Get()->InitializeFrom(originItemsContainer, itemSelectionController, std::move(options));
  _autoScrollTo.Get()->ResetScroll();
}

void PageItemsContainerController::Shutdown() {
  _itemsContainerController.Get()->Clear();
  _photoStudioManager->CancelRequestForItemView(*_containerView.Get());
  _eventManager->UnsubscribeByKey(this);
  _originItemsContainer = nullptr;
}

items::IItemsContainer* PageItemsContainerController::ItemsContainer() const {
  return _itemsContainerController.Get()->ItemsContainer();
}

bool PageItemsContainerController::IsCurrentContainer(const core::UniqueId& itemId) const {
  return _originItemsContainer &&
         (_originItemsContainer->OwnerId() == itemId || _originItemsContainer->FindItem(itemId, true));
}

void PageItemsContainerController::SortContainer() {
  _itemsContainerController.Get()->SortContainer(items::SortingData::CreateDefault());
}

void PageItemsContainerController::SetVisible(bool value) {
  if (value && !IsVisible()) SetupContainerView();
  AbstractController::SetVisible(value);
  _itemsContainerController.Get()->SetVisible(value);
}

void PageItemsContainerController::OnAfterOpen() {
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) {
        if (IsCurrentContainer(eventArgs.ContainerItemId) && _originItemsContainer->IsInspected())
          SetInspectionViewVisible(false, false);
      },
      this);
}

void PageItemsContainerController::OnBeforeClose() {
  _eventManager->UnsubscribeByKey(this);
}

void PageItemsContainerController::SetupContainerView() {
  items::Item* owner = _originItemsContainer ? _originItemsContainer->Owner() : nullptr;
  const bool isPickable = owner && owner->HasComponent<items::IsPickableComponent>();
  _containerItemViewParent.Get()->SetActive(isPickable);
  if (!isPickable) return;
  ItemView& view = *_containerView.Get();
  view.InitializeFrom(owner, true, true);
  view.EventsHandler = _draggableItemController;
  view.ClickEventsHandler = _itemSelectionController;
  _photoStudioManager->SetItemIcon(owner, view, true);
}

void PageItemsContainerController::SetInspectionViewVisible(bool visible, bool progressVisible) {
  ItemView& view = *_containerView.Get();
  view.EventsHandler = visible ? nullptr : _draggableItemController;
  view.ClickEventsHandler = visible ? nullptr : _itemSelectionController;
  _inspectionView.Get()->SetVisible(visible);
  _inspectionProgressController.Get()->SetVisible(progressVisible);
}

void PageItemsContainerController::SetupInspectingProgressController(float duration, engine::UtcTime endDateTime,
                                                                     std::function<void()> onCancelInspect) {
  InteractionProgressController& progress = *_inspectionProgressController.Get();
  progress.InitializeFrom(_interactionDataRepository->GetDataOrDefault(items::InteractionId::InspectContainer),
                          std::move(onCancelInspect));
  progress.StartInteraction(duration, static_cast<float>((endDateTime - core::DateTimeUtils::UtcNow()).Seconds()));
  progress.SetVisible(true);
}

}  // namespace ui
