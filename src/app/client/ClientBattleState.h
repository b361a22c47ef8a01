#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/client/CharacterInput.h"
#include "app/client/ClientStates.h"
#include "battle/client/modes/BattleResults.h"
#include "cheats/ClientCheatProcessor.h"
#include "core/prefs/PlayerSettings.h"
#include "core/utils/StateMachine.h"
#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/scene/Ref.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/BattleServerConnection.h"

namespace battle {
class CharacterHudDataProvider;
class ClientBattleStateSystem;
class CollectPerformanceStatisticSystem;
class ObjectsPool;
class ProjectilesResources;
}  // namespace battle

namespace engine {
class SceneObject;
}
namespace ui {
class InGameUiController;
struct InGameUiEventArgs;
class NavigationSystemSceneConfigurationLoader;
}  // namespace ui

namespace app {

// A raid on a battle server. Begins with a connection on which the server knows the player, and ends when the player
// has seen the result. Tries for a while to restore a lost connection. Then leads to the shelter.
//
// Thin clients take part until the player of their process leaves the raid.
class ClientBattleState final : public ClientState {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // The id of the session may be empty.
  ClientBattleState(ClientGameLoop& owner, const net::BattleServerConnection& connection, std::string sessionId);
  ~ClientBattleState() override;

  void Update() override;
  void Leave() override;

 private:
  enum class State : uint8_t { Initialize, Battle, ConnectionLost, Results, Exit };
  friend void Describe(engine::TypeBuilder<State>& t);

  engine::Task<> Run() override;

  engine::Task<> LoadProjectiles();
  engine::Task<> LoadScreens();
  engine::Task<> LoadMap();
  void AddControls();
  void AddSystem();
  void BuildScope();
  void AddTutorial(engine::ScopeBuilder& b) const;
  void SubscribeToEvents();
  void SendConfigVars();

  bool IsTutorial() const;
  void OnPlayerSpawned(int32_t playerId);
  void OnPlayerDespawned();
  void ShowRaid();
  void TellOfArrival();
  void EnterBattle();
  void UpdateBattle();
  void LeaveBattle();
  void HandleUserInput();
  void StopUserInput();
  void OnUiEvent(const ui::InGameUiEventArgs& eventArgs);
  void EnterConnectionLost();
  void UpdateConnectionLost();
  // Leaves the raid. The message tells the player the reason.
  void Exit(const battle::MessageBoxConfiguration& message);
  void GoHome();

  void OnBattleFinished(const battle::BattleResults& results);
  void OnBattleResults(const battle::BattleResults& results);
  void ShowEndGame() const;
  void KeepResults(const battle::BattleResults& results);
  bool IsAccountKept() const;  // false for guests, whose account stays as it was before the raid
  void OnNeedReconnect();
  void OnSampleSessionStatistics(int32_t sampleTime);
  core::GraphicsQualitySettings::FrameRateMode FrameRateMode() const;
  void OnLeaveSessionClicked();
  std::string SceneName() const;

  const core::JsonAbstractionSerializer _serializer;
  const std::string _sessionId;
  const int64_t _sessionNumber;  // 1 for the account's first raid
  core::StateMachine<State> _stateMachine{"ClientBattleState"};
  net::BattleServerConnection _connection;
  std::optional<net::OperationChannel> _channel;
  battle::ClientBattleStateSystem* _system = nullptr;  // belongs to the world
  // Belongs to the world; null on thin clients.
  battle::CollectPerformanceStatisticSystem* _collectPerformanceStatistic = nullptr;
  engine::Ref<ui::InGameUiController> _inGameUiController;  // null on thin clients
  engine::Subscription _uiEvents;
  std::unique_ptr<battle::CharacterHudDataProvider> _hudDataProvider;  // null without a character
  std::optional<cheats::ClientCheatProcessor> _cheatProcessor;         // absent on thin clients
  battle::ProjectilesResources* _projectilesResources = nullptr;       // belongs to the SharedResourcesLoader
  std::unique_ptr<battle::ObjectsPool> _objectsPool;                   // the pool for the objects that the raid shows
  std::unique_ptr<ui::NavigationSystemSceneConfigurationLoader> _mapLoader;  // null on thin clients
  std::optional<CharacterInput> _characterInput;                             // absent on thin clients
  std::unique_ptr<engine::Scope> _currentScope;  // the services of the systems and the screens
  std::optional<battle::BattleResults> _battleResults;
  Message _exitMessage;             // nothing if the reason is plain
  engine::Stopwatch _loadingTimer;  // since the state's beginning
  bool _hasAppeared = false;        // the player has had a character
  bool _isShown = false;
  float _joinTimer = 0;
  float _checkConnectionTimer = 0;
  float _restoreConnectionTimer = 0;
  bool _isInputEnabled = true;  // scripts can disable the player's input
  bool _leaveSessionInitiated = false;
};

}  // namespace app
