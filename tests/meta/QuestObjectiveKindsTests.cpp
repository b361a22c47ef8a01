/*
 * Checks how quest objectives turn game events into progress. Most tests parse an objective with
 * Begin, pass events to it through Send and compare the result with Progress(). The fixture is
 * itself a test account, so the items that a test places in it are the ones objectives find while
 * they handle an event. Order matters in the raid tests: the session start fixes what the player
 * brought along, and later events are measured against that. The last test asks a map filter about
 * a quest and sends no events.
 */
#include <gtest/gtest.h>

#include "engine/serial/Json.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/ManualClock.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/filters/CountFilter.h"
#include "meta/Register.h"
#include "meta/account/AccountEvents.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/availability/OnMapQuestFilter.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/CarriedItemsObjectives.h"
#include "meta/quests/objectives/ItemPlaceObjectives.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::EquipmentSlotType;

// Send reports this player in a raid, so an event that names kOther instead comes from somebody
// else.
constexpr int32_t kMe = 1;
constexpr int32_t kOther = 2;
// Send passes this account with each event, in and out of a raid. An event that carries another
// account id gives no progress.
const core::UniqueId kAccount = *core::UniqueId::Parse("00000000-0000-0000-0007-000000000001");
const core::UniqueId kQuestData = *core::UniqueId::Parse("00000000-0000-0000-0007-000000000002");

// The test framework makes a new fixture for each test, so items, loadout and tick start fresh.
// Inside a single test they are shared by its objectives and loops.
class ObjectiveTest : public testing::Test, public TestAccount {
 protected:
  // Runs before the body of a test, so Begin can already resolve the class names.
  ObjectiveTest() { RegisterTypes(engine::TypeRegistry::Shared()); }

  // Begins an objective from its design data, with class names after "@".
  static std::shared_ptr<QuestObjective> Begin(const std::string& text, int64_t target = 100) {
    const auto objective =
        engine::FromJson<std::shared_ptr<QuestObjective>>(engine::WithTypeIds(text), engine::JsonOptions::Design());
    // Progress and target belong to the clone, and the parsed object stays as design data. The
    // default target of 100 is far above what a single event gives in the table test, so nothing
    // there is cut off by completion.
    const std::shared_ptr<QuestObjective> clone = objective->CloneStaticData();
    clone->OverriddenTargetProgress = target;
    return clone;
  }

  // Sends an event to the objective. In a raid each event has its own tick.
  bool Send(QuestObjective& objective, const core::GameEventArgs& event, bool isInRaid = true) {
    // Returns whether the progress changed, not whether the objective is complete. Outside of a
    // raid there is neither a player nor a tick, and the objective has just the account to go by.
    // The tick is raised before use, so the first raid event has tick 1.
    return objective.TryChangeProgress({.PlayerId = isInRaid ? std::optional(kMe) : std::nullopt,
                                        .AccountId = kAccount,
                                        .GameEvent = event,
                                        .ItemTemplatesRepository = TestDesignData::Get().Templates,
                                        .ItemsManager = Items,
                                        .ItemsProvider = ItemsProvider,
                                        .Tick = isInRaid ? std::optional(++tick) : std::nullopt});
  }

  // The quantity has no effect on an item that can't be stacked. A container that refuses the item
  // fails the test, but doesn't stop it.
  items::Item& Put(TestTemplate itemTemplate, items::Item& container, int32_t quantity = 1) {
    items::Item& item = *Items.Create(IdOf(itemTemplate));
    if (auto* stack = item.GetComponent<items::StackableComponent>()) stack->SetQuantity(quantity);
    EXPECT_TRUE(container.Container()->AddItem(item));
    return item;
  }
  // The tests for obtained items and collected weight equip with this, so the worn container
  // counts as searched from the start.
  items::Item& EquipSearched(TestTemplate itemTemplate, EquipmentSlotType slotType) {
    items::Item& item = Equip(itemTemplate, slotType);
    item.Container()->SetInspected(true);
    return item;
  }
  // Names the loadout as the changed container, on which an objective counts the carried items
  // again.
  items::ContainerChangedEventArgs LoadoutChanged() const { return items::ContainerChangedEventArgs(Loadout.Id()); }

  // Two events can share a tick if a test lowers this between them, because Send raises it again.
  uint32_t tick = 0;
};

// A VictimFilter is applied to the item that chip names. Without a chip a kill gives no progress
// to an objective with such a filter, but still counts for one without.
KillEventArgs Kill(int32_t assaulter, int32_t victim, const std::optional<core::UniqueId>& chip = {}) {
  return {assaulter, CharacterType::Talven, victim, CharacterType::Talven, chip, {}, 0, 0};
}

