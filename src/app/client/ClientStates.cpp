/*
 * Carries a client from the logo screen to the lobby or into a raid, one state at a time. Each
 * state does its work in the coroutine Run, which Enter starts through RunAndWatch; an exception
 * from it becomes a message for HandleFailure, which by default opens the lobby. The base also
 * gives the states their scenes, settings, screens and camera, and Leave takes back what they got.
 * A state ends itself with SetState of the owner, which destroys it, so that call has to come
 * after the last use of a member.
 */
#include "app/client/ClientStates.h"

#include "app/GameTutorialManager.h"
#include "app/OfflineGameLoopManager.h"
#include "app/client/ClientConnectToBattleServerState.h"
#include "app/client/ClientLobbyState.h"
#include "app/client/ContentUpdater.h"
#include "app/client/LoginManager.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/client/settings/SettingsManager.h"
#include "battle/rules/services/SharedResourcesLoader.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/sound/AudioMixerController.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/UnreadableFile.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/World.h"
#include "engine/locale/StringTables.h"
#include "engine/replication/Net.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/ui/Canvas.h"
#include "meta/account/Account.h"
#include "net/NetworkConfigVars.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/BattleServerConnectionListener.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/lobby/LogoScreenController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientStates");

// Filled in by RegisterConfigVars, which has to run before MakeNextState reads it.
core::ConfigVar* _skipTutorial;

// Picks the text by the dynamic type of the exception. A PortTaken with port 7777 gives the text
// for taken ports with the argument "7777"; a type that isn't listed gets the general text with
// what() as its argument.
battle::MessageBoxConfiguration DescribeFailure(const std::exception& failure) {
  const auto& constants = *battle::LocalizationConstantsAsset::Instance();
  // The message is taken by value: the argument is set on this copy, as the constants are shared
  // and const.
  const auto describe = [](battle::MessageBoxConfiguration message, const std::string& argument) {
    message.Message.SetArguments({argument});
    return message;
  };
  if (const auto* portTaken = dynamic_cast<const net::PortTaken*>(&failure))
    return describe(constants.PortTaken, std::to_string(portTaken->Port));
  if (const auto* unreadable = dynamic_cast<const core::UnreadableFile*>(&failure))
    return describe(constants.FileUnreadable, unreadable->Path);
  return describe(constants.WentWrong, failure.what());
}

}  // namespace

// --- Failures

engine::Task<> ClientState::RunAndWatch() {
  // Filled in the handler but used after it, when the exception is done with. It has to outlive
  // the catch block, because HandleFailure gets it by reference.
  battle::MessageBoxConfiguration message;
  try {
    const engine::Task<> run = Run();
    co_await run;
    // Run may have replaced the state by now, so no member may be touched on this path.
    co_return;
  } catch (const std::exception& failure) {
    kLog.Error(failure, "A state of the client has failed");
    message = DescribeFailure(failure);
  }
  HandleFailure(message);
}

void ClientState::HandleFailure(const battle::MessageBoxConfiguration& message) {
  ReturnToLobby(message);
}

void ClientState::ReturnToLobby(const battle::MessageBoxConfiguration& message) {
  ClientGameLoop& owner = _owner;  // outlives this state, which SetState destroys
  // A thin client ends up without a state: it gets no lobby, and the message is dropped.
  if (owner.ThinClient()) return owner.SetState(nullptr);
  auto& tutorialManager = owner.CurrentScope().Get<GameTutorialManager>();
  // Takes back the tutorial mode and the tutorial's account that PrepareForCoreTutorialClientState
  // has set. This comes before the lobby is made, so that the lobby doesn't start out with them.
  if (tutorialManager.IsTutorial()) {
    tutorialManager.ShutdownTutorialState();
    owner.DropTutorialAccountId();
  }
  owner.SetState(std::make_unique<ClientLobbyState>(owner, message));
}

