/*
 * Drives the crafting hub by its buttons and checks its benches, messages and requests. Crafting
 * operations and payments are held back by test doubles until a test answers them, so the time
 * between a press and its reply can be examined. The fixture loads recipes from JSON, makes a
 * bench for each of them and hands the benches to the account context; the hub stays closed until
 * Open is called, which leaves room to change the setup first. Later changes to benches, stash or
 * generator are made directly, and where the hub doesn't read them on a press, an event or a tick
 * must follow.
 */
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/localization/PriceLocalizationService.h"
#include "core/events/GameEvents.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/ui/Label.h"
#include "items/components/ShelterComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/payments/PaymentServiceConfigurationManager.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/ShelterMetaSide.h"
#include "net/account/AccountManager.h"
#include "tests/battle/client/QuietAnalytics.h"
#include "tests/items/operations/IdleProcessor.h"
#include "tests/net/ScriptedSender.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/crafting/CraftHub.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

namespace {

// Keeps operations until the test answers them.
struct SlowProcessor final : items::IdleProcessor {
  // Returns true to say that the operation was taken on, although nothing is carried out. The
  // callback waits in Callbacks, and the operation stays in Operations so that tests can count and
  // inspect it.
  bool Execute(const items::ItemOperationPtr& operation, ResultCallback resultCallback,
               const core::ConnectionIdPtr&) override {
    Operations.push_back(operation);
    Callbacks.push_back(std::move(resultCallback));
    return true;
  }
  // Answers the latest operation with a failure and drops the other callbacks without calling
  // them. The list is emptied before the callback runs, so an operation started by that callback
  // goes into the new list. Operations keeps its entries. At least one callback must be waiting.
  void Refuse() { std::exchange(Callbacks, {}).back()({.Success = false}); }
  std::vector<items::ItemOperationPtr> Operations;
  std::vector<ResultCallback> Callbacks;
};

// Takes no money and gives no answer by itself. The size of Callbacks tells how many payments have
// been asked for in the whole test, as answered ones aren't removed.
struct SlowPayments final : meta::IPaymentService {
  void Pay(const core::UniqueId&, const meta::IPrice&, std::function<void(meta::PaymentResult)> callback) override {
    Callbacks.push_back(std::move(callback));
  }
  // Lets any price through, so a boost is never held up by what the player can afford.
  items::ErrorCodes CanPay(const meta::IPrice&) override { return items::ErrorCodes::None; }
  std::vector<std::function<void(meta::PaymentResult)>> Callbacks;
};

// Reports whatever its public fields hold, so a test can change the generator between two reads.
// Connecting a module or adding fuel changes nothing here.
struct FullGenerator final : meta::IPowerGenerator {
  engine::Task<OperationResult> TryConnectModule(const core::UniqueId&) override { return {}; }
  FuelAmount GetFuelAmount() const override { return Fuel; }
  SocketsCount GetSocketsCount() const override { return {1, 2}; }
  bool IsPowerGeneratorBuilt() const override { return IsBuilt; }
  engine::Task<OperationResult> AddFuelToPowerGenerator(std::vector<core::UniqueId>) override { return {}; }
  ModuleConnectionStatus GetModuleConnectionStatus(const core::UniqueId&) const override { return Connection; }
  float GetBoostCoefficient(const core::UniqueId&) const override { return Boost; }
  bool IsBuilt = true;
  ModuleConnectionStatus Connection = {true, true};
  // The fraction makes rounding visible: the hub shows 38/100, where cutting it off would give 37.
  FuelAmount Fuel = {37.6f, 100};
  float Boost = 1;
};

// Recipes of the first module, for a board, an engine and a ration. Recycling a board gives items that take 10 cells.
constexpr std::string_view kRecipes = R"([
  {"Id": "00000000-0000-0000-0001-000000000001", "OrderNumber": 0, @Module, "Inputs": [@Board], "Outputs": [
    {"ItemTemplateId": @Engine, "Count": 2}, {"ItemTemplateId": @Rubbish, "Count": 2}]},
  {"Id": "00000000-0000-0000-0001-000000000002", "OrderNumber": 3, @Module, "Inputs": [@Board], "Outputs": [@Ration]},
  {"Id": "00000000-0000-0000-0001-000000000003", "OrderNumber": 1, @Module, "Inputs": [@Board], "Outputs": [@Board]}
])";

