#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "app/CurrentState.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "core/events/EventManager.h"
#include "core/prefs/GameConfiguration.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/time/Progress.h"
#include "engine/assets/AssetService.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "net/PlayType.h"
#include "net/session/ServerAddress.h"

namespace battle {
class PhotoStudioManager;
}
namespace engine {
class ScopeBuilder;
}
namespace meta {
class Account;
struct LoginResponse;
}  // namespace meta

namespace app {

// For states that decide whether the client's world is replaced when they are left.
class IGameStateWorldLifetimeController {
 public:
  virtual ~IGameStateWorldLifetimeController() = default;
  virtual bool RecreateOnLeave() const = 0;
};

// One client: its world, its event bus, its services and its player. The client loads its parts over the first frames,
// while it is already updated.
//
// A thin client shows nothing: it follows the clients of its process into raids on the battle server in that process.
class ClientGameLoop final : public IGameLoop, public engine::TaskOwner {
 public:
  // The parent scope has to outlive the client.
  explicit ClientGameLoop(engine::Scope& parentScope);
  ~ClientGameLoop() override;

  // Call it once. Failures are logged. When its services are loaded, the client begins with the logo screen.
  void Init(int id, bool thinClient, net::PlayType playModeType);

  void Update() override;
  void SetState(std::unique_ptr<IGameState> newState) override;

  bool ThinClient() const { return _thinClient; }
  net::PlayType PlayModeType() const { return _playModeType; }
  // The client's world. Replaced when a battle or the shelter is left: hold it by WorldRef.
  engine::World& World() const { return *_world.Get(); }
  core::EventManager& EventManager() { return _eventManager; }
  const core::GameConfiguration& GameConfiguration() const { return *_gameConfiguration.Result(); }
  core::GamePreferences& GamePreferences() { return _gamePreferences; }
  // The services of this client. Only valid once the client is loaded.
  engine::Scope& CurrentScope() const { return *_currentScope; }

  // --- The player's account. The empty id stands for none.

  // The account of the player. Replaced when another player logs in.
  meta::Account& Account() const { return *_account; }
  const core::UniqueId& AccountId() const;
  // Returns false if the login is refused, which is logged, or if the player is logged in already.
  engine::Task<bool> Login();
  void OnLogin(const core::UniqueId& accountId);
  void SetTutorialAccountId();
  void DropTutorialAccountId();
  // The token with which the client enters battles. Empty without a login.
  std::string GetAccountToken() const;

  // Loads the design data and the texts. Calls back about ten times a second with the number of loaded files. Fails if
  // the design data can't be loaded; another call begins anew.
  engine::Task<> LoadRepositoriesAndDependencies(bool reloadRepositories,
                                                 std::function<void(const core::Progress&)> progressCallback = {});

  // Sends a thin client into the battle, unless it is there already. Ignored by other clients.
  void EnterThinClientBattleState();
  void CleanupThinClient();

 private:
  engine::Task<> Initialize();
  engine::Task<> LoadData();
  engine::Task<> LoadPreferences();
  engine::Task<> CreatePhotoStudio();
  engine::Task<> PreloadTexts(float repositories, const std::function<void(const core::Progress&)>& progressCallback);
  void CreateWorld();
  void RecreateWorld();
  void BuildScope();
  void RegisterAccountServices(engine::ScopeBuilder& b);
  static void RegisterPurchases(engine::ScopeBuilder& b);
  static void RegisterClientServices(engine::ScopeBuilder& b);
  void LoadAccount();
  void ReplaceAccount(const core::UniqueId& accountId);
  void Relogin();
  engine::Task<> ChooseFirstState();
  engine::Task<> StartOnMap();
  engine::Task<> LoginThinClient();
  std::unique_ptr<IGameState> MakeConnectState();
  void OnBattleLeft();

  engine::Scope& _parentScope;
  const core::JsonAbstractionSerializer _serializer;
  engine::Logger _logger;
  int _id = 0;
  bool _thinClient = false;
  net::PlayType _playModeType = net::PlayType::Client;
  engine::WorldRef _world;
  core::EventManager _eventManager;
  engine::AssetHandle<core::GameConfiguration> _gameConfiguration;
  core::GamePreferences _gamePreferences;
  battle::GraphicsQuality _graphicsQuality{_gamePreferences.GraphicsQualitySettings};
  std::unique_ptr<meta::Account> _account;
  engine::Ref<engine::SceneObject> _photoStudioRoot;
  std::unique_ptr<battle::PhotoStudioManager> _photoStudioManager;  // null on thin clients
  std::unique_ptr<engine::Scope> _currentScope;
  CurrentState _state;
};

}  // namespace app
