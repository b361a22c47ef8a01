/*
 * Plays raids with a client and a server in one process and checks what they do to the quests of
 * the player's account. A test starts with Begin or BeginAtHome, enters the map, acts there and in
 * most cases leaves with LeaveBy, which expects the quests in the shared map to be finished. Many
 * actions are put straight into the world or published as events instead of being played, and the
 * game is then stepped until their effect shows.
 */
#include <map>

#include "MapFixture.h"
#include "QuestHelpers.h"
#include "RaidScreens.h"
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/state/DamageEvent.h"
#include "engine/anim/Animator.h"
#include "items/components/OriginComponents.h"
#include "items/interactions/DissectOperations.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "meta/quests/QuestEvents.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestPreviewView.h"
#include "ui/screens/UiEvents.h"
#include "ui/shelter/ModulesUiController.h"

namespace app {

using core::UniqueId;

// Plays raids in which the player completes quests.
class QuestRaidTest : public MapTest {
 protected:
  QuestRaidTest() : MapTest("", 0) {}
  // Keeps the base class from starting anything: each test picks its scene and its quests through
  // Begin or BeginAtHome.
  void SetUp() override {}

  meta::AccountContext& Account() {
    return *entry->RootScope().Get<net::OfflineMetaServer>().GetAccountContext(Client().AccountId());
  }
  // Logs in and gives the account these quests. Quests added before GoIn are taken into the raid.
  void Begin(const char* scene, const std::vector<const char*>& questNumbers) {
    Start({"--client_server"}, scene);
    // Account() looks the account up by the client's id, so the login has to be over before quests
    // can be added.
    ASSERT_TRUE(StepUntil([&] { return HasLogged("Successful logged in account"); })) << log.Text();
    // Keeps the id and not the reference, because the next quest added can move the list's
    // elements.
    for (const char* number : questNumbers) quests[number] = AddQuest(Account(), QuestDataId(number)).Id;
  }
  void GoIn() {
    // Waits for a bot as well as for the player's character, since Kill needs a victim.
    ASSERT_TRUE(StepUntil([&] {
      const auto* session = battle::BattleSessionAccessPoint::Find(World());
      return session && session->GetPlayerEntity(1) && CountBots() > 0;
    })) << log.Text();
    for (battle::BodyPart& part : *World().Get<battle::BodyPartsList>(Player()))
      part.IsImmortal = true;  // some quests call robbers
    Pass(1);
  }
  void LeaveBy(int32_t exitZoneId) {
    ASSERT_TRUE(StepUntil([&] { return IsOpen(exitZoneId); })) << log.Text();
    Bring(PoseOf(World(), Session().SceneObjectManager().FindExitZoneEntity(false, exitZoneId, 1)).position);
    ASSERT_TRUE(StepUntil([&] { return HasLogged("(Result=Escaped"); })) << log.Text();
    // Gives the result of the raid time to reach the account before the quests are checked.
    Pass(2);
    // Checks nothing if the map is empty. Tests that add a quest without entering it here look at
    // its progress themselves.
    for (const auto& [number, id] : quests) EXPECT_TRUE(IsQuestFinished(Account(), id)) << number;
  }

  void BeginAtHome() {
    Start({"--client_server"}, "Scenes/Logo.scene", {{"offline.initial_account_level", "3"}});
    GoHome();
  }
  // Also works from the results of a raid.
  void GoHome() {
    // Without this, a wait in the next raid could end at once on a message of the last one, such
    // as "(Result=Escaped".
    log.Clear();
    ASSERT_TRUE(StepUntilHome()) << log.Text();
  }
  void GoFromHomeTo(const char* map) {
    log.Clear();
    Client().EventManager().Publish(battle::ToBattleButtonClickedEventArgs(map));
    ASSERT_TRUE(StepUntil([&] { return Server()->IsBattleState(); })) << log.Text();
    GoIn();
  }