// Fills the @ markers of the template with ids from the test data. The result is valid JSON for
// the three recipes, in the order of the template.
std::string Recipes() {
  std::string text(kRecipes);
  const auto replace = [&text](const std::string& what, const std::string& with) {
    // Goes on searching behind the inserted text, so a replacement that contained its own marker
    // couldn't make the loop endless.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
      text.replace(at, what.size(), with);
  };
  const auto quoted = [](meta::TestTemplate item) { return '"' + meta::IdOf(item).ToString() + '"'; };
  // Gives a whole item entry with a count of 1, while `quoted` gives just the id for entries that
  // state their own count.
  const auto one = [&](meta::TestTemplate item) { return R"({"Count": 1, "ItemTemplateId": )" + quoted(item) + "}"; };
  // Has no braces around it because it adds fields to the recipe object that holds the marker. The
  // 60 seconds are the duration before any boost by the generator.
  replace("@Module", R"("CraftDuration": 60, "MainBuiltLeveledShelterModule": {"ShelterModuleFoundationId": ")" +
                         meta::kTestFoundation.ToString() + R"(", "MinLevel": 1})");
  replace("@Board", one(meta::Board));
  replace("@Ration", one(meta::Ration));
  replace("@Engine", quoted(meta::Engine));
  replace("@Rubbish", quoted(meta::Rubbish));
  return text;
}

class CraftHubTest : public ItemsUiTest {
 protected:
  CraftHubTest() {
    // The serializer has to be set before Load can read the text.
    recipes.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    // GoogleTest's ASSERT macros can't be used in a constructor, so a failed load is recorded here
    // but doesn't stop the setup.
    EXPECT_TRUE(recipes.Load(Recipes()));
    modules.InitializeFrom(account.Account, metaServices.Context->GetShelterDto());
    modules.SetAccountContext(accountContext);
    boostPrices.InitializeFrom(accountContext, {*design.Payments.GetAllData()[0]});
    crafts.InitializeFrom(accountContext, {});
    // Each bench takes the id of its recipe, so one id serves for both. The order of the
    // repository is kept, which is why tests can pick a bench by its index.
    for (const auto& recipe : recipes.GetAllData())
      benches.push_back({.Id = recipe->Id, .CraftRecipeDataId = recipe->Id, .StackableMultiplier = 1});
    // Tests that change `benches` later have to pass them on again, as the account context doesn't
    // follow the vector.
    accountContext->SetCraftBenches(benches);

    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(modules);
    b.Instance(crafts);
    b.Instance(generator).As<meta::IPowerGenerator>();
    b.Instance(payments).As<meta::IPaymentService>();
    b.Instance(sparseUpdates);
    b.Instance(texts);
    b.Instance(analytics.Manager);
    auto& split = Make<SplitItemController>("UI/Items/SplitItem");
    split.SetVisible(false);
    b.Instance(split);
    auto& actions = Make<ItemActionListController>("UI/Items/ItemActionList");
    b.Instance(actions);
    // The item controllers are registered before Build and injected after it, as they both serve
    // the scope and draw from it.
    own = b.Build();
    InjectScreen(*own, split.Object());
    InjectScreen(*own, actions.Object());
    InjectScreen(*own, hub.Object());
    // The hub has its context now but isn't shown. Tests can still set fuel, boost or bench states
    // that it should find when it opens.
    hub.InitializeFrom(screenContext);
  }
  // Shuts the hub down while the managers, cache and scope that it uses are still alive.
  ~CraftHubTest() override { hub.Shutdown(); }

