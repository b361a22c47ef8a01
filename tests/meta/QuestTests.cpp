/*
 * Checks how a quest advances, using a small objective that counts events of one letter, so that
 * stages can be written as short JSON and progress read as a short text. Load builds design data
 * and a fresh state from that JSON. Send rebuilds the quest from the state, offers it one event,
 * writes the state back and then delivers the published events. Because just the compressed state
 * survives between events, each step also checks that the conversion in both directions loses
 * nothing.
 */
#include <map>

#include <gtest/gtest.h>

#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestFactory.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// Adds this amount to objectives of the same letter.
class CountEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CountEventArgs)
  CountEventArgs(char letter, int64_t amount) : Letter(letter), Amount(amount) {}
  char Letter;
  int64_t Amount;
};
// The event is passed in memory and isn't read from JSON here, so it is described without a type
// id or fields.
void CountEventArgs::Describe(engine::TypeBuilder<CountEventArgs>& t) {
  t.Base<GameEventArgs>();
}

class CountObjective final : public QuestObjectiveKind<CountObjective> {
 public:
  ENGINE_TYPE(CountObjective)
  std::string Letter;

  // Returns the amount to add, which may be negative, and not the new total. An empty result means
  // that the event doesn't concern this objective. Limits aren't applied here: the quest keeps the
  // sum within the target.
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override {
    const auto* count = engine::As<CountEventArgs>(&context.GameEvent);
    if (!count || Letter[0] != count->Letter) return std::nullopt;
    return count->Amount;
  }
};
void CountObjective::Describe(engine::TypeBuilder<CountObjective>& t) {
  // The JSON built by the fixture refers to this type and to the field by name, so renaming either
  // here breaks Load.
  t.TypeId("CountObjective").Base<QuestObjective>();
  t.Field("Letter", &CountObjective::Letter);
}

// Knows the account's earlier progress, by letter.
class Checker final : public IStageProgressChecker {
 public:
  std::map<std::string, int64_t> done;
  // The cast is unchecked, so a quest given this checker may contain only CountObjectives. The
  // test that loads the other kinds passes no checker. A letter without an entry has no earlier
  // progress.
  std::optional<int64_t> GetProgress(const QuestObjective& objective) override {
    const auto found = done.find(static_cast<const CountObjective&>(objective).Letter);
    return found == done.end() ? std::nullopt : std::optional(found->second);
  }
};

const core::UniqueId dataId = *core::UniqueId::Parse("00000000-0000-0000-0006-000000000001");

// Holds the two halves of a quest separately: the design data in the repository and the account's
// part in state. Tests can thus exchange one and keep the other.
class QuestTest : public testing::Test, public TestAccount {
 protected:
  QuestTest() {
    // Has to happen before Load, which creates objectives by type id. The fixture is built once
    // per test while the registry is shared, so the same type is added repeatedly.
    engine::TypeRegistry::Shared().Add<CountObjective>();
    // Records the window ids in the order in which the events are delivered, which is how tests
    // observe scripting events.
    events.Subscribe<OpenUiWindowEventArgs>([this](const auto& e) { opened.push_back(e.WindowId); }, this);
  }

  // Loads a quest with these stages, written like design data.
  void Load(const std::string& stages, const std::string& more = "") {
    // Each call starts with an empty repository and overwrites state, so a test that needs the
    // earlier state must copy it first. The text in more follows the stage list inside the quest
    // and therefore begins with a comma.
    repository = std::make_unique<QuestDataRepository>();
    repository->InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                               core::JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(repository->Load(
        engine::WithTypeIds("[{\"Id\": \"" + dataId.ToString() + "\", \"Stages\": [" + stages + "]" + more + "}]")));
    state = QuestFactory::CreateQuestCompressedInInitialState(repository->GetData(dataId));
  }
  // An open stage with a single objective of this letter and target.
  static std::string Stage(char letter, int target, const std::string& more = "", const std::string& modifiers = "") {
    // A parent index of -1 puts the stage at the top level. Again, more has to begin with a comma.
    return "{\"ParentStageIndex\": -1, \"Objectives\": [" + Objective(letter, target, modifiers) + "]" + more + "}";
  }
  static std::string Objective(char letter, int target, const std::string& modifiers = "") {
    // The first part must be a std::string: adding a char to a literal would move a pointer
    // instead of appending the letter. Objective('a', 10) yields an objective with the letter "a",
    // a target of 10 and an empty modifier list.
    return std::string("{\"$type\": @CountObjective, \"Letter\": \"") + letter +
           "\", \"Data\": {\"TargetProgress\": " + std::to_string(target) + "}, \"Modifiers\": [" + modifiers + "]}";
  }

