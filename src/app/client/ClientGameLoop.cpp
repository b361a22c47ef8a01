/*
 * Runs one client from start to shutdown: Init makes the world at once, then Initialize loads the
 * configuration and preferences, builds the scope of services and picks the first state from the
 * open scene. Update may be called while that loading still goes on, so the scope and the photo
 * studio can be null at first. SetState is where states change: it leaves the old one, decides
 * whether the world or the server's world is replaced, and then enters the new one. Thin clients
 * share this code but get no scene work, no photo studio and no first state; they stay idle until
 * EnterThinClientBattleState logs them in. The account object is swapped when another player logs
 * in, and the AccountManager in the scope has to be pointed at the new one each time.
 */
#include "app/client/ClientGameLoop.h"

#include <algorithm>
#include <vector>

#include "app/GameEntry.h"
#include "app/GameTutorialManager.h"
#include "app/MetaServerApi.h"
#include "app/OfflineGameLoopManager.h"
#include "app/Register.h"
#include "app/client/ClientBattleState.h"
#include "app/client/ClientConnectToBattleServerState.h"
#include "app/client/ClientLobbyState.h"
#include "app/client/ClientShelterState.h"
#include "app/client/ClientStates.h"
#include "app/client/LoginManager.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/GlobalVariableManager.h"
#include "battle/client/localization/PriceLocalizationService.h"
#include "battle/client/payments/AdsManager.h"
#include "battle/client/payments/PurchaseManager.h"
#include "battle/client/payments/StoreInAppPurchaseManager.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/AppsFlyerManager.h"
#include "battle/client/services/FacebookManager.h"
#include "battle/client/services/GooglePlayManager.h"
#include "battle/client/settings/PresetManager.h"
#include "battle/client/settings/SettingsManager.h"
#include "battle/client/settings/SoundVolumes.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/services/SharedResourcesLoader.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/data/UnreadableFile.h"
#include "core/events/GameEvents.h"
#include "core/prefs/PackagedFiles.h"
#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "core/time/Scheduler.h"
#include "core/time/ScreenSleepManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/device/IDevice.h"
#include "engine/input/Devices.h"
#include "engine/replication/Net.h"
#include "engine/scene/Template.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/services/Analytics.h"
#include "engine/services/Attribution.h"
#include "engine/services/GamesLogin.h"
#include "engine/services/SocialLogin.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContextFactory.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "net/NetworkConfigVars.h"
#include "net/account/AccountManager.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/TutorialConstants.h"
#include "net/world/EntitiesConfigurator.h"
#include "net/world/PhysicsConfigurator.h"
#include "ui/controllers/ViewInteractionTracker.h"
#include "ui/notifications/ToldNews.h"