  // Called while the members are being initialised, so it may use only the base class and
  // metaServices, which is declared above accountContext. The shelter item is put into the account
  // before the context is made.
  std::shared_ptr<meta::AccountContext> MakeAccountContext() {
    account.ShelterItem =
        items::ItemFactory::CreateOrUpdateInstance(account.Items, metaServices.Context->GetShelterDto(), true);
    return account.MakeContext(false);
  }
  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  void Open(bool isRecycler) {
    // The component turns the module into a recycler. It is added before the hub is filled, so the
    // hub finds it when it reads the module.
    if (isRecycler)
      modules.TryGetShelterModuleByFoundationId(meta::kTestFoundation)
          ->AddComponent(std::make_unique<items::RecyclerComponent>());
    hub.SetVisible(true);
    hub.UpdateWithDisplayList(std::span(&meta::kTestFoundation, 1));
    Pass(0.2);
  }
  // Clicks the button. Returns whether the player can see and press it.
  bool Press(std::string_view button) {
    // Searches the whole UI, so buttons of dialogs outside the hub are found too. Time passes only
    // after a click; a button that isn't found returns false at once.
    for (const ButtonController* each : uiManager.Object().FindAllBelow<ButtonController>()) {
      if (each->Object().Name() != button || !each->Object().IsActiveInHierarchy()) continue;
      each->Click();
      Pass(0.6);
      return true;
    }
    return false;
  }
  // The index counts the bench views in the hub, not the entries of `benches`. The two orders
  // differ: the board's bench is benches[2] but is listed first.
  void SelectBench(size_t index) {
    hub.Object().FindAllBelow<BindableCraftBenchView>()[index]->Find<ButtonController>()->Click();
    Pass();
  }
  // Leaves out hidden labels and keeps the order of the hierarchy, which gives the first and last
  // entry a meaning for the callers.
  std::vector<std::string> ShownTexts(std::string_view object) const {
    std::vector<std::string> shown;
    for (const engine::Label* label : hub.Object().FindAllBelow<engine::Label>())
      if (label->Object().Name() == object && label->Object().IsActiveInHierarchy()) shown.push_back(label->Text());
    return shown;
  }
  // Reads the first item view of each visible bench. A recipe with several products is therefore
  // known by its first one, such as the engine for the recipe that also gives rubbish.
  std::vector<core::UniqueId> ListedProducts() const {
    std::vector<core::UniqueId> products;
    for (const BindableCraftBenchView* bench : hub.Object().FindAllBelow<BindableCraftBenchView>())
      if (bench->Object().IsActiveInHierarchy())
        products.push_back(bench->Object().FindBelow<ItemView>()->ItemTemplateId());
    return products;
  }

  meta::TestDesignData& design = meta::TestDesignData::Get();
  meta::ShelterMetaSide metaServices{metaSide};
  const meta::QuestManagerUtils::QuestChecker quests{design.Quests, account.Quests};
  meta::CraftRecipeDataRepository recipes;
  SlowProcessor crafting;
  SlowPayments payments;
  FullGenerator generator;
  meta::PaymentServiceConfigurationManager boostPrices;
  // Refers to the recipes, generator, processor and prices, so those have to be declared above it.
  meta::LobbyCraftManager crafts{recipes, events, generator, crafting, boostPrices};
  meta::ShelterModulesManager modules{
      {metaServices, design.Foundations, design.Blocks, account.Items, processor, events, quests}};
  // Set during initialisation and not in the constructor body, because dataProvider and
  // screenContext below already dereference it.
  const std::shared_ptr<meta::AccountContext> accountContext = MakeAccountContext();
  std::vector<meta::CraftBenchDto> benches;
  items::ItemPresetDataRepository presets;
  UiItemsManager uiItems{design.Templates, presets};
  core::SparseUpdateManager sparseUpdates;
  battle::PriceLocalizationService texts{*battle::LocalizationConstantsAsset::Instance()};
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  battle::QuietAnalytics analytics{accountManager};
  std::unique_ptr<engine::Scope> own;
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  ItemsProviderCache cache{account.Account.GetItemsProvider(), false, account.Items};
  const ShelterScreenContext screenContext{.DataProvider = dataProvider,
                                           .AccountContext = *accountContext,
                                           .Equipment = account.Loadout,
                                           .Inventory = *account.StashItem->Container(),
                                           .ItemsCache = cache};
  CraftHub& hub = Make<CraftHub>("UI/Screens/CraftHubView");
};

}  // namespace