// Spliced into larger texts as a JSON value. It still has its "@", so it has to be part of the
// text before Begin converts the names.
const std::string heirlooms =
    R"({"$type": @ItemTemplateIdFilter, "_templateIds": ["00000000-0000-0000-0000-000000000008"]})";

}  // namespace

TEST_F(ObjectiveTest, ObjectivesCountMatchingEventsOnly) {
  // The item events carry ids, and the objective looks up the quantities itself. The stack counts
  // 5 and the rubbish 1, so both together give 6, or 5 when the filter lets just heirlooms
  // through.
  const core::UniqueId heirloom = Put(Heirloom, *StashItem, 5).Id();
  const core::UniqueId rubbish = Put(Rubbish, *StashItem).Id();
  const auto foundation = kTestFoundation;
  const std::string module = R"("ShelterModuleFoundationId": ")" + foundation.ToString() + "\"";
  const std::string quest = R"("QuestId": ")" + kQuestData.ToString() + "\"";

  // For an objective with Level 2, a module still building level 2 doesn't count, and a ready one
  // does. Building level 3 counts too, since level 2 is then already behind it.
  const auto upgrade = [&](int32_t level, items::ShelterModuleStatus status) {
    ShelterModuleUpgradeEventArgs event;
    event.AccountId = kAccount;
    event.ShelterModuleFoundationId = foundation;
    event.Level = level;
    event.Status = status;
    return std::make_shared<ShelterModuleUpgradeEventArgs>(event);
  };
  const auto sent = [&](int32_t level, bool all) {
    ShelterModuleItemsSentEventArgs event;
    event.AccountId = kAccount;
    event.ShelterModuleFoundationId = foundation;
    event.Level = level;
    event.AllItemsSent = all;
    return std::make_shared<ShelterModuleItemsSentEventArgs>(event);
  };
  // An objective without a StageIndex accepts stage 3 in progress, while one with StageIndex 2
  // doesn't. For a completed quest the stage no longer matters: stage 0 still counts for an
  // objective with StageIndex 2.
  const auto progress = [&](int32_t stage, QuestState state) {
    return std::make_shared<QuestProgressChangedEventArgs>(kAccount, kQuestData, stage, state);
  };
  const auto linked = std::make_shared<FirstLinkToExternalLoginProviderEventArgs>();
  linked->ExternalLoginProvider = core::ExternalLoginProvider::Facebook;
  const auto dissectedBody = std::make_shared<items::DissectBodyEventArgs>();
  dissectedBody->ActorPlayerId = kMe;
  // The heirloom filter refuses this event because its target is rubbish. The event for a body has
  // no target item to filter and passes the same filter. DissectType 2 turns this around and
  // accepts just the item.
  const auto dissectedItem = std::make_shared<items::DissectItemEventArgs>();
  dissectedItem->ActorPlayerId = kMe;
  dissectedItem->TargetItem = Items.Find(rubbish)->shared_from_this();
  const auto inspected = std::make_shared<items::ItemInspectedEventArgs>();
  inspected->PlayerId = kMe;
  inspected->ItemId = rubbish;
  // The quest id is a new one, so the condition in the table can match by the data id alone.
  const auto read = std::make_shared<ReactOnNotificationEventArgs>(
      std::make_shared<QuestNotification>(kQuestData, core::UniqueId::New(), QuestNotificationType::NewQuest));
  // The last id belongs to no item. It adds nothing to the count and doesn't spoil the other two.
  const std::vector<core::UniqueId> both = {heirloom, rubbish, core::UniqueId::New()};
  using enum items::ShelterModuleStatus;

  const struct {
    // The type name and any further members of the JSON object. The loop adds the opening and the
    // braces. Leaving a setting out has no uniform meaning: a purchase, kill or inspection without
    // a filter accepts any item or victim, whereas a swap without an origin filter, a notification
    // objective without a condition and a GameEventTriggerredObjective without an event count
    // nothing.
    std::string objective;
    // Most of these events have to name kMe or kAccount to count. A GameEventTriggerredObjective
    // compares the event with its template instead, so an interaction by kOther with the right
    // item still counts.
    std::shared_ptr<const core::GameEventArgs> event;
    // The progress after one event. With 0 the loop also expects Send to return false.
    int64_t progress;
  } cases[] = {
      {"@BuyItemsObjective", std::make_shared<ItemsBoughtEventArgs>(kAccount, both), 6},
      {"@BuyItemsObjective, \"ItemsFilter\": " + heirlooms, std::make_shared<ItemsBoughtEventArgs>(kAccount, both), 5},
      {"@BuyItemsObjective", std::make_shared<ItemsBoughtEventArgs>(core::UniqueId::New(), both), 0},
      {"@CraftItemsObjective", std::make_shared<ItemsCraftedEventArgs>(kAccount, both), 6},
      {"@ObtainItemObjective", std::make_shared<ItemsBoughtEventArgs>(kAccount, both), 6},
      {"@ObtainItemObjective", std::make_shared<ItemsCraftedEventArgs>(kAccount, both), 6},

      {"@QuestAccomplishmentObjective, " + quest, progress(3, QuestState::InProgress), 1},
      {"@QuestAccomplishmentObjective, \"StageIndex\": 2, " + quest, progress(3, QuestState::InProgress), 0},
      {"@QuestAccomplishmentObjective, \"State\": 4, \"StageIndex\": 2, " + quest, progress(0, QuestState::Completed),
       1},
      {"@QuestAccomplishmentObjective, \"State\": 4, " + quest, progress(0, QuestState::ReadyToGiveReward), 0},
      {"@TakeAllQuestCompleteRewardObjective, " + quest,
       std::make_shared<items::TakeAllQuestCompleteRewardEventArgs>(kAccount, kQuestData), 1},

      {"@UpgradeShelterModuleObjective, \"Level\": 2, " + module, upgrade(2, Building), 0},
      {"@UpgradeShelterModuleObjective, \"Level\": 2, " + module, upgrade(2, Ready), 1},
      {"@UpgradeShelterModuleObjective, \"Level\": 2, " + module, upgrade(3, Building), 1},
      {"@SentItemsToShelterModuleObjective, \"Level\": 2, " + module, sent(3, false), 1},
      {"@SentItemsToShelterModuleObjective, \"Level\": 2, " + module, sent(1, false), 0},
      {"@SentItemsToShelterModuleObjective, \"Level\": 2, " + module, sent(2, true), 0},

      {"@ConnectExternalLoginProviderObjective, \"ExternalLoginProvider\": 1", linked, 1},
      {"@ConnectExternalLoginProviderObjective, \"ExternalLoginProvider\": 2", linked, 0},
      {"@UiWindowInteractObjective, \"WindowId\": 7",
       std::make_shared<UiWindowInteractEventArgs>(7, UiWindowInteractionType::Open), 1},
      {"@UiWindowInteractObjective, \"WindowId\": 7",
       std::make_shared<UiWindowInteractEventArgs>(7, UiWindowInteractionType::Close), 0},
      {"@ReactOnNotificationObjective, \"NotificationCondition\": {\"$type\": @QuestNotificationCondition, "
       "\"QuestDataId\": \"" +
           kQuestData.ToString() + "\"}",
       read, 1},
      {"@ReactOnNotificationObjective", read, 0},
      {"@GameEventTriggerredObjective, \"ObjectiveEvent\": {\"$type\": @InteractWithItemEventArgs, \"ItemId\": \"" +
           rubbish.ToString() + "\"}",
       std::make_shared<InteractWithItemEventArgs>(kOther, rubbish), 1},
      {"@GameEventTriggerredObjective", std::make_shared<InteractWithItemEventArgs>(kMe, rubbish), 0},

      {"@EnterSessionObjective", std::make_shared<StartedSessionEventArgs>(kMe), 1},
      {"@EnterSessionObjective", std::make_shared<StartedSessionEventArgs>(kOther), 0},
      {"@LeaveSessionAliveObjective", std::make_shared<EscapedEventArgs>(kMe), 1},
      {"@BattleFinishedObjective", std::make_shared<BattleFinishedEventArgs>(kMe, FinishedBattleResult::Died), 1},
      {"@BattleFinishedObjective, \"BattleResults\": [0, 2]",
       std::make_shared<BattleFinishedEventArgs>(kMe, FinishedBattleResult::Died), 0},
      {"@EnterLocationObjective, \"LocationId\": 4",
       std::make_shared<LocationInteractionEventArgs>(kMe, 4, LocationInteractionType::Enter), 1},
      {"@EnterLocationObjective, \"LocationId\": 4",
       std::make_shared<LocationInteractionEventArgs>(kMe, 4, LocationInteractionType::Leave), 0},
      {"@ClientConfirmedObjective", std::make_shared<ClientObjectiveProgressConfirmationEventArgs>(kMe), 1},
      {"@KillObjective", std::make_shared<KillEventArgs>(Kill(kMe, kOther)), 1},
      {"@KillObjective", std::make_shared<KillEventArgs>(Kill(kMe, kMe)), 0},
      {"@KillObjective, \"VictimFilter\": " + heirlooms, std::make_shared<KillEventArgs>(Kill(kMe, kOther, heirloom)),
       1},
      {"@KillObjective, \"VictimFilter\": " + heirlooms, std::make_shared<KillEventArgs>(Kill(kMe, kOther)), 0},
      {"@DissectObjective, \"ItemsFilter\": " + heirlooms, dissectedBody, 1},
      {"@DissectObjective, \"ItemsFilter\": " + heirlooms, dissectedItem, 0},
      {"@DissectObjective, \"DissectType\": 2", dissectedBody, 0},
      {"@DissectObjective, \"DissectType\": 2", dissectedItem, 1},
      {"@InteractWithActiveObjectOnSceneObjective, \"ObjectId\": 9",
       std::make_shared<ActiveObjectOnSceneInteractionEventArgs>(kMe, 9, 3), 1},
      {"@InteractWithItemObjective", std::make_shared<InteractWithItemEventArgs>(kMe, core::UniqueId::New()), 0},
      {"@InteractWithItemObjective", std::make_shared<InteractWithItemEventArgs>(kMe, rubbish), 1},
      {"@InspectItemsContainerObjective", inspected, 1},
      {"@InspectItemsContainerObjective, \"Filter\": " + heirlooms, inspected, 0},
      {"@SwapItemsObjective, \"OriginItemFilter\": " + heirlooms + ", \"TargetItemFilter\": {\"$type\": @TrueFilter}",
       std::make_shared<items::ItemsSwapEvent>(kMe, heirloom, rubbish), 1},
      {"@SwapItemsObjective, \"TargetItemFilter\": {\"$type\": @TrueFilter}",
       std::make_shared<items::ItemsSwapEvent>(kMe, heirloom, rubbish), 0},
  };
  for (const auto& c : cases) {
    // A new objective for each case keeps progress from adding up between them.
    const std::shared_ptr<QuestObjective> objective = Begin("{\"$type\": " + c.objective + "}");
    EXPECT_EQ(Send(*objective, *c.event), c.progress != 0) << c.objective;
    EXPECT_EQ(objective->Progress(), c.progress) << c.objective;
  }
}

