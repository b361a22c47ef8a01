/*
 * Plays short raids in which exits are entities of the server's world and the joined player's
 * client world shows what that player was told. A test adds exits, moves characters by writing
 * their positions, publishes events that open exits or report changed items, and then lets the
 * raid run. Nothing is judged until those ticks have passed. The results are read from the exit
 * messages in the client's world, from the finished-battle messages of the player, and from the
 * visit events or the quest's progress.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/zones/ExitZoneClientSystem.h"
#include "battle/rules/zones/ExitZones.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/IItemsContainer.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/session/SessionEvents.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

class ExitZoneTest : public RunningRaidTest {
 protected:
  // Creates an exit that starts closed: callers add the active tag, a timer or conditions
  // themselves. The box reaches 2 m to each side of the position, so an exit at x = 5 covers x
  // from 3 to 7. The one id serves as both UniqueId and ExitZoneId, so messages and visit events
  // can be compared with the same number.
  Entity AddExit(engine::World& world, int32_t uniqueId, engine::Vec3 position) {
    const TriggerZone trigger{.OverlapBox = {{-2, 0, -2}, {2, 3, 2}},
                              .CollisionFilter = {.belongsTo = 16, .collidesWith = 2},
                              .GenerateEvents = true};
    return world.Create(engine::Position{position}, engine::Rotation(), trigger,
                        engine::DynamicList<InsideTriggerZone>(), engine::DynamicList<ExitCandidate>(),
                        ExitZone{.TemplateId = kTemplate, .UniqueId = uniqueId, .ExitZoneId = uniqueId});
  }
  // Moves the character at once on the server, without a walk in between. The triggers can notice
  // it only during the next Run.
  void Put(Entity character, engine::Vec3 position) { World().Get<engine::Position>(character)->value = position; }
  // The exits that the player has been told of, and whether each is open for the player.
  std::map<int32_t, bool> ToldOf(const Player& player) {
    std::map<int32_t, bool> told;
    engine::World& world = player.client.GetWorld();
    Each(world.NewQuery().All<ExitZoneAssignedMessage>(), [&](Entity e) {
      const auto& message = *world.Get<ExitZoneAssignedMessage>(e);
      told[message.UniqueId] = message.Active && message.ConditionsAreMet;
    });
    // Status changes are read after the assignments, so they overwrite the state an exit was
    // assigned with. An exit missing from the map was never announced, which is different from one
    // announced as closed.
    Each(world.NewQuery().All<ExitZoneStatusChangedMessage>(), [&](Entity e) {
      const auto& message = *world.Get<ExitZoneStatusChangedMessage>(e);
      told[message.UniqueId] = message.Active && message.ConditionsAreMet;
    });
    return told;
  }

  Entity AddExitForTicket() {
    const Entity zone = AddExit(World(), 1, {5, 0, 0});
    const auto filter =
        std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{kTicket});
    // The first condition filters items and the second accounts. A null leaves that condition out.
    World().Add(zone, ExitZoneActivateConditions{filter, nullptr});
    return zone;
  }
  void GiveTicket(const Player& player) {
    const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
    const items::ItemPtr ticket = raid->BattleSession().ItemsManager().Create(kTicket);
    // The predicate does the adding: any_of stops at the first container that accepts the ticket,
    // so just one container gets it. The assertion fails if none has room.
    ASSERT_TRUE(std::ranges::any_of(equipment.GetEquippedItems(), [&](const items::Equipment::EquippedItem& worn) {
      const auto& [slotIndex, item] = worn;
      return item.IsContainer() && item.Container()->AddItem(*ticket);
    }));
    // The ticket was put straight into the container, so the change is announced here for the
    // rules that check exits again.
    events.Publish(items::ContainerChangedEventArgs(equipment.Id()));
  }

  const core::UniqueId kTicket = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000002");
  const core::UniqueId kTemplate = *core::UniqueId::Parse("e8170000-0000-4000-8000-000000000001");
};

TEST_F(ExitZoneTest, PlayersLeaveThroughTheirExits) {
  const Entity near = AddExit(World(), 1, {5, 0, 0});
  const Entity far = AddExit(World(), 2, {40, 0, 0});
  AddExit(World(), 3, {0, 0, 50});
  World().Add(near, ExitZoneActiveTag());
  World().Add(far, ExitZoneActivateByTimer{3});
  std::vector<std::pair<int32_t, meta::LocationInteractionType>> visits;
  events.Subscribe<meta::ExitZoneInteractionEventArgs>(
      [&](const auto& event) { visits.emplace_back(event.ExitZoneId, event.InteractionType); }, this);
  Player& player = Join();
  const Entity character = CharacterOf(player);
  // Measured from the origin the exits lie at 5, 40 and 50 m, so exit 1 is dropped although it is
  // the only one already active.
  EXPECT_EQ(ToldOf(player), (std::map<int32_t, bool>{{2, false}, {3, false}}))
      << "a player gets the two farthest exits";

  Put(character, {5, 0, 0});
  Run(600);
  EXPECT_TRUE(player.messages.empty()) << "the first exit isn't for this player";
  EXPECT_TRUE(ToldOf(player)[2]) << "the second exit opens at its time";
  // Exit 3 has neither an active tag nor a timer, so it stays closed until this event names its
  // id.
  meta::ActivateExitZoneEventArgs open;
  open.UniqueId = 3;
  open.IsActive = true;
  events.Publish(open);
  Put(character, {0, 0, 50});
  Run(300);
  // z = 30 is outside the box, which covers z from 48 to 52, so the stay is broken off. The two
  // stays of 300 ticks make 600 together, yet they must not add up. The 180 ticks that follow
  // extend the second stay to 480, which has to be enough.
  Put(character, {0, 0, 30});
  Run(10);
  Put(character, {0, 0, 50});
  Run(300);
  EXPECT_TRUE(player.messages.empty()) << "players have to stay in the exit";
  Run(180);
  ASSERT_FALSE(player.messages.empty());
  EXPECT_EQ(player.messages[0].Result, meta::FinishedBattleResult::Escaped);
  using enum meta::LocationInteractionType;
  ASSERT_GE(visits.size(), 4u);
  // Exit 1 wasn't assigned to the player, but entering and leaving it is still reported.
  EXPECT_EQ(visits[0], std::pair(1, Enter));
  EXPECT_EQ(visits[1], std::pair(1, Leave));
  // The last visit is an Enter, so escaping through an exit isn't reported as leaving it.
  EXPECT_EQ(visits.back(), std::pair(3, Enter));
}

// The program's quest "A hole in the wall" asks the player to leave the depot by exit 3.
TEST_F(ExitZoneTest, QuestsKnowWhichExitAPlayerTook) {
  const core::UniqueId questId = *core::UniqueId::Parse("9de50000-0000-4000-8000-000000000011");
  meta::QuestDataRepository quests;
  quests.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(quests.Load(engine::ReadText(engine::PackagedFolder(), "Repositories/quests.json").value()));
  // Plays one raid with a newly joined player and a fresh quest, and returns the progress of the
  // quest's first objective. The last exit gets 700 ticks, enough to escape, and the earlier ones
  // 60, which is too short. For {3, 2} the player stands at x = 60 for 60 ticks and then at x = 40
  // until the raid is over.
  const auto progressAfter = [&](std::vector<int32_t> visitedExits, int32_t mapId) {
    Player& player = Join();
    const meta::QuestPtr quest = meta::QuestFactory::CreateQuestFrom(
        meta::QuestFactory::CreateQuestCompressedInInitialState(*quests.FindData(questId)), quests);
    // The quest has to be in place before the session's start is published, as that event tells
    // the map on which the visits count.
    questManager->SetPlayerQuests(player.playerIds.at(0), {.ActiveQuests = {quest}});
    events.Publish(meta::StartedSessionEventArgs(player.playerIds[0], mapId));
    for (const int32_t exit : visitedExits) {
      Put(CharacterOf(player), {static_cast<float>(exit) * 20, 0, 0});
      Run(exit == visitedExits.back() ? 700 : 60);
    }
    EXPECT_FALSE(player.messages.empty()) << "the player has left the raid";
    AnswerFinished();
    Run(10);
    return quest->GetObjective(0, 0)->Progress();
  };
  // The positions follow the same rule as in progressAfter, 20 m times the id. With only two
  // exits, both are assigned to each player.
  for (const int32_t exit : {2, 3}) World().Add(AddExit(World(), exit, {exit * 20.0f, 0, 0}), ExitZoneActiveTag());
  EXPECT_EQ(progressAfter({3, 2}, 7), 0) << "passing the right exit isn't enough";
  EXPECT_EQ(progressAfter({3}, 4), 0) << "the exit is on another map";
  EXPECT_EQ(progressAfter({2, 3}, 7), 1);
}

TEST_F(ExitZoneTest, SomeExitsAskForItems) {
  World().Add(AddExitForTicket(), ExitZoneActiveTag());
  Player& player = Join();
  EXPECT_TRUE(ToldOf(player).empty()) << "players without a ticket aren't told of the exit";

  // The player finds a ticket while the connection is lost, and hears of the exit after coming back.
  const Entity character = CharacterOf(player);
  // Takes the connection out of the component and keeps it, so that the same one can be put back
  // below.
  const Entity connection = std::exchange(World().Get<net::PlayerConnection>(character)->Value, {});
  GiveTicket(player);
  Run(10);
  EXPECT_TRUE(ToldOf(player).empty());
  World().Get<net::PlayerConnection>(character)->Value = connection;
  // What changed during the loss never reached the client, so the assignments have to be sent
  // again.
  World().Add(character, ResendExitAssignmentTag());
  Run(10);
  EXPECT_EQ(ToldOf(player), (std::map<int32_t, bool>{{1, true}}));
}

TEST_F(ExitZoneTest, ExitOpensWithAJustPickedUpTicket) {
  AddExitForTicket();
  Player& player = Join();
  // The ticket and the opening are both published before the next tick, so the exit has to be
  // judged with the ticket already counted.
  GiveTicket(player);
  meta::ActivateExitZoneEventArgs open;
  open.UniqueId = 1;
  open.IsActive = true;
  events.Publish(open);
  Run(10);
  EXPECT_EQ(ToldOf(player), (std::map<int32_t, bool>{{1, true}}));
}

TEST_F(ExitZoneTest, ExitForALevelStaysOpenAfterAPickUp) {
  const Entity zone = AddExit(World(), 1, {5, 0, 0});
  World().Add(zone, ExitZoneActiveTag());
  World().Add(zone, ExitZoneActivateConditions{nullptr, std::make_shared<items::AccountLevelFilter>(
                                                            1, std::nullopt, items::FilterPolicy::WithAny)});
  Player& player = Join();
  ASSERT_EQ(ToldOf(player), (std::map<int32_t, bool>{{1, true}}));
  // This event names no container. As the exit has no item filter, checking it again after a
  // change of items must not close it.
  events.Publish(items::ContainerChangedEventArgs());
  Run(10);
  EXPECT_EQ(ToldOf(player), (std::map<int32_t, bool>{{1, true}}));
}

}  // namespace battle