namespace app {

using engine::Task;
using net::PlayType;

namespace {

// Both loading loops look at their tasks at this interval, which gives about 1000 / 100 = 10
// progress calls a second.
constexpr double kProgressCheckDelay = 100;  // milliseconds
constexpr std::string_view kPhotoStudioAddress = "PhotoStudio/PhotoStudioRoot";

struct DemoAccount {
  ENGINE_RECORD(DemoAccount)
  core::UniqueId Id;
};

void DemoAccount::Describe(engine::TypeBuilder<DemoAccount>& t) {
  t.Field("Id", &DemoAccount::Id);
}

}  // namespace

ClientGameLoop::ClientGameLoop(engine::Scope& parentScope)
    : _parentScope(parentScope),
      _serializer(parentScope.Get<core::TypeResolver>()),
      _logger(engine::Logger::Get("ClientGameLoop")) {
  // An account with the empty id exists from here on, so Account() and AccountId() can dereference
  // _account before a login. There is no scope yet; BuildScope hands the account to the
  // AccountManager later.
  ReplaceAccount(core::UniqueId::Empty);
  _eventManager.Subscribe<meta::RequestReloginEventArgs>([this](const auto&) { Relogin(); }, this);
}

// The order matters. Tasks end first, because they would resume into members that are going away.
// The state is left while the scope and the world still exist, since states use both when they
// clean up. The scope goes before the photo studio manager, which it holds by reference, and the
// manager goes before the scene object that it was built on.
ClientGameLoop::~ClientGameLoop() {
  EndTasks();
  _state.Leave();
  ui::ViewInteractionTracker::RemoveEventManager(_eventManager);
  if (engine::World* world = _world.Get()) world->Dispose();
  // The scene manager belongs to the parent scope and outlives this client, so it has to let go of
  // the analytic manager before the scope destroys it. The scope is null if loading failed early.
  if (_currentScope)
    _parentScope.Get<battle::SceneManager>().ReleaseFrom(_currentScope->Get<battle::AnalyticManager>());
  _currentScope.reset();
  _photoStudioManager.reset();
  engine::ReleaseInstance(_photoStudioRoot);
  _logger.Info("Shutdown");
}

// The id and the thin flag are set before CreateWorld, which takes the world's name and kind from
// them.
void ClientGameLoop::Init(int id, bool thinClient, PlayType playModeType) {
  _logger = engine::Logger::Get("ClientGameLoop_" + std::to_string(id));
  _id = id;
  _thinClient = thinClient;
  _playModeType = playModeType;
  if (!thinClient) ui::ViewInteractionTracker::SetEventManager(_eventManager);
  CreateWorld();
  // The task isn't awaited: Init can return while the client still loads, and Initialize catches
  // and logs exceptions itself.
  Initialize();
}

// BuildScope comes after the loading because it registers the photo studio only if that exists,
// and its services rely on the loaded localization constants. A failure before BuildScope leaves
// the client without a scope and without a state; a failure in ChooseFirstState finds a scope, so
// a client that isn't thin can fall back to the logo.
Task<> ClientGameLoop::Initialize() {
  try {
    co_await LoadData();
    if (!_thinClient) co_await CreatePhotoStudio();
    BuildScope();
    co_await ChooseFirstState();
  } catch (const std::exception& exception) {
    _logger.Error(exception, "The client can't start");
    // The logo's state loads the game again, and tells the player when that fails.
    if (_currentScope && !_thinClient) SetState(std::make_unique<ClientLogoScreenState>(*this));
  }
}

// The handle is kept in a member because GameConfiguration() reads its result for as long as the
// client lives. The scene manager is set up from that configuration, so the check for success has
// to come first.
Task<> ClientGameLoop::LoadData() {
  _gameConfiguration = engine::Load<core::GameConfiguration>(core::GameConfiguration::kAddress);
  co_await _gameConfiguration.Finished();
  if (!_gameConfiguration.IsSucceeded()) throw engine::Error("Failed to load Game Configuration");
  if (!_thinClient) {
    auto& sceneManager = _parentScope.Get<battle::SceneManager>();
    co_await sceneManager.InitAsync(GameConfiguration().SceneDescriptionsContainerPath());
    co_await sceneManager.InitLoadingTransitionAsync();
    co_await sceneManager.InitRenderFeaturesAsync();
  }
  co_await battle::LocalizationConstantsAsset::Initialize();
  co_await LoadPreferences();
  LoadAccount();
}

// The language is applied after the string tables are initialized, and all settings after the
// preferences are loaded. The graphics quality was constructed on a part of _gamePreferences, so
// it applies the loaded values.
Task<> ClientGameLoop::LoadPreferences() {
  core::GamePreferences::Load(GameConfiguration().DefaultPreferences(), _gamePreferences);
  co_await engine::StringTables::Shared().Initialize();
  _gamePreferences.LanguageSettings.Apply();
  _graphicsQuality.Apply();
  battle::ApplySoundVolumes(_gamePreferences.SoundSettings);
}

Task<> ClientGameLoop::CreatePhotoStudio() {
  const engine::Pose place{{0, -100, 0}, {}};  // below all scenes
  engine::InstanceLoad load = engine::InstantiateAsync(kPhotoStudioAddress, {}, place);
  while (!load.IsDone()) co_await engine::NextFrame();
  // The object is stored before it is checked, so the destructor releases it even if it has no
  // PhotoStudioRoot and the next lines throw.
  _photoStudioRoot = load.Result().object;
  auto* root = _photoStudioRoot ? _photoStudioRoot->Find<battle::PhotoStudioRoot>() : nullptr;
  if (!root) throw engine::Error("Failed to load " + std::string(kPhotoStudioAddress));
  _photoStudioManager = std::make_unique<battle::PhotoStudioManager>(*root);
}

// Each world of this client is made here, the first one and its replacements, so they all get the
// same configuration. What a world needs from its start has to be added here, not in Init.
void ClientGameLoop::CreateWorld() {
  engine::World& world = engine::Worlds::Create(
      "ClientWorld_" + std::to_string(_id), _thinClient ? engine::WorldKind::ThinClient : engine::WorldKind::Client);
  if (net::NetworkConfigVars::HasDynamicAssembly()) world.Net().IgnoreCallsInProtocol();
  net::PhysicsConfigurator(world).ApplyConfiguration();
  net::EntitiesConfigurator(world).ApplyConfiguration();
  battle::DamageSystemConfigurator::ApplyConfiguration(world);
  RegisterReplication(world);
  _world = world;
}

// References obtained from World() end here. The callers leave the state first, so it can still
// clean up in the old world, and a new state is entered only after the replacement.
void ClientGameLoop::RecreateWorld() {
  if (engine::World* world = _world.Get()) world->Dispose();
  CreateWorld();
}

// Makes a child of the parent scope. What is registered with Instance stays owned by this object
// or by others, so the scope has to be destroyed before those members. The order of the calls at
// the end matters, too: the account and the scene managers can be initialized only once the scope
// is built.
void ClientGameLoop::BuildScope() {
  engine::ScopeBuilder b(&_parentScope);
  b.Instance(_eventManager).As<core::IEventPublisher>().As<core::IEventSubscriber>();
  b.Single<battle::SettingsManager>();
  b.Single<battle::PresetManager, battle::IPresetDataRepository, battle::ISettingsCollectionDataRepository,
           battle::SettingsManager>();
  b.Instance(_gamePreferences);
  b.Instance(_graphicsQuality);
  if (_photoStudioManager) b.Instance(*_photoStudioManager).As<battle::IPhotoStudio>();
  b.Make<battle::InputManager>([](engine::Scope& scope) {
     // The input manager gets a callback instead of a value, because the tutorial can begin and
     // end during the life of this scope.
     return std::make_unique<battle::InputManager>(
         [&tutorialManager = scope.Get<GameTutorialManager>()] { return tutorialManager.IsTutorial(); });
   }).EntryPoint();
  b.Instance(battle::SoundSystem::Instance());
  RegisterMetaServerApi(b, false);
  b.Make<meta::AccountContextFactory>([](engine::Scope& scope) {
     return std::make_unique<meta::AccountContextFactory>(GetAccountRepositories(scope));
   }).As<meta::IAccountContextFactory>();
  RegisterClientMetaServices(b);
  b.Single<core::Scheduler>().As<core::IScheduler>().As<core::ISparseTickable>();
  RegisterAccountServices(b);
  RegisterPurchases(b);
  RegisterClientServices(b);
  b.Instance(*this).As<IGameLoop>();
  _currentScope = b.Build();
  // Hands over the account that was made before there was a scope, in the constructor or in
  // LoadAccount. Later accounts get there through ReplaceAccount.
  _currentScope->Get<net::AccountManager>().InitializeFrom(*_account, nullptr);
  _parentScope.Get<battle::SceneManager>().InitializeFrom(_currentScope->Get<battle::AnalyticManager>(),
                                                          _currentScope->Get<core::ScreenSleepManager>());
}

void ClientGameLoop::RegisterAccountServices(engine::ScopeBuilder& b) {
  b.Make<net::AccountManager>([this](engine::Scope& scope) {
     return std::make_unique<net::AccountManager>(
         scope.Get<items::IEquipmentSettingsRepository>(), scope.Get<meta::IMetaServiceSender>(),
         scope.Get<meta::IAuthServiceSender>(), _eventManager, [&entry = scope.Get<GameEntry>()] { entry.Quit(); });
   }).EntryPoint();
  b.Single<LoginManager, core::EventManager, meta::IAuthServiceSender, net::ILoginService, battle::IFacebookManager,
           battle::IGooglePlayManager>()
      .EntryPoint();
  b.Make<battle::PriceLocalizationService>([](engine::Scope&) {
    // The dereference relies on LoadData, which awaits LocalizationConstantsAsset::Initialize
    // before BuildScope runs.
    return std::make_unique<battle::PriceLocalizationService>(*battle::LocalizationConstantsAsset::Instance());
  });
}

void ClientGameLoop::RegisterPurchases(engine::ScopeBuilder& b) {
  using battle::AnalyticManager;
  using items::IItemTemplatesRepository;
  using meta::IMetaServiceSender;
  using net::AccountManager;
  b.Single<engine::NoStore>().As<engine::IStore>();
  b.Single<battle::StoreInAppPurchaseManager, IItemTemplatesRepository, IMetaServiceSender, AnalyticManager,
           AccountManager, engine::IStore>();
  battle::AdsRegisterExtension::RegisterAds(b);
  b.Single<battle::RewardedAdManager, IItemTemplatesRepository, IMetaServiceSender, AnalyticManager, AccountManager,
           battle::IAdsManager>();
  b.Single<battle::FreePurchaseManager, IItemTemplatesRepository, IMetaServiceSender, AnalyticManager,
           AccountManager>();
  b.Make<battle::PurchaseManager>([](engine::Scope& scope) {
     // These are bare pointers: the scope owns the three managers, and PurchaseManager only
     // reaches them. A new kind of purchase has to be registered above and added to this list.
     const std::vector<battle::IInAppPurchaseManager*> managers = {&scope.Get<battle::RewardedAdManager>(),
                                                                   &scope.Get<battle::StoreInAppPurchaseManager>(),
                                                                   &scope.Get<battle::FreePurchaseManager>()};
     return std::make_unique<battle::PurchaseManager>(managers);
   }).As<battle::IInAppPurchaseManager>();
  b.Single<meta::PurchaseChainFilterService, IItemTemplatesRepository>();
}

void ClientGameLoop::RegisterClientServices(engine::ScopeBuilder& b) {
  b.Single<battle::SharedResourcesLoader, core::ILoadableRepositoryManager>().EntryPoint();
  b.Single<engine::NoAnalytics>().As<engine::IAnalytics>();
  b.Single<battle::AnalyticManager, engine::IAnalytics, core::EventManager, net::AccountManager,
           battle::IFacebookManager, battle::AppsFlyerManager>();
  b.Make<core::ScreenSleepManager>([](engine::Scope&) {
     return std::make_unique<core::ScreenSleepManager>(core::ScreenSleepManager::Device{
         .HasInput =
             [lastPress = engine::InputControl::LastPress()]() mutable {
               engine::InputDevices& devices = engine::InputDevices::Current();
               // Notices presses that happened between two calls. If lastPress is 7 and the device
               // now says 9, exchange returns 7 and stores 9, so this call reports input; the next
               // call compares 9 with 9 and reports none by this test. Touches and sticks are
               // looked at as they are now, so holding them counts on each call.
               const uint32_t former = std::exchange(lastPress, engine::InputControl::LastPress());
               return lastPress != former || !devices.Touches().empty() || devices.WasPointerPressedOrReleased() ||
                      devices.Find("<Gamepad>/leftStick")->IsPressed() ||
                      devices.Find("<Gamepad>/rightStick")->IsPressed();
             },
         .SetNeverSleeps = [](bool never) { engine::IDevice::Current().SetSleepAllowed(!never); }});
   }).EntryPoint();
  b.Single<battle::GlobalVariableManager, net::AccountManager, core::EventManager>().EntryPoint();
  b.Make<ui::ToldNews>([](engine::Scope&) { return std::make_unique<ui::ToldNews>(ui::ToldNews::Load()); });
  if (net::NetworkConfigVars::IsMetaServerOffline()) {
    b.Single<battle::OfflineFacebookManager>().As<battle::IFacebookManager>().EntryPoint();
    b.Single<battle::OfflineGooglePlayManager>().As<battle::IGooglePlayManager>();
  } else {
    b.Single<engine::NoSocialLogin>().As<engine::ISocialLogin>();
    b.Single<battle::FacebookManager, engine::ISocialLogin>().As<battle::IFacebookManager>().EntryPoint();
    b.Single<engine::NoGamesLogin>().As<engine::IGamesLogin>();
    b.Single<battle::GooglePlayManager, engine::IGamesLogin>().As<battle::IGooglePlayManager>();
  }
  b.Single<engine::NoAttribution>().As<engine::IAttribution>();
  b.Single<battle::AppsFlyerManager, engine::IAttribution>().EntryPoint();
}

// --- The account

void ClientGameLoop::LoadAccount() {
  // Other builds and thin clients keep the empty account until a login. This runs before the scope
  // exists, so an exception here ends the start without the logo's fallback.
  if (!core::GameConfiguration::IsDemo() || _thinClient) return;
  DemoAccount account;
  if (!core::ReadJsonStreamingAsset("account_id.json", _serializer, account))
    throw engine::Error("There is no account for the demonstration");
  ReplaceAccount(account.Id);
}

// Destroys the former account, so references from Account() must not be kept across a login. Both
// handlers capture the new account by reference and use its address as their key.
void ClientGameLoop::ReplaceAccount(const core::UniqueId& accountId) {
  // The old handlers have to go before the assignment below frees the account that they refer to.
  if (_account) _eventManager.UnsubscribeByKey(_account.get());
  _account = std::make_unique<meta::Account>();
  meta::Account& account = *_account;
  account.SetAccountId(accountId);
  account.SetEventPublished(&_eventManager);
  account.EnableCurrenciesCache(true);
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [&account](const auto& eventArgs) { account.HandleContainerChanged(eventArgs); }, &account);
  _eventManager.Subscribe<core::AccountBalanceChangedEventArgs>(
      [&account](const auto& eventArgs) { account.HandleAccountBalanceChanged(eventArgs); }, &account);
  // The AccountManager was initialized from the account that has just been destroyed.
  if (_currentScope) _currentScope->Get<net::AccountManager>().InitializeFrom(account, nullptr);
}

