#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "battle/client/modes/GameMode.h"
#include "battle/rules/bots/IAIAgentsManager.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"

namespace core {
class EventManager;
}

// Nodes that check the state of the session. All of them finish at once.
namespace battle {

class BattleSession;

struct CheckBattleSessionTimeLeftNodeData {
  ENGINE_RECORD(CheckBattleSessionTimeLeftNodeData)
  bool UsePercentage = false;
  core::BlackboardPropertyParam<core::FloatProperty> TimePercentLeftParam;  // of the whole duration, 0 to 1
  core::BlackboardPropertyParam<core::FloatProperty> TimeLeftParam;         // seconds
};

// Whether the raid has at most that time left.
class CheckBattleSessionTimeLeftNode final
    : public core::ScriptNode<CheckBattleSessionTimeLeftNode, CheckBattleSessionTimeLeftNodeData> {
 public:
  ENGINE_TYPE(CheckBattleSessionTimeLeftNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const BattleSession* _battleSession = nullptr;
  const core::FloatProperty* _threshold = nullptr;
};

// Whether the raid is in that phase.
class CheckGameModePhaseStartedNode final : public core::AbstractNode {
 public:
  ENGINE_TYPE(CheckGameModePhaseStartedNode)
  explicit CheckGameModePhaseStartedNode(GameModePhase phase = GameModePhase::None) : _phase(phase) {}
  std::unique_ptr<AbstractNode> Clone() const override {
    return std::make_unique<CheckGameModePhaseStartedNode>(_phase);
  }

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  GameModePhase _phase;
  const BattleSession* _battleSession = nullptr;
};

enum class PlayerLocationState : int32_t { Outside = 0, Inside = 1 };
void Describe(engine::TypeBuilder<PlayerLocationState>& t);

struct CheckPlayerLocationStateNodeData {
  ENGINE_RECORD(CheckPlayerLocationStateNodeData)
  core::BlackboardPropertyParam<core::LocationIdProperty> LocationParam;
  core::PlayerPropertyParam PlayerParam;
  PlayerLocationState State = PlayerLocationState::Outside;
};

// Whether one of the players is in a location, or none is. Only players who enter while the script runs count.
class CheckPlayerLocationStateNode final
    : public core::ScriptNode<CheckPlayerLocationStateNode, CheckPlayerLocationStateNodeData> {
 public:
  ENGINE_TYPE(CheckPlayerLocationStateNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;
  void OnShutdown() override;

 private:
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const core::IntegerProperty* _playerId = nullptr;
  const core::LocationIdProperty* _locationId = nullptr;
  std::set<int32_t> _playersInside;
};

enum class PlayerType : int32_t { Any = 0, Human = 1, Bot = 2 };
void Describe(engine::TypeBuilder<PlayerType>& t);

enum class PlayerState : int32_t { Any = 0, Alive = 1, Dead = 2 };
void Describe(engine::TypeBuilder<PlayerState>& t);

struct CheckPlayersCountNodeData {
  ENGINE_RECORD(CheckPlayersCountNodeData)
  battle::PlayerType PlayerType = battle::PlayerType::Any;
  battle::PlayerState PlayerState = battle::PlayerState::Any;
  std::vector<int32_t> PlayerTags;  // a player needs one of the tags; empty: any player
  bool CheckAlertState = false;     // only used when only bots are counted
  AiAlertStateId AlertState = AiAlertStateId::Calm;
  int32_t Count = 0;
};

// Whether the session has exactly `Count` players that match.
class CheckPlayersCountNode final : public core::ScriptNode<CheckPlayersCountNode, CheckPlayersCountNodeData> {
 public:
  ENGINE_TYPE(CheckPlayersCountNode)

 protected:
  bool OnInitialize() override { return Resolve(_battleSession) && Resolve(_botManager); }
  core::NodeState OnUpdate() override;

 private:
  const BattleSession* _battleSession = nullptr;
  const IAIAgentsManager* _botManager = nullptr;
};

}  // namespace battle