// Begins anew in either case: after the player's answer if the message box can be shown, otherwise
// by itself after the delay. The parameters are values because the coroutine goes on after its
// caller has returned.
engine::Task<> ClientState::TryAgain(battle::MessageBoxConfiguration message, std::function<void()> begin) {
  constexpr double kDelay = 5000;  // milliseconds
  try {
    // The failed Run may have loaded the screens already. A second load would overwrite
    // _uiBaseSystems, and Leave could then release only the newer instance.
    if (!_uiManager) co_await LoadUi();
  } catch (const std::exception& failure) {
    kLog.Error(failure, "The player can't be told");
  }
  // Tests the manager and not whether LoadUi threw: LoadUi sets it before its last steps, so the
  // box can be tried even if one of those failed.
  if (_uiManager) {
    ShowScene();
    Ui().ShowMessageBox(message, std::move(begin));
  } else {
    // Without this pause, a failure that comes back at once would make the states restart each
    // other without a break.
    co_await engine::Delay(kDelay);
    begin();
  }
}

// --- Shared by the states

engine::Task<> ClientState::GoToScene(std::string name, Way way) {
  return Load(std::move(name), false, way);
}

engine::Task<> ClientState::GoToMap(std::string name) {
  return Load(std::move(name), _owner.PlayModeType() == net::PlayType::ClientAndServer, Way::ThroughLoadingScene);
}

// Loops because clients of one process share the loaded scene. If two of them want the same map,
// the first loads it, while the second waits frame by frame and then finds it loaded. If the other
// client was loading a different scene, the loop comes round again and loads the one wanted here.
engine::Task<> ClientState::Load(std::string name, bool isServer, Way way) {
  auto& scenes = _owner.CurrentScope().Get<battle::SceneManager>();
  while (!scenes.IsSceneLoaded(name)) {
    if (scenes.IsSwitching()) {  // another client of this process is changing the scene
      co_await engine::NextFrame();
    } else {
      const engine::Task<> load = scenes.LoadScene(name, isServer, way == Way::ThroughLoadingScene);
      co_await load;
    }
  }
}

void ClientState::ShowScene() {
  _owner.CurrentScope().Get<battle::SceneManager>().SetLoadingTransitionVisible(false, true, true);
}

// The name belongs to the scene descriptions, not to the state. If the content has no scene of
// this type, the exception thrown within Run ends in RunAndWatch like any other failure.
const std::string& ClientState::NameOfScene(battle::SceneType type) const {
  const auto* scene = _owner.CurrentScope().Get<battle::SceneManager>().Descriptions().FindFirstOf(type);
  if (!scene) throw engine::InvalidOperation("The content lacks a scene");
  return scene->Name;
}

// The overrides and the scope are handed over before Apply, so that it can take them into account.
// The description is remembered for Leave, which unregisters that one only; a state should
// therefore call this once, when its scene is loaded.
void ClientState::ApplySettings(engine::Scope* scope) {
  auto& settingsManager = _owner.CurrentScope().Get<battle::SettingsManager>();
  _settingOverrides = _owner.CurrentScope().Get<battle::SceneManager>().GetCurrentSceneDescription();
  if (_settingOverrides) _settingOverrides->RegisterValidSettingOverrides(settingsManager);
  settingsManager.SetCurrentScopeContainer(scope);
  settingsManager.Apply();
}

void ClientState::SetEffectsMuted(bool muted) {
  using enum battle::AudioMixerController::ChannelId;
  constexpr float kGlide = 0.5f;  // seconds
  // Thin clients don't touch the sound system. For them, and when there is no mixer, the call does
  // nothing.
  auto* mixer = _owner.ThinClient() ? nullptr : battle::SoundSystem::Instance().AudioMixer();
  if (!mixer) return;
  for (const auto channel : {Sfx, AmbientIndoor, AmbientOutdoor}) mixer->SetMute(channel, muted, kGlide);
}

void ClientState::StopSounds() {
  if (_owner.ThinClient()) return;
  battle::SoundSystem::Instance().StopAll();
  battle::SoundSystem::Instance().SetAudioListener(nullptr);
}

