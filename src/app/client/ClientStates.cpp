#include "app/client/ClientStates.h"

#include "app/client/LoginManager.h"
#include "app/client/SessionEntry.h"
#include "app/client/ShelterServices.h"
#include "app/client/ShelterWorld.h"
#include "battle/modes/GameModeManager.h"
#include "battle/scenes/SceneManager.h"
#include "battle/settings/SettingsManager.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/FrameWaits.h"
#include "meta/account/Account.h"
#include "meta/api/ServiceSenders.h"
#include "meta/notifications/AlertNotificationManager.h"
#include "net/account/AccountManager.h"
#include "net/session/BattleServerConnection.h"
#include "net/time/GameTime.h"

namespace app {

namespace {

const engine::Logger _logger = engine::Logger::Get("ClientStates");

}

engine::Task<> ClientState::GoToScene(std::string name) {
  auto& scenes = _owner.CurrentScope().Get<battle::SceneManager>();
  while (!scenes.IsSceneLoaded(name)) {
    const battle::Scene* current = scenes.CurrentScene();
    if (!current) throw engine::InvalidOperation("The way to " + name + " has failed");
    // Another client of this process may be on its way somewhere.
    if (current->IsLoaded) scenes.LoadScene(name, false, false);
    co_await engine::NextFrame();
  }
  scenes.SetLoadingTransitionVisible(false, true, false);
}

const std::string& ClientState::NameOfScene(battle::SceneType type) const {
  const auto* scene = _owner.CurrentScope().Get<battle::SceneManager>().Descriptions().FindFirstOf(type);
  if (!scene) throw engine::InvalidOperation("The content lacks a scene");
  return scene->Name;
}

void ClientState::ApplySettings() {
  auto& settingsManager = _owner.CurrentScope().Get<battle::SettingsManager>();
  _settingOverrides = _owner.CurrentScope().Get<battle::SceneManager>().GetCurrentSceneDescription();
  if (_settingOverrides) _settingOverrides->RegisterValidSettingOverrides(settingsManager);
  settingsManager.Apply();
}

void ClientState::Leave() {
  EndTasks();
  if (_settingOverrides)
    _settingOverrides->UnregisterValidSettingOverrides(_owner.CurrentScope().Get<battle::SettingsManager>());
}

engine::Task<> ClientLogoScreenState::Run() {
  _logger.Info("Logo: loading the game");
  co_await _owner.LoadRepositoriesAndDependencies(false, [](const core::Progress& progress) {
    _logger.Info("Loaded {Current} of {Target}", progress.Current, progress.Target);
  });
  _owner.SetState(std::make_unique<ClientLobbyState>(_owner));
}

engine::Task<> ClientLobbyState::Run() {
  _logger.Info("Lobby: logging in");
  co_await GoToScene(NameOfScene(battle::SceneType::Lobby));
  ApplySettings();
  if (_owner.AccountId().IsEmpty()) co_await _owner.Login();  // else the player comes from a battle without a way in
  if (!_owner.AccountId().IsEmpty()) _owner.SetState(std::make_unique<ClientShelterState>(_owner));
}

ClientShelterState::ClientShelterState(ClientGameLoop& owner) : ClientState(owner) {}
ClientShelterState::~ClientShelterState() = default;

void ClientShelterState::Update() {
  if (_shelterWorld) _shelterWorld->Update();
  if (_services) _services->Update();
}

void ClientShelterState::Leave() {
  ClientState::Leave();
  _shelterWorld.reset();
  _services.reset();
}

engine::Task<> ClientShelterState::Run() {
  // While the place is loaded, the meta side collects what belongs there.
  const auto asked =
      _owner.CurrentScope().Get<meta::IMetaServiceSender>().Send(meta::GetAllDataForShelterApi::Request());
  co_await GoToScene(NameOfScene(battle::SceneType::Shelter));
  ApplySettings();
  _services = std::make_unique<ShelterServices>(_owner);
  const meta::GetAllDataForShelterApi::Response data = co_await asked;
  if (data.ErrorInfo || !data.Result)
    _logger.Error("Can't get information for shelter initialization (ErrorInfo=({ErrorInfo}))",
                  data.ErrorInfo ? data.ErrorInfo->ToString() : std::string());
  if (data.ErrorInfo || !data.Result || !_services->Initialize(*data.Result))
    co_return _owner.CurrentScope().Get<LoginManager>().Relogin();
  _shelterWorld = std::make_unique<ShelterWorld>(_owner);
  _logger.Info("Shelter: account {AccountId} is at home", _owner.AccountId());
}

ClientBattleState::ClientBattleState(ClientGameLoop& owner) : ClientState(owner) {}
ClientBattleState::~ClientBattleState() = default;

engine::Task<> ClientBattleState::Run() {
  _owner.World().SetSingle(net::GlobalGameTime());
  const net::BattleServerConnection connection(_owner.World());
  _entry = std::make_unique<SessionEntry>(_owner.World(), connection.GetConnection(), _owner.AccountId(),
                                          _owner.CurrentScope().Get<core::EventManager>());
  if (!_owner.ThinClient()) {
    ApplySettings();
    BuildScope();
  }
  _logger.Info("Battle: {World} has entered", _owner.World().Name());
  co_return;
}

void ClientBattleState::BuildScope() {
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(_owner.World());
  b.Instance(_entry->NotificationManager());
  b.Single<battle::NullInGameUiController>().As<battle::IInGameUiController>();
  b.Single<battle::GameModeManager, engine::World, core::EventManager, battle::IInGameUiController>().EntryPoint();
  b.Single<meta::AlertNotificationManager, core::EventManager, meta::IClientNotificationManager>()
      .As<meta::IAlertNotificationManager>()
      .EntryPoint();
  _currentScope = b.Build();
}

void ClientBattleState::Update() {
  if (!_entry) return;
  _entry->Update();
  if (_entry->IsFinished() && !_owner.ThinClient()) _owner.SetState(std::make_unique<ClientLobbyState>(_owner));
}

void ClientBattleState::Leave() {
  ClientState::Leave();
  _currentScope.reset();
  _entry.reset();
}

engine::Task<> PrepareForCoreTutorialClientState::Run() {
  _logger.Info("Tutorial: waiting for the first raid");
  co_return;
}

}  // namespace app