  // Sends an event the way quests receive it: the quest is made from its state, and written back.
  bool Send(char letter, int64_t amount = 1) {
    const QuestPtr quest = QuestFactory::CreateQuestFrom(state, *repository);
    const CountEventArgs event(letter, amount);
    const bool hasChanged = quest->TryChangeProgress({.GameEvent = event,
                                                      .ItemTemplatesRepository = TestDesignData::Get().Templates,
                                                      .ItemsManager = Items,
                                                      .ItemsProvider = ItemsProvider,
                                                      .EventPublisher = &events,
                                                      .StageProgressChecker = &checker});
    // Saved before the events are delivered, so a subscriber would already see the new state.
    state = QuestFactory::CreateStateFrom(*quest);
    // Clears the ids of the previous call. Those of the current change are still queued and arrive
    // with ProcessEvents.
    opened.clear();
    events.ProcessEvents();
    return hasChanged;
  }
  // "3 0|5*": the progress of the objectives, stage by stage, with a star for completed stages.
  std::string Progress() const {
    std::string text;
    for (const QuestStageCompressed& stage : state.Stages) {
      // Comparing addresses finds the first element, which gets no separator. This works because
      // the loops run over references. A group has no objectives of its own, so it shows as
      // nothing or as a lone star.
      if (&stage != &state.Stages.front()) text += '|';
      for (const QuestObjectiveStateCompressed& objective : stage.Objectives)
        text += (&objective == &stage.Objectives.front() ? "" : " ") + std::to_string(objective.Progress);
      if (stage.IsCompleted) text += '*';
    }
    return text;
  }
  // Makes a new quest on each call; changes to it don't reach state.
  QuestPtr Get() const { return QuestFactory::CreateQuestFrom(state, *repository); }

  std::unique_ptr<QuestDataRepository> repository;
  QuestStateCompressed state;
  core::MetaEventManager events;
  Checker checker;
  std::vector<int32_t> opened;
};

// The first two go into the modifiers of an objective. The third is a field of a stage, hence its
// leading comma.
const std::string optional = "{\"$type\": @ObjectiveIsOptionalModifier}";
const std::string enough = "{\"$type\": @ForceCompleteStageOnObjectiveCompleted}";
const std::string skippable = ", \"CanBeSkipped\": true";

}  // namespace

TEST_F(QuestTest, AdvancesStageAfterStage) {
  Load(Stage('a', 10) + "," + Stage('b', 1));
  // Stage b isn't reached yet, so its event changes nothing and isn't saved up for later.
  EXPECT_FALSE(Send('b'));
  EXPECT_TRUE(Send('a', 8));
  EXPECT_TRUE(Send('a', -3));
  EXPECT_EQ(Progress(), "5|0");
  // The progress is 5 here, so a plain addition would overflow. The result must stop at the target
  // of 10, and the surplus doesn't flow into the next stage.
  EXPECT_TRUE(Send('a', std::numeric_limits<int64_t>::max()));
  EXPECT_EQ(Progress(), "10*|0");
  // A completed stage can't lose progress again.
  EXPECT_FALSE(Send('a', -1));
  EXPECT_TRUE(Send('b'));
  EXPECT_TRUE(Get()->IsCompleted());
  EXPECT_EQ(Get()->GetCompletionType(), QuestCompletionType::Fully);
  EXPECT_FALSE(Send('b', -1));
}

TEST_F(QuestTest, SkipsStagesThatALaterOneOvertakes) {
  Load(Stage('a', 2, skippable) + "," + Stage('b', 2, skippable) + "," + Stage('c', 1) + "," + Stage('d', 1));
  // Stage c stands before d and can't be skipped, so d stays out of reach. Event c works because
  // both stages before it can be skipped.
  EXPECT_FALSE(Send('d'));
  EXPECT_TRUE(Send('c'));
  // Skipped stages are filled up to their target and marked as completed, as if they had been
  // played.
  EXPECT_EQ(Progress(), "2*|2*|1*|0");
}