TEST_F(ObjectiveTest, EventsForOneObjectiveDontCountForOthers) {
  const core::UniqueId questId = core::UniqueId::New();
  const auto place = Begin(R"({"$type": @PlaceItemObjective, "DestinationObjectId": 5})");
  const auto take = Begin(R"({"$type": @TakeItemsObjective})");
  // Places 3 items at object 5, for objective 0 in stage 2 of the quest. These values have to
  // match the stage that is built below.
  const items::ItemsPlacedEventArgs placed(3, 5, kMe, questId, 2, 0);
  EXPECT_FALSE(Send(*place, placed)) << "the objective has no quest yet";

  const QuestStageData data;
  // Building the stage is what ties the objectives to the quest: the event that was refused a
  // moment ago is accepted afterwards.
  const QuestStage stage(questId, kQuestData, 2, data, {}, {place, take});
  // Gives this objective the index 1, its position in the list of the stage. The other one answers
  // to index 0.
  take->InitializeFrom(1, {}, {});
  // With a target of 10 one event can't complete either objective, so a later refusal isn't due to
  // completion.
  place->OverriddenTargetProgress = take->OverriddenTargetProgress = 10;
  EXPECT_TRUE(Send(*place, placed));
  EXPECT_EQ(place->Progress(), 3);
  // Differs from the accepted event just in the object, 6 instead of 5.
  EXPECT_FALSE(Send(*place, items::ItemsPlacedEventArgs(3, 6, kMe, questId, 2, 0)));
  // Same quest and stage, but index 0 is the other objective. With index 1 the same event counts.
  EXPECT_FALSE(Send(*take, TakeQuestItemsEventArgs(kAccount, kQuestData, questId, 2, 0)));
  EXPECT_TRUE(Send(*take, TakeQuestItemsEventArgs(kAccount, kQuestData, questId, 2, 1)));
}

