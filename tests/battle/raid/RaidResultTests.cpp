/*
 * Follows players from going in to the final report: who gets a player id, which result the meta
 * services and the player receive, and who may come back. The services answer only when a test
 * says so, which lets it look at the state between a request and its answer. A result goes to the
 * services first as a Finished request, and its answer brings the player a second message with the
 * data. Run counts frames here, 60 for a second, and has to follow each answer before its effects
 * are checked.
 */
#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battletest/RunningRaid.h"
#include "meta/shops/ShopEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using meta::FinishedBattleResult;
using RaidResultTest = RunningRaidTest;

TEST_F(RaidResultTest, PlayersCantUseForeignAccounts) {
  const UniqueId accountId = UniqueId::New();
  Player& first = AddPlayer();
  Player& second = AddPlayer();  // the same account on another device
  Player& thief = AddPlayer();   // another player
  SayWhoItIs(first, accountId);
  SayWhoItIs(second, accountId);
  first.AskToGoIn(accountId);  // before the server knows the player's account
  second.AskToGoIn(accountId);
  thief.AskToGoIn(accountId);
  // The thief is refused at once, as his connection hasn't told the server of this account. The
  // first player gets no answer at all yet, because his account hasn't arrived from the services.
  Run(20);
  EXPECT_TRUE(first.playerIds.empty());
  EXPECT_EQ(thief.playerIds, std::vector<int32_t>{-1});

  metaServices.Answer<Started>(MakeAccount(accountId));
  Run();
  ASSERT_EQ(first.playerIds.size(), 1u);
  ASSERT_EQ(second.playerIds.size(), 1u);
  // Either of the two devices may win, so the ids are compared by size: one got 1, the other -1.
  EXPECT_EQ(std::max(first.playerIds[0], second.playerIds[0]), 1);
  EXPECT_EQ(std::min(first.playerIds[0], second.playerIds[0]), -1);
  EXPECT_EQ(raid->BattleSession().GetPlayerIdsByAccountId(accountId).size(), 1u);
}

TEST_F(RaidResultTest, EscapedPlayerKeepsTheResult) {
  std::vector<int32_t> completed;
  const engine::Subscription listening =
      raid->PlayerCompletedSession.Subscribe([&](int32_t playerId, const UniqueId&) { completed.push_back(playerId); });
  Player& player = Join();
  Player& other = Join();
  const UniqueId bought = UniqueId::New();
  events.Publish(meta::ItemsBoughtEventArgs(raid->BattleSession().GetPlayerAccount(1)->GetId(), {bought}));
  const UniqueId giftId = raid->BattleSession().GetPlayerEquipment(1)->GetItemFromSlot(0)->Id();
  // The status is changed during the raid, so that the report below can be checked for it.
  raid->BattleSession().FindPlayer(1)->ItemStatuses->SetItemStatus(giftId, items::ItemStatusId::Free,
                                                                   items::StatusMode::Replace);
  World().Create(GotOutEvent{CharacterOf(player)});
  Run(20);
  EXPECT_FALSE(CharacterOf(player));
  // The character is gone and the player is told at once, still without data. That comes with the
  // second message, after the services have answered.
  ASSERT_EQ(player.messages.size(), 1u);
  EXPECT_FALSE(player.messages[0].ResultDataExists);
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BattleResult, meta::BattleResultType::EscapedTooEarly);
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BoughtItemIds, std::vector{bought});
  const auto& lastSeen = *metaServices.Request<Finished>().Parameter.LastSeenItemsStates;
  EXPECT_EQ(std::ranges::find(lastSeen, giftId, &items::ItemDto::Id)
                ->AdditionalData->RetrieveInt("StatusesComponent", "s_ss"),
            2)
      << "missions don't bring gifts back";

  // The session ends while the meta services still work on the result.
  const engine::Task<> over = results->HandleSessionFinished();
  Run(20);
  // One open request is the escaped player's, the other belongs to the player who was still in the
  // raid. Ending the session adds no second request for the first.
  EXPECT_EQ(metaServices.RequestCount(), 2u) << "each player has a single result";
  // Requests are answered in the order they were made, so this one is for the escaped player.
  // Request<Finished> gives the other player's request from here on.
  AnswerFinished();
  Run(20);
  ASSERT_EQ(player.messages.size(), 2u);
  EXPECT_TRUE(player.messages[1].ResultDataExists);
  EXPECT_EQ(player.messages[1].Result, FinishedBattleResult::Escaped);
  EXPECT_TRUE(player.messages[1].UpdateExperienceResult->IsLevelIncreased);
  EXPECT_FALSE(raid->BattleSession().FindPlayer(player.playerIds[0]));
  // The task still waits for the report of the other player.
  EXPECT_FALSE(over.IsFinished());

  const auto& lost = metaServices.Request<Finished>().Parameter;
  EXPECT_EQ(lost.BattleResult, meta::BattleResultType::LostSignal);
  EXPECT_EQ(lost.SessionId, "raid");
  EXPECT_FALSE(lost.LastSeenItemsStates->empty());
  meta::AccountFinishedSessionApi::Response failure;
  // An answer with an error still completes the player. He gets his result, only without the
  // experience.
  failure.ErrorInfo.emplace();
  metaServices.Answer<Finished>(failure);
  Run(20);
  ASSERT_EQ(other.messages.size(), 2u);
  EXPECT_EQ(other.messages[1].Result, FinishedBattleResult::LostSignal);
  EXPECT_FALSE(other.messages[1].UpdateExperienceResult);
  EXPECT_EQ(completed, (std::vector<int32_t>{1, 2}));
  // Both reports are followed by a SessionOver request, and the task is done when these are
  // answered, too.
  for (int i = 0; i < 2; ++i) metaServices.Answer<SessionOver>({});
  Run(5);
  EXPECT_EQ(over.State(), engine::TaskState::Done);
}