TEST_F(QuestTest, GroupsRunTheirStagesInOrderOrSideBySide) {
  // The parent index 0 is the position of the group in the stage list, so the group has to come
  // first.
  const auto child = [](char letter, const std::string& more = "") {
    return "{\"ParentStageIndex\": 0, \"Objectives\": [" + Objective(letter, 1) + "]" + more + "}";
  };
  Load("{\"ParentStageIndex\": -1}," + child('a') + "," + child('b', skippable) + "," + Stage('c', 1));
  // In a group that runs in order, b has to wait for a, which can't be skipped.
  EXPECT_FALSE(Send('b'));
  EXPECT_TRUE(Send('a'));
  EXPECT_EQ(Progress(), "*|1*|0|0");  // the group's stage b can be skipped
  EXPECT_TRUE(Send('c'));
  EXPECT_TRUE(Get()->IsCompleted());
  // The optional stage left open inside the group doesn't reduce the completion to a partial one.
  EXPECT_EQ(Get()->GetCompletionType(), QuestCompletionType::Fully);

  // An execution order of 1 opens the children side by side, so b may finish before a.
  Load("{\"ParentStageIndex\": -1, \"ExecutionOrder\": 1}," + child('a') + "," + child('b') + "," +
       child('c', skippable));
  EXPECT_TRUE(Send('b'));
  EXPECT_EQ(Progress(), "|0|1*|0");
  EXPECT_TRUE(Send('a'));
  // The group is done once a and b are, since c can be skipped. Here c is filled up and starred,
  // unlike the skippable stage in the ordered group above, which kept its 0.
  EXPECT_EQ(Progress(), "*|1*|1*|1*");
}

TEST_F(QuestTest, StagesKnowOptionalAndSufficientObjectives) {
  // Each row gives the modifiers of objectives a and b, the events sent, and the expected
  // completion. With enough on a, event a alone ends the stage, but only partially because b is
  // missing. If b is optional nothing is missing, and the completion is full. Event b alone
  // doesn't help, as the modifier belongs to a.
  struct {
    std::string first, second;
    const char* done;
    QuestCompletionType type;
  } cases[] = {{"", "", "a", QuestCompletionType::None},        {"", "", "ab", QuestCompletionType::Fully},
               {"", optional, "a", QuestCompletionType::Fully}, {enough, "", "a", QuestCompletionType::Partially},
               {enough, "", "b", QuestCompletionType::None},    {enough, optional, "a", QuestCompletionType::Fully}};
  for (const auto& c : cases) {
    Load("{\"ParentStageIndex\": -1, \"Objectives\": [" + Objective('a', 1, c.first) + "," +
         Objective('b', 1, c.second) + "]}");
    for (const char* letter = c.done; *letter; ++letter) Send(*letter);
    EXPECT_EQ(Get()->GetCompletionType(), c.type) << c.first << c.second << c.done;
    EXPECT_EQ(Get()->IsCompleted(), c.type != QuestCompletionType::None) << c.first << c.second << c.done;
  }
}

TEST_F(QuestTest, GoesOnThroughStagesThatAreFulfilledAlready) {
  // Adds one window to open when the stage starts and one when it ends, so that the ids reveal the
  // order of these moments.
  const auto events = [](int onActivation, int onCompletion) {
    const auto list = [](int id) {
      return "[{\"$type\": @OpenUiWindowEventArgs, \"WindowId\": " + std::to_string(id) + "}]";
    };
    return ", \"ScriptingEvents\": {\"EventsOnActivation\": " + list(onActivation) +
           ", \"EventsOnCompletion\": " + list(onCompletion) + "}";
  };
  // The second stage is a group with a single stage.
  Load(Stage('a', 1, events(1, 2)) + ",{\"ParentStageIndex\": -1" + events(3, 4) + "}," +
       "{\"ParentStageIndex\": 1, \"Objectives\": [" + Objective('b', 2) + "]" + events(5, 6) + "}," +
       Stage('c', 1, events(7, 8)));
  // The earlier progress already meets the target of stage b, so it completes the moment it
  // becomes active.
  checker.done["b"] = 2;
  EXPECT_TRUE(Send('a'));
  EXPECT_EQ(Progress(), "1*|*|2*|0");
  // One event sets off the whole chain: a ends (2), the group starts (3), its child starts and
  // ends (5, 6), the group ends (4) and c starts (7). A group thus encloses its children. Window 1
  // is missing because the first stage was open already, and 8 because c isn't finished.
  EXPECT_EQ(opened, (std::vector<int32_t>{2, 3, 5, 6, 4, 7}));
}

