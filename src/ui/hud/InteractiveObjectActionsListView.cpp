/*
 * Shows what the player is looking at and the buttons for acting on it. One switcher picks the
 * description by ViewState, so a new description replaces the one before. Buttons come from two
 * fixed views, main and special, and from a shared pool that grows on demand and is emptied only
 * by hiding. A description is set first and its icon overridden afterwards, because setting one
 * hides the override. The countdown lies outside the switcher and has to be cleared separately.
 */
#include "ui/hud/InteractiveObjectActionsListView.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/style/Switchers.h"
#include "ui/items/screens/containers/PlaceItemsController.h"
#include "ui/items/screens/information/CraftProcessInteractionController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using View = InteractiveObjectActionsListView;

// The strings are independent of the identifiers, so renaming an enumerator leaves its registered
// name as it was.
void Describe(engine::TypeBuilder<View::ViewState>& t) {
  using enum View::ViewState;
  t.Value("None", None).Value("Item", Item).Value("Object", Object).Value("DeprecatedDoor", DeprecatedDoor);
  t.Value("PlaceItem", PlaceItem).Value("DeprecatedLadder", DeprecatedLadder).Value("SelectItem", SelectItem);
  t.Value("StartCraft", StartCraft);
}

void View::Describe(engine::TypeBuilder<View>& t) {
  t.Base<BaseView>();
  t.Field("_viewSwitcher", &View::_viewSwitcher);
  t.Field("_shortInformationItemView", &View::_shortInformationItemView);
  t.Field("_overrideObjectIcon", &View::_overrideObjectIcon);
  t.Field("_informationObjectView", &View::_informationObjectView);
  t.Field("_placeItemsController", &View::_placeItemsController);
  t.Field("_startCraftController", &View::_startCraftController);
  t.Field("_countdown", &View::_countdown);
  t.Field("_actionButtonTemplate", &View::_actionButtonTemplate);
  t.Field("_actionsRoot", &View::_actionsRoot);
  t.Field("_specialActionsRoot", &View::_specialActionsRoot);
  t.Field("_raycastBlocker", &View::_raycastBlocker);
  t.Field("_mainActionView", &View::_mainActionView);
  t.Field("_specialActionView", &View::_specialActionView);
}

// The blocker's own active flag is the only record of this; no copy is kept that could get out of
// step.
bool View::IsInputBlock() const {
  return _raycastBlocker->IsActiveSelf();
}

void View::SetRaycastBlocker(bool value) const {
  _raycastBlocker->SetActive(value);
}

void View::SetState(ViewState state) const {
  // The switcher gets the bare number of the enumerator, so renumbering ViewState changes which
  // description appears.
  _viewSwitcher->SetState(static_cast<int32_t>(state));
}

void View::SetVisible(bool value) {
  BaseView::SetVisible(value);
  // Showing the view again doesn't bring the description back; one of the setters has to be called
  // for that.
  if (!value) SetState(ViewState::None);
}

// --- Buttons

ButtonController& View::GetOrCreateActionButton(engine::SceneObject& actionRoot) {
  // Being hidden is what marks a button as free. The caller has to show the one it gets, or the
  // next call hands out the same button again.
  const auto free = std::ranges::find_if(_actionViews, [](const auto& button) { return !button->IsVisible(); });
  if (free != _actionViews.end()) {
    (*free)->Object().SetParent(&actionRoot, false);
    return **free;
  }
  // The template must contain a ButtonController, since the result of the search is dereferenced
  // at once.
  auto& button = *engine::Instantiate(*_actionButtonTemplate, &actionRoot)->FindBelow<ButtonController>();
  _actionViews.push_back(&button);
  return button;
}

// A secondary action never takes the main button. If a secondary action comes first and a normal
// one second, the first gets a pooled button and the second still gets the main one.
ButtonController& View::AddActionView(bool isSecondaryAction) {
  // There is one main button; when it is taken, further actions stand below it.
  ButtonController& button =
      isSecondaryAction || _mainActionView->IsVisible() ? GetOrCreateActionButton(*_actionsRoot) : *_mainActionView;
  button.SetVisible(true);
  return button;
}