// Once found, the manager is handed to the login and the photo studio. _uiManager is set before
// the injection, so Leave cleans up even if a later step throws.
engine::Task<> ClientState::LoadUi() {
  const engine::Task<> loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/UIBaseSystems", [this](engine::SceneObject& systems) { _uiBaseSystems = &systems; });
  co_await loading;
  _uiManager = _uiBaseSystems->Find<ui::UiManager>();
  ui::InjectScreen(_owner.CurrentScope(), *_uiBaseSystems);
  _owner.CurrentScope().Get<LoginManager>().InitializeFrom(&Ui());
  _owner.CurrentScope().Get<battle::PhotoStudioManager>().LinkBaseCanvas(Ui().BaseCanvas());
}

// Valid from the time LoadUi has found the manager until Leave. The reference isn't checked here.
ui::UiManager& ClientState::Ui() const {
  return *_uiManager;
}

// The instance is converted into this client's own world. It stays with the state, and Leave
// destroys it.
engine::Task<> ClientState::LoadCharacterCamera() {
  auto& resources = _owner.CurrentScope().Get<battle::SharedResourcesLoader>();
  const engine::AssetRef<engine::Template> cameras = co_await resources.GetOrLoad("Gameplay/CharacterCameraSetup");
  _characterCameraSetup = engine::Instantiate(*cameras);
  engine::Conversion::Ask(*_characterCameraSetup, _owner.World());
}

// The transition is reported while the old scene is still the current one. SetState comes last,
// since it destroys this state.
void ClientState::ReturnToLogoScreen() {
  _owner.CurrentScope().Get<LoginManager>().ResetLogin();
  const std::string scene = _owner.CurrentScope().Get<battle::SceneManager>().CurrentSceneName();
  _owner.CurrentScope().Get<battle::AnalyticManager>().StartTransition(scene, NameOfScene(battle::SceneType::Logo));
  _owner.SetState(std::make_unique<ClientLogoScreenState>(_owner));
}

void ClientState::ApplyGameplaySettings() {
  _owner.GamePreferences().ApplyGameplaySettings(ui::MakeAppliers(_owner.CurrentScope().Get<battle::GraphicsQuality>()),
                                                 nullptr);
}

// Needs the server's details in the matchmaker, which are dereferenced without a check;
// OfferReturn puts them there before it calls accept.
void ClientState::GoToBattle() {
  ClientGameLoop& owner = _owner;  // outlives this state, which SetState destroys
  engine::Scope& services = owner.CurrentScope();
  auto& sceneManager = services.Get<battle::SceneManager>();
  const auto& matchmaker = services.Get<net::MatchmakerManager>();
  // Without a target map there is no destination to report, so no transition is started.
  if (!matchmaker.TargetMap.empty())
    services.Get<battle::AnalyticManager>().StartTransition(sceneManager.CurrentSceneName(), matchmaker.TargetMap);
  sceneManager.SetLoadingTransitionVisible(true, false, false);
  auto& gameLoops = services.Get<OfflineGameLoopManager>();
  gameLoops.RecreateServerWorld();
  gameLoops.CleanupThinClients();
  const meta::SessionServerInformationDto& server = *matchmaker.GetMatchInfo().ServerDetails;
  // The cast keeps the low 16 bits, so the port has to be at most 65535: 70000 would become 4464.
  const net::ServerAddress address{server.IpV4Address, static_cast<uint16_t>(server.UpdPortNumber)};
  // Only the battle server of this process is sure to play the chosen map. Others name theirs.
  const bool isServerHere = owner.PlayModeType() == net::PlayType::ClientAndServer;
  // Leaves the old state before the next one is constructed. With a single call, make_unique would
  // run first, while the old state still had its screens and settings. From here on, only locals
  // and the owner's services may be used.
  owner.SetState(nullptr);
  owner.SetState(std::make_unique<ClientConnectToBattleServerState>(
      owner, address, isServerHere ? matchmaker.TargetMap : std::string(), matchmaker.SessionId()));
}