TEST_F(QuestTest, KeepsOverriddenTargets) {
  Load(Stage('a', 10));
  // The account's own target of 3 replaces the 10 from the design data. With a stored progress of
  // 7, the quest must read as 3 of 3 and completed.
  state.Stages[0].Objectives[0].SetAdditional(QuestObjective::kTargetProgressKey, int64_t{3});
  state.Stages[0].Objectives[0].SetAdditional(QuestObjective::kTargetIdKey, dataId.ToString());
  state.Stages[0].Objectives[0].Progress = 7;
  // Quests travel as JSON and as MessagePack.
  const core::JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
  // Passes the state through both formats in turn, so the overrides, a number and a text, have to
  // survive each of them.
  state = json.DeserializeObject<QuestStateCompressed>(json.SerializeObject(state));
  state = engine::FromMsgPack<QuestStateCompressed>(engine::ToMsgPack(state));
  const QuestPtr quest = Get();
  EXPECT_EQ(quest->GetObjective(0, 0)->OverriddenTargetId, dataId);
  EXPECT_EQ(quest->GetObjective(0, 0)->Progress(), 3);
  EXPECT_TRUE(quest->IsCompleted());
  EXPECT_TRUE(QuestFactory::CreateStateIfHasOverrides(*quest));
}

TEST_F(QuestTest, SurvivesChangedDesignData) {
  Load(Stage('a', 1) + "," + Stage('b', 1));
  // Copied because the next Load replaces state with one that fits the new data.
  const QuestStateCompressed old = state;
  Load(Stage('a', 1));
  state = old;
  // Two stored stages don't fit data with one. The quest is then made without stages and counts as
  // completed, but with the type None, so IsCompleted alone doesn't say that anything was
  // achieved.
  EXPECT_TRUE(Get()->Stages.empty());
  EXPECT_TRUE(Get()->IsCompleted());
  EXPECT_EQ(Get()->GetCompletionType(), QuestCompletionType::None);
  EXPECT_TRUE(Get()->GetCurrentProgress().IsCompleted);

  // The number of stages fits this time, but the second has two objectives where the state has
  // one. That is a mismatch too.
  Load(Stage('a', 1) + ",{\"ParentStageIndex\": -1, \"Objectives\": [" + Objective('b', 1) + "," + Objective('c', 1) +
       "]}");
  state = old;
  EXPECT_TRUE(Get()->Stages.empty());

  // An id without any design data still gives a quest, which keeps the id and counts as completed.
  state.DataId = core::UniqueId::New();
  EXPECT_EQ(Get()->DataId(), state.DataId);
  EXPECT_TRUE(Get()->IsCompleted());
}

TEST_F(QuestTest, LeavesStagesWithImpossibleParentsOut) {
  // The cases: missing parents, a stage that names no parent and so is its own, and two stages that are each other's
  // parents.
  for (const std::string stages : {"{\"ParentStageIndex\": 7}", "{\"ParentStageIndex\": -2}", "{}",
                                   "{\"ParentStageIndex\": 2},{\"ParentStageIndex\": 1}"}) {
    // The stage without a parent index goes first because its index has to be 0 to make it its own
    // parent. The others follow a, so the pair sits at positions 1 and 2, and each names the
    // other.
    Load(stages == "{}" ? stages + "," + Stage('a', 1) : Stage('a', 1) + "," + stages);
    EXPECT_TRUE(Send('a')) << stages;
    // The faulty stages are left out, while a remains under the root and still progresses.
    EXPECT_EQ(Get()->Root.Stages.size(), 1) << stages;
  }
}