const core::UniqueId& ClientGameLoop::AccountId() const {
  return _account->GetId();
}

void ClientGameLoop::OnLogin(const core::UniqueId& accountId) {
  _logger.Info("Successful logged in account {AccountId}", accountId);
  // A repeated login of the same player keeps the account object, and with it what it holds and
  // the references to it. The first login of a session finds the empty id, so it replaces the
  // account.
  if (accountId != AccountId()) ReplaceAccount(accountId);
}

void ClientGameLoop::SetTutorialAccountId() {
  // Changes the id in place, unlike ReplaceAccount: the object, its handlers and the
  // AccountManager's link to it stay as they are.
  _account->SetAccountId(net::TutorialConstants::TutorialAccountId);
}

void ClientGameLoop::DropTutorialAccountId() {
  // With the empty id, the next OnLogin with a real id sees a difference and makes a new account,
  // so nothing of the tutorial is carried over.
  _account->SetAccountId(core::UniqueId::Empty);
}

// The tutorial needs no login: its token is made here from the current account id. Otherwise the
// token is the last one that the auth service gave, or empty while the scope isn't built yet.
std::string ClientGameLoop::GetAccountToken() const {
  if (_parentScope.Get<GameTutorialManager>().IsTutorial())
    return core::JwtPayloadUtils::CreateTokenWithSuffix("TUTORIAL", AccountId(), _serializer);
  return _currentScope ? _currentScope->Get<meta::IAuthServiceSender>().GetLastToken() : std::string();
}

