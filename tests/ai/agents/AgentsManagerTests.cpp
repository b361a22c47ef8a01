/*
 * Tests the life and the teamwork of agents: how they share the time of a tick, exchange data with
 * the world, receive events and signals, form squads and are released. Most tests add agents,
 * replace Thinker::think or call a node or handler directly, and step the manager with Update.
 * Published events and sent signals take effect only after events.ProcessEvents, and signals also
 * need an Update. The last test uses the world's systems instead and follows a bot from its
 * request to its death.
 */
#include "ai/nodes/FigureNodes.h"
#include "ai/perception/SignalHandlers.h"
#include "aitest/AgentFixture.h"
#include "battle/rules/character/CharacterFxMessages.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/config/ConfigVarManager.h"
#include "core/scripting/Properties.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/RemoteCall.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"
#include "meta/session/SessionEvents.h"
#include "net/world/InjectionExtensions.h"

namespace ai {

using battle::Buttons;

TEST_F(AgentTest, ShareTheTimeOfATick) {
  engine::ManualClock clock;
  std::vector<int32_t> turns;
  // Each turn costs exactly 3 ms on the manual clock, so the limits below decide how many bots fit
  // into a tick.
  Thinker::think = [&](AIAgent& agent) {
    turns.push_back(agent.PlayerId);
    clock.Advance(engine::Duration::FromMilliseconds(3));
  };
  for (const int32_t playerId : {1, 2, 3}) AddAgent(playerId);
  Update();
  EXPECT_TRUE(turns.empty()) << "bots wait for the navigation mesh";
  EXPECT_EQ(influenceMaps.updates, 0);

  navmesh.isInitialized = true;
  for (int i = 0; i < 4; ++i) Update();
  // With the default limit one turn uses up the tick. The next update goes on with the next bot
  // and starts again at the first after the last.
  EXPECT_EQ(turns, (std::vector<int32_t>{1, 2, 3, 1}));
  turns.clear();
  configVars.Get("ai.script_execution_time_limit")->SetValue("4");
  Update();
  // After 3 ms there is still time under a limit of 4, so a second bot gets its turn; at 6 ms the
  // tick is over. The round goes on after bot 1, which had the last turn.
  EXPECT_EQ(turns, (std::vector<int32_t>{2, 3}));
  configVars.Get("ai.script_execution_time_limit")->SetValue("100");
  turns.clear();
  Update();
  // Three turns take 9 of the 100 ms, yet no bot gets a second turn in the same tick.
  EXPECT_EQ(turns, (std::vector<int32_t>{1, 2, 3}));
  configVars.Get("ai.script_execution_time_limit")->SetValue("0");
  Update();
  // Still the three turns from before: a limit of 0 lets nobody think.
  EXPECT_EQ(turns.size(), 3u);
  // Four updates plus one for each of the three limits. The update before the mesh was ready
  // doesn't count, but the one with a limit of 0 does.
  EXPECT_EQ(influenceMaps.updates, 7);
}

TEST_F(AgentTest, WorkOnCopiesThatAreWrittenBack) {
  navmesh.isInitialized = true;
  AIAgent& agent = AddAgent(1);
  // The bot writes to its own copies. The checks below read the world's components, so they show
  // which copies are written back: inputs, controller and buttons, but not the character info.
  Thinker::think = [](AIAgent& thinking) {
    thinking.Inputs.DoMove = true;
    thinking.Inputs.DoCrouch = true;
    thinking.Controller.State = AIState::Pursuit;
    thinking.CharacterInfo.IsDead = true;
    thinking.PressButton(Buttons::Fire);
  };
  const auto& inputs = *World().Get<AIControllerInputs>(agent.Entity);
  const auto& buttons = *World().Get<AIControllerButtonsList>(agent.Entity);
  Update(10);
  EXPECT_TRUE(inputs.DoMove && inputs.DoCrouch);
  EXPECT_EQ(World().Get<AIControllerComponent>(agent.Entity)->State, AIState::Pursuit);
  EXPECT_FALSE(World().Get<AICharacterInfo>(agent.CharacterEntity)->IsDead);
  EXPECT_EQ(buttons.Count(), 1);
  Update(11);
  EXPECT_EQ(buttons.Count(), 0) << "the bot lets the button go before it presses it again";
  Update(12);
  EXPECT_EQ(buttons.Count(), 1);
  Update(15);
  EXPECT_EQ(buttons.Count(), 0) << "the bot lets the held button go with this turn";
  Thinker::think = [](AIAgent&) {};
  Update(16);
  // With a function that does nothing, the move ends by itself, whereas crouching stays on until a
  // bot changes it.
  EXPECT_FALSE(inputs.DoMove);
  EXPECT_TRUE(inputs.DoCrouch);
}

TEST_F(AgentTest, EventsSetVariablesOfAgentsWithATag) {
  AIAgent& agent = AddAgent(1);
  AddPlayer(2);
  session->FindPlayer(1)->Tags = {7};
  session->FindPlayer(2)->Tags = {8};
  // Tag 7 belongs to the agent, tag 8 to a player who is no bot, and tag 9 to nobody. The last two
  // each lead to an error of their own.
  const UniqueId property = Constants().BlackboardSettings.RuntimePropertyIds.CanChangeWeaponInIdleState;
  const auto set = [&](int32_t tag) {
    events.Publish(SetBlackboardPropertyValueEventArgs(
        {tag}, core::BlackboardPropertySettings(property, std::make_shared<core::BooleanProperty>(false))));
    events.ProcessEvents(0);
  };
  set(8);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find ai agent by PlayerId"), 1);
  set(9);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find PlayerId by tags"), 1);
  const auto* value = agent.Behavior->Blackboard()->Get<core::BooleanProperty>(property);
  // Still true, so the two failed events haven't reached this agent. The same pointer then shows
  // the new value, as the property is changed in place.
  EXPECT_TRUE(value->Value);
  set(7);
  EXPECT_FALSE(value->Value);
}

TEST_F(AgentTest, EffectsOfAgentsReachLateJoiners) {
  navmesh.isInitialized = true;
  const AIAgent& agent = AddAgent(1);
  AddPlayer(2);
  // Counts the calls that switch the effect for the player, or for all players if the id is 0.
  const auto countCalls = [this](bool isShown, int32_t playerId = 0) {
    // The calls wait as commands until they are played. They then stay in the world, so the count
    // covers the whole test so far, and a repeated call would raise it.
    World().Commands(engine::Point::EndSimulation).Play();
    int count = 0;
    Each(World().NewQuery().All<battle::ControlVisualEffectMessage>(), [&](Entity call) {
      const auto& message = *World().Get<battle::ControlVisualEffectMessage>(call);
      // An empty connection means that the call goes to all players.
      count += message.PlayerId == 1 && message.EffectIndex == 3 && message.ShouldPlay == isShown &&
               World().Get<engine::SendTo>(call)->connection ==
                   (playerId == 0 ? Entity() : session->FindPlayer(playerId)->Connection);
    });
    return count;
  };
  const auto doSwitch = [&](bool isShown) {
    const auto node = ControlVisualEffectNode::Make({.EffectIndex = 3, .ShouldPlay = isShown});
    // The node runs outside the bot's tree. Its variables have the bot's blackboard as parent, so
    // that it finds the bot as usual.
    core::Blackboard variables(agent.Behavior->Blackboard());
    node->InitializeFrom(Manager().Context(), variables);
    EXPECT_EQ(node->Update(), core::NodeState::Success);
  };
  Update(100);
  doSwitch(true);
  EXPECT_EQ(countCalls(true), 1);
  events.Publish(meta::ReadyForBattleEventArgs(2));
  events.ProcessEvents(0);
  // Only 10 ticks after the first update, a third of a second at 30 ticks per second. By tick 200
  // the wait must be over.
  Update(110);
  EXPECT_EQ(countCalls(true, 2), 0) << "the player's client doesn't have the bot's figure yet";
  Update(200);
  EXPECT_EQ(countCalls(true, 2), 1);
  Update(300);
  EXPECT_EQ(countCalls(true, 2), 1) << "a player is told of an effect only once";

  doSwitch(false);
  EXPECT_EQ(countCalls(false), 1);
  AddPlayer(3);
  events.Publish(meta::ReadyForBattleEventArgs(3));
  events.ProcessEvents(0);
  Update(310);
  Update(500);
  // The effect was switched off before this player came, so there is nothing to tell him, even
  // long after the wait.
  EXPECT_EQ(countCalls(true, 3), 0);
}

TEST_F(AgentTest, AcceptASignalOnceAndWithinItsRange) {
  struct Handler final : ISignalHandler {
    mutable std::vector<int32_t> receivers;
    bool Handle(AIAgent& owner, AIAgent& receiver) const override {
      // The sender is offered its own signal too and has to refuse it here. Returning true accepts
      // the signal and ends its way.
      if (&owner == &receiver) return false;
      receivers.push_back(receiver.PlayerId);
      return true;
    }
  };
  navmesh.isInitialized = true;
  const auto handler = std::make_shared<Handler>();
  for (const int32_t playerId : {1, 2, 3, 4}) {
    const float x = playerId == 2 ? 10 : 9.9f;
    // Bot 2 is exactly at the range of 10, which is too far, while bots 3 and 4 at 9.9 are within
    // it. The positions go into the world's components, and the update below brings them to the
    // agents.
    World().Get<AIControllerComponent>(AddAgent(playerId).Entity)->Position = {playerId == 1 ? 0 : x, 0, 0};
  }
  Update();
  Manager().TryGetAiAgent(1)->SendSignal(handler, 10);
  events.ProcessEvents(0);
  Update();
  Update();
  // Bot 3 accepts first, so bot 4 never gets the signal, and the second update doesn't offer it
  // again.
  EXPECT_EQ(handler->receivers, std::vector<int32_t>{3});
}

TEST_F(AgentTest, LearnOfAllEnemiesButThemselves) {
  AIAgent &asker = AddAgent(1), &other = AddAgent(2);
  const Entity enemy = World().Create();
  for (const Entity character : {asker.CharacterEntity, enemy})
    other.EnemiesList[character] = std::make_shared<AIEnemyInfo>(character);
  // The other's target is the asker itself. It must not pass this on, or the asker would fight
  // itself.
  other.SetEnemyTarget(other.EnemiesList[asker.CharacterEntity]);
  EXPECT_TRUE(RequestEnemyTargetSignalHandler().Handle(asker, other));
  EXPECT_FALSE(asker.EnemyInfo);
  EXPECT_TRUE(asker.EnemiesList.Has(enemy));
  EXPECT_FALSE(asker.EnemiesList.Has(asker.CharacterEntity));
}

TEST_F(AgentTest, DontJoinTheSquadsOfTheDead) {
  navmesh.isInitialized = true;
  AIAgent &leader = AddAgent(1), &other = AddAgent(2);
  // The settings are const for agents, so the test casts that away to let this one join a squad.
  const_cast<AISettingsData&>(other.Settings).SquadSettings = {.AllowMembership = true, .MembersLimit = 1};
  const auto call = [&] {
    leader.SendSignal(std::make_shared<RequestForSquadMemberHandler>(), 0);
    events.ProcessEvents(0);
  };
  Update();
  call();
  Update();
  // Proves that the call works while the leader lives. Otherwise the refusal at the end would mean
  // nothing.
  ASSERT_TRUE(other.IsSquadMember());
  other.Squad->LeaveSquad(other);
  call();
  // The signal is on its way but not yet handled when its sender is released.
  Manager().ReleaseAiAgent(leader.Entity);
  Update();
  EXPECT_FALSE(other.IsSquadMember());
}

TEST_F(AgentTest, LeaveTheirSquadWithTheirLeader) {
  AIAgent &leader = AddAgent(1), &near = AddAgent(2), &far = AddAgent(3);
  near.Controller.Position = {2, 0, 0};
  far.Controller.Position = {5, 0, 0};
  const auto squad = AISquad::Create(leader);
  float distance = 0;
  EXPECT_EQ(squad->GetFarthestMember(distance), nullptr);
  squad->AddMember(near);
  squad->AddMember(far);
  EXPECT_EQ(squad->GetFarthestMember(distance), &far);
  EXPECT_EQ(distance, 5);
  squad->LeaveSquad(far);
  // Leaving twice on purpose: the second time only logs a warning and leaves the size as it is.
  squad->LeaveSquad(far);
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Can't leave the squad in which I am not a member"), 1);
  // Only near is left, so the size doesn't include the leader.
  EXPECT_EQ(squad->SquadSize(), 1);
  Manager().ReleaseAiAgent(leader.Entity);
  EXPECT_FALSE(near.IsSquadMember());
}

TEST_F(AgentTest, ReleasedAgentsGetTheirEquipmentBack) {
  AIAgent& agent = AddAgent(1);
  items::Item* container = nullptr;
  for (const auto& [slotIndex, item] : agent.Equipment.GetEquippedItems()) {
    // Empty containers are skipped, since giving their contents back would show no difference. The
    // last filled one is checked below.
    if (!item.IsContainer() || item.Container()->ItemsCount() == 0) continue;
    agent.CacheEquippedItemFromSlot(agent.Equipment.GetSlotType(slotIndex));
    container = &item;
  }
  ASSERT_TRUE(container);
  const int32_t count = container->Container()->ItemsCount();
  container->Container()->RemoveAllItems();
  // Kept for the lookup after the release. From then on the entity finds no agent, but the player
  // id still finds the same object.
  const Entity entity = agent.Entity;
  Manager().ReleaseAiAgent(entity);
  EXPECT_EQ(container->Container()->ItemsCount(), count);
  EXPECT_EQ(Manager().TryGetAiAgent(entity), nullptr);
  EXPECT_EQ(Manager().TryGetAiAgent(1), &agent);
  EXPECT_TRUE(Manager().AiPlayerIds().empty());
}

// --- Life of a bot, from the request to its end

TEST_F(AgentTest, PlayTheirCharactersUntilTheyDie) {
  AddSystems();
  const auto run = [this](int count) {
    while (count--) bench->Frame();
  };

  AddPlayer(1);
  // The route has two waypoints, and a viewpoint names the waypoint it belongs to. The one for 5
  // fits neither, so waypoint 1 has a single viewpoint.
  const Entity route = World().Create(battle::SpawnPointWaypointsList{{{1, 0, 0}}, {{2, 0, 0}}},
                                      battle::SpawnPointViewpointsList{{1, {3, 0, 0}}, {5, {4, 0, 0}}});
  const Entity bot = World().Create(
      AIControllerComponent{.PlayerId = 1}, AIWeaponState(), engine::CommandTarget(),
      AIAgentSpawnRequest{.AiSettingsId = settings.GetAllData()[0]->Id, .PlayerId = 1, .PatrolWaypointsEntity = route});
  run(6);
  AIAgent* agent = Manager().TryGetAiAgent(bot);
  ASSERT_TRUE(agent) << log.Text();
  EXPECT_EQ(agent->PatrollingInfo.PointsCount(), 2);
  EXPECT_EQ(agent->PatrollingInfo.GetViewpointsCount(1), 1);
  // The agent can be found by the bot's entity, but its own Entity is still empty, as there is no
  // character yet.
  EXPECT_FALSE(agent->Entity);

  Thinker::think = [](AIAgent& thinking) {
    thinking.Inputs.DoMove = true;
    thinking.Inputs.MoveDirection = engine::Vec3::Forward();
  };
  // The bot's entity takes the place of a player's connection and is also the owner of the
  // character.
  World().Create(battle::CharacterSpawnRequest{.ConnectionEntity = bot,
                                               .TemplateId = session->GetCharacterPlatformId(1),
                                               .PlayerId = 1,
                                               .UnderAiControl = true,
                                               .AiOwner = bot});
  run(6);
  const Entity character = session->GetPlayerEntity(1);
  ASSERT_TRUE(character) << log.Text();
  World().Add(character, AICharacterInfo{.ControlModeType = battle::ControlModeType::ThirdPerson});
  run(12);
  EXPECT_EQ(agent->CharacterEntity, character);
  // The forward direction has z = 1, so the bot's input has passed unchanged through the systems
  // into the character's commands.
  EXPECT_FLOAT_EQ(World().Get<battle::CharacterCommands>(character)->CurrentCommands.Velocity.z, 1);

  World().Add(character, battle::IsDeadState());
  run(12);
  EXPECT_FALSE(World().Exists(bot));
  EXPECT_TRUE(Manager().AiPlayerIds().empty());
  // An empty text matches every message, so no error of any kind may have been logged.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, ""), 0) << log.Text();
}

}  // namespace ai