TEST_F(ObjectiveTest, TimeRunsFromTheStartOfTheStage) {
  engine::ManualClock clock;
  const engine::UtcTime start = clock.UtcNow();
  // The target of a time objective is given in ticks, so an hour has to be converted.
  const int64_t hour = engine::Duration::FromHours(1).Ticks();
  const std::string text = R"({"$type": @RelativeTimeObjective})";
  auto objective = Begin(text, hour);
  // Before Initialize there is no start to measure from, so even a day changes nothing.
  EXPECT_FALSE(Send(*objective, QuestTimeChangedEventArgs(start + engine::Duration::FromDays(1)), false));
  // Takes the start from the clock, which stands still in this test. Time passes just through the
  // events, and 59 minutes are one short of the target.
  objective->Initialize();
  EXPECT_FALSE(Send(*objective, QuestTimeChangedEventArgs(start + engine::Duration::FromMinutes(59)), false));

  const QuestObjectiveStateCompressed state = objective->GetCompressed();
  // This objective begins with a target of 100 ticks. That a full hour is left after restoring
  // shows that the compressed state carries the target as well as the start.
  objective = Begin(text);
  objective->InitializeFrom(0, {}, state);
  EXPECT_EQ(static_cast<RelativeTimeObjective&>(*objective).GetTimeLeft(start), hour);
  EXPECT_TRUE(Send(*objective, QuestTimeChangedEventArgs(start + engine::Duration::FromHours(1)), false));
  EXPECT_TRUE(objective->IsCompleted());
  // Dropping the progress leaves the objective as it was before Initialize, so later times no
  // longer count.
  objective->DropProgress();
  EXPECT_FALSE(Send(*objective, QuestTimeChangedEventArgs(start + engine::Duration::FromDays(1)), false));

  // With time type 1 the target is a point in time and not a span. It is reached at that very
  // tick, so the start itself already counts.
  const auto dated = Begin(R"({"$type": @RelativeTimeObjective, "TargetProgressTimeType": 1})", start.Ticks());
  dated->Initialize();
  EXPECT_TRUE(Send(*dated, QuestTimeChangedEventArgs(start), false));
}