// Draws on the same pool as AddActionView, so a button that once stood under the actions root can
// reappear under the special one.
ButtonController& View::AddSpecialActionView(bool isSecondaryAction) {
  ButtonController& button = isSecondaryAction || _specialActionView->IsVisible()
                                 ? GetOrCreateActionButton(*_specialActionsRoot)
                                 : *_specialActionView;
  button.SetVisible(true);
  return button;
}

void View::Clear() const {
  _mainActionView->SetVisible(false);
  _specialActionView->SetVisible(false);
  // Pooled buttons are hidden rather than destroyed, which frees them for the next list.
  for (const auto& button : _actionViews) button->SetVisible(false);
}

void View::SetButtonsVisible(bool value) const {
  _actionsRoot->SetActive(value);
}

// --- Description of the object

void View::HideOverrideIcon() const {
  _overrideObjectIcon->SetVisible(false);
}

ItemView& View::SetItem(const items::Item& item) const {
  HideOverrideIcon();
  _shortInformationItemView->InitializeFrom(&item, false, false);
  SetState(ViewState::Item);
  return *_shortInformationItemView;
}

void View::SetObject(const engine::LocalizedString& localizedName, InformationObjectView::State state,
                     const engine::LocalizedString& localizedStatusName) const {
  HideOverrideIcon();
  _informationObjectView->InitializeFrom(localizedName, state, localizedStatusName);
  // Either text is enough to show the object: an empty name with a status still gives Object, and
  // only two empty texts give None.
  const bool isNameless = localizedName.IsEmpty() && localizedStatusName.IsEmpty();
  SetState(isNameless ? ViewState::None : ViewState::Object);
}

// Call this after SetObject or SetPlaceItems, as both hide the override again. The icons of both
// descriptions are turned off, so it needn't know which one is showing.
ItemView& View::OverrideIcon(const items::Item& item) const {
  _overrideObjectIcon->SetVisible(true);
  _overrideObjectIcon->InitializeFrom(&item, true, false);
  _informationObjectView->SetIconEnabled(false);
  _placeItemsController->SetIconEnabled(false);
  return *_overrideObjectIcon;
}

void View::SetPlaceItems(battle::HudPlaceItemsInfo placeItemsInfo, const engine::LocalizedString& localizedName,
                         std::function<void()> serverConfirmationCallback) {
  HideOverrideIcon();
  SetState(ViewState::PlaceItem);
  // The controller calls this to switch between its normal display and the item selection. The
  // action buttons are hidden during selection and return with the normal state. It captures this
  // view, which therefore has to outlive its use.
  const auto setState = [this](bool isNormal) {
    SetState(isNormal ? ViewState::PlaceItem : ViewState::SelectItem);
    SetButtonsVisible(isNormal);
  };
  _placeItemsController->InitializeFrom(std::move(placeItemsInfo), std::move(serverConfirmationCallback), setState,
                                        localizedName);
}

void View::SetCraftItems(battle::ProcessInteractionInfo processInteractionInfo,
                         const engine::LocalizedString& localizedName,
                         std::function<void()> serverConfirmationCallback) {
  HideOverrideIcon();
  SetState(ViewState::StartCraft);
  const auto setState = [this](bool isNormal) {
    SetState(isNormal ? ViewState::StartCraft : ViewState::SelectItem);
    SetButtonsVisible(isNormal);
  };
  _startCraftController->InitializeFrom(std::move(processInteractionInfo), std::move(serverConfirmationCallback),
                                        setState, localizedName);
}

void View::ShowPlaceItemsSelection() const {
  // The request is ignored unless the place-items display is up.
  if (_placeItemsController->IsVisible()) _placeItemsController->ShowItemsSelection();
}

void View::ShowPlaceItemsForCraftSelection() const {
  if (_startCraftController->IsVisible()) _startCraftController->ShowItemsSelection();
}

void View::SetCountdown(float duration, float timeLeft, const engine::LocalizedString* inProgressLabel) const {
  _countdown->SetVisible(true);
  _countdown->StartCountdown(duration, timeLeft);
  _countdown->SetInProgressLabel(inProgressLabel);
  // The countdown takes the place of the description. ClearCountdown only hides the countdown, so
  // the description has to be set anew afterwards.
  SetState(ViewState::None);
}

void View::ClearCountdown() const {
  _countdown->SetVisible(false);
}

}  // namespace ui