TEST_F(CraftHubTest, ListsBenchesInOrderWithMissingItems) {
  // OrderNumber alone doesn't explain the order checked next: the board has 1, the ration 3, and
  // the engine comes last although it has 0.
  Open(false);
  EXPECT_EQ(ListedProducts(),
            (std::vector{meta::IdOf(meta::Board), meta::IdOf(meta::Ration), meta::IdOf(meta::Engine)}));
  EXPECT_EQ(ShownTexts("Count").front(), "1/2") << "1 of the generator's 2 sockets is used";
  // The last count belongs to the ingredients: none of the one board needed is in the stash, so
  // Start is refused.
  EXPECT_EQ(ShownTexts("Count").back(), "0/1");
  ASSERT_TRUE(Press("Start"));
  EXPECT_EQ(ShownMessage(), "not-enough-items");
  engine::FindInScenes<MessageBox>()->Object().SetActive(false);

  PutInStash(meta::Board, {0, 0});
  // The board was put into the stash without the cache being told. It must be marked as outdated
  // before the event makes the hub count again, or the old number could remain.
  cache.MarkAsDirty();
  events.Publish(meta::CraftBenchesInitializedEventArgs());
  Pass();
  EXPECT_EQ(ShownTexts("Count").back(), "1/1");
}

TEST_F(CraftHubTest, KeepsTheBenchesWhenTheirModuleGetsANewLevel) {
  Open(false);
  items::IItemsContainer& built = *accountContext->Shelter().Container();
  // Holds on to the old module, whose template and level are still read after it has left the
  // container.
  const items::ItemPtr former = modules.TryGetShelterModuleByFoundationId(meta::kTestFoundation)->shared_from_this();
  built.RemoveItem(*former);
  // A new level arrives as another item of the same template. Its foundation id and level are set
  // by hand, and the foundation id is what connects it with the module it replaces.
  items::Item& next = *account.Items.Create(former->TemplateId());
  auto& component = *next.GetComponent<items::ShelterModuleComponent>();
  component.ShelterModuleFoundationId = meta::kTestFoundation;
  component.CurrentLevel = former->GetComponent<items::ShelterModuleComponent>()->CurrentLevel + 1;
  built.AddItem(next);
  // Published after the exchange, so that whoever handles the event finds the new item in the
  // shelter.
  events.Publish(meta::ShelterModuleUpgradeEventArgs(account.Account.GetId(), meta::kTestFoundation,
                                                     component.CurrentLevel, component.Status));
  Pass();
  // The account's context knows only the first of these recipes, and locks all others.
  EXPECT_EQ(ListedProducts(), std::vector{meta::IdOf(meta::Engine)});
}