  // Kills a living bot and returns its id.
  int32_t Kill(const UniqueId& weaponId, float distance = 5, int32_t bodyPartId = 0) {
    // There has to be a living bot with a character; otherwise -1 stays and no player is hit. If
    // there are several, the last one visited is taken.
    int32_t victim = -1;
    Session().TraversePlayerIds([&](int32_t id) {
      if (Session().IsBotPlayer(id) && !Session().IsPlayerIsDead(id) && Session().GetPlayerEntity(id)) victim = id;
    });
    // The event states weapon, body part and distance directly, so a quest that asks for a distant
    // hit on the head needs no aimed shot.
    World().Create(battle::DamageEvent{.Target = Session().GetPlayerEntity(victim),
                                       .Assaulter = Player(),
                                       .AssaultingItemId = weaponId,
                                       .Tick = World().Tick(),
                                       .BodyPartId = bodyPartId,
                                       .Distance = distance,
                                       .Direction = {0, 0, 1},
                                       .DamageData = {.InstantKill = true, .Damage = 500}});
    // The next call skips dead bots, so waiting here makes sure that it finds another victim.
    EXPECT_TRUE(StepUntil([&] { return Session().IsPlayerIsDead(victim); })) << log.Text();
    return victim;
  }
  items::Item& Worn(items::EquipmentSlotType slot) { return *Session().GetPlayerEquipment(1)->GetItemFromSlot(slot); }
  // Searches all crates, or the crate of the given spawn point.
  void SearchCrates(const UniqueId& spawnPointId = {}) {
    int count = 0;
    Each(World().NewQuery().All<battle::DroppedItem, battle::ItemLink>(), [&](Entity entity) {
      const items::Item& crate = *World().Get<battle::ItemLink>(entity)->Item;
      const auto* origin = crate.GetComponent<items::FromSpawnPointComponent>();
      // Dropped things that don't come from a spawn point, such as those a test has laid down, are
      // passed over.
      if (!origin || !(spawnPointId.IsEmpty() || origin->SpawnPointId() == spawnPointId)) return;
      items::ItemInspectedEventArgs inspected;
      inspected.PlayerId = 1;
      inspected.ItemId = crate.Id();
      // Stands in for opening the crate: the server's listeners get the same kind of event, with
      // player 1 as the one who searched.
      Server()->EventManager().Publish(inspected);
      ++count;
    });
    // A scene without a matching crate would otherwise go unnoticed here and show only as an
    // unfinished quest.
    EXPECT_GT(count, 0);
  }
  // Finds a rifle and takes it in place of the weapon on the shoulder.
  void SwapForRifle() {
    // Fills the slot first, because the exchange needs an item that gives up its place.
    Wear("020", items::EquipmentSlotType::SecondaryWeapon);
    const UniqueId rifle =
        Session().ItemsManager().Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000005"))->Id();
    World().Create(battle::DroppedItemSpawnRequest{.ItemId = rifle,
                                                   .Position = PoseOf(World(), Player()).position + Vec3{-1, 0.1f, 0}});
    battle::BattleSession& client = *battle::BattleSessionAccessPoint::Find(Client().World());
    // The rifle is created in World() and has to reach the client's own session before the client
    // can name it in an operation.
    ASSERT_TRUE(StepUntil([&] { return client.ItemsManager().Has(rifle); })) << log.Text();
    const items::Item& worn = Worn(items::EquipmentSlotType::SecondaryWeapon);
    client.ItemsOperationProcessor().Execute(std::make_shared<items::SwapItemsOperation>(rifle, worn.Id(), true), {},
                                             nullptr);
    ASSERT_TRUE(StepUntil([&] { return Worn(items::EquipmentSlotType::SecondaryWeapon).Id() == rifle; })) << log.Text();
  }

