#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/IGameLoop.h"
#include "core/utils/StateMachine.h"
#include "engine/base/Event.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "meta/maps/MapSettingsData.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/ISessionServer.h"

namespace battle {
class IServerGameMode;
class ObjectsPool;
class PlayerResultsSystem;
class ProjectilesResources;
class RaidSession;
class ServerBattleStateSystem;
class UpdateConfigVarsMessageHandler;
}  // namespace battle
namespace core {
class ConfigVarManager;
}

namespace app {

class ServerGameLoop;

// Runs one raid, or a battle for clients of this process. The server loop ends when the mode of a raid has finished.
// The mode is aborted if no player comes, or all have left. Battles for clients of this process end when these leave.
class ServerBattleState final : public IGameState {
 public:
  enum class State : int32_t { Initialize = 0, Battle = 1, Exit = 2 };
  friend void Describe(engine::TypeBuilder<State>& t);

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  ServerBattleState(ServerGameLoop& owner, net::ISessionServer::Configuration configuration);
  ~ServerBattleState() override;

  bool ReadyForConnection() const;
  // Reports all players who are still in the battle. Call it before leaving a battle whose mode hasn't finished.
  void OfflineHandleSessionFinished();

  void Enter() override;  // throws if the battle was entered before
  void Update() override;
  void Leave() override;

 private:
  void UpdateLoading();
  void Load();
  void BuildScope();
  std::unique_ptr<battle::IServerGameMode> MakeGameMode() const;
  void AddSystems();
  void ListenToPlayers();
  void EnterBattle();
  void UpdateBattle();
  void ShutdownIfDeserted();
  const meta::MapSettingsData& GetMapSettings(int32_t mapId) const;
  int32_t MapId() const;
  // The account's id at the platform that hosts the session. Logs an Error and returns an empty text if it is unknown.
  std::string SessionServerAccountId(const core::UniqueId& accountId, std::string_view error) const;

  ServerGameLoop& _owner;
  const net::ISessionServer::Configuration _configuration;
  const float _connectionMaxWaitTime;  // seconds
  core::StateMachine<State> _stateMachine{"ServerBattleState"};

  std::unique_ptr<battle::ProjectilesResources> _projectilesResources;
  std::unique_ptr<battle::ObjectsPool> _objectsPool;
  engine::Task<> _loading;
  std::optional<net::OperationChannel> _channel;
  std::unique_ptr<battle::RaidSession> _session;
  std::unique_ptr<engine::Scope> _currentScope;
  std::unique_ptr<battle::IServerGameMode> _gameMode;
  battle::ServerBattleStateSystem* _system = nullptr;  // belongs to the world, as the next one
  battle::PlayerResultsSystem* _resultsSystem = nullptr;
  std::unique_ptr<battle::UpdateConfigVarsMessageHandler> _configVarsHandler;
  std::vector<engine::Subscription> _playerHandlers;

  bool _hadPlayersConnected = false;
  int32_t _finishedPlayers = 0;
  double _lastConnectionTime = 0;  // in seconds of the frame clock
};

}  // namespace app
