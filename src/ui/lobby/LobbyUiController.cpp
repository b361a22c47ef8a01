/*
 * Runs the lobby screen: it publishes button presses as events and offers setters through which
 * the lobby's state changes what is shown. OnCreate connects the buttons, InjectFrom fetches the
 * event manager and subscribes to events, and Shutdown removes those subscriptions. Before
 * InjectFrom and after Shutdown there is no event manager, and the buttons that publish events do
 * nothing. The covers for the login and for loading the account fade independently, each with its
 * own tween.
 */
#include "ui/lobby/LobbyUiController.h"

#include "battle/client/settings/SoundVolumes.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/platform/Platform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "meta/account/Account.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/lobby/LobbyEvents.h"
#include "ui/lobby/SocialButtonsController.h"
#include "ui/screens/UiEvents.h"
#include "ui/settings/GamePreferencesController.h"

namespace ui {

namespace {

constexpr const char* kTable = "UI_Main";

// Set by RegisterConfigVars, which has to run before InjectFrom reads the variable.
core::ConfigVar* _disableLobbyWarning;

// Fades a cover in or out. A hidden cover is deactivated, so that it blocks no taps.
void SetCovered(const engine::Ref<engine::CanvasGroup>& cover, bool covered, engine::Tween& fade) {
  constexpr float kFadeTime = 0.3f;  // seconds
  engine::CanvasGroup& group = *cover;
  // Stops an earlier fade first, because the end of a fade-out would deactivate a cover that has
  // been shown again in the meantime.
  fade.Kill();
  // A cover that fades in has to be active from the start to be seen. One that fades out stays
  // active until its fade is done.
  if (covered) group.Object().SetActive(true);
  fade = FadeTo(group, covered ? 1 : 0, kFadeTime);
  if (!covered) fade.OnDone([&group] { group.Object().SetActive(false); });
}

}  // namespace

void LobbyUiController::Describe(engine::TypeBuilder<LobbyUiController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &LobbyUiController::_view);
  t.Field("_termsAndPolicyMessage", &LobbyUiController::_termsAndPolicyMessage);
  t.Field("_cbtWarningView", &LobbyUiController::_cbtWarningView);
  t.Field("_loginView", &LobbyUiController::_loginView);
  t.Field("_retrievingInformationView", &LobbyUiController::_retrievingInformationView);
  t.Field("_customServerView", &LobbyUiController::_customServerView);
  t.Field("_matchmakingView", &LobbyUiController::_matchmakingView);
  t.Field("_inputField", &LobbyUiController::_inputField);
  t.Field("_connectButton", &LobbyUiController::_connectButton);
  t.Field("_findMatchButton", &LobbyUiController::_findMatchButton);
  t.Field("_mapName", &LobbyUiController::_mapName);
  t.Field("_musicOffButton", &LobbyUiController::_musicOffButton);
  t.Field("_music", &LobbyUiController::_music);
  t.Field("_manageShelterButton", &LobbyUiController::_manageShelterButton);
  t.Field("_settingsButton", &LobbyUiController::_settingsButton);
  t.Field("_accountCharacterVisual", &LobbyUiController::_accountCharacterVisual);
  t.Field("_socialButtons", &LobbyUiController::_socialButtons);
  t.Field("_buildInfo", &LobbyUiController::_buildInfo);
}

void LobbyUiController::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_disableLobbyWarning, {"cbt.disable_lobby_warning", "false", "Disable cbt warning in lobby"});
}

void LobbyUiController::OnCreate() {
  // makeEvent runs at the click and not here, so that the connect event gets the address that is
  // in the field at that moment.
  const auto publish = [this](const engine::Ref<ButtonController>& button, auto makeEvent) {
    button->OnClick().Add(this, [this, makeEvent] {
      if (_eventManager) _eventManager->Publish(makeEvent());
    });
  };
  publish(_connectButton, [this] { return ConnectButtonClickedEventArgs(_inputField->Text()); });
  publish(_findMatchButton, [this] { return FindMatchButtonClickedEventArgs(_mapName); });
  publish(_manageShelterButton, [] { return ManageShelterButtonClickedEventArgs(); });

  NameMusicButton();
  _musicOffButton->OnClick().Add(this, [this] {
    battle::SetMusicOff(!battle::IsMusicOff());
    NameMusicButton();
  });
}

void LobbyUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager);
  // The subscriptions use this object as their key, which lets Shutdown remove them together.
  _eventManager->Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>(
      [](const auto& eventArgs) { engine::OpenAddress(eventArgs.Url); }, this);
  // The character gives way to the settings: it is hidden while they are visible and comes back
  // when they are closed.
  _eventManager->Subscribe<GamePreferencesViewVisibleChangedEventArgs>(
      [this](const auto& eventArgs) { _accountCharacterVisual->SetVisible(!eventArgs.IsVisible); }, this);
  auto& settings = scope.Get<GamePreferencesController>();
  settings.InitializeFrom(false, false);
  // The handler keeps a reference to the settings controller, which therefore has to exist for as
  // long as the button can be clicked.
  _settingsButton->OnClick().Add(this, [&settings] { settings.SetVisible(true); });
  _eventManager->Subscribe<GamePreferencesViewVisibleChangedEventArgs>([this](const auto&) { NameMusicButton(); },
                                                                       this);  // the settings may turn the music on
  // The variable is false by default, so the warning appears unless it has been disabled.
  if (BaseView* warning = _cbtWarningView.Get()) warning->SetVisible(!_disableLobbyWarning->BoolValue());
  // Gives the button its text before any search has been reported.
  SetSearchingForMatch(false);
  if (engine::AudioSource* music = _music.Get()) music->Play();
}

void LobbyUiController::Initialize() {
  _socialButtons->SetVisible(true);
}

void LobbyUiController::Shutdown() {
  // Clears the pointer before anything else. A second call, or one without a preceding InjectFrom,
  // therefore returns at once, and later clicks publish nothing.
  core::EventManager* eventManager = std::exchange(_eventManager, nullptr);
  if (!eventManager) return;
  eventManager->UnsubscribeByKey(this);
  _socialButtons->Shutdown();
  ForgetAccount();
}

void LobbyUiController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  _socialButtons->SetVisible(value);
  if (value) _accountCharacterVisual->Refresh();
}

// --- State of the lobby

void LobbyUiController::SetLoggedIn(bool loggedIn) {
  // The cover shows the opposite of the state: it is there while the player is not logged in.
  SetCovered(_loginView, !loggedIn, _loginFade);
}

void LobbyUiController::SetRetrievingInformation(bool retrieving) {
  SetCovered(_retrievingInformationView, retrieving, _retrievingInformationFade);
}

void LobbyUiController::SetSearchingForMatch(bool searching) {
  _findMatchButton->SetName({kTable, searching ? "SEARCHING_MATCH_UC" : "FIND_MATCH_UC"});
}

void LobbyUiController::SetAccount(const meta::Account& account) {
  _accountCharacterVisual->InitializeFrom(account.GetEquipment(), account.GetCharacterTemplateId(), false);
}

void LobbyUiController::ForgetAccount() {
  _accountCharacterVisual->Shutdown();
}

// After each call exactly one of the two views is visible, so the player has a single way into a
// battle at a time.
void LobbyUiController::SetCustomServerEnabled(bool enabled) {
  _customServerView->SetVisible(enabled);
  _matchmakingView->SetVisible(!enabled);
}

void LobbyUiController::SetCustomServerAddress(std::string address) {
  if (!address.empty()) _inputField->SetText(std::move(address));
}

void LobbyUiController::SetBuildVersion(std::string version) {
  // The version is passed as a variable and not as finished text, so the words around it can come
  // from the translation.
  _buildInfo->GetString().Variables().Set("version", std::make_shared<engine::StringVariable>(std::move(version)));
}

ButtonController& LobbyUiController::FindMatchButton() const {
  return *_findMatchButton;
}
ButtonController& LobbyUiController::ManageShelterButton() const {
  return *_manageShelterButton;
}

// --- Music

void LobbyUiController::NameMusicButton() {
  _musicOffButton->SetVisible(battle::SoundSystem::Instance().AudioMixer() != nullptr);
  // The text names what a press will do and not the current state: while the music is off, the key
  // is MUSIC_ON.
  _musicOffButton->SetName({kTable, battle::IsMusicOff() ? "MUSIC_ON" : "MUSIC_OFF"});
}

}  // namespace ui
