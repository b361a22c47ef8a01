/*
 * Fills a requirement row from values that its owner has already worked out. The text block and
 * the item block are shown independently of each other, each by the method that fills it, while
 * the send button has its own visibility and callback. Clear resets the status and hides both
 * blocks, so a row can be reused by clearing it and then setting the parts it needs.
 */
#include "ui/construction/ModuleRequirementController.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/ToggleView.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void ModuleRequirementController::Describe(engine::TypeBuilder<ModuleRequirementController>& t) {
  using Self = ModuleRequirementController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_toggleView", &Self::_toggleView);
  t.Field("_textBlock", &Self::_textBlock);
  t.Field("_textRequirementLocalizeStringEvent", &Self::_textRequirementLocalizeStringEvent);
  t.Field("_sendButton", &Self::_sendButton);
  t.Field("_sendButtonBlock", &Self::_sendButtonBlock);
  t.Field("_itemsBlock", &Self::_itemsBlock);
  t.Field("_itemsList", &Self::_itemsList);
}

void ModuleRequirementController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_photoStudioManager);
}

void ModuleRequirementController::SetTextRequirement(bool isComplete, const engine::LocalizedString& text) const {
  _textRequirementLocalizeStringEvent->SetString(text);
  _textBlock->SetVisible(true);
  SetStatus(isComplete);
}

void ModuleRequirementController::SetStatus(bool isComplete) const {
  _toggleView->SetOn(isComplete);
}

// An empty span only hides the block; cells from an earlier call stay in the list, unseen, until
// the next call with items reuses or clears them.
void ModuleRequirementController::AddItemRequirements(std::span<const ItemRequirement> requirements) {
  if (!requirements.empty()) {
    int32_t count = 0;
    for (const ItemRequirement& requirement : requirements) ShowItem(requirement, count++);
    // Three requirements use the indices 0 to 2 and leave count at 3, so cells from an earlier,
    // longer list are dropped from there on.
    _itemsList.ClearAfter(count);
  }
  _itemsBlock->SetVisible(!requirements.empty());
}

void ModuleRequirementController::ShowItem(const ItemRequirement& requirement, int32_t index) {
  using Highlighting = ItemView::Highlighting;
  // The list's entries must contain an ItemView, as the result is used directly.
  ItemView& cell = *_itemsList.GetOrAdd(index).Find<ItemView>();
  cell.InitializeFrom(requirement.Item.get(), false, false);
  cell.ClickEventsHandler = _itemSelectionController;
  // With nothing to send, the cell shows just the required count and a neutral outline. Otherwise
  // it gets both counts, such as 3 sent of 10, and the outline tells whether the player can send
  // some now.
  if (requirement.ShowOnlyRequiredCount) {
    cell.SetQuantity(requirement.CountRequired, false);
    cell.SetOutlineHighlighting(Highlighting::Normal);
  } else {
    cell.SetQuantity(requirement.CountSent, requirement.CountRequired, true, true);
    cell.SetOutlineHighlighting(requirement.CanSendResource ? Highlighting::Available : Highlighting::NotAvailable);
  }
  _photoStudioManager->SetItemIcon(requirement.Item.get(), cell, true);
}

void ModuleRequirementController::SetSendButtonVisible(bool visible) const {
  _sendButtonBlock->SetVisible(visible);
}

void ModuleRequirementController::SetSendButtonCallback(std::function<void()> callback) {
  engine::EventList& clicks = _sendButton->OnClick();
  // The handler is keyed by this row, so removing it first keeps a reused row from running an old
  // callback as well. An empty callback just detaches the old one.
  clicks.Remove(this);
  if (callback) clicks.Add(this, std::move(callback));
}

void ModuleRequirementController::SetSendButtonInteractable(bool canSendAnything) const {
  // Setting the button's state also shows its block, so a caller that wants it hidden has to hide
  // it after this call.
  SetSendButtonVisible(true);
  ButtonController& button = *_sendButton;
  button.SetInteractable(canSendAnything);
  button.SetStyle(canSendAnything ? UiStyle::Yellow : UiStyle::Green);
}

// The item cells and the button's callback are kept; only the visibility of the blocks and the
// status change.
void ModuleRequirementController::Clear() const {
  SetStatus(false);
  _textBlock->SetVisible(false);
  _itemsBlock->SetVisible(false);
}

}  // namespace ui
