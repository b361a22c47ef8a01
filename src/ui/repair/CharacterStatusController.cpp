/*
 * Keeps the body view in step with the player's health and turns an item released over it into a
 * callback with the item and the body part. Health is read anew at each update, except while a
 * repair animation plays. A dragged item arrives in OnDropItem directly, while one held without
 * dragging comes through OnPointer, which passes it on to the same method. InitializeFrom supplies
 * the data, the selection and the callback that these paths need.
 */
#include "ui/repair/CharacterStatusController.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/model/Item.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"

namespace ui {

void CharacterStatusController::Describe(engine::TypeBuilder<CharacterStatusController>& t) {
  t.Base<AbstractController>().Implements<IDropItemHandler, engine::IPointerHandler>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CharacterStatusController::_view);
}

void CharacterStatusController::InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider,
                                               ItemSelectionController& itemSelectionController,
                                               DropItemCallback dropItemCallback) {
  _dataProvider = &dataProvider;
  _itemSelectionController = &itemSelectionController;
  _dropItemCallback = std::move(dropItemCallback);
}

void CharacterStatusController::Shutdown() {
  // Refresh and OnDropItem test this pointer and do nothing from here on.
  _dataProvider = nullptr;
}

void CharacterStatusController::SetVisible(bool value) {
  if (value) {
    Refresh();
  } else if (_itemSelectionController) {
    _itemSelectionController->ResetSelection();
  }
  AbstractController::SetVisible(value);
}

void CharacterStatusController::OnUpdate() {
  if (!_isFakeAnimationPlaying) Refresh();
}

void CharacterStatusController::Refresh() {
  if (!_dataProvider) return;
  const items::IHealthDataProvider* health =
      _dataProvider->GetPlayerHealthDataProvider(_dataProvider->GetLocalConnectionIdHackReplaceWithAccountContext());
  if (!health) return SetVisible(false);
  View().Show(*health);
}

void CharacterStatusController::PlayFakeAnimation(int32_t bodyPartId, float time, std::function<void()> callback) {
  // Stops the refresh in OnUpdate, which would otherwise overwrite the animated health with the
  // real value.
  _isFakeAnimationPlaying = true;
  View().PlayFakeAnimation(bodyPartId, time, [this, callback = std::move(callback)] {
    _isFakeAnimationPlaying = false;
    // Called without a test, so the callback mustn't be empty. The refresh after it replaces the
    // animated value with the real one.
    callback();
    Refresh();
  });
}

// --- Items

void CharacterStatusController::OnDropItem(engine::PointerEvent& e, items::Item& item) {
  if (!_dataProvider) return;
  const core::ConnectionIdPtr player = _dataProvider->GetLocalConnectionIdHackReplaceWithAccountContext();
  // In a battle, a drop is ignored while the player's continuous operation is running.
  if (_dataProvider->IsBattleSession() && _dataProvider->HasStartedContinuousOperation(player)) return;
  const int32_t bodyPartId = View().GetHoveredBodyPartViewId(engine::HitAll(e.position));
  if (bodyPartId != -1) _dropItemCallback(item.Id(), bodyPartId);
}

void CharacterStatusController::OnPointer(engine::PointerKind, engine::PointerEvent& e) {
  items::Item* held = _itemSelectionController && !e.isDragging ? _itemSelectionController->InteractionItem() : nullptr;
  if (!held) return;
  // Shares ownership, so that the item outlives StopInteraction, which ends the selection's hold
  // on it before the drop is handled.
  const items::ItemPtr item = held->shared_from_this();
  _itemSelectionController->StopInteraction();
  OnDropItem(e, *item);
}

}  // namespace ui
