/*
 * Switches the tile of one slot between two states: empty, with the slot's name and icon, and
 * filled, with the cell of an item. InitializeFrom comes first and stores the handlers; SetInfo
 * then describes the slot and empties it, and SetItem fills it. Highlighting goes to the slot's
 * own views and to the item's cell alike, so it looks the same in both states.
 */
#include "ui/items/views/containers/SlotContainerView.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void SlotContainerView::Describe(engine::TypeBuilder<SlotContainerView>& t) {
  using V = SlotContainerView;
  t.Base<BaseView>().Implements<engine::IPointerHandler>().Implements<engine::IInjectable>();
  t.Field("_iconImage", &V::_iconImage);
  t.Field("_nameLabel", &V::_nameLabel);
  t.Field("_itemView", &V::_itemView);
  t.Field("_emptyRoot", &V::_emptyRoot);
  t.Field("_overlayHighlighting", &V::_overlayHighlighting);
  t.Field("_outlineHighlighting", &V::_outlineHighlighting);
  t.Field("_lockedView", &V::_lockedView);
  t.Field("_guidelineView", &V::_guidelineView);
  t.Field("_overrideNameInItemView", &V::_overrideNameInItemView);
}

// Has to run before SetItem, which uses the photo studio without a check.
void SlotContainerView::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager, _draggableItemController);
}

void SlotContainerView::InitializeFrom(IEventsHandler& eventsHandler,
                                       IItemSelectionController& itemSelectionController) {
  _eventsHandler = &eventsHandler;
  _itemSelectionController = &itemSelectionController;
  SetOverlayHighlighting(Highlighting::Normal);
  SetOutlineHighlighting(Highlighting::Normal);
  SetLockedView(false);
}

void SlotContainerView::SetInfo(const engine::LocalizedString& slotName,
                                const engine::AssetRef<engine::Sprite>& slotIcon) const {
  // Empties the slot, so SetItem has to be called again after each SetInfo.
  ClearItemView();
  _iconImage->SetSprite(slotIcon);
  _iconImage->SetEnabled(bool(slotIcon));
  _nameLabel->SetString(slotName);
}

void SlotContainerView::SetItem(items::Item& item, bool enableInteraction) const {
  ItemView& cell = *_itemView;
  cell.ClickEventsHandler = _itemSelectionController;
  // Without interaction the cell gets no drag handler, but the selection controller stays set as
  // its click handler.
  cell.EventsHandler = enableInteraction ? _draggableItemController : nullptr;
  cell.InitializeFrom(&item, /*setupSize=*/false, enableInteraction);
  // The name is read back from the label, so it is the one from the last SetInfo. If it is empty,
  // the cell keeps the item's own name.
  const engine::LocalizedString& slotName = _nameLabel->GetString();
  if (_overrideNameInItemView && !slotName.IsEmpty()) cell.SetShortName(slotName);
  _photoStudioManager->SetItemIcon(&item, cell, /*recursive=*/false);
  ShowItem(true);
}

void SlotContainerView::ClearItemView() const {
  _itemView->Clear();
  ShowItem(false);
}

void SlotContainerView::ShowItem(bool show) const {
  // The cell and the empty root are switched together, so that exactly one of them is turned on.
  _itemView->SetVisible(show);
  _emptyRoot->SetActive(!show);
}

void SlotContainerView::SetOverlayHighlighting(Highlighting highlighting) const {
  _overlayHighlighting->SetHighlighting(highlighting);
  _itemView->SetOverlayHighlighting(highlighting);
}

void SlotContainerView::SetOutlineHighlighting(Highlighting highlighting) const {
  _outlineHighlighting->SetHighlighting(highlighting);
  _itemView->SetOutlineHighlighting(highlighting);
  // Each change of the outline also removes the link mark; a caller that wants the mark has to set
  // it afterwards.
  _itemView->SetLinkMark(false);
}

void SlotContainerView::SetLockedView(bool locked) const {
  _lockedView->SetVisible(locked);
}

void SlotContainerView::SetGuidelineVisible(bool visible) const {
  // The guideline view is optional, unlike the other views, which are used without a check.
  // Without it, IsGuidelineVisible returns false.
  if (BaseView* guideline = _guidelineView.Get()) guideline->SetVisible(visible);
}

bool SlotContainerView::IsGuidelineVisible() const {
  const BaseView* guideline = _guidelineView.Get();
  return guideline && guideline->IsVisible();
}

void SlotContainerView::OnPointer(engine::PointerKind, engine::PointerEvent&) {
  // The handler is null until InitializeFrom, and clicks before that do nothing.
  if (_eventsHandler) _eventsHandler->ClickInSlot();
}

}  // namespace ui