TEST_F(ObjectiveTest, AGivenItemMayBeChosenForThePlayer) {
  QuestObjectiveStateCompressed state;
  // A template id stored in the state replaces the filter from the design data: the objective then
  // asks for rubbish and refuses the heirloom that its text names.
  state.SetAdditional(QuestObjective::kTargetIdKey, IdOf(Rubbish).ToString());
  const auto objective = Begin("{\"$type\": @GiveItemObjective, \"ItemsFilter\": " + heirlooms + "}");
  objective->InitializeFrom(0, {}, state);
  // Read after InitializeFrom, which is the step that puts the chosen filter in place.
  const auto& filter = *static_cast<GiveItemObjective&>(*objective).ItemsFilter;
  EXPECT_TRUE(filter.IsCompatible(*Items.Create(IdOf(Rubbish))));
  EXPECT_FALSE(filter.IsCompatible(*Items.Create(IdOf(Heirloom))));
}

// An answer is a digit for each goal, 1 if it is reached: empty slot, item in the slot, item inside of it, no item
// inside of it.
TEST_F(ObjectiveTest, SlotsOfTheLoadoutHaveToBeInOrder) {
  // Asks four new objectives on each call, so a goal reached earlier doesn't show up in a later
  // answer. The filter text starts with a comma because it is appended to the members before the
  // closing brace.
  const auto answers = [&](const std::string& filter) {
    std::string answers;
    for (const char* goal : {"0", "1", "2", "3"}) {
      const auto objective = Begin(R"({"$type": @EquipmentSlotItemObjective, "SlotType": 5, "GoalType": )" +
                                   std::string(goal) + filter + "}");
      answers += Send(*objective, items::HackConfirmedItemMoveEventArgs(kAccount), false) ? '1' : '0';
    }
    return answers;
  };
  const std::string filter = ", \"ItemsFilter\": " + heirlooms;
  // With nothing in the slot just the first goal is reached, and a filter doesn't change that.
  EXPECT_EQ(answers(""), "1000");
  EXPECT_EQ(answers(filter), "1000");
  items::Item& backpack = Equip(Backpack, EquipmentSlotType::Backpack);
  EXPECT_EQ(answers(""), "0101");
  // The filter applies to the item in the slot too: a backpack isn't an heirloom, so the second
  // digit turns from 1 to 0. The last stays 1, because no heirloom is inside.
  EXPECT_EQ(answers(filter), "0001");
  Put(Rubbish, backpack);
  EXPECT_EQ(answers(""), "0110");
  // Rubbish inside doesn't count as an item for the heirloom filter, so the answer is that of an
  // empty backpack.
  EXPECT_EQ(answers(filter), "0001");
  Put(Heirloom, backpack);
  EXPECT_EQ(answers(filter), "0010");
}