TEST_F(QuestTest, PaysByCompletion) {
  const std::string rewards = "[{\"$type\": @ExperiencePointsRewardData, \"ExperiencePoints\": 5}]";
  Load(Stage('a', 1), ", \"Rewards\": " + rewards + ", \"LetterRewardsExpires\": 60");
  const QuestPtr quest = Get();
  // Without a table by completion type, the plain reward list applies to full completion only.
  EXPECT_FALSE(quest->GetReward(QuestCompletionType::Partially));
  const std::optional<QuestReward> reward = quest->GetReward(QuestCompletionType::Fully);
  ASSERT_TRUE(reward);
  EXPECT_EQ(reward->Rewards.size(), 1);
  EXPECT_EQ(reward->LetterDescription.ExpiresAfterSending, 12'960'000);
  // The 60 from the data limits the rewards in the letter, and not the letter itself.
  EXPECT_EQ(reward->LetterDescription.RewardsExpiresAfterSending, 60);
  // An override replaces the choice as a whole: Fully isn't listed, so it no longer pays. An empty
  // entry still counts as a reward.
  quest->SetOverrideRewards({{{QuestCompletionType::Partially, {}}}});
  EXPECT_FALSE(quest->GetReward(QuestCompletionType::Fully));
  EXPECT_TRUE(quest->GetReward(QuestCompletionType::Partially));

  // A table in the design data works the same way and takes precedence over the plain list beside
  // it.
  Load(Stage('a', 1), ", \"Rewards\": " + rewards + ", \"CompletionTypeToReward\": {\"Partially\": {}}");
  EXPECT_FALSE(Get()->GetReward(QuestCompletionType::Fully));
  EXPECT_TRUE(Get()->GetReward(QuestCompletionType::Partially));
}

// Each objective and modifier that design data offers can be read with its defaults, and judges every event that a
// client or a raid may send, even an empty event.
TEST_F(QuestTest, EveryObjectiveAndModifierJudgesEveryEvent) {
  const core::TypeResolver& types = TestDesignData::Get().TypeResolver;
  // Lists the types below a base as minimal JSON that holds nothing but the type id, which leaves
  // all fields at their defaults. Types without an id and those that can't be created are passed
  // over, since design data can't contain them.
  const auto withIds = [&](const engine::TypeInfo& base) {
    std::vector<std::pair<std::string_view, std::string>> found;
    for (const engine::TypeInfo* type : types.Types().DerivedFrom(base))
      if (types.ResolveIdByType(*type) != engine::TypeRegistry::kNoId && type->CanCreate())
        found.emplace_back(type->Name(), "{\"$type\": " + std::to_string(types.ResolveIdByType(*type)) + "}");
    return found;
  };
  const core::JsonAbstractionSerializer json(types, core::JsonAbstractionSerializer::Form::DesignData);
  std::vector<std::shared_ptr<core::GameEventArgs>> all;
  for (const auto& [name, text] : withIds(engine::TypeOf<core::GameEventArgs>()))
    all.push_back(json.DeserializeObject<std::shared_ptr<core::GameEventArgs>>(text));
  // Guards against an empty or shortened list, with which the loops below would pass without
  // testing much.
  EXPECT_GT(all.size(), 20u);

  std::vector<std::pair<std::string_view, std::string>> objectives = withIds(engine::TypeOf<QuestObjective>());
  // A modifier can't stand alone in a stage, so each is attached to a counting objective.
  for (const auto& [name, text] : withIds(engine::TypeOf<IQuestModifier>()))
    objectives.emplace_back(name, Objective('a', 1, text));
  EXPECT_GT(objectives.size(), 30u);
  for (const auto& [name, text] : objectives) {
    SCOPED_TRACE(name);
    Load("{\"ParentStageIndex\": -1, \"Objectives\": [" + text + "]}");
    for (const auto& event : all) {
      SCOPED_TRACE(event->GetType().Name());
      // Get makes a new quest for each event and nothing is written back, so no event is affected
      // by those before it. Only exceptions matter here, not the result.
      ASSERT_NO_THROW(Get()->TryChangeProgress({.PlayerId = 1,
                                                .GameEvent = *event,
                                                .ItemTemplatesRepository = TestDesignData::Get().Templates,
                                                .ItemsManager = Items,
                                                .ItemsProvider = ItemsProvider,
                                                .Tick = 1,
                                                .EventPublisher = &events}));
    }
  }
}

}  // namespace meta