Task<bool> ClientGameLoop::Login() {
  auto& loginManager = _currentScope->Get<LoginManager>();
  if (loginManager.IsLoggedIn()) co_return false;
  const engine::Stopwatch stopwatch;
  const Task<meta::LoginResponse> login = loginManager.TryLogin();
  // TryLogin returns an empty task if it can't send a request at all, and an empty task can't be
  // awaited.
  if (!login) {
    _logger.Error("There is no network to log in over");
    co_return false;
  }
  const meta::LoginResponse response = co_await login;
  if (!response.IsLoggedIn()) {
    _logger.Error("Login failed");
    co_return false;
  }
  core::DateTimeUtils::SetDeltaUtc(response.LoginResult->LoggedIdAtUtc);
  _currentScope->Get<battle::AnalyticManager>().LoginCompleted(stopwatch.Seconds(), response.LoginResult->Status,
                                                               response.AccountId);
  // OnLogin may replace the account and point the AccountManager at the new one, so it has to come
  // before the request for the account's information.
  OnLogin(response.AccountId);
  co_await _currentScope->Get<net::AccountManager>().ReceiveAccountInfo();
  co_return true;
}

void ClientGameLoop::Relogin() {
  // The lobby subscribes to the same event and logs in again by itself, so replacing it would only
  // interrupt that.
  if (_thinClient || _state.As<ClientLobbyState>()) return;
  SetState(std::make_unique<ClientLobbyState>(*this));
  _parentScope.Get<OfflineGameLoopManager>().CleanupThinClients();
}