TEST_F(RaidResultTest, EscapedPlayerCantRejoin) {
  Player& player = Join();
  const UniqueId accountId = raid->BattleSession().GetPlayerAccount(1)->GetId();
  World().Create(GotOutEvent{CharacterOf(player)});
  Run(20);
  AnswerFinished();
  Run(20);
  // A new client with the old account. It is refused without another Started answer from the
  // services.
  Player& again = AddPlayer();
  SayWhoItIs(again, accountId);
  Run(10);
  again.AskToGoIn(accountId);
  Run();
  EXPECT_EQ(again.playerIds, std::vector<int32_t>{-1});
}

TEST_F(RaidResultTest, BrokenResultDoesntBlockOtherPlayers) {
  Join();
  Join();
  // Making a result throws once, for whichever player comes first. That player has no Finished
  // request, so a single answer is enough for the task to end.
  itemsCondition.failures = 1;
  const engine::Task<> over = results->HandleSessionFinished();
  Run(5);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "The result of a player couldn't be made"), 1);
  AnswerFinished();
  Run(5);
  metaServices.Answer<SessionOver>({});
  Run(5);
  EXPECT_EQ(over.State(), engine::TaskState::Done);
}

TEST_F(RaidResultTest, LeavingIsDyingForNothing) {
  Player& player = Join();
  player.channel.Processor().Send(ApplySelfKill(), nullptr);
  Run(30);
  ASSERT_EQ(player.messages.size(), 1u);
  EXPECT_TRUE(player.messages[0].KillerInfo->SelfDestruct);
  // All fields but the result keep their defaults, so anything earned before would make the
  // comparison fail.
  const meta::PlayerExperienceEarned nothing{.BattleResult = meta::BattleResultType::Died};
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.EarnedExperience, nothing);
  EXPECT_TRUE(CharacterOf(player)) << "the body stays in the raid";

  // The world ends before the services have answered.
  const engine::Task<> over = results->HandleSessionFinished();
  // The raid outlives its systems here and still takes the answers. It counts as reported only
  // after both Finished and SessionOver are answered, but the player gets no second message any
  // more.
  EndWorldSystems();
  EXPECT_FALSE(raid->IsReported());
  AnswerFinished();
  Run(10);
  metaServices.Answer<SessionOver>({});
  Run(10);
  EXPECT_TRUE(raid->IsReported());
  EXPECT_EQ(player.messages.size(), 1u);
}

TEST_F(RaidResultTest, KillersAreKnownForAWhile) {
  Player& killer = Join();
  // Returns the tick in which the victim was told.
  const auto kill = [&](Player& victim, uint32_t lastTick) {
    const Entity character = CharacterOf(victim);
    World().Add(character,
                DamageLastHit{.Assaulter = CharacterOf(killer), .Distance = 12, .TrackableDamageLastTick = lastTick});
    World().Add(character, IsDeadState());
    uint32_t toldAt = 0;
    while (!World().Has<PlayerResultsSystem::LostMatchTag>(character)) {
      toldAt = World().Single<net::GlobalGameTime>()->Time.Tick;
      Run(1);
    }
    Run(20);
    AnswerFinished();
    Run(20);
    return toldAt;
  };
  Player& first = Join();
  const uint32_t start = World().Tick();
  // With a limit that can't run out, the first kill only measures how long it takes until a victim
  // is told. If it began at tick 1000 and he was told at 1004, the delay is 4.
  const uint32_t delay = kill(first, UINT32_MAX) - start;
  ASSERT_EQ(first.messages.size(), 2u);
  EXPECT_EQ(first.messages[1].Result, FinishedBattleResult::Died);
  EXPECT_EQ(first.messages[1].KillerInfo.value_or(meta::BattleKillerInfo()).KillerNickname, "Rook");
  for (const uint32_t late : {0u, 1u}) {
    Player& victim = Join();
    // The limit falls exactly on the tick of the telling or one before it. For a kill begun at
    // tick 2000 with a delay of 4 it is 2004, which still names the killer, or 2003, which
    // doesn't.
    kill(victim, World().Tick() + delay - late);
    EXPECT_EQ(victim.messages.at(0).KillerInfo.has_value(), late == 0);
  }
  // All three kills count, even the one whose victim wasn't told of his killer.
  EXPECT_EQ(raid->BattleSession().GetPlayerStatistics(killer.playerIds[0])->GetRawData().KilledEntities, 3);
}

