/*
 * Runs one tab: it turns clicks on the button into a callback and reduces three independent flags
 * to the one State that sets the look. The setters for these flags store the value and call
 * UpdateView, which derives the state again. While an item is dragged, UpdateOutlineHighlighters
 * asks the handler whether the item can be dropped here and keeps the answer, which Highlight uses
 * for the outline and the overlay. A drop goes to the same handler with the tab's index.
 */
#include "ui/controllers/tabs/TabSelectorController.h"

#include "engine/scope/Scope.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<TabSelectorController::State>& t) {
  using State = TabSelectorController::State;
  t.Value("Default", State::Default).Value("Selected", State::Selected);
  t.Value("Locked", State::Locked).Value("Alert", State::Alert);
}

void TabSelectorController::Describe(engine::TypeBuilder<TabSelectorController>& t) {
  t.Base<AbstractController>();
  t.Implements<battle::IQuestUiElementGuidelineController, IDropItemHandler, IHighlightingHandler>();
  t.Field("_view", &TabSelectorController::_view);
  t.Field("_button", &TabSelectorController::_button);
  t.Field("_guidelineView", &TabSelectorController::_guidelineView);
  t.Field("_outlineHighlighting", &TabSelectorController::_outlineHighlighting);
  t.Field("_overlayHighlighting", &TabSelectorController::_overlayHighlighting);
  t.Field("_uiStyleConfig", &TabSelectorController::_uiStyleConfig);
  t.Field("_useCallbackIfSelected", &TabSelectorController::_useCallbackIfSelected);
  t.Method("SetSelected", &TabSelectorController::SetSelected);
  t.Method("SetLocked", &TabSelectorController::SetLocked);
  t.Method("SetAlertVisible", &TabSelectorController::SetAlertVisible);
}

void TabSelectorController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  if (auto* manager = scope.TryGet<IItemHighlightingManager>()) manager->RegisterHandler(*this, Object());
}

void TabSelectorController::OnEnable() {
  _button->OnClick().Add(this, [this] { OnButtonClicked(); });
}

void TabSelectorController::OnDisable() {
  // The tab itself is the key of the subscription that OnEnable made. Unlike there, the button may
  // be missing here, and then there is nothing to remove.
  if (const ButtonController* button = _button.Get()) button->OnClick().Remove(this);
}

void TabSelectorController::OnButtonClicked() const {
  if (_selected && !_useCallbackIfSelected) return;
  const auto callback = _callback;  // a copy: the call may set another one
  if (callback) callback();
}

// --- Look

TabSelectorController::State TabSelectorController::GetState() const {
  // The order of the tests is the priority. With _locked and _alert both set the result is Locked,
  // and after SetLocked(false) it becomes Alert, because the flags are kept apart.
  if (_selected) return State::Selected;
  if (_locked) return State::Locked;
  return _alert ? State::Alert : State::Default;
}

void TabSelectorController::SetSelected(bool selected) {
  _selected = selected;
  UpdateView();
}

void TabSelectorController::SetLocked(bool locked) {
  _locked = locked;
  UpdateView();
}

void TabSelectorController::SetAlertVisible(bool visible) {
  _alert = visible;
  UpdateView();
}

void TabSelectorController::UpdateView() const {
  ButtonController& button = *_button;
  const State state = GetState();
  // Follows the derived state and not _alert, so the alert is hidden while the tab is selected or
  // locked and returns afterwards.
  button.SetAlertVisible(state == State::Alert);
  _uiStyleConfig.SetValue(state);
  button.SetInteractable(!_selected);
}

void TabSelectorController::OnAddToGuidelineManager(battle::IQuestGuidelineManager* manager) {
  _button->OnAddToGuidelineManager(manager);
}

void TabSelectorController::SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData*) {
  if (BaseView* guideline = _guidelineView.Get()) guideline->SetVisible(visible && !_selected);
}

// --- Dragged items

void TabSelectorController::OnDropItem(engine::PointerEvent&, items::Item& item) {
  if (_eventsHandler) _eventsHandler->DropItem(item, _index);
}

void TabSelectorController::Highlight(const engine::Ref<HighlightingView>& view) const {
  HighlightingView* highlighting = view.Get();
  // Without a handler a drop would have no effect, so such a tab is not marked as a target either.
  if (!highlighting || !_eventsHandler || _locked || _selected) return;
  highlighting->Object().SetActive(true);
  highlighting->SetHighlighting(_canDropItem ? HighlightingView::Highlighting::Available
                                             : HighlightingView::Highlighting::NotAvailable);
}

void TabSelectorController::UpdateOutlineHighlighters(items::Item& item) {
  if (_locked || _selected) return;
  // The answer is kept because UpdateOverlayHighlighters uses it without asking again. The outline
  // update therefore has to come first for each dragged item; otherwise the overlay would show the
  // answer for an earlier one.
  _canDropItem = _eventsHandler && _eventsHandler->CanDropItem(item, _index);
  Highlight(_outlineHighlighting);
}

void TabSelectorController::UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item&) {
  Highlight(_overlayHighlighting);
}

// Removes the highlight also from a tab that was selected or locked meanwhile.
void TabSelectorController::DisableOutlineHighlighters() {
  if (HighlightingView* view = _outlineHighlighting.Get())
    view->SetHighlighting(HighlightingView::Highlighting::Normal);
}

void TabSelectorController::DisableOverlayHighlighters() {
  if (HighlightingView* view = _overlayHighlighting.Get())
    view->SetHighlighting(HighlightingView::Highlighting::Normal);
}

}  // namespace ui
