#pragma once

#include <optional>
#include <vector>

#include "battle/raid/RaidServices.h"
#include "battle/raid/RaidSession.h"
#include "engine/tasks/TaskOwner.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Gives every player of a raid one result: escaped, died, or signal lost, because the session ended first or the player
// has given it up on another device. Tells the player at once; RaidSession tells the meta services.
//
// Created and destroyed together with ServerBattleStateSystem.
class PlayerResultsSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                  public engine::TaskOwner {
 public:
  ENGINE_TYPE(PlayerResultsSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Tags for characters, in the order in which they are added.
  struct EscapedTag {};    // left through an exit
  struct KilledTag {};     // the character's death was counted as a lost match
  struct LostMatchTag {};  // the player was told of the lost match
  struct BattleResultTag {};

  explicit PlayerResultsSystem(const RaidServices& services);
  ~PlayerResultsSystem() override { EndTasks(); }

  // Call it when the session is over: players who are still in the raid lose it. The task ends when all results are
  // reported; it may outlive this system.
  engine::Task<> HandleSessionFinished();

 private:
  using FinishedBattleResult = meta::FinishedBattleResult;

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void UpdateEscapedPlayers();
  void HandlePlayerEscaped(int32_t playerId);
  void ReportPlayerEscaped(int32_t playerId);
  void SendEscapeFromBattleMessage(int32_t playerId);

  void UpdateKilledPlayers();
  void UpdateLostMatchPlayers();
  void HandlePlayerLostMatch(int32_t playerId, FinishedBattleResult battleResult);
  void ReportPlayerLostMatch(int32_t playerId, FinishedBattleResult battleResult);
  std::optional<meta::BattleKillerInfo> GetKillerInfo(engine::Entity playerEntity) const;

  void UpdateSessionCancellation();
  engine::Task<> UpdateSessionCancellation(int32_t playerId);
  void HandleLostSignal(const std::vector<int32_t>& playerIds);

  // Makes the result, with the data for the player and for the meta services. Returns nothing when some of the player's
  // data is missing, or on an error, so that other players still get their results.
  std::optional<RaidSession::PlayerResult> TryMakeResult(int32_t playerId, FinishedBattleResult battleResult);
  std::optional<RaidSession::PlayerResult> MakeResult(int32_t playerId, FinishedBattleResult battleResult);
  std::vector<meta::QuestStateCompressed> FinallyUpdateQuestsProgressAndGetStates(
      int32_t playerId, const core::UniqueId& accountId, FinishedBattleResult finishedBattleResult);
  std::vector<items::ItemDto> GetLastSeenItemsStates(const items::EquipmentDto& equipmentBefore,
                                                     const items::IItemStatusProvider* itemStatusProvider) const;
  void SendTo(engine::Entity connection, const BattleFinishedMessage& message) const;
  net::GameTime GetGameTime() const;

  const RaidServices _services;
  RaidSession& _session;
  BattleSession& _battleSession;
  const float _updateSessionCancelationTimeout;  // seconds
  float _updateSessionCancelationWaiting;
  std::vector<engine::Task<>> _cancelationChecks;
  engine::EntityQuery _exits;
  engine::EntityQuery _escaped;
  engine::EntityQuery _killed;
  engine::EntityQuery _lostMatches;
};

}  // namespace battle
