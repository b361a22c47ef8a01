/*
 * Shows the item of a repair, its availability and its progress on one button. SetStatus refreshes
 * the picture, the blinking and the cover, while SetInteraction and ResetInteraction bracket a
 * running repair. They share _inProgress, which keeps a status update from blinking or resetting
 * the progress meanwhile. InitializeFrom must come before the first SetStatus with an item, which
 * draws the icon through _photoStudio.
 */
#include "ui/hud/HealButton.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/components/DurabilityComponent.h"
#include "items/model/Item.h"
#include "ui/hud/InteractionProgressButtonController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void HealButton::Describe(engine::TypeBuilder<HealButton>& t) {
  t.Field("_repairBlinking", &HealButton::_repairBlinking);
  t.Field("_repairIcon", &HealButton::_repairIcon);
  t.Field("_repairItemView", &HealButton::_repairItemView);
  t.Field("_repairButton", &HealButton::_repairButton);
  t.Field("_repairProgress", &HealButton::_repairProgress);
  t.Field("_canvasGroup", &HealButton::_canvasGroup);
}

void HealButton::SetStatus(bool isVisible, const items::Item* item) {
  bool isUsable = false;
  if (item) {
    const bool wasInUse = std::exchange(_isInUse, item->IsLocked());
    // The icon is set again only for another item or a changed lock, so repeated calls with the
    // same state skip that work.
    if (_repairItemView->ItemId() != item->Id() || wasInUse != _isInUse) {
      _repairItemView->InitializeFrom(item, true, false);
      _photoStudio->SetItemIcon(item, *_repairItemView, true);
    }
    isUsable = !items::IsUsedUp(*item);
  }
  _repairBlinking->SetActive(isUsable && !_inProgress);
  _canvasGroup->SetAlpha(isUsable ? 0 : 0.5f);
  // Everything below runs only when the visibility changes; otherwise each status update would
  // reset the progress.
  if (_repairButton->IsActiveSelf() == isVisible) return;
  _repairButton->SetActive(isVisible);
  if (_inProgress) return;  // the button appears because its repair has begun
  _repairProgress->ResetInteraction();
  _repairIcon->SetActive(true);
}

void HealButton::SetInteraction(float timeLeft, bool canBeCanceled) {
  _inProgress = true;
  _repairBlinking->SetActive(false);
  _repairIcon->SetActive(!canBeCanceled);
  // The callback holds its own reference to the icon and tests it, since the icon may be gone by
  // then.
  _repairProgress->StartInteraction(timeLeft, canBeCanceled, [icon = _repairIcon] {
    if (icon) icon->SetActive(true);
  });
}

void HealButton::ResetInteraction() {
  _inProgress = false;
  _repairProgress->ResetInteraction();
  _repairIcon->SetActive(true);
  _repairBlinking->SetActive(false);
}

}  // namespace ui