TEST_F(ObjectiveTest, LoadedCartridgesCountLikeLooseOnes) {
  items::Item& backpack = Equip(Backpack, EquipmentSlotType::Backpack);
  // Adds another magazine with 30 cartridges. The stack itself isn't put into the backpack, so its
  // cartridges can be found just by looking into the magazine.
  const auto load = [&] {
    items::Item& magazine = Put(Magazine, backpack);
    const items::ItemPtr cartridges = Items.Create(IdOf(Cartridges));
    cartridges->GetComponent<items::StackableComponent>()->SetQuantity(30);
    EXPECT_TRUE(magazine.GetComponent<items::MagazineComponent>()->Load(*cartridges));
  };
  ItemsInContainerObjective objective;
  objective.CheckCartridgesInMagazine = true;
  // Tests for an exact count, so more cartridges than asked for fail as well. The one objective is
  // used again for each count, with a new filter.
  const auto holds = [&](int32_t count) {
    const auto cartridges = engine::FromJson<items::ItemsFilterPtr>(
        engine::WithTypeIds(R"({"$type": @ItemComponentFilter, "_componentTypeNames": ["CartridgeComponent"]})"),
        engine::JsonOptions::Design());
    objective.RequiredItems =
        std::make_shared<items::CountFilter>(cartridges, items::FilterComparisonType::Equal, count, false);
    const bool isAchieved = Send(objective, items::ContainerChangedEventArgs(backpack.Id()));
    // Without this the progress of one call would carry over and change the answer of the next.
    objective.DropProgress();
    return isAchieved;
  };
  load();
  load();
  // Two magazines of 30 make 60. The magazines themselves add nothing, since the filter looks for
  // cartridges.
  EXPECT_TRUE(holds(60));
  EXPECT_TRUE(holds(60)) << "a second count gives the same result";
  EXPECT_FALSE(holds(30));
  backpack.Container()->RemoveAllItems();
  // An empty container can meet the requirement too, if the count asked for is 0.
  EXPECT_TRUE(holds(0));
}

TEST_F(ObjectiveTest, ObtainedItemsCountOnceExtracted) {
  items::Item& backpack = EquipSearched(Backpack, EquipmentSlotType::Backpack);
  items::Item& safe = EquipSearched(SafeStash, EquipmentSlotType::SafeStash);
  // Packed before the session starts, so these two make up what the player brought along.
  Put(Heirloom, backpack);
  Put(Heirloom, backpack);
  const std::string text = R"({"$type": @ObtainItemObjective, "ItemsFilter": )" + heirlooms;
  // Both objectives need 3, but they count differently. This one takes a stack as one item and
  // waits for the end of the battle. The other adds up quantities and makes progress during the
  // raid.
  const auto after = Begin(text + "}", 3);
  const auto atOnce = Begin(text + R"(, "CanCompleteInSession": true, "CountStackableQuantity": true})", 3);
  const auto sendToBoth = [&](const core::GameEventArgs& event) {
    Send(*after, event);
    Send(*atOnce, event);
  };
  // CurrentProgress is what would count at this moment, while Progress stays at 0 until the items
  // are brought out.
  const auto shown = [&] { return static_cast<ObtainItemObjective&>(*after).CurrentProgress(); };

  sendToBoth(StartedSessionEventArgs(kMe));
  sendToBoth(LoadoutChanged());
  EXPECT_EQ(shown(), 0) << "items brought into the raid don't count";

  const items::ItemPtr found = Put(Heirloom, backpack, 5).shared_from_this();
  // The new stack is already in the backpack, but an event for the stash doesn't make the
  // objectives count again. The next event names the backpack and does.
  sendToBoth(items::ContainerChangedEventArgs(StashItem->Id()));
  EXPECT_EQ(shown(), 0) << "the changed container isn't the player's";
  sendToBoth(items::ContainerChangedEventArgs(backpack.Id()));
  EXPECT_EQ(shown(), 1);
  EXPECT_EQ(after->Progress(), 0);
  // The stack of 5 counts as 5 here and passes the target of 3, while the other objective sees one
  // item.
  EXPECT_TRUE(atOnce->IsCompleted());

  Put(Heirloom, safe);
  Put(Heirloom, safe);
  sendToBoth(LoadoutChanged());
  // One stack in the backpack and two items in the safe stash reach the target of 3, yet the
  // objective has to wait for the end of the battle.
  EXPECT_EQ(shown(), 3);
  EXPECT_FALSE(after->IsCompleted());

  // The player is the victim here. From now on just the safe stash counts, which leaves 2 of the
  // 3.
  sendToBoth(Kill(kOther, kMe));
  sendToBoth(LoadoutChanged());
  EXPECT_EQ(shown(), 2) << "dead players lose the items in their backpacks";
  // The end of the battle turns the shown amount into progress even for a dead player, as the safe
  // stash is kept.
  sendToBoth(BattleFinishedEventArgs(kMe, FinishedBattleResult::Died));
  EXPECT_EQ(after->Progress(), 2);
}