// --- Data

Task<> ClientGameLoop::LoadRepositoriesAndDependencies(bool reloadRepositories,
                                                       std::function<void(const core::Progress&)> progressCallback) {
  // The texts are part of the total from the start, so the progress doesn't jump back when they
  // follow. With 40 repositories and 3 tables, the first phase counts up to 40 of 43, and
  // PreloadTexts goes on from there to 43 of 43.
  const auto tables = static_cast<float>(engine::StringTables::Shared().TableNames().size());
  auto& analyticManager = _currentScope->Get<battle::AnalyticManager>();
  auto& repositoryManager = _currentScope->Get<core::ILoadableRepositoryManager>();
  const engine::Stopwatch stopwatch;
  analyticManager.RepositoriesLoadingStarted();
  float repositories = 0;
  const Task<> loading = repositoryManager.LoadRepositories(reloadRepositories);
  // Polls instead of awaiting, so that progress can be reported in between. Without a callback or
  // a known progress, the count of repositories stays 0, and the texts are then counted alone.
  while (!loading.IsFinished()) {
    if (const std::optional<core::Progress> progress = repositoryManager.GetProgress(); progress && progressCallback) {
      repositories = progress->Target;
      progressCallback({progress->Current, repositories + tables});
    }
    co_await engine::Delay(kProgressCheckDelay);
  }
  analyticManager.RepositoriesLoadingFinished(stopwatch.Seconds());
  // The task is finished already; awaiting it passes its failure on to the caller. The analytics
  // above are told of the end in either case.
  co_await loading;
  core::CheckDesignData(_parentScope);
  co_await PreloadTexts(repositories, progressCallback);
  _currentScope->Get<battle::PresetManager>().ChoosePreset(0);
  _currentScope->Get<battle::SettingsManager>().Apply();
}