TEST_F(RaidResultTest, PlayersComeBackToTheirCharacter) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  const UniqueId accountId = raid->BattleSession().GetPlayerAccount(1)->GetId();
  // Cuts off the newest client and returns with another one for the same account. The second call
  // therefore disconnects the client which the first one brought back.
  const auto comeBack = [&] {
    players.back()->client.GetNet().Disconnect(players.back()->client.Connection());
    Run(30);
    Player& again = AddPlayer();
    SayWhoItIs(again, accountId);
    Run(10);
    again.AskToGoIn(accountId);
    Run();
    return again.playerIds;
  };
  EXPECT_EQ(comeBack(), std::vector<int32_t>{1});
  EXPECT_EQ(raid->BattleSession().GetPlayerEntity(1), character);
  EXPECT_FALSE(raid->BattleSession().GetPlayerDisconnectedAtUtc(1));
  World().Add(character, IsDeadState());
  EXPECT_EQ(comeBack(), std::vector<int32_t>{-1}) << "dead players don't come back";
}

TEST_F(RaidResultTest, DisconnectedPlayersCanGiveTheRaidUpElsewhere) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  player.client.GetNet().Disconnect(player.client.Connection());
  Run(30);
  EXPECT_EQ(CharacterOf(player), character);
  EXPECT_TRUE(raid->BattleSession().GetPlayerDisconnectedAtUtc(1));
  // With the 30 frames before, this makes 5.5 s: enough for one question to the services, too
  // short for a second.
  Run(300);
  ASSERT_EQ(metaServices.RequestCount(), 1u) << "the services are asked once in 5 s";
  meta::CheckAccountCanceledSessionApi::Response canceled;
  canceled.IsCancelationRequested = true;
  metaServices.Answer<CheckCanceled>(canceled);
  Run(5);
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BattleResult, meta::BattleResultType::LostSignal);

  // The player can't come back for a second result.
  const UniqueId accountId = raid->BattleSession().GetPlayerAccount(1)->GetId();
  Player& again = AddPlayer();
  SayWhoItIs(again, accountId);
  Run(10);
  again.AskToGoIn(accountId);
  Run();
  EXPECT_EQ(again.playerIds, std::vector<int32_t>{-1});
  const engine::Task<> over = results->HandleSessionFinished();
  Run(5);
  // The open request is still the one from giving up. The end of the session adds none for this
  // player.
  EXPECT_EQ(metaServices.RequestCount(), 1u);
}

TEST_F(RaidResultTest, LostConnectionsCountOnceTheirPlayerIsKnown) {
  std::vector<int32_t> lost;
  const engine::Subscription listening =
      raid->PlayerDisconnected.Subscribe([&](int32_t playerId, const UniqueId&) { lost.push_back(playerId); });
  Player& stranger = AddPlayer();
  Run(10);
  stranger.client.GetNet().Disconnect(stranger.client.Connection());
  Run(30);
  EXPECT_TRUE(lost.empty()) << "an unknown player would keep an empty server alive";

  // A player without a character can give the raid up, too.
  const UniqueId accountId = UniqueId::New();
  Player& player = AddPlayer();
  SayWhoItIs(player, accountId);
  Run(10);
  metaServices.Answer<Started>(MakeAccount(accountId));
  player.AskToGoIn(accountId);
  Run();
  // ReadyForBattleRequest isn't sent, unlike in Join, so the player has an id but no character.
  metaServices.Answer<Connected>({});
  ASSERT_FALSE(CharacterOf(player));
  player.client.GetNet().Disconnect(player.client.Connection());
  Run(330);
  EXPECT_EQ(lost, std::vector<int32_t>{1});
  ASSERT_EQ(metaServices.RequestCount(), 1u);
  meta::CheckAccountCanceledSessionApi::Response canceled;
  canceled.IsCancelationRequested = true;
  metaServices.Answer<CheckCanceled>(canceled);
  Run(5);
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BattleResult, meta::BattleResultType::LostSignal);
}

}  // namespace battle