TEST_F(CraftHubTest, RecyclesAsMuchAtOnceAsItsResultsMayTake) {
  // Seven boards are one more than can be recycled at once: 60 cells divided by 10 for each board
  // make 6.
  for (int i = 0; i < 7; ++i) PutInStash(meta::Board, {i, 0});
  Open(true);
  SelectBench(2);
  ASSERT_TRUE(Press("Start"));
  auto& picker = *engine::FindInScenes<MultipleItemsSelectionController>();
  // Calls the picker's handler directly, without a pointer that has to hit the cell. The sound
  // flag is an output that isn't needed here.
  const auto tap = [&picker](ItemView& cell) {
    engine::PointerEvent e;
    bool playSound = false;
    picker.OnItemClick(e, cell, false, playSound);
  };
  // Collects the cells anew on each call, because every tap may change which of them are selected.
  const auto cells = [&picker](bool isSelected) {
    std::vector<ItemView*> found;
    for (ItemView* cell : picker.Object().FindAllBelow<ItemView>())
      if (cell->Object().IsActiveInHierarchy() && cell->IsSelected() == isSelected) found.push_back(cell);
    return found;
  };
  ASSERT_EQ(cells(true).size(), 1u);
  tap(*cells(true)[0]);  // the preselected board would otherwise be replaced by other boards
  // All seven boards are unselected now and each gets a tap. One of the taps has no effect, since
  // 7 boards would need 70 cells.
  for (ItemView* cell : cells(false)) tap(*cell);
  EXPECT_EQ(cells(true).size(), 6u) << "the results of each board take 10 of the 60 cells";
  // Each line asks for the selected cells again and deselects the first of them, so 6 become 5 and
  // then 4.
  tap(*cells(true)[0]);
  tap(*cells(true)[0]);
  // Confirming brings up a question first. Nothing reaches the processor until that is answered as
  // well.
  ASSERT_TRUE(Press("Confirm"));
  EXPECT_EQ(ShownMessage(), "continue");
  EXPECT_TRUE(crafting.Operations.empty());
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Pass(0.6);
  ASSERT_EQ(crafting.Operations.size(), 1u);
  // A cast to a reference throws if the request is of another type, which would fail the test.
  const auto& start = dynamic_cast<const meta::StartCraftOperationRequest&>(*crafting.Operations[0]);
  EXPECT_EQ(start.SelectedItemIds.size(), 4u);
  // Matches the four chosen boards: the recipe takes one board, so it is started with a multiplier
  // of 4.
  EXPECT_EQ(start.StackableMultiplier, 4);
}

TEST_F(CraftHubTest, RecyclingThatGivesNothingCanBeEnded) {
  const std::string text = Recipes();
  // Cuts the text at the last "Outputs" and closes the object and the array again. Only the third
  // recipe loses its products, and the ids stay the same, so the benches made earlier still fit.
  ASSERT_TRUE(recipes.Load(text.substr(0, text.rfind(R"(, "Outputs")")) + "}]"));
  // The bench of the recipe that now has no products. Its state is passed on before Open, so the
  // hub shows it as finished from the start.
  benches[2].Status = meta::CraftBenchStatus::Done;
  accountContext->SetCraftBenches(benches);
  Open(true);
  SelectBench(0);
  // Collecting sends one operation without any message, even though there is nothing to receive.
  ASSERT_TRUE(Press("Collect"));
  EXPECT_EQ(ShownMessage(), "");
  EXPECT_EQ(crafting.Operations.size(), 1u);
}

TEST_F(CraftHubTest, ABoostIsPaidOnceAndARefusalIsTold) {
  // All benches are being crafted, so Boost is offered whichever bench the hub selects.
  for (meta::CraftBenchDto& bench : benches) bench.Status = meta::CraftBenchStatus::Crafting;
  accountContext->SetCraftBenches(benches);
  Open(false);
  ASSERT_TRUE(Press("Boost"));
  // An update arrives while the payment is still open. It refreshes the bench but must not allow a
  // second payment.
  events.Publish(meta::CraftBenchUpdatedEventArgs(benches[2].Id));
  Pass();
  // The result is ignored because the button may be hidden or without effect by now. What counts
  // is that there is still one payment.
  Press("Boost");
  ASSERT_EQ(payments.Callbacks.size(), 1u);
  // The boost operation goes to the processor only after the payment has been answered.
  payments.Callbacks[0]({});
  Pass();
  ASSERT_EQ(crafting.Operations.size(), 1u);
  EXPECT_EQ(ShownMessage(), "");
  crafting.Refuse();
  Pass();
  EXPECT_NE(ShownMessage(), "");
  engine::FindInScenes<MessageBox>()->Object().SetActive(false);
  // Once the refusal has been told, the boost can be bought again. The total of 2 includes the
  // first payment.
  Press("Boost");
  EXPECT_EQ(payments.Callbacks.size(), 2u);
}