// Starts all tables at once and then counts the finished ones. A preload counts as finished
// whatever its outcome, which isn't examined here. Without tables, it returns at once and doesn't
// call back.
Task<> ClientGameLoop::PreloadTexts(float repositories,
                                    const std::function<void(const core::Progress&)>& progressCallback) {
  std::vector<Task<>> preloads;
  for (const std::string& table : engine::StringTables::Shared().TableNames())
    preloads.push_back(engine::StringTables::Shared().Preload(table));
  while (!preloads.empty()) {
    const auto done = std::ranges::count_if(preloads, [](const Task<>& preload) { return preload.IsFinished(); });
    if (progressCallback)
      progressCallback({repositories + static_cast<float>(done), repositories + static_cast<float>(preloads.size())});
    // Stands after the callback, so the full count is reported before the loop ends.
    if (done == std::ssize(preloads)) break;
    co_await engine::Delay(kProgressCheckDelay);
  }
}

// --- States

void ClientGameLoop::Update() {
  _state.Update();
  _eventManager.Update();
  // Null while the client still loads, and always on thin clients.
  if (_photoStudioManager) _photoStudioManager->Update();
}

// A thin client stays without a state here, which is what EnterThinClientBattleState later
// requires.
Task<> ClientGameLoop::ChooseFirstState() {
  if (_thinClient) co_return;
  const auto& sceneManager = _parentScope.Get<battle::SceneManager>();
  const battle::Scene* scene = sceneManager.CurrentScene();  // null after another client has failed to change the scene
  const battle::SceneType sceneType = scene ? sceneManager.GetSceneType(*scene) : battle::SceneType::Lobby;
  // The logo's state loads the data itself and shows the progress. Other states expect the data to
  // be there.
  if (sceneType != battle::SceneType::Logo) co_await LoadRepositoriesAndDependencies(false);
  switch (sceneType) {
    case battle::SceneType::Logo:
      SetState(std::make_unique<ClientLogoScreenState>(*this));
      break;
    case battle::SceneType::Lobby:
      SetState(std::make_unique<ClientLobbyState>(*this));
      break;
    case battle::SceneType::Shelter:
      SetState(std::make_unique<ClientShelterState>(*this));
      break;
    case battle::SceneType::Map:
      co_await StartOnMap();
      break;
    case battle::SceneType::CoreTutorial:
      SetState(std::make_unique<PrepareForCoreTutorialClientState>(*this));
      break;
    // No state fits these scenes, so the client stays without one.
    case battle::SceneType::Generic:
    case battle::SceneType::Loading:
      break;
    default:
      throw engine::OutOfRange("sceneType");
  }
}

