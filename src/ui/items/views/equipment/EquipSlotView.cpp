/*
 * Shows the state of an equipment slot and passes input on to its EventHandler. The owner sets the
 * slot's type, item, lock and other states through the setters, which switch parts of the template
 * on and off. Drops and clicks go straight to the handler, and so does the question of how to
 * highlight a dragged item; without a handler, input is ignored and the highlighting stays Normal.
 * SetHasItem has to come before SetLocked, which reads the stored item state.
 */
#include "ui/items/views/equipment/EquipSlotView.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/model/BaseComponent.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;

void EquipSlotView::SlotCategoryIcon::Describe(engine::TypeBuilder<SlotCategoryIcon>& t) {
  t.Field("Id", &SlotCategoryIcon::Id);
  t.Field("Icon", &SlotCategoryIcon::Icon);
}

// Registers the template's parts and settings. The state that callers set, such as the slot type,
// the lock and whether there is an item, is not registered.
void EquipSlotView::Describe(engine::TypeBuilder<EquipSlotView>& t) {
  t.Base<BaseView>()
      .Implements<DraggableItemController::IDropItemHandler, IHighlightingHandler, engine::IPointerHandler,
                  engine::IInjectable>();
  t.Field("_itemView", &EquipSlotView::_itemView);
  t.Field("_showItemAsRotated", &EquipSlotView::_showItemAsRotated);
  t.Field("_slotTypeText", &EquipSlotView::_slotTypeText);
  t.Field("_slotTypeTable", &EquipSlotView::_slotTypeTable);
  t.Field("_slotTypeStringIdPrefix", &EquipSlotView::_slotTypeStringIdPrefix);
  t.Field("_slotCategoryIcons", &EquipSlotView::_slotCategoryIcons);
  t.Field("_slotCategoryImage", &EquipSlotView::_slotCategoryImage);
  t.Field("_canBeExpanded", &EquipSlotView::_canBeExpanded);
  t.Field("_expandRoot", &EquipSlotView::_expandRoot);
  t.Field("_collapsedIcon", &EquipSlotView::_collapsedIcon);
  t.Field("_expandedIcon", &EquipSlotView::_expandedIcon);
  t.Field("_expandableContentRoot", &EquipSlotView::_expandableContentRoot);
  t.Field("_highlightingView", &EquipSlotView::_highlightingView);
  t.Field("_outlineHighlightingView", &EquipSlotView::_outlineHighlightingView);
  t.Field("_availabilityHighlightingView", &EquipSlotView::_availabilityHighlightingView);
  t.Field("_guidelineView", &EquipSlotView::_guidelineView);
  t.Field("_shadowSlotView", &EquipSlotView::_shadowSlotView);
  t.Field("_slotLockedView", &EquipSlotView::_slotLockedView);
  t.Field("_showContinuousOperationProgress", &EquipSlotView::_showContinuousOperationProgress);
  t.Field("_continuousOperationProgressRoot", &EquipSlotView::_continuousOperationProgressRoot);
  t.Field("_continuousOperationProgressOverlay", &EquipSlotView::_continuousOperationProgressOverlay);
  t.Field("_continuousOperationProgress", &EquipSlotView::_continuousOperationProgress);
}

// Shows or hides a part of the slot, which the slot's template may leave out.
static void Show(const engine::Ref<BaseView>& view, bool visible) {
  if (view) view->SetVisible(visible);
}

