/*
 * Fills a settings section with rows for logins, nickname, legal texts, storage of the account
 * preferences, leaving and resetting, and carries out what their buttons ask for. InitializeFrom
 * has to run first: it stores the services and callbacks, then adds rows depending on session,
 * platform and cheats. Button texts, colours and visibility aren't kept here but read again from
 * the shared AccountPreferences whenever UpdateAccountSettings runs. Taps that change something
 * first ask through a UiManager message box; the confirmed action then publishes an event or calls
 * the preferences or login services.
 */
#include "ui/settings/AccountSettingsController.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "cheats/CheatingManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/TermsAndPrivacyUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/account/AccountManager.h"
#include "net/login/ILoginService.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/NicknameSettingsController.h"
#include "ui/settings/SettingsButtons.h"
#include "ui/settings/SettingsRows.h"

namespace ui {

namespace {

// Messages are logged under this name, which differs from the class name; search the log for it.
const engine::Logger kLog = engine::Logger::Get("GamePreferencesController");

// The asset has to exist before the first call, because the pointer is dereferenced directly.
const battle::LocalizationConstantsAsset& Constants() {
  return *battle::LocalizationConstantsAsset::Instance();
}

bool IsAndroid() {
  return engine::Platform() == engine::PlatformKind::Android;
}

}  // namespace

// Lists the fields known to the engine by name. Members that InitializeFrom and the Add methods
// fill at run time, such as _container, _logins and _isSession, aren't among them.
void AccountSettingsController::Describe(engine::TypeBuilder<AccountSettingsController>& t) {
  using Self = AccountSettingsController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_accountPreferenceContainer", &Self::_accountPreferenceContainer);
  t.Field("_nickname", &Self::_nickname);
  t.Field("_termsOfServiceLabel", &Self::_termsOfServiceLabel);
  t.Field("_privacyPolicyLabel", &Self::_privacyPolicyLabel);
  t.Field("_openUrlButton", &Self::_openUrlButton);
  t.Field("_leaveSessionLabel", &Self::_leaveSessionLabel);
  t.Field("_leaveSessionButtonText", &Self::_leaveSessionButtonText);
  t.Field("_goToLobbyLabel", &Self::_goToLobbyLabel);
  t.Field("_goToLobbyButtonText", &Self::_goToLobbyButtonText);
  t.Field("_resetAccountLabel", &Self::_resetAccountLabel);
  t.Field("_resetAccountButtonText", &Self::_resetAccountButtonText);
  t.Field("_leaveSessionConfirmMessage", &Self::_leaveSessionConfirmMessage);
  t.Field("_goToLobbyConfirmMessage", &Self::_goToLobbyConfirmMessage);
  t.Field("_resetAccountConfirmMessage", &Self::_resetAccountConfirmMessage);
}

// --- The rows

void AccountSettingsController::InitializeFrom(engine::Scope& container, Configuration configuration) {
  // The services are kept as plain pointers, so the scope has to outlive this controller. All
  // members are set before the first row is added, since AddAccountRows already uses _container,
  // _uiManager and _onChanged.
  _container = &container;
  // The controller's object has to be below a UiManager in the scene by now.
  _uiManager = Object().FindAbove<UiManager>();
  _eventManager = &container.Get<core::EventManager>();
  _onChanged = std::move(configuration.OnChanged);
  _closeScreen = std::move(configuration.CloseScreen);
  _isSession = configuration.IsSession;
  const SettingsRows& rows = configuration.Rows;
  engine::SceneObject& section = *_accountPreferenceContainer;
  if (!_isSession) AddAccountRows(rows);
  if (configuration.ShowLeaveButton) AddWayOut(rows);
  // The reset row exists only outside a session and with cheats enabled. Everywhere else
  // _resetAccount stays unset, so other methods test it before use.
  if (_isSession || !cheats::CheatingManager::IsEnabled()) return;
  for (int i = 0; i < 3; ++i) rows.AddSpace(section);
  _resetAccount = &rows.AddButton(section, _resetAccountLabel, _resetAccountButtonText,
                                  [this](const auto& row) { ResetAccount(row); });
  _resetAccount->Button().SetStyle(UiStyle::Red);
}

void AccountSettingsController::AddWayOut(const SettingsRows& rows) {
  engine::SceneObject& section = *_accountPreferenceContainer;
  // Both variants share this handler, because Leave itself distinguishes between session and
  // lobby. Only the session's button is red.
  const auto leave = [this](const auto&) { Leave(); };
  if (_isSession)
    rows.AddButton(section, _leaveSessionLabel, _leaveSessionButtonText, leave).Button().SetStyle(UiStyle::Red);
  else
    rows.AddButton(section, _goToLobbyLabel, _goToLobbyButtonText, leave);
}

void AccountSettingsController::AddAccountRows(const SettingsRows& rows) {
  engine::SceneObject& section = *_accountPreferenceContainer;
  // On Android this gives Facebook, Google Play, then the two storage rows; on other mobile
  // platforms only Facebook; elsewhere none of them, so the space below is left out too.
  if (engine::IsMobile()) AddLogin(rows, Provider::Facebook);
  if (IsAndroid()) {
    AddLogin(rows, Provider::GooglePlayGamesServices);
    AddExternalStorage(rows);
  }
  if (engine::IsMobile()) rows.AddSpace(section);
  _nickname->AddRow(rows, section, *_uiManager, _container->Get<net::AccountManager>(), _onChanged);
  rows.AddSpace(section);
  rows.AddButton(section, _termsOfServiceLabel, _openUrlButton,
                 [](const auto&) { core::TermsAndPrivacyUtils::OpenTermsOfService(); });
  rows.AddButton(section, _privacyPolicyLabel, _openUrlButton,
                 [](const auto&) { core::TermsAndPrivacyUtils::OpenPrivacyPolicy(); });
  rows.AddSpace(section);
  // Set before the update, which returns at once without it. The login and storage rows were added
  // with empty button texts and get them only from this update.
  _hasAccountRows = true;
  UpdateAccountSettings();
}

void AccountSettingsController::AddLogin(const SettingsRows& rows, Provider provider) {
  // The button text stays empty here because it depends on the login state; UpdateLogins sets it.
  ButtonSettingsController& row = rows.AddButton(*_accountPreferenceContainer, TextsOf(provider).ConnectButtonText, {},
                                                 [this, provider](const auto&) { Connect(provider); });
  _logins.push_back({provider, &row});
}

void AccountSettingsController::AddExternalStorage(const SettingsRows& rows) {
  const battle::AndroidGroup& texts = Constants().Android;
  engine::SceneObject& section = *_accountPreferenceContainer;
  // Both storage rows are always added together, so UpdateAccountSettings tests only this one
  // before it updates the two.
  _moveAccountPreferencesToExternalStorage =
      &rows.AddButton(section, texts.MoveAccountPreferencesToExternalStorageLabel, {},
                      [this](const auto&) { MoveAccountPreferences(); });
  _loadAccountPreferencesFromExternalStorage =
      &rows.AddButton(section, texts.LoadAccountPreferencesFromExternalStorageLabel, {},
                      [this](const auto&) { LoadAccountPreferences(); });
}

AccountSettingsController::LoginTexts AccountSettingsController::TextsOf(Provider provider) {
  // A generic lambda, so the two groups of texts only need members of the same names, not a common
  // type. Any provider other than Facebook gets the Google Play texts.
  const auto textsOf = [](const auto& group) {
    return LoginTexts{group.ConnectButtonText, group.LogIn, group.LoggedIn, group.ConnectConfirmMessage,
                      group.AlreadyLoggedIn};
  };
  return provider == Provider::Facebook ? textsOf(Constants().Facebook) : textsOf(Constants().GooglePlay);
}

// --- State of the rows

void AccountSettingsController::UpdateAccountSettings() const {
  if (!_hasAccountRows) return;
  _nickname->Refresh();
  UpdateLogins();
  if (_moveAccountPreferencesToExternalStorage) UpdateExternalStorage();
  if (_resetAccount) _resetAccount->Button().SetOperationInProgress(false);  // the server may have refused the reset
}

// Without a login, all rows are visible and offer to log in. Once linked, only the row of the
// current provider remains: with Facebook on Android, its row turns yellow with the LoggedIn text
// and the Google Play row disappears.
void AccountSettingsController::UpdateLogins() const {
  const Provider current = core::AccountPreferences::Shared().GetLoginType();
  const bool isLinked = current != Provider::None;
  // An unknown type is only logged. It still counts as linked and matches no row, so the loop
  // below hides all login rows.
  if (current != Provider::None && current != Provider::Facebook && current != Provider::GooglePlayGamesServices)
    kLog.Error("Unexpected login type (loginType={loginType})", static_cast<int32_t>(current));
  for (const LoginRow& login : _logins) {
    login.Row->SetVisible(!isLinked || login.LoginProvider == current);
    const LoginTexts texts = TextsOf(login.LoginProvider);
    login.Row->Button().SetName(isLinked ? texts.LoggedIn : texts.LogIn);
    login.Row->Button().SetStyle(isLinked ? UiStyle::Yellow : UiStyle::Default);
  }
}

void AccountSettingsController::UpdateExternalStorage() const {
  const battle::AndroidGroup& texts = Constants().Android;
  const core::DeviceStorageType storage = core::AccountPreferences::Shared().GetStorageType();
  ButtonController& button = _moveAccountPreferencesToExternalStorage->Button();
  switch (storage) {
    case core::DeviceStorageType::Internal:
      button.SetName(texts.MoveAccountPreferencesToExternalStorageButtonUndone);
      button.SetStyle(UiStyle::Default);
      break;
    case core::DeviceStorageType::External:
      button.SetName(texts.MoveAccountPreferencesToExternalStorageButtonDone);
      button.SetStyle(UiStyle::Yellow);
      break;
    // Looks undone as with internal storage, but red. MoveAccountPreferences returns early for
    // this state, so a tap has no effect.
    case core::DeviceStorageType::ExternalDenied:
      button.SetName(texts.MoveAccountPreferencesToExternalStorageButtonUndone);
      button.SetStyle(UiStyle::Red);
      break;
    default:
      // Unlike an unknown login type, an unknown storage type ends the whole update: the load row
      // and the reset button keep their former state.
      throw engine::OutOfRange("storage", "Unknown storage type: " + std::to_string(static_cast<int32_t>(storage)));
  }
  // Loading is offered only while the preferences are internal, the same condition that
  // LoadAccountPreferences checks.
  _loadAccountPreferencesFromExternalStorage->SetVisible(storage == core::DeviceStorageType::Internal);
}

// Not a pure query: it also shows or hides the alert mark on each login row. Without login rows,
// as in a session or on a desktop, the result is false even if no provider is linked.
bool AccountSettingsController::HasAlert() const {
  const bool isUnlinked = core::AccountPreferences::Shared().GetLoginType() == Provider::None;
  for (const LoginRow& login : _logins) login.Row->Button().SetAlertVisible(isUnlinked);
  return isUnlinked && !_logins.empty();
}

// --- Logins

void AccountSettingsController::Connect(Provider provider) const {
  const LoginTexts texts = TextsOf(provider);
  // A linked provider's row stays visible and can be tapped, so this case only shows a notice with
  // nothing to confirm.
  if (core::AccountPreferences::Shared().GetLoginType() == provider)
    return _uiManager->ShowMessageBox(texts.AlreadyLoggedIn, {});
  const auto connect = [this, provider] {
    // The screen closes before the event is published. The lambda still reads _eventManager
    // afterwards, so _closeScreen must not destroy this controller immediately.
    _closeScreen();
    meta::ConnectExternalLoginProviderClickedEventArgs eventArgs;
    eventArgs.ExternalLoginProvider = provider;
    _eventManager->Publish(eventArgs);
  };
  _uiManager->ShowMessageBox(texts.ConnectConfirmMessage, connect, true);
}

void AccountSettingsController::MoveAccountPreferences() const {
  auto& preferences = core::AccountPreferences::Shared();
  if (preferences.GetStorageType() != core::DeviceStorageType::Internal) return;
  // The callback gets no result; UpdateAccountSettings reads the new storage type instead. It
  // holds a Ref and tests it, since the controller may be gone when the move ends.
  const auto move = [&preferences, self = engine::Ref<const AccountSettingsController>(this)] {
    preferences.MoveToExternalStorage([self] {
      if (self) self->UpdateAccountSettings();
    });
  };
  _uiManager->ShowMessageBox(Constants().Android.MoveAccountPreferencesToExternalStorageConfirmMessage, move, true);
}

void AccountSettingsController::LoadAccountPreferences() const {
  auto& preferences = core::AccountPreferences::Shared();
  if (preferences.GetStorageType() != core::DeviceStorageType::Internal) return;
  const engine::Ref<const AccountSettingsController> self(this);
  // Receives a continuation from the preferences and passes it on as the box's confirm action, so
  // loading continues only after the player has confirmed the notice.
  const auto tellNothingToLoad = [self](std::function<void()> onClosed) {
    if (self)
      self->_uiManager->ShowMessageBox(Constants().Android.NothingToLoadFromExternalStorageMessage,
                                       std::move(onClosed));
  };
  const auto load = [&preferences, self, tellNothingToLoad] {
    preferences.LoadFromExternalStorage(tellNothingToLoad, [self](bool loaded) {
      if (self) self->OnAccountPreferencesLoaded(loaded);
    });
  };
  _uiManager->ShowMessageBox(Constants().Android.LoadAccountPreferencesFromExternalStorageConfirmMessage, load, true);
}

// The rows are refreshed in either case, but only loaded preferences lead to a new login. The old
// login is reset and logged off before the new one is requested, and the screen closes last.
void AccountSettingsController::OnAccountPreferencesLoaded(bool loaded) const {
  UpdateAccountSettings();
  if (!loaded) return;
  _container->Get<meta::IAuthServiceSender>().ResetLogin();
  _container->Get<net::ILoginService>().Logoff();
  _eventManager->Publish(meta::RequestReloginEventArgs());
  _closeScreen();
}

// --- Leaving and resetting the account

void AccountSettingsController::Leave() const {
  const auto leave = [this] {
    if (_isSession) {
      _eventManager->Publish(battle::LeaveSessionClickedEventArgs());
    } else {
      // Going to the lobby publishes the same request as loading preferences does, but without
      // resetting the login or logging off here.
      _eventManager->Publish(meta::RequestReloginEventArgs());
    }
  };
  _uiManager->ShowMessageBox(_isSession ? _leaveSessionConfirmMessage : _goToLobbyConfirmMessage, leave, true);
}

// The row is captured by reference, so it has to exist until the message box is answered.
void AccountSettingsController::ResetAccount(const ButtonSettingsController& row) const {
  const auto reset = [this, &row] {
    // Set before publishing, so that an UpdateAccountSettings call during the event can already
    // clear it again.
    row.Button().SetOperationInProgress(true);
    _eventManager->Publish(meta::ResetAccountClickedEventArgs());
  };
  _uiManager->ShowMessageBox(_resetAccountConfirmMessage, reset, true);
}

}  // namespace ui
