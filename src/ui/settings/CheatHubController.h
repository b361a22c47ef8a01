#pragma once

#include <functional>
#include <memory>

#include "cheats/CheatOperationData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"

namespace cheats {
class CheatingManager;
}

namespace ui {

class ButtonController;
class SecretButtonController;
class SendItemToMailboxCheatSettingsView;

// The button for one cheat.
class CheatButtonController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CheatButtonController)
  using ExecuteCheatCallback = std::function<void(CheatButtonController&)>;

  // `operationData` has to outlive the button.
  void InitializeFrom(const cheats::CheatOperationData& operationData, ExecuteCheatCallback callback);
  const cheats::CheatOperationData* GetOperationData() const { return _operationData; }
  void SetOperationInProgress(bool inProgress) const;

  void OnCreate() override;

 private:
  engine::Ref<ButtonController> _button;
  const cheats::CheatOperationData* _operationData = nullptr;
  ExecuteCheatCallback _callback;
};

// A hidden panel of the settings, from which testers run cheats. It opens when its secret button is held, but only if
// cheating.enabled is set.
class CheatHubController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CheatHubController)

  void InjectFrom(engine::Scope& scope) override;
  // Without a manager, the panel shows no cheats. The manager has to outlive the panel.
  void SetCheatingManager(cheats::CheatingManager& cheatingManager) { _cheatingManager = &cheatingManager; }

  void ShowCheatView();
  // Goes back from the form of a cheat to the list, or closes the panel.
  void HideCurrentView();

  void OnCreate() override;

 private:
  void InitializeCheatButtons();
  void OnCheatButtonClick(CheatButtonController& row);
  void ShowForm(const cheats::CheatOperationData& data);
  void HideForm() const;

  engine::Ref<SecretButtonController> _secretButtonController;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<BaseView> _allCheats;  // the page with the list
  GenericListController _cheatButtons;
  engine::Ref<SendItemToMailboxCheatSettingsView> _sendItemToMailboxCheatSettingsView;

  cheats::CheatingManager* _cheatingManager = nullptr;
};

}  // namespace ui