TEST_F(CraftHubTest, ASecondPressOnStartPaysForNothing) {
  Open(false);
  const auto buttons = hub.Object().FindAllBelow<ButtonController>();
  // Finds the button itself and not just its name, because its position is needed after the hub
  // has changed.
  const auto start = std::ranges::find(buttons, "Start", [](const auto* button) { return button->Object().Name(); });
  ASSERT_NE(start, buttons.end());
  const engine::Vec3 place = (*start)->Object().GetTransform().Position();
  // The benches change as if the first press had worked, so another button may now lie where Start
  // was.
  for (meta::CraftBenchDto& bench : benches) bench.Status = meta::CraftBenchStatus::Crafting;
  accountContext->SetCraftBenches(benches);
  events.Publish(meta::CraftBenchesInitializedEventArgs());
  Pass();
  // Uses a real touch at the old place, so the UI decides what is hit. Click would go to a button
  // chosen beforehand and couldn't show this. The finger goes down and up in separate steps, as
  // with a player.
  app.Touch(0).Down(place.x, place.y + 10);
  Pass();
  app.Touch(0).Up();
  Pass(0.6);
  EXPECT_TRUE(payments.Callbacks.empty());
}

TEST_F(CraftHubTest, ShowsTheFuelThatIsLeft) {
  Open(false);
  EXPECT_EQ(ShownTexts("Amount"), std::vector<std::string>{"38/100"});
  generator.Fuel = {};
  // The change of fuel isn't announced by an event. The hub picks it up through the sparse
  // updates, which this call moves on by hand.
  sparseUpdates.ManualTick(1.5f);
  EXPECT_EQ(ShownTexts("Amount"), std::vector<std::string>{"0/0"});
  const auto& tank = *hub.Object().FindBelow<PowerGeneratorView>()->Find<ProgressBarController>();
  // An empty tank of size 0 must not be divided: 0/0 would give NaN, which doesn't equal 0.
  EXPECT_EQ(tank.GetProgress(), 0);
}

TEST_F(CraftHubTest, TellsWhyNoFuelCanBeAdded) {
  generator.Connection = {};  // the selected module doesn't have to use the generator
  Open(false);
  struct Case {
    bool isBuilt;
    float fuel;
    std::string_view message;
  };
  // The cases follow the order of the checks. Without a generator the amount of fuel doesn't
  // matter. A fuel of 99.6 out of 100 already counts as full, whereas 99 leaves room, so the
  // missing fuel in the stash becomes the reason.
  for (const Case& c :
       {Case{false, 0, "error-no-power-generator"}, Case{true, 99.6f, "tank-is-full"}, Case{true, 99, "no-fuel"}}) {
    generator.IsBuilt = c.isBuilt;
    // Replaces just the amount; the tank's size stays at 100. No tick is needed, as the hub asks
    // the generator when the button is pressed.
    generator.Fuel.Durability = c.fuel;
    ASSERT_TRUE(Press("AddFuel"));
    EXPECT_EQ(ShownMessage(), c.message);
    // Hides the box so that this message can't be taken for that of the next case.
    engine::FindInScenes<MessageBox>()->Object().SetActive(false);
  }
}

TEST_F(CraftHubTest, TellsHowLongItTakesWithTheGenerator) {
  generator.Boost = 2;
  Open(false);
  // Reads the variable and not the finished text, so the result doesn't depend on the wording. It
  // is empty if there is no such text, which fails the comparison.
  const auto duration = [this]() -> std::string {
    for (engine::LocalizedText* text : hub.Object().FindAllBelow<engine::LocalizedText>())
      if (text->Object().Name() == "Duration")
        return text->GetString().Variables().Find<engine::StringVariable>("time")->Get();
    return {};
  };
  // The boost divides the duration: 60 seconds by 2 are 30.
  EXPECT_EQ(duration(), "00:00:30");
  generator.Boost = 1;
  // Setting the field tells nobody, so the hub needs this event to work out the time again. With a
  // boost of 1 it is the full 60 seconds.
  events.Publish(core::OutOfFuelInGeneratorEventArgs());
  Pass();
  EXPECT_EQ(duration(), "00:01:00");
}

}  // namespace ui