Task<> ClientGameLoop::StartOnMap() {
  _parentScope.Get<battle::SceneManager>().SetLoadingTransitionVisible(true, false, false);  // until the battle begins
  const bool isLoggedIn = co_await Login();
  if (isLoggedIn) co_return SetState(MakeConnectState());
  SetState(std::make_unique<ClientLobbyState>(*this));  // it tells the player why he can't log in
}

// Only a pure client asks for the offline server's address; other play types connect to the server
// on this machine. No map is passed on, so the connecting state learns it from the server. Thin
// clients use this, too.
std::unique_ptr<IGameState> ClientGameLoop::MakeConnectState() {
  const std::string address =
      _playModeType == PlayType::Client ? net::OfflineMetaServer::GetOfflineServerAddress() : "127.0.0.1";
  return std::make_unique<ClientConnectToBattleServerState>(
      *this, net::ServerAddress{address, net::NetworkConfigVars::SessionServerPort()});
}

// A null state leaves the client idle; CleanupThinClient uses that.
void ClientGameLoop::SetState(std::unique_ptr<IGameState> newState) {
  if (_state.Get()) {
    const bool wasBattle = _state.As<ClientBattleState>();
    const bool wasHome = _state.As<ClientShelterState>();
    // This points into the old state and is used after Leave, so that object has to live until
    // Enter replaces it. RecreateOnLeave is asked after Leave, when the state knows how its
    // connection ended.
    const auto* worldLifetime = _state.As<IGameStateWorldLifetimeController>();
    _state.Leave();
    if (wasBattle) OnBattleLeft();
    // The idle server also has the shelter's objects, so it gets a new world. GoToBattle does that itself.
    if (wasHome && newState) _parentScope.Get<OfflineGameLoopManager>().RecreateServerWorld();
    if (worldLifetime && worldLifetime->RecreateOnLeave()) RecreateWorld();
  }
  // The keys are counted between two states, when the old one has unsubscribed and the new one
  // hasn't subscribed yet.
  _eventManager.CheckAndEraseUnsubscribeKeysCount();
  _eventManager.RecordUnsubscribeKeysCount();
  _state.Enter(std::move(newState));
  // The thin clients follow once this client is in the battle. They need the server of this
  // process, so other play types skip this.
  if (_state.As<ClientBattleState>() && !_thinClient && _playModeType == PlayType::ClientAndServer)
    _parentScope.Get<OfflineGameLoopManager>().EnterThinClientBattleState();
}

// A thin client replaces only its own world, because the server and the other clients are the
// business of the full client. That one removes the thin clients first, then replaces its world,
// and ends the battle on the server last, when none of them is left in it. After a tutorial, the
// tutorial manager does that last step.
void ClientGameLoop::OnBattleLeft() {
  if (_thinClient) return RecreateWorld();
  auto& gameLoops = _parentScope.Get<OfflineGameLoopManager>();
  auto& tutorialManager = _parentScope.Get<GameTutorialManager>();
  const bool hasServer = _playModeType == PlayType::ClientAndServer;
  if (hasServer) gameLoops.CleanupThinClients();
  RecreateWorld();
  if (tutorialManager.IsTutorial()) {
    tutorialManager.ShutdownTutorialState();
  } else if (hasServer) {
    gameLoops.LeaveServerBattleState();
  }
}

// --- Thin clients

void ClientGameLoop::EnterThinClientBattleState() {
  // A thin client that is still loading has no scope, and the call is dropped. The state stays
  // empty while a login runs, so a second call can start another login; LoginThinClient therefore
  // looks at the state again after its wait.
  if (_thinClient && _currentScope && !_state.Get()) LoginThinClient();
}

Task<> ClientGameLoop::LoginThinClient() {
  const meta::LoginResponse response = co_await _currentScope->Get<LoginManager>().LoginThinClient();
  if (_state.Get()) co_return;  // another client has entered meanwhile
  OnLogin(response.AccountId);
  SetState(MakeConnectState());
}

void ClientGameLoop::CleanupThinClient() {
  if (!_thinClient) return;
  // The offline meta server has to hear of the departure while the account id is still that of the
  // player who leaves. It may not be registered at all, hence TryGet.
  if (auto* metaServer = _parentScope.TryGet<net::OfflineMetaServer>()) metaServer->AccountLeft(AccountId());
  SetState(nullptr);
  // SetState replaces the world by itself only after certain states. This call also covers a
  // client that was still connecting or had no state.
  RecreateWorld();
}

}  // namespace app
