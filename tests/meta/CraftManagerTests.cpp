/*
 * Runs the lobby's craft manager and the power generator manager on one account and checks what
 * they tell the screens. A manager call becomes an operation, the processor executes it before
 * returning, and the manager's events wait in the queue until ProcessEvents delivers them to the
 * handlers of the fixture. A test must therefore process events before it looks at the recorded
 * counts and ids. The first two tests follow the state of the benches, the third the durations and
 * boost prices, and the last the order and limit of the items that a module unlocks.
 */
#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/components/DurabilityComponent.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/payments/PaymentServiceConfigurationManager.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/TestAccountContext.h"
#include "tests/items/operations/IdleProcessor.h"

namespace meta {

namespace {

using items::Item;

// Executes each operation at once, on a single account that is both client and meta side. Operations that wait for
// services aren't supported.
class ImmediateProcessor final : public items::IdleProcessor {
 public:
  // When false, Execute takes the operation, reports success and never calls the callback, like a
  // meta side that stays silent. What a test sees afterwards can't come from a response.
  bool answers = true;

  explicit ImmediateProcessor(AccountContext& accountContext)
      : _context(ItemsOperationContextFactory::Create(accountContext, TestDesignData::Get())) {}

  // The callback runs before Execute returns, so the tests can read Result() right after a call.
  // The response isn't executed locally, because the context it would change is the one that the
  // authoritative part has just changed.
  bool Execute(const items::ItemOperationPtr& operation, ResultCallback resultCallback,
               const core::ConnectionIdPtr&) override {
    if (!answers) return true;
    const items::ItemOperationPtr response = operation->ExecuteAuthoritative(*_context, nullptr);
    // A refusal is reported twice, in the callback's first field and in the return value, and both
    // must agree.
    const bool isDone = !items::IsRefusal(response.get());
    resultCallback({isDone, response, operation->GetErrorInfo()});
    return isDone;
  }

  bool CanExecute(items::AbstractItemOperation&, const core::ConnectionIdPtr&) override { return true; }

 private:
  std::shared_ptr<items::ItemsOperationContext> _context;
};

class CraftManagerTest : public testing::Test, protected TestAccount {
 protected:
  CraftManagerTest() {
    // The fixture's address is the key of these three subscriptions, so the destructor can drop
    // them with one call before the members that the handlers write to are destroyed.
    events.Subscribe<CraftBenchUpdatedEventArgs>([this](const auto& e) { updated.push_back(e.CraftBenchId); }, this);
    events.Subscribe<CraftBenchesInitializedEventArgs>([this](const auto&) { ++initialized; }, this);
    events.Subscribe<core::AddFuelToPowerGeneratorEventArgs>([this](const auto&) { ++refuelled; }, this);
  }
  ~CraftManagerTest() { events.UnsubscribeByKey(this); }
  // Kept out of the constructor, so tests can also look at managers that have no account yet. It
  // ends by delivering the queued events, so `initialized` is already 1 when it returns.
  void Initialize() {
    generator.InitializeFrom(context);
    manager.InitializeFrom(context, {});
    events.ProcessEvents(0);
  }