void ClientState::OfferReturn(const meta::SessionServerInformationDto& server, std::function<void()> accept,
                              std::function<void()> decline) {
  // Holds its own copy of the server's details, because the player may answer long after the
  // caller's object is gone.
  const auto prepare = [this, server, accept = std::move(accept)] {
    auto& matchmaker = _owner.CurrentScope().Get<net::MatchmakerManager>();
    // A remote battle server says which map it plays. The one of this process can't resume a raid: it begins a new one.
    const bool isOnThisDevice = _owner.PlayModeType() == net::PlayType::ClientAndServer;
    matchmaker.TargetMap = isOnThisDevice ? net::OfflineMetaServer::GetEditorOfflineMapName() : std::string();
    // The map and the details are both stored before accept runs, since accept may call
    // GoToBattle, which reads them.
    matchmaker.SetServerDetails(server);
    accept();
  };
  Ui().ShowMessageBox(battle::LocalizationConstantsAsset::Instance()->ReturnToActiveSession, prepare, true,
                      std::move(decline));
}

// The tasks end first, so that no coroutine goes on with objects that are being taken down. The
// login then lets go of the UiManager before its instance is released. States that override this
// call it before they release their own things.
void ClientState::Leave() {
  EndTasks();
  if (_uiManager) {
    _owner.CurrentScope().Get<LoginManager>().InitializeFrom(nullptr);
    _uiBaseSystems->FindBelow<ui::GamePreferencesController>()->SetVisible(false);  // closing the settings saves them
    Ui().Shutdown();
    battle::AssetLoadUtils::ReleaseInstance(_uiBaseSystems);
  }
  // Leave also runs for states that never loaded the camera, in which case the pointer is null.
  engine::Destroy(_characterCameraSetup.Get());
  auto& settingsManager = _owner.CurrentScope().Get<battle::SettingsManager>();
  // Null unless ApplySettings has found a description, so only what was registered is
  // unregistered.
  if (_settingOverrides) _settingOverrides->UnregisterValidSettingOverrides(settingsManager);
  settingsManager.SetCurrentScopeContainer(nullptr);
}

// --- ClientLogoScreenState

void ClientLogoScreenState::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_skipTutorial, {"game.skip_tutorial", "false", "Should we skip tutorial or not"});
}

// The constructor and the destructor are defined here, not in the header, because the unique_ptr
// to IClientContentUpdater needs the complete type, which the header only declares.
ClientLogoScreenState::ClientLogoScreenState(ClientGameLoop& owner) : ClientState(owner) {}
ClientLogoScreenState::~ClientLogoScreenState() = default;

engine::Task<> ClientLogoScreenState::Run() {
  using AnimationState = ui::LogoScreenController::AnimationState;
  kLog.Info("Logo: loading the game");
  co_await GoToScene(NameOfScene(battle::SceneType::Logo), Way::Direct);
  ShowScene();
  co_await engine::StringTables::Shared().Preload("Logo");
  co_await FindLogoScreen();
  ui::LogoScreenController& logoScreen = *_logoScreen;
  logoScreen.SetSceneManager(_owner.CurrentScope().Get<battle::SceneManager>());
  // Clients of one process share the logo screen, so its animation may be past the intro already.
  const auto isBeginning = [&logoScreen] {
    // 0 and Intro both count as the beginning. A client that joins later finds another state and
    // goes on at once.
    return logoScreen.CurrentState() == 0 || logoScreen.CurrentState() == AnimationState::Intro;
  };
  while (isBeginning()) co_await engine::NextFrame();
  // A member, because the updater has to live for as long as its coroutine is awaited. Leave
  // destroys it.
  _contentUpdater = ClientContentUpdaterFactory::Create(_owner, logoScreen);
  co_await _contentUpdater->CheckAndUpdate();
  logoScreen.SetUpdateFinished();
  while (logoScreen.CurrentState() != AnimationState::Finished) co_await engine::NextFrame();
  _owner.SetState(MakeNextState());
}