  std::map<std::string, UniqueId> quests;  // the quests that this raid has to complete
};

TEST_F(QuestRaidTest, DepotQuestsCanBeCompleted) {
  Begin("Scenes/Depot.scene", {"030", "031", "032", "033", "034", "041", "062", "063", "064", "068"});
  // This quest isn't entered in the map, because it stays active after the raid. With its first
  // stage done, only the second can advance, which the end of the test checks.
  AddQuest(Account(), QuestDataId("035")).Stages[0].Objectives[0].Progress = 1;  // the borrowed rifle is taken
  GoIn();
  using enum items::EquipmentSlotType;
  // Puts a part into the primary weapon itself; Give calls this with the equipment.
  const auto mount = [](items::Equipment& equipment, items::Item& part) {
    return equipment.GetItemFromSlot(PrimaryWeapon)->Container()->AddItem(part);
  };
  Give("170", mount);
  Give("171", mount);
  const int32_t head = 5;
  const int32_t first = Kill(Worn(PrimaryWeapon).Id(), 25, head);
  const int32_t second = Kill(Worn(Handgun).Id(), 5, head);
  // Both victims are used, so their ids had to differ; Kill sees to that by waiting for each
  // death.
  for (const int32_t victim : {first, second}) {
    const items::Item& arm = *Session().GetPlayerEquipment(victim)->GetItemFromSlot(BodyPartLeftArm);
    items::DissectBodyOperation(arm.Id()).ExecuteAuthoritative(
        battle::BattleSessionAccessPoint::Find(World())->ItemsOperationContext(), Session().GetPlayerConnectionId(1));
  }

  SearchCrates();
  SwapForRifle();
  for (int i = 0; i < 3; ++i) Give("033");
  Pass(1);
  // Takes exit 3 if it is open now, and otherwise waits for exit 4.
  LeaveBy(IsOpen(3) ? 3 : 4);
  const auto& active = Account().GetAccountQuests().ActiveQuests;
  const auto loan = std::ranges::find(active, QuestDataId("035"), &meta::QuestStateCompressed::DataId);
  ASSERT_NE(loan, active.end());
  EXPECT_EQ(loan->Stages[1].Objectives[0].Progress, 1);
}

TEST_F(QuestRaidTest, ANoteOpensItsQuest) {
  Begin("Scenes/Depot.scene", {"030", "031", "062", "063"});
  GoIn();
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  // Collects the selected quests of all previews, so that a second one left selected from an
  // earlier click would fail the comparison.
  const auto getSelected = [] {
    std::vector<UniqueId> ids;
    for (const ui::QuestPreviewView* quest : engine::FindAllInScenes<ui::QuestPreviewView>())
      if (quest->IsSelected()) ids.push_back(quest->QuestDataId);
    return ids;
  };
  for (const char* number : {"031", "063", "030"}) {
    Client().EventManager().Publish(ui::QuestNotificationClickedEvent(QuestDataId(number)));
    Pass(1);
    EXPECT_EQ(getSelected(), std::vector{QuestDataId(number)});
    // Closes the tabs so that the next notification has to open them again and not just change the
    // selection.
    engine::FindInScenes<ui::CharacterTabsController>()->TryClose();
  }
}

TEST_F(QuestRaidTest, RefineryQuestsCanBeCompleted) {
  Begin("Scenes/Yard.scene", {"050", "051", "052", "053", "054", "070", "071", "072"});
  meta::QuestStateCompressed& returns = AddQuest(Account(), QuestDataId("055"));
  returns.Stages[0].Objectives[0].Progress = 2;  // two of three returns
  // Begin enters only the quests it was given, so this one is added by hand for LeaveBy to check.
  // The escape at the end brings its progress from 2 to 3.
  quests["055"] = returns.Id;
  GoIn();
  // Quest 054 is only active here, not completed. OldTunnelOpensAfterTheStrongRoomQuest shows the
  // same exit open once it is.
  EXPECT_FALSE(IsOpen(5));
  const UniqueId rifle = Worn(items::EquipmentSlotType::PrimaryWeapon).Id();
  Bring({22.5f, 4.1f, 5.5f});
  // Lets the game run at this place before the player is moved to the next one.
  Pass(1);
  Bring({-19, 8.1f, 6});
  Pass(1);
  for (int i = 0; i < 2; ++i) Kill(rifle, 20);
  const engine::EntityQuery bots = World().NewQuery().All<battle::CharacterBotOwner>();
  // Remembers the bots that exist before the flare is shut, so that newcomers can be told from
  // those who merely stand nearby.
  const std::vector<Entity> others = bots.ToList();
  Use(201, {-14.2f, 0, 10});
  Pass(4);
  Use(202, {-14.4f, 0, -8});
  Pass(4);
  const auto isFlareShut = [] {
    return std::ranges::any_of(engine::FindAllInScenes<engine::Animator>(), [](const engine::Animator* animator) {
      return animator->Object().Name().starts_with("Burner") && animator->GetBool(engine::AnimHash("IsShut"));
    });
  };
  // Shows that the two uses before this haven't shut the flare, so the change below comes from the
  // valve.
  EXPECT_FALSE(isFlareShut());
  const Vec3 valve{2, 0, 11.4f};
  Use(203, valve);
  EXPECT_TRUE(StepUntil(isFlareShut)) << log.Text();
  EXPECT_TRUE(StepUntil([&] {
    return std::ranges::any_of(bots.ToList(), [&](Entity bot) {
      return !std::ranges::count(others, bot) && Distance(PoseOf(World(), bot).position, valve) < 5;
    });
  })) << "robbers come to the flare\n"
      << log.Text();
  Use(200, {-28.3f, 0, -15});
  Pass(4);
  SearchCrates(*UniqueId::Parse("10070000-0000-4000-8000-000000000117"));
  Give("026");
  Wear("250", items::EquipmentSlotType::Helmet);
  LeaveBy(3);
}

TEST_F(QuestRaidTest, ADeathTakesAwayTheReturnsBeforeIt) {
  BeginAtHome();
  const UniqueId returns = AddQuest(Account(), QuestDataId("055")).Id;
  // The numbers are the progress after each raid: an escape gives 1, a death puts it back to 0,
  // and the next escape gives 1 again, not 2. As three returns are needed, the quest stays active
  // throughout.
  for (const int expected : {1, 0, 1}) {
    GoFromHomeTo("Yard");
    if (expected > 0) {
      Wear("250", items::EquipmentSlotType::Helmet);
      LeaveBy(3);
    } else {
      // GoIn has made the body parts immortal, which has to be undone for the player to die.
      for (battle::BodyPart& part : *World().Get<battle::BodyPartsList>(Player())) part.IsImmortal = false;
      World().Create(battle::DamageEvent{.Target = Player(),
                                         .Tick = World().Tick(),
                                         .BodyPartId = 0,
                                         .Direction = {0, 0, 1},
                                         .DamageData = {.InstantKill = true, .Damage = 500}});
      ASSERT_TRUE(StepUntil([&] { return HasLogged("(Result=Died"); })) << log.Text();
      Pass(2);
    }
    const auto& active = Account().GetAccountQuests().ActiveQuests;
    const auto quest = std::ranges::find(active, returns, &meta::QuestStateCompressed::Id);
    ASSERT_NE(quest, active.end());
    EXPECT_EQ(quest->Stages[0].Objectives[0].Progress, expected);
    GoHome();
  }
}

TEST_F(QuestRaidTest, ABorrowedRifleIsTakenUsedAndGivenBack) {
  BeginAtHome();
  const UniqueId loan = AddQuest(Account(), QuestDataId("035")).Id;
  const auto press = [&](const char* button) {
    Client().EventManager().Publish(meta::RequestGetQuestInfoEventArgs());
    Pass(2);
    engine::FindInScenes<ui::ModulesUiController>(engine::Search::All)
        ->EnterShelterModule({.TabName = meta::ShelterTabId::Orders}, true);
    // The answer that has the quest may come later than other answers.
    EXPECT_TRUE(StepUntil([&] {
      // Only the message of this attempt may count. The selection is repeated until it no longer
      // reports an unknown quest.
      log.Clear();
      engine::FindInScenes<ui::QuestHubController>(engine::Search::All)->SetSelectedQuest(QuestDataId("035"));
      return !HasLogged("Didn't found quest");
    }));
    Pass(2);
    EXPECT_TRUE(Click(button)) << log.Text();
    Pass(2);
  };
  press("Take");
  GoFromHomeTo("Depot");
  // The weapon's id goes into the event, so the kill counts as one made with what the player
  // carries in the primary slot after "Take".
  Kill(Worn(items::EquipmentSlotType::PrimaryWeapon).Id());
  LeaveBy(IsOpen(3) ? 3 : 4);
  GoHome();
  // Coming back with the rifle isn't enough; the quest ends only after it has been handed in.
  EXPECT_FALSE(IsQuestFinished(Account(), loan));
  press("HandIn");
  EXPECT_TRUE(Click("Confirm")) << "the player has another rifle, too\n" << log.Text();
  EXPECT_TRUE(StepUntil([&] { return IsQuestFinished(Account(), loan); })) << log.Text();
}

TEST_F(QuestRaidTest, OldTunnelOpensAfterTheStrongRoomQuest) {
  Begin("Scenes/Yard.scene", {});
  // The quest is entered as completed before the raid begins. It gets a new id, as no active quest
  // stands behind it.
  Account().GetAccountQuests().CompletedQuests.push_back({.QuestId = UniqueId::New(),
                                                          .QuestDataId = QuestDataId("054"),
                                                          .CompletionType = meta::QuestCompletionType::Fully});
  GoIn();
  EXPECT_TRUE(StepUntil([&] { return IsOpen(5); })) << log.Text();
}

}  // namespace app