  engine::LogCapture log;
  engine::TestFrames frames;
  core::EventManager events;
  // Members are built in the order of their declaration. The processor needs the context, the
  // generator needs the processor and the events, and the manager needs these and the prices, so
  // moving one of them up would bind a reference to an object that isn't built yet.
  const std::shared_ptr<AccountContext> context = MakeContext();
  ImmediateProcessor processor{*context};
  PowerGeneratorManager generator{processor, events};
  PaymentServiceConfigurationManager prices;
  LobbyCraftManager manager{TestDesignData::Get().Recipes, events, generator, processor, prices};
  std::vector<core::UniqueId> updated;
  int initialized = 0;
  int refuelled = 0;
};

}  // namespace

TEST_F(CraftManagerTest, StartsCraftsAndTellsTheScreens) {
  EXPECT_TRUE(manager.GetCraftBenches().empty());
  Initialize();
  EXPECT_EQ(initialized, 1);
  EXPECT_EQ(manager.GetCraftBenchesByFoundationId(kTestFoundation).size(), 1u);
  EXPECT_TRUE(manager.GetCraftBenchesByFoundationId(core::UniqueId::Empty).empty());  // the second bench is locked

  // One heirloom serves both attempts below. The unknown recipe is refused first and must leave
  // the item in the stash for the second attempt.
  const core::UniqueId heirloom = Items.Create(IdOf(Heirloom))->Id();
  EXPECT_TRUE(StashItem->Container()->AddItem(*Items.Find(heirloom)));
  EXPECT_FALSE(manager.StartCraft(core::UniqueId::New(), {heirloom}, 1).Result().Success);
  EXPECT_TRUE(manager.StartCraft(TestRecipe(0), {heirloom}, 1).Result().Success);
  EXPECT_FALSE(manager.TakeCraftResults(TestRecipe(0)).Result().Success);
  events.ProcessEvents(0);
  // Three requests were made, but only the accepted start announces a change. The refused start
  // and the early take add no entry.
  EXPECT_EQ(updated, std::vector{TestRecipe(0)});

  // The notification's id is the recipe's id, and it comes back as the id of the updated bench.
  const auto finished = std::make_shared<CraftNotification>();
  finished->Id = TestRecipe(1);
  events.Publish(NewNotificationsEventArgs({Notification::Create(finished, false)}));
  events.Publish(ShelterModuleChangedEventArgs());  // a new module level may bring recipes
  events.ProcessEvents(0);
  EXPECT_EQ(updated, (std::vector{TestRecipe(0), TestRecipe(1)}));
  EXPECT_EQ(initialized, 2);
  // The second initialization must not reset a craft that is already running.
  EXPECT_EQ(manager.GetCraftBench(TestRecipe(0))->Status, CraftBenchStatus::Crafting);
}

TEST_F(CraftManagerTest, UnlocksRecipesOfChangedModulesWithoutWaitingForTheMetaSide) {
  Initialize();
  EXPECT_EQ(manager.GetCraftBench(TestRecipe(1))->Status, CraftBenchStatus::Locked);
  // Level 3 is enough for recipe 1, which was locked until now.
  Account.UpdateExperience({.Level = 3, .NextLevelExperienceGoal = 100});
  context->Tick(0, engine::UtcTime());
  // From here on no answer arrives, so the manager has to find the unlocked recipe from the
  // account alone.
  processor.answers = false;
  events.Publish(ShelterModuleChangedEventArgs());
  events.ProcessEvents(0);
  EXPECT_EQ(manager.GetCraftBench(TestRecipe(1))->Status, CraftBenchStatus::ReadyForCraft);
}

TEST_F(CraftManagerTest, TellsHowLongAndForHowMuch) {
  // Two units at 30 seconds each make the full duration of 60, of which 40 are left.
  const CraftBenchDto bench{.DurationLeft = 40, .StackableMultiplier = 2};
  const CraftRecipeData& recipe = *manager.GetCraftRecipeData(TestRecipe(0));
  const auto expectDuration = [&](float left, float full) {
    const LobbyCraftManager::CraftDuration duration = manager.GetCraftDuration(bench, recipe);
    EXPECT_EQ(duration.LeftDuration, left);
    EXPECT_EQ(duration.FullDuration, full);
  };
  // Without loaded prices there is no boost price, while recipe data and durations are available
  // even before Initialize.
  EXPECT_FALSE(manager.TryGetBoostPrice());
  expectDuration(40, 60);
  Initialize();
  prices.InitializeFrom(context, {*TestDesignData::Get().Payments.GetAllData()[0]});
  EXPECT_TRUE(manager.TryGetBoostPrice());
  // Two boosts on one day use up the allowance, so the price disappears although the prices are
  // still loaded.
  Account.Counters().AddToValue(items::CounterType::CraftDailyBoostStreak, 2);
  EXPECT_FALSE(manager.TryGetBoostPrice());

  auto boost = std::make_shared<items::AttributeAbsoluteModifier>();
  boost->AttributeId = items::AttributeId::PowerGenerator_BoostCoeficient;
  // A coefficient of 1 halves both durations once it applies: 40 becomes 20 and 60 becomes 30.
  // Adding it isn't enough, as the checks before the connection still expect 40 and 60.
  boost->AbsoluteChange = 1;
  Attributes.AddAttributeModificationSource(
      std::make_shared<items::AttributeModificationsSource>(std::vector<items::AttributeModifierPtr>{boost}));
  // The module is built before the generator to show that a module alone neither counts as a
  // generator nor can be connected.
  const Item& module = Build(Module);
  EXPECT_FALSE(generator.IsPowerGeneratorBuilt());
  EXPECT_FALSE(generator.TryConnectModule(module.Id()).Result().Success);
  Item& built = Build(Generator, core::UniqueId::New());
  EXPECT_TRUE(generator.GetModuleConnectionStatus(module.Id()).CanConnect);
  expectDuration(40, 60);
  EXPECT_TRUE(generator.TryConnectModule(module.Id()).Result().Success);
  EXPECT_TRUE(generator.GetModuleConnectionStatus(module.Id()).Connected);
  EXPECT_EQ(generator.GetSocketsCount().ConnectedCount, 1);
  expectDuration(20, 30);
  // A generator with no durability left gives no boost, even though nothing has disconnected the
  // module.
  built.GetComponent<items::DurabilityComponent>()->SetDurability(0);
  expectDuration(40, 60);
  EXPECT_TRUE(generator.AddFuelToPowerGenerator({}).Result().Success);
  events.ProcessEvents(0);
  EXPECT_EQ(refuelled, 1);
}

TEST_F(CraftManagerTest, ListsItemsUnlockedByAModule) {
  CraftRecipeDataRepository recipes;
  recipes.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                         core::JsonAbstractionSerializer::Form::DesignData));
  // The recipes 0, 2 and 1 count. Three don't: of another level, hidden, and locked.
  const std::string module = R"("MainBuiltLeveledShelterModule": {"ShelterModuleFoundationId":
      "00000000-0000-0000-0002-000000000001", "MinLevel": 2})";
  // Builds the JSON of one recipe, with `rest` placed between the id and the outputs. The ids are
  // padded for one more digit, so `id` and the outputs must stay below 10.
  const auto recipe = [&](int id, const std::string& rest, std::initializer_list<int> outputs) {
    std::string text =
        R"({"Id": "00000000-0000-0000-0001-00000000000)" + std::to_string(id) + R"(", )" + rest + R"(, "Outputs": [)";
    // An opening bracket at the end of the text marks the first output, which gets no comma before
    // it.
    for (const int output : outputs)
      text += std::string(text.back() == '[' ? "" : ", ") +
              R"({"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-00000000000)" + std::to_string(output) + "\"}";
    return text + "]}";
  };
  const std::string shown = R"("ShowInModuleScreen": true, )";
  // Recipe 4 names no module, recipe 5 lacks the flag for the module screen, and recipe 6 asks for
  // account level 3. Of the others, recipe 3 has order number 1, recipe 2 has 2 and recipe 1 has
  // none.
  ASSERT_TRUE(recipes.Load(engine::WithTypeIds(
      "[" + recipe(1, shown + module, {1, 2}) + "," + recipe(2, R"("OrderNumber": 2, )" + shown + module, {3, 4}) +
      "," + recipe(3, R"("OrderNumber": 1, )" + shown + module, {4, 5, 4}) + "," +
      recipe(4, R"("ShowInModuleScreen": true)", {6}) + "," + recipe(5, module, {7}) + "," +
      recipe(6, R"("UnlockRequirement": {"$type": @AccountLevelFilter, "_minAccountLevel": 3}, )" + shown + module,
             {8}) +
      "]")));
  LobbyCraftManager crafts(recipes, events, generator, processor, prices);
  crafts.InitializeFrom(context, {});
  std::vector<CraftBenchDto> benches;
  for (const auto& data : recipes.GetAllData()) benches.push_back({.Id = data->Id, .CraftRecipeDataId = data->Id});
  context->SetCraftBenches(benches);

  // `known` is taken by value because the call appends to it, so each check starts from its own
  // list.
  const auto unlocked = [&](int32_t maxCount, std::vector<core::UniqueId> known = {}) {
    crafts.GetUnlockedCraftItems(kTestFoundation, 2, known, maxCount);
    return known;
  };
  const auto ids = [](std::initializer_list<int> templates) {
    std::vector<core::UniqueId> ids;
    for (const int number : templates) ids.push_back(IdOf(static_cast<TestTemplate>(number)));
    return ids;
  };
  // A limit of 0 means no limit. Recipe 3 gives 4 and 5, its second 4 is dropped, recipe 2 adds
  // only 3, and recipe 1, without an order number, comes last with 1 and 2.
  EXPECT_EQ(unlocked(0), ids({4, 5, 3, 1, 2}));
  EXPECT_EQ(unlocked(3), ids({4, 5, 3}));
  // Known items stay in front and aren't repeated. Three of them already exceed the limit of 2,
  // and the missing 5, 1 and 2 are still appended.
  EXPECT_EQ(unlocked(2, ids({3, 4, 9})), ids({3, 4, 9, 5, 1, 2}));
}

}  // namespace meta