TEST_F(ObjectiveTest, ExtractedItemsStayCounted) {
  items::Item& safe = EquipSearched(SafeStash, EquipmentSlotType::SafeStash);
  const std::string text = R"({"$type": @ObtainItemObjective})";
  for (const bool mayDie : {true, false}) {
    for (const bool dies : {false, true}) {
      // The four passes share the loadout. What is left from the pass before would otherwise be in
      // the stash when the next session starts and count as brought along.
      safe.Container()->RemoveAllItems();
      const auto objective = Begin(text, 2);
      objective->Modifiers = {std::make_shared<InOneSessionModifier>()};
      // This modifier is what makes death matter. Without it the items in the safe stash are
      // enough, dead or alive.
      if (!mayDie) objective->Modifiers.push_back(std::make_shared<WithoutDeathModifier>());
      // Has to come before the items are put in, so that they count as found in this raid.
      Send(*objective, StartedSessionEventArgs(kMe));
      Put(Rubbish, safe);
      Put(Rubbish, safe);
      Send(*objective, LoadoutChanged());
      EXPECT_FALSE(objective->IsCompleted());
      if (dies) Send(*objective, Kill(kOther, kMe));
      Send(*objective, LoadoutChanged());
      Send(*objective, BattleFinishedEventArgs(kMe, dies ? FinishedBattleResult::Died : FinishedBattleResult::Escaped));
      // Progress is tied to one session by the modifier, so the end of that session must not take
      // away what the battle's end has just counted.
      Send(*objective, FinishedSessionEventArgs(kMe));
      // Three of the four combinations complete. The exception is dying when it isn't allowed.
      EXPECT_EQ(objective->IsCompleted(), mayDie || !dies) << mayDie << dies;
    }
  }
}

TEST_F(ObjectiveTest, DroppedItemsNoLongerCount) {
  items::Item& backpack = EquipSearched(Backpack, EquipmentSlotType::Backpack);
  // Progress that is counted during the raid can also go down again, as it follows what the player
  // carries.
  const auto objective = Begin(R"({"$type": @ObtainItemObjective, "CanCompleteInSession": true})", 3);
  Send(*objective, StartedSessionEventArgs(kMe));
  const items::ItemPtr rubbish = Put(Rubbish, backpack).shared_from_this();
  Put(Rubbish, backpack);
  Send(*objective, LoadoutChanged());
  EXPECT_EQ(objective->Progress(), 2);
  backpack.Container()->RemoveItem(*rubbish);
  // Send raises the tick before it uses it. The last event had tick 2, so stepping back to 1 gives
  // the next event tick 2 again, and the removal is not counted until the event at tick 3.
  --tick;
  Send(*objective, LoadoutChanged());
  EXPECT_EQ(objective->Progress(), 2) << "progress changes once a tick";
  Send(*objective, LoadoutChanged());
  EXPECT_EQ(objective->Progress(), 1);
}

TEST_F(ObjectiveTest, FindsOnAStackFromHomeCount) {
  items::Item& stack = Put(Heirloom, EquipSearched(Backpack, EquipmentSlotType::Backpack), 8);
  const auto objective =
      Begin(R"({"$type": @ObtainItemObjective, "CanCompleteInSession": true, "CountStackableQuantity": true})", 5);
  // Fixes the stack at 8 as brought along, so the quantity may change just after this.
  Send(*objective, StartedSessionEventArgs(kMe));
  // No new item appears, the old one grows. The objective has to compare quantities and not just
  // ids: 10 now less 8 at the start gives 2.
  stack.GetComponent<items::StackableComponent>()->SetQuantity(10);
  Send(*objective, LoadoutChanged());
  EXPECT_EQ(objective->Progress(), 2);
}

