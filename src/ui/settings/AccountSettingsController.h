#pragma once

#include <functional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}

namespace ui {

class ButtonSettingsController;
class NicknameSettingsController;
class SettingsRows;
class UiManager;

// The section of the settings about the player's account, and the ways out of the current place. Raids only have the
// latter.
class AccountSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AccountSettingsController)

  // `onChanged` is called when the meta server has answered, `closeScreen` when the player leaves the place.
  struct Configuration {
    const SettingsRows& Rows;
    bool ShowLeaveButton = false;
    bool IsSession = false;
    std::function<void()> OnChanged;
    std::function<void()> CloseScreen;
  };

  // Adds the rows. Call it once. The scope has to outlive the section.
  void InitializeFrom(engine::Scope& container, Configuration configuration);
  // Whether the button to leave ends a raid, or goes to the lobby.
  void SetIsSession(bool isSession) { _isSession = isSession; }
  // Shows the current state of the account and its logins.
  void UpdateAccountSettings() const;
  // Also marks the buttons that need the player's attention.
  bool HasAlert() const;

 private:
  using Provider = core::ExternalLoginProvider;
  struct LoginTexts {
    const engine::LocalizedString& ConnectButtonText;
    const engine::LocalizedString& LogIn;
    const engine::LocalizedString& LoggedIn;
    const battle::MessageBoxConfiguration& ConnectConfirmMessage;
    const battle::MessageBoxConfiguration& AlreadyLoggedIn;
  };
  struct LoginRow {
    Provider LoginProvider;
    ButtonSettingsController* Row;
  };

  static LoginTexts TextsOf(Provider provider);
  void AddAccountRows(const SettingsRows& rows);
  void AddWayOut(const SettingsRows& rows);
  void AddLogin(const SettingsRows& rows, Provider provider);
  void AddExternalStorage(const SettingsRows& rows);
  void UpdateLogins() const;
  void UpdateExternalStorage() const;

  void Connect(Provider provider) const;
  void MoveAccountPreferences() const;
  void LoadAccountPreferences() const;
  void OnAccountPreferencesLoaded(bool loaded) const;
  void Leave() const;
  void ResetAccount(const ButtonSettingsController& row) const;

  engine::Ref<engine::SceneObject> _accountPreferenceContainer;
  engine::Ref<NicknameSettingsController> _nickname;
  engine::LocalizedString _termsOfServiceLabel;
  engine::LocalizedString _privacyPolicyLabel;
  engine::LocalizedString _openUrlButton;
  engine::LocalizedString _leaveSessionLabel;
  engine::LocalizedString _leaveSessionButtonText;
  engine::LocalizedString _goToLobbyLabel;
  engine::LocalizedString _goToLobbyButtonText;
  engine::LocalizedString _resetAccountLabel;
  engine::LocalizedString _resetAccountButtonText;
  battle::MessageBoxConfiguration _leaveSessionConfirmMessage;
  battle::MessageBoxConfiguration _goToLobbyConfirmMessage;
  battle::MessageBoxConfiguration _resetAccountConfirmMessage;

  engine::Scope* _container = nullptr;
  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  std::function<void()> _onChanged;
  std::function<void()> _closeScreen;
  bool _isSession = false;
  bool _hasAccountRows = false;
  std::vector<LoginRow> _logins;                      // empty on devices without these services
  ButtonSettingsController* _resetAccount = nullptr;  // null without cheats
  ButtonSettingsController* _moveAccountPreferencesToExternalStorage = nullptr;    // null except on Android
  ButtonSettingsController* _loadAccountPreferencesFromExternalStorage = nullptr;  // null except on Android
};

}  // namespace ui
