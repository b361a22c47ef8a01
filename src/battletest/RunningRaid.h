#pragma once

#include <memory>
#include <vector>

#include "battle/rules/items/IItemsConditionManager.h"
#include "battletest/RaidFixture.h"

namespace battle {

class BattleFinishedMessage;
class PlayerResultsSystem;
class RaidSession;
class ServerBattleStateSystem;
class ServerExperienceManager;

// A player with a client, which stores the messages of the server.
class Player {
 public:
  explicit Player(engine::SimulationBench::Client& client);
  ~Player();
  void AskToGoIn(const core::UniqueId& accountId);

 private:
  struct Link;
  const std::unique_ptr<Link> _link;

 public:
  engine::SimulationBench::Client& client;
  net::OperationChannel& channel;
  std::vector<int32_t> playerIds;
  std::vector<BattleFinishedMessage> messages;
};

// Fails at the end of a raid, as many times as the test says.
struct FragileItemsConditionManager final : IItemsConditionManager {
  int failures = 0;
  void DecreaseCondition(const core::UniqueId&, items::ConditionDecreaseType, float) override {}
  void DecreaseCondition(const core::UniqueId&, float) override {}
  void IncreaseCondition(const core::UniqueId&, float) override {}
  void ApplyFinalConditionForEquipment(items::Equipment& equipment) override;
};

// A raid as the battle server runs it, except for the game mode: the test says when the raid is over.
class RunningRaidTest : public RaidTest {
 protected:
  RunningRaidTest();
  explicit RunningRaidTest(const engine::BenchSettings& settings);
  ~RunningRaidTest() override;

  void EndWorldSystems();
  void Run(int count = 60);
  Player& AddPlayer();
  void SayWhoItIs(const Player& player, const core::UniqueId& accountId);
  // Brings a new player into the raid, and returns when the player's character exists.
  Player& Join();
  engine::Entity CharacterOf(const Player& player);
  void AnswerFinished();

  FragileItemsConditionManager itemsCondition;
  std::unique_ptr<RaidSession> raid;
  std::unique_ptr<engine::Scope> raidScope;
  std::unique_ptr<ServerExperienceManager> experience;
  ServerBattleStateSystem* system = nullptr;
  PlayerResultsSystem* results = nullptr;
  std::vector<std::unique_ptr<Player>> players;
};

}  // namespace battle