// Doesn't go to the lobby like the base: the lobby is a later step, which needs the content that
// this state loads.
void ClientLogoScreenState::HandleFailure(const battle::MessageBoxConfiguration& message) {
  // Captures the owner and not this, because SetState destroys the state that made the function.
  TryAgain(message, [&owner = _owner] { owner.SetState(std::make_unique<ClientLogoScreenState>(owner)); });
}

engine::Task<> ClientLogoScreenState::FindLogoScreen() {
  // The screen of the scene isn't owned by this state. Only one that is created below goes into
  // _ownLogoScreen, for Leave to release.
  _logoScreen = engine::FindInScenes<ui::LogoScreenController>(engine::Search::All);
  if (_logoScreen) co_return;
  const std::string address = "UI/Screens/LogoScreenView";
  engine::InstanceLoad load = engine::InstantiateAsync(address);
  while (!load.IsDone()) co_await engine::NextFrame();
  // Stored before the controller is looked up, so that Leave releases the instance even if the
  // lookup fails and this throws.
  _ownLogoScreen = load.Result().object;
  if (_ownLogoScreen) _logoScreen = _ownLogoScreen->FindBelow<ui::LogoScreenController>();
  if (!_logoScreen) throw engine::Error("Failed to load " + address);
}

// The tutorial comes next only if it is neither skipped by the variable nor completed in the
// preferences. The lobby follows in the other three cases.
std::unique_ptr<IGameState> ClientLogoScreenState::MakeNextState() {
  if (!_skipTutorial->BoolValue() && !core::AccountPreferences::Shared().IsCoreTutorialCompleted()) {
    _owner.CurrentScope().Get<battle::GraphicsQuality>().SetInternalAllocationSpamFixEnabled(true);
    return std::make_unique<PrepareForCoreTutorialClientState>(_owner);
  }
  // Reported only on the way to the lobby. The tutorial's state reports the start of its loading
  // itself.
  _owner.CurrentScope().Get<battle::AnalyticManager>().StartTransition(NameOfScene(battle::SceneType::Logo),
                                                                       NameOfScene(battle::SceneType::Lobby));
  return std::make_unique<ClientLobbyState>(_owner);
}

void ClientLogoScreenState::Leave() {
  // Has to come first: it ends Run, which may still be waiting for the logo screen or the updater.
  ClientState::Leave();
  engine::ReleaseInstance(_ownLogoScreen);
  _contentUpdater.reset();
}

// --- PrepareForCoreTutorialClientState

engine::Task<> PrepareForCoreTutorialClientState::Run() {
  // Works in a fixed order: account and mode, the server's loop, the scene, then the server's
  // battle state. Each wait makes sure that the next step finds the server far enough. The
  // connection is left to the state that follows.
  engine::Scope& services = _owner.CurrentScope();
  auto& scenes = services.Get<battle::SceneManager>();
  auto& tutorialManager = services.Get<GameTutorialManager>();
  services.Get<battle::AnalyticManager>().TutorialLoadingStarted();
  scenes.SetLoadingTransitionVisible(true, false, false);
  _owner.SetTutorialAccountId();
  tutorialManager.SetTutorialMode();
  tutorialManager.InitializeServerGameLoopForTutorial();
  // Waits at least one frame before it asks, so that the answer is about the new loop and not the
  // one it replaces.
  do co_await engine::NextFrame();  // the server's loop is created anew at the end of the frame
  while (!tutorialManager.IsServerGameLoopInitializedForTutorial());
  co_await GoToScene(scenes.GetCoreTutorialSceneName());
  scenes.SetLoadingTransitionVisible(true, false, false);
  // Only now, with the scene loaded, is the server switched to battle. The client connects after
  // the server reports that it is ready.
  tutorialManager.SwitchServerToBattleState();
  while (!tutorialManager.IsServerGameLoopReadyForTutorial()) co_await engine::NextFrame();
  _owner.World().Net().UseLocal();  // last: after a failure, the same world has to reach other servers
  const net::ServerAddress address{"127.0.0.1", net::NetworkConfigVars::SessionServerPort()};
  _owner.SetState(std::make_unique<ClientConnectToBattleServerState>(_owner, address));
}

}  // namespace app