TEST_F(ObjectiveTest, CollectedWeightIncludesContents) {
  items::Item& backpack = EquipSearched(Backpack, EquipmentSlotType::Backpack);
  // Already carried when the session starts, so its weight must not be part of the result.
  Put(Torso, backpack);
  const auto objective = Begin(R"({"$type": @CollectWeightInSessionObjective, "CanCompleteInSession": true})", 100'000);
  Send(*objective, StartedSessionEventArgs(kMe));
  items::Item& bag = Put(Backpack, backpack);
  // The bag found in the raid is marked as searched too, like the worn backpack, before its
  // contents are expected to count.
  bag.Container()->SetInspected(true);
  Put(Torso, bag);
  Send(*objective, LoadoutChanged());
  // The weight is gathered through the nested bag down to the torso in it. It stays below the
  // target of 100'000, so it isn't cut off.
  EXPECT_EQ(objective->Progress(), 30'000);
}

TEST_F(ObjectiveTest, PhantomItemsAreHandedOverOutside) {
  items::Item& storage = Equip(Backpack, EquipmentSlotType::PhantomItemsStorage);
  // The storage holds 8 heirlooms and 1 rubbish, 9 units in two items.
  const items::Item& stack = Put(Heirloom, storage, 8);
  Put(Rubbish, storage);
  const auto objective = Begin(R"({"$type": @GivePhantomItemObjective})", 10);
  // Leaves 6 of the target of 10 to hand over.
  objective->SetProgressManually(4);
  // Death hands nothing over, so the storage and the progress of 4 are the same when the escape
  // follows.
  EXPECT_FALSE(Send(*objective, BattleFinishedEventArgs(kMe, FinishedBattleResult::Died)));
  EXPECT_TRUE(Send(*objective, BattleFinishedEventArgs(kMe, FinishedBattleResult::Escaped)));
  EXPECT_TRUE(objective->IsCompleted());
  // The missing 6 are taken from the stack of 8, which leaves 2. The rubbish isn't touched, so the
  // storage still has two items.
  EXPECT_EQ(stack.GetComponent<items::StackableComponent>()->Quantity, 2);
  EXPECT_EQ(storage.Container()->ItemsCount(), 2);

  // The need is 6 again, but just 2 heirlooms and 1 rubbish are left. They are handed over in
  // part, 4 + 3 = 7, and the used up items disappear from the storage.
  objective->SetProgressManually(4);
  EXPECT_TRUE(Send(*objective, BattleFinishedEventArgs(kMe, FinishedBattleResult::Escaped)));
  EXPECT_EQ(objective->Progress(), 7);
  EXPECT_EQ(storage.Container()->ItemsCount(), 0);
}

TEST_F(ObjectiveTest, QuestsBelongToTheMapsThatTheyName) {
  const auto onMap = [](int32_t mapId) {
    const auto modifier = std::make_shared<OnMapModifier>();
    modifier->MapId = mapId;
    return modifier;
  };
  const auto data = std::make_shared<QuestData>();
  data->Stages.resize(1);
  data->Stages[0].ParentStageIndex = -1;
  // The map is set on the quest and not on its stage or objective, so the filter has to take the
  // modifiers of the quest into account for the current objective.
  data->Modifiers = {onMap(3)};
  const auto objective = Begin(R"({"$type": @EnterSessionObjective})");
  std::vector<std::unique_ptr<AbstractQuestStage>> stages;
  stages.push_back(std::make_unique<QuestStage>(core::UniqueId(), kQuestData, 0, data->Stages[0], QuestModifiers(),
                                                std::vector{objective}));
  const Quest quest(core::UniqueId::New(), data, std::move(stages));

  EXPECT_TRUE(OnMapQuestFilter(3).IsCurrentObjectiveCompatible(quest));
  EXPECT_FALSE(OnMapQuestFilter(4).IsCurrentObjectiveCompatible(quest));
  QuestBehaviorScriptSettings script;
  // A script without modifiers of its own follows the quest, which belongs to map 3.
  EXPECT_FALSE(OnMapQuestFilter(4).IsQuestScriptCompatible(quest, script));
  // Makes an empty list that is present. It replaces the modifiers of the quest, so the script is
  // no longer bound to a map.
  script.Modifiers.emplace();
  EXPECT_TRUE(OnMapQuestFilter(4).IsQuestScriptCompatible(quest, script));

  const auto shown = std::make_shared<ShowOnMapModifier>();
  shown->MapId = 4;
  // The quest now names map 3 and its objective map 4. Both conditions apply together, so neither
  // map fits.
  objective->Modifiers = {shown};
  EXPECT_FALSE(OnMapQuestFilter(3).IsCurrentObjectiveCompatible(quest));
  EXPECT_FALSE(OnMapQuestFilter(4).IsCurrentObjectiveCompatible(quest));
  // Reaches the default target of 100 that Begin sets, so the objective is complete. Map 3 is
  // still refused, while a filter for -1 accepts the quest.
  objective->SetProgressManually(100);
  EXPECT_FALSE(OnMapQuestFilter(3).IsCurrentObjectiveCompatible(quest));
  EXPECT_TRUE(OnMapQuestFilter(-1).IsCurrentObjectiveCompatible(quest));
}

}  // namespace meta
