/*
 * Lets the player choose the items for a craft process at an interactive object and asks the
 * server to start it. InitializeFrom stores the process and shows the object, ShowItemsSelection
 * opens the choice of ingredients, and OnConfirmClick sends the chosen ids. The answer ends in
 * OnResult, which closes the selection and finishes the interaction if the process has really
 * started.
 */
#include "ui/items/screens/information/CraftProcessInteractionController.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/crafting/CraftProcesses.h"

namespace ui {

void CraftProcessInteractionController::Describe(engine::TypeBuilder<CraftProcessInteractionController>& t) {
  t.Base<InteractiveObjectItemsController>();
}

void CraftProcessInteractionController::InjectFrom(engine::Scope& scope) {
  InteractiveObjectItemsController::InjectFrom(scope);
  scope.Get(_itemsOperationProcessor);
}

void CraftProcessInteractionController::InitializeFrom(ProcessInteractionInfo info,
                                                       std::function<void()> serverConfirmationCallback,
                                                       SetState setStateHandler,
                                                       const engine::LocalizedString& localizedName) {
  // Moved before the name is read below, which is why the name comes from the member and not from
  // the parameter.
  _info = std::move(info);
  const auto status = core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(_info.InteractionName);
  ShowObject(localizedName, InformationObjectView::State::StartProcess, status.value_or(engine::LocalizedString()),
             std::move(serverConfirmationCallback), std::move(setStateHandler));
}

// Needs InitializeFrom first, because the recipe and the preselected items come from _info. The
// selection gets its items and requirements before the preselected ids are marked, and opens last.
void CraftProcessInteractionController::ShowItemsSelection() {
  const auto required = items::ItemAsResourceUtils::ConvertToCountedUniqueIds(_info.Recipe->Inputs);
  ItemsSelection().InitializeFrom(_info.PreselectedItems, required,
                                  MultipleItemsSelectionController::Selection::AllowOnlyFull,
                                  [this] { CloseItemsSelection(); });
  MultipleItemsSelectionController::ItemIds itemIds;
  for (const items::ItemPtr& item : _info.PreselectedItems) itemIds.push_back(item->Id());
  ItemsSelection().SetPreselectedItems(itemIds);
  OpenItemsSelection();
}

void CraftProcessInteractionController::OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) {
  // Marks the selection as busy before the request goes out; OnResult closes it when the answer
  // comes.
  ItemsSelection().SetOperationInProgress(true);
  const auto request = std::make_shared<meta::StartCraftProcessRequest>();
  request->OwnerItemId = _info.ItemForInteract->Id();
  request->SelectedItemIds = selectedItems;
  using Start = engine::Task<items::IItemsOperationProcessor::OperationResult>;
  _itemsOperationProcessor->ExecuteAsync(request).Then(*this, [this](const Start& start) {
    // The start is cancelled when an operation before it was refused.
    OnResult(start.State() == engine::TaskState::Done ? start.Result().Response.get() : nullptr);
  });
}

// A null response means that the start didn't complete.
void CraftProcessInteractionController::OnResult(const items::AbstractItemOperation* response) {
  // An answer that nobody waits for any more is ignored, so it can't close a selection opened
  // later.
  if (!IsWaiting()) return;
  CloseItemsSelection();
  const auto* started = dynamic_cast<const meta::StartCraftProcessResponse*>(response);
  // The cast gives null for a null response or one of another type. Those, and a response without
  // changed items, close the selection but don't finish the interaction.
  if (started && !started->StartCraftResultDto.ChangedItems.empty()) Finish();
}

}  // namespace ui
