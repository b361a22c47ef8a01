/*
 * Fills a panel with one button per cheat and runs the cheat whose button is clicked. Opening the
 * panel rebuilds the list from the cheating manager, and closing it from the list empties it
 * again. A click either hands the cheat to the manager, which answers through a callback, or swaps
 * the list for a form if the cheat is the one that sends items. The manager has to be set before
 * the panel opens, or the list stays empty.
 */
#include "ui/settings/CheatHubController.h"

#include <algorithm>

#include "cheats/CheatingManager.h"
#include "cheats/Cheats.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/SecretButtonController.h"
#include "ui/settings/SendItemToMailboxCheatSettingsView.h"

namespace ui {

// --- CheatButtonController

void CheatButtonController::Describe(engine::TypeBuilder<CheatButtonController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &CheatButtonController::_view);
  t.Field("_button", &CheatButtonController::_button);
}

void CheatButtonController::OnCreate() {
  // The callback is read at the time of the click, so InitializeFrom can give the button another
  // cheat without subscribing again.
  _button->OnClick().Add(this, [this] {
    if (_callback) _callback(*this);
  });
}

void CheatButtonController::InitializeFrom(const cheats::CheatOperationData& operationData,
                                           ExecuteCheatCallback callback) {
  _operationData = &operationData;
  _callback = std::move(callback);
  _button->SetName(core::LocalizationUtils::CreateLocalizedString(operationData.LocalizedName));
  _button->SetStyle(static_cast<UiStyle>(operationData.UiStyle));
  SetOperationInProgress(false);  // an operation of an earlier cheat may still run
}

void CheatButtonController::SetOperationInProgress(bool inProgress) const {
  _button->SetOperationInProgress(inProgress);
}

// --- CheatHubController

void CheatHubController::Describe(engine::TypeBuilder<CheatHubController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &CheatHubController::_view);
  t.Field("_secretButtonController", &CheatHubController::_secretButtonController);
  t.Field("_closeButton", &CheatHubController::_closeButton);
  t.Field("_allCheats", &CheatHubController::_allCheats);
  t.Field("_cheatButtons", &CheatHubController::_cheatButtons);
  t.Field("_sendItemToMailboxCheatSettingsView", &CheatHubController::_sendItemToMailboxCheatSettingsView);
}

void CheatHubController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] { HideCurrentView(); });
}

void CheatHubController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _cheatButtons.SetContainer(scope);
  _secretButtonController->SetCallback([this] { ShowCheatView(); });  // the panel itself hasn't been created yet
}

void CheatHubController::ShowCheatView() {
  if (!cheats::CheatingManager::IsEnabled()) return;
  InitializeCheatButtons();
  SetVisible(true);
  // Makes the panel start at the list, whatever page it showed before.
  HideForm();
}

void CheatHubController::HideCurrentView() {
  // With the form open, the first call leads back to the list and a second one closes the panel.
  if (_sendItemToMailboxCheatSettingsView->IsVisible()) return HideForm();
  SetVisible(false);
  _cheatButtons.Clear();
}

void CheatHubController::InitializeCheatButtons() {
  _cheatButtons.Clear();
  // Without a manager there are no buttons, so the click handler and the form can use the manager
  // without testing it.
  if (!_cheatingManager) return;
  cheats::ICheatOperationDataRepository::Rows cheats = _cheatingManager->GetAllCheats();
  // The highest order comes first, and equal ones keep the manager's sequence: orders 1, 5, 5
  // become 5, 5, 1.
  std::ranges::stable_sort(cheats, std::ranges::greater(), [](const auto& cheat) { return cheat->Order; });
  for (const auto& cheat : cheats)
    _cheatButtons.Add().Find<CheatButtonController>()->InitializeFrom(
        *cheat, [this](CheatButtonController& row) { OnCheatButtonClick(row); });
}

void CheatHubController::OnCheatButtonClick(CheatButtonController& row) {
  const cheats::CheatOperationData& data = *row.GetOperationData();
  if (engine::As<cheats::SendItemToMailboxCheat>(data.Cheat.get())) return ShowForm(data);
  row.SetOperationInProgress(true);
  // The answer can come long after the panel was closed, and its buttons were used for other cheats.
  const auto onFinished = [uiManager = engine::Ref<UiManager>(Object().FindAbove<UiManager>()),
                           button = engine::Ref<CheatButtonController>(&row), &data](const auto& result) {
    // If the button has been given another cheat, its data differ and its progress display must be
    // left alone. The message below doesn't depend on the button.
    if (button && button->GetOperationData() == &data) button->SetOperationInProgress(false);
    if (uiManager) uiManager->ShowMessageBox(engine::Format("Status: {0}", result.Success), {}, false, {}, false, 0, 0);
  };
  _cheatingManager->ExecuteCheatOperation(data, onFinished, nullptr);
}

void CheatHubController::ShowForm(const cheats::CheatOperationData& data) {
  _allCheats->SetVisible(false);
  _sendItemToMailboxCheatSettingsView->InitializeFrom(data, *_cheatingManager, [this] { HideForm(); });
  _sendItemToMailboxCheatSettingsView->SetVisible(true);
}

void CheatHubController::HideForm() const {
  _sendItemToMailboxCheatSettingsView->SetVisible(false);
  _allCheats->SetVisible(true);
}

}  // namespace ui