void EquipSlotView::InjectFrom(engine::Scope& scope) {
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void EquipSlotView::SetSlotType(items::EquipmentSlotType slotType) {
  _slotType = slotType;
  // The number of the enum value is part of the text's key: a type with the value 3 uses the
  // prefix followed by "3". Renumbering the enum therefore changes which texts are found.
  const std::string number = std::to_string(static_cast<int32_t>(slotType));
  if (_slotTypeText) _slotTypeText->SetString({_slotTypeTable, _slotTypeStringIdPrefix + number});
  engine::Image* image = _slotCategoryImage.Get();
  if (!image) return;
  const auto icon = std::ranges::find(_slotCategoryIcons, slotType, &SlotCategoryIcon::Id);
  // A type without an icon disables the image, so the icon of an earlier type doesn't stay
  // visible. This switches the component, while SetHasItem switches its object, so neither undoes
  // the other. If several entries have the same Id, the first one counts.
  image->SetEnabled(icon != _slotCategoryIcons.end());
  if (image->IsEnabled()) image->SetSprite(icon->Icon);
}

// Only removing the item changes the item's view here. For a new item, the caller has to fill that
// view itself.
void EquipSlotView::SetHasItem(bool hasItem) {
  _hasItem = hasItem;
  // The item's view shows the name of the item instead.
  if (_slotTypeText) _slotTypeText->Object().SetActive(!hasItem);
  if (_slotCategoryImage) _slotCategoryImage->Object().SetActive(!hasItem);
  if (!hasItem) ItemView().Clear();
}

void EquipSlotView::SetLocked(bool locked) {
  _locked = locked;
  // The lock itself is stored even if an item hides it, so Locked() can be true while no lock is
  // visible.
  Show(_slotLockedView, locked && !_hasItem);
}

void EquipSlotView::SetGuidelineVisible(bool visible) const {
  Show(_guidelineView, visible);
}

void EquipSlotView::SetShadowSlotVisible(bool visible) const {
  Show(_shadowSlotView, visible);
}

void EquipSlotView::SetAvailabilityHighlighting(Highlighting highlighting) const {
  if (_availabilityHighlightingView) _availabilityHighlightingView->SetHighlighting(highlighting);
}

// Without an operation, or if the slot is set not to show progress, both parts are hidden and the
// countdown isn't started. Otherwise it gets the full duration and the rest: an operation that
// ends 15 seconds from now passes 15 as the time left, so a view opened late starts in the middle.
void EquipSlotView::SetContinuousOperation(const std::optional<items::ContinuousOperationDto>& operation) const {
  const bool isShown = _showContinuousOperationProgress && operation;
  Show(_continuousOperationProgressRoot, isShown);
  Show(_continuousOperationProgressOverlay, isShown);
  if (!isShown || !_continuousOperationProgress) return;
  const engine::Duration timeLeft = operation->GetEndDateTime() - core::DateTimeUtils::UtcNow();
  _continuousOperationProgress->StartCountdown(operation->OperationDuration, static_cast<float>(timeLeft.Seconds()));
}

// Collapses the slot in both cases, so calling it again with true also closes an open slot. If the
// template rules out expanding, nothing changes, not even the expanded state.
void EquipSlotView::SetExpandable(bool expandable) {
  if (!_canBeExpanded) return;
  Show(_expandRoot, expandable);
  SetExpanded(false);
}

// Doesn't check whether the slot is expandable; that is up to the caller. The two icons are always
// switched in opposite directions.
void EquipSlotView::SetExpanded(bool expanded) {
  _expanded = expanded;
  Show(_collapsedIcon, !expanded);
  Show(_expandedIcon, expanded);
  if (_expandableContentRoot) _expandableContentRoot->SetActive(expanded);
}

// --- Drops and taps

void EquipSlotView::OnDropItem(engine::PointerEvent& e, items::Item& item) {
  if (EventHandler) EventHandler->OnDropItemInSlot(e, *this, item);
}

void EquipSlotView::OnPointer(engine::PointerKind, engine::PointerEvent& e) {
  // A click that belongs to a drag is left out, so that dragging an item doesn't also count as a
  // tap on the slot.
  if (EventHandler && !e.isDragging) EventHandler->OnClickItemInSlot(e, *this);
}

// --- Highlighting

Highlighting EquipSlotView::HighlightingFor(items::Item& item, bool& showLinkMark, bool& showLockedView) const {
  // A dragged item is not highlighted over the slot that already shows it. On this path the two
  // flags keep the caller's values, so callers have to initialize them to false.
  if (!EventHandler || item.Id() == ItemView().ItemId()) return Highlighting::Normal;
  return EventHandler->GetHighlighting(*this, item, showLinkMark, showLockedView);
}

void EquipSlotView::UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) {
  // The flags are only needed for the call: marks on the item's view belong to the outline
  // highlighting.
  bool showLinkMark = false, showLockedView = false;
  _highlightingView->SetHighlighting(HighlightingFor(item, showLinkMark, showLockedView));
}

void EquipSlotView::DisableOverlayHighlighters() {
  _highlightingView->SetHighlighting(Highlighting::Normal);
}

void EquipSlotView::UpdateOutlineHighlighters(items::Item& item) {
  bool showLinkMark = false, showLockedView = false;
  Highlighting highlighting = HighlightingFor(item, showLinkMark, showLockedView);
  // Both marks are written each time, even when false, so those of a previously dragged item
  // disappear.
  ItemView().SetLinkMark(showLinkMark);
  ItemView().SetLockedView(showLockedView);
  // A slot that merely doesn't take the item gets no outline, since that is true of most slots.
  if (highlighting == Highlighting::NotAvailable && !showLinkMark && !showLockedView)
    highlighting = Highlighting::Normal;
  // NotAvailable gets this far only together with a link mark or a locked view, where the outline
  // supports the mark.
  _outlineHighlightingView->SetHighlighting(highlighting);
}

void EquipSlotView::DisableOutlineHighlighters() {
  // Ending the outlines also ends the highlighting under the pointer, so this one call resets
  // both. It also clears the no-space mark, which UpdateOutlineHighlighters doesn't touch.
  DisableOverlayHighlighters();
  _outlineHighlightingView->SetHighlighting(Highlighting::Normal);
  ItemView().SetLinkMark(false);
  ItemView().SetNoSpaceMark(false);
  ItemView().SetLockedView(false);
}

}  // namespace ui
