/*
 * Shows the state of an equipment slot by visibility, frame colour and highlighting; frame and
 * highlighting may be missing, but the item view is checked at start.
 */
#include "ui/items/views/HudEquipSlotView.h"

#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "ui/items/views/ItemView.h"

namespace ui {

void HudEquipSlotView::Describe(engine::TypeBuilder<HudEquipSlotView>& t) {
  t.Base<BaseView>();
  t.Field("_itemView", &HudEquipSlotView::_itemView);
  t.Field("_availabilityHighlightingView", &HudEquipSlotView::_availabilityHighlightingView);
  t.Field("_frame", &HudEquipSlotView::_frame);
  t.Field("_frameColors", &HudEquipSlotView::_frameColors);
}

void HudEquipSlotView::OnStart() {
  core::CheckUtils::ReferenceExistOrThrow(_itemView, "_itemView", Object().Name());
}

void HudEquipSlotView::SetSlotState(State state) {
  SetVisible(state != State::Hidden);
  // The state is the index, so the colours have to follow the order of State, with an entry for
  // Hidden too, as the lookup also runs then.
  if (engine::Graphic* frame = _frame.Get()) frame->SetColor(_frameColors.at(static_cast<size_t>(state)));
  if (HighlightingView* view = _availabilityHighlightingView.Get()) {
    // States other than these two, Hidden included, are highlighted as not available.
    const bool isReady = state == State::Selected || state == State::NotSelected;
    view->SetHighlighting(isReady ? HighlightingView::Highlighting::Normal
                                  : HighlightingView::Highlighting::NotAvailable);
  }
}

}  // namespace ui
