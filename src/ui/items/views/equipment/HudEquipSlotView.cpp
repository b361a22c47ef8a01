/*
 * Shows one quick bar slot: SetSlotState turns a single state into visibility, style and
 * availability highlighting, and ItemView gives access to the item's own view. OnStart checks the
 * reference to that view, which ItemView later dereferences without a check.
 */
#include "ui/items/views/equipment/HudEquipSlotView.h"

#include "core/utils/CheckUtils.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void Describe(engine::TypeBuilder<HudEquipSlotView::State>& t) {
  using State = HudEquipSlotView::State;
  t.Value("Empty", State::Empty)
      .Value("Selected", State::Selected)
      .Value("NotSelected", State::NotSelected)
      .Value("ReloadNeeded", State::ReloadNeeded)
      .Value("ReloadImpossible", State::ReloadImpossible)
      .Value("Hidden", State::Hidden);
}

void HudEquipSlotView::Describe(engine::TypeBuilder<HudEquipSlotView>& t) {
  t.Base<BaseView>();
  t.Field("_itemView", &HudEquipSlotView::_itemView);
  t.Field("_availabilityHighlightingView", &HudEquipSlotView::_availabilityHighlightingView);
  t.Field("_uiStyleGroupConfig", &HudEquipSlotView::_uiStyleGroupConfig);
}

void HudEquipSlotView::OnStart() {
  core::CheckUtils::ReferenceExistOrThrow(_itemView, "_itemView", Object().Name());
}

ItemView& HudEquipSlotView::ItemView() const {
  return *_itemView;
}

void HudEquipSlotView::SetSlotState(State state) {
  SetVisible(state != State::Hidden);
  _uiStyleGroupConfig.SetValue(state);
  // Only Selected and NotSelected count as available: ReloadNeeded gives NotAvailable, as do Empty
  // and Hidden. This overrides an earlier direct call of SetAvailabilityHighlighting.
  SetAvailabilityHighlighting(state == State::Selected || state == State::NotSelected);
}

void HudEquipSlotView::SetAvailabilityHighlighting(bool available) const {
  // The highlighting view is optional; without one the call has no effect.
  if (HighlightingView* view = _availabilityHighlightingView.Get())
    view->SetHighlighting(available ? HighlightingView::Highlighting::Normal
                                    : HighlightingView::Highlighting::NotAvailable);
}

}  // namespace ui
