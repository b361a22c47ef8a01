/*
 * Drives the shelter's building screens by clicking buttons and publishing events, then checks
 * what is active in the UI, what the module data holds and which callbacks ran. BuildingTest
 * creates a shelter, a modules manager and a scope from which the screens get their dependencies;
 * BuildHubTest puts an opened hub on top of that. The tests share the event bus, account and
 * modules manager with the screens, so a direct change to a module usually needs an event or a new
 * initialisation before a screen shows it. Where a screen needs time to react or fade, the test
 * calls Pass before it looks.
 */
#include "core/config/ConfigVarManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/ShelterMetaSide.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/construction/ModuleBuildHubController.h"
#include "ui/construction/ModulesListMappers.h"
#include "ui/construction/ModulesListView.h"
#include "ui/construction/ShelterModuleBuildController.h"
#include "ui/construction/ShelterModuleInListController.h"
#include "ui/construction/ShelterModuleInfoView.h"
#include "ui/construction/ShelterModulesListController.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/ToggleControllers.h"
#include "ui/framework/style/ToggleView.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/shelter/BlockInformationPanelView.h"

namespace ui {

namespace {

// Leaves the output list as it got it, so no module appears to unlock a recipe at any level.
struct NoRecipes final : meta::ICraftInfoProvider {
  void GetUnlockedCraftItems(const core::UniqueId&, int32_t, std::vector<core::UniqueId>&, int32_t) override {}
};

// Tests screens of a shelter whose first module has level 1. The second level needs 10 cartridges and a piece of
// rubbish.
class BuildingTest : public ItemsUiTest {
 protected:
  // The shelter item and the modules manager are both filled from the same DTO, so they describe
  // the same modules. The manager gets its account context last, once the shelter item is part of
  // the account.
  BuildingTest() {
    account.ShelterItem =
        items::ItemFactory::CreateOrUpdateInstance(account.Items, metaServices.Context->GetShelterDto(), true);
    accountContext = account.MakeContext(false);
    modules.InitializeFrom(account.Account, metaServices.Context->GetShelterDto());
    modules.SetAccountContext(accountContext);

    // Everything registered here is owned by the fixture or by the scene.
    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(modules);
    b.Instance(recipes).As<meta::ICraftInfoProvider>();
    b.Instance(design.Foundations).As<meta::IShelterModuleFoundationDataRepository>();
    b.Instance(design.Quests).As<meta::IQuestDataRepository>();
    auto& split = Make<SplitItemController>("UI/Items/SplitItem");
    split.SetVisible(false);
    b.Instance(split);
    auto& actions = Make<ItemActionListController>("UI/Items/ItemActionList");
    b.Instance(actions);
    own = b.Build();
    // The two controllers are offered by the scope and also take things from it. They therefore
    // have to be registered before Build and can be injected only after it.
    InjectScreen(*own, split.Object());
    InjectScreen(*own, actions.Object());
  }
  // Removes the handlers that tests subscribed with `this` as their key. Those handlers refer to
  // local variables of the test body, which are gone by the time this runs, so a test that
  // subscribes must use the same key.
  ~BuildingTest() override { events.UnsubscribeByKey(this); }

  // Instantiates a template below the base canvas and returns the first T found in it, so the
  // template has to contain one. The new object belongs to the scene and the reference doesn't own
  // it.
  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Clicks the button below `where`. Returns whether the player can see and press it.
  static bool Press(const engine::Component& where, std::string_view button) {
    // Hidden buttons of the same name are passed over. The loop ends with the first click, so it
    // doesn't matter if that click changes the objects being searched.
    for (const ButtonController* each : where.Object().FindAllBelow<ButtonController>()) {
      if (each->Object().Name() != button || !each->Object().IsActiveInHierarchy()) continue;
      each->Click();
      return true;
    }
    return false;
  }
  // True if at least one object of that name is active together with its parents. Position and
  // transparency aren't looked at, so a screen that is still fading may count as seen.
  static bool Sees(const engine::Component& where, std::string_view object) {
    for (const engine::RectTransform* each : where.Object().FindAllBelow<engine::RectTransform>())
      if (each->Object().Name() == object && each->Object().IsActiveInHierarchy()) return true;
    return false;
  }
  // Also finds modules that aren't built yet.
  items::ShelterModuleComponent& Module(size_t index = 0) {
    // The index follows the order of the design data, and index 0 is the module that the tests
    // also address as kTestFoundation. The reference is to the live component: tests change its
    // level or status through it.
    return *modules.TryGetShelterModuleComponent(design.Foundations.GetAllData()[index]->Id);
  }

  meta::TestDesignData& design = meta::TestDesignData::Get();
  meta::ShelterMetaSide metaServices{metaSide};
  const meta::QuestManagerUtils::QuestChecker quests{design.Quests, account.Quests};
  // Built from metaServices, design and quests, which must stay declared above it because members
  // are initialised in order of declaration.
  meta::ShelterModulesManager modules{
      {metaServices, design.Foundations, design.Blocks, account.Items, processor, events, quests}};
  std::shared_ptr<meta::AccountContext> accountContext;
  items::ItemPresetDataRepository presets;
  UiItemsManager uiItems{design.Templates, presets};
  NoRecipes recipes;
  // Declared last and so destroyed first, while the objects registered in it still exist.
  std::unique_ptr<engine::Scope> own;
};

// Starts each test with the hub already open. No module ids are passed to it, yet its list is
// available and modules can be selected.
class BuildHubTest : public BuildingTest {
 protected:
  BuildHubTest() {
    // The hub needs its dependencies before it gets its context, and both before it is shown and
    // filled. The wait lets it settle before the test body begins.
    InjectScreen(*own, hub.Object());
    hub.InitializeFrom(screenContext);
    hub.SetVisible(true);
    hub.UpdateWithDisplayList({});
    Pass(0.5);
  }
  // Runs before the members and the base fixture are destroyed, so the hub can still reach the
  // context, cache and scope while it shuts down.
  ~BuildHubTest() override { hub.Shutdown(); }
  // Selects through the hub's method and not through a click in the list. The hub may refuse, as
  // it does when a quest wants another module, so the caller has to check which page is shown.
  void Select(const core::UniqueId& foundationId) {
    hub.SetModuleSelected(foundationId);
    Pass(0.5);
  }

  // accountContext can be dereferenced here because the body of the base constructor, which sets
  // it, has finished before the members of this class are initialised.
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  ItemsProviderCache cache{account.Account.GetItemsProvider(), false, account.Items};
  // Holds the last value the hub passed to SetTabBarCloseButtonVisible: false on a module's page,
  // true again once the list is back.
  bool isCloseButtonVisible = true;
  const ShelterScreenContext screenContext{.DataProvider = dataProvider,
                                           .AccountContext = *accountContext,
                                           .Equipment = account.Loadout,
                                           .Inventory = *account.StashItem->Container(),
                                           .ItemsCache = cache,
                                           .SetTabBarCloseButtonVisible = [this](bool v) { isCloseButtonVisible = v; }};
  ModuleBuildHubController& hub = Make<ModuleBuildHubController>("UI/Screens/ModuleBuildHubView");
};

}  // namespace

TEST_F(BuildHubTest, SendsItemsBuildsAndReturnsToTheList) {
  const items::Item& cartridges = PutInStash(meta::Cartridges, {0, 0}, 12);
  PutInStash(meta::Rubbish, {1, 0});
  ASSERT_TRUE(Sees(hub, "List"));
  Select(meta::kTestFoundation);
  ASSERT_TRUE(Sees(hub, "Takes"));
  EXPECT_FALSE(isCloseButtonVisible);
  // The stash already holds enough for level 2, but the module counts only what has been sent to
  // it, so this first press is refused.
  Press(hub, "Build");
  Pass();
  EXPECT_EQ(ShownMessage(), "not-enough-items");
  // Switches the box off directly, without pressing any of its buttons.
  engine::FindInScenes<MessageBox>()->Object().SetActive(false);

  // The buttons are recognised by their parent's name, which Press can't do. Each match is clicked
  // whether it is active or not.
  for (const ButtonController* button : hub.Object().FindAllBelow<ButtonController>())
    if (button->Object().Parent()->Name() == "Send") button->Click();
  Pass();
  // Looks through the whole UI and not just the hub for the button that confirms the chosen items.
  ASSERT_TRUE(Press(uiManager, "Confirm"));
  Pass(0.5);
  // Requirements are indexed from 0 and levels from 1, so entry 1 holds what level 2 needs.
  EXPECT_TRUE(Module().HasEnoughStored(design.Foundations.GetAllData()[0]->BuildPerLevelRequirements[1].RequiredItems));
  EXPECT_FALSE(Sees(hub, "MultipleItemsSelection"));
  EXPECT_FALSE(Sees(hub, "Send")) << "all items have been sent";
  EXPECT_TRUE(account.Items.Find(cartridges.Id())) << "two of the 12 cartridges are left";

  // The same button as before, but now the module has its items and the build begins.
  Press(hub, "Build");
  Pass(0.5);
  EXPECT_EQ(Module().Status, items::ShelterModuleStatus::Building);
  EXPECT_TRUE(Sees(hub, "BuildTime"));
  EXPECT_FALSE(Sees(hub, "Build"));
  EXPECT_FALSE(Sees(hub, "Send")) << "the module needs no more items while it is built";

  events.Publish(meta::ShelterModuleUpgradeEventArgs({}, core::UniqueId::New(), 2, items::ShelterModuleStatus::Ready));
  Pass(0.5);
  EXPECT_FALSE(Sees(hub, "List")) << "a new level of another module doesn't close the page";
  // The event says Ready, but the test doesn't touch the module's own status, which became
  // Building above. That is why the list still has a build time to show.
  events.Publish(meta::ShelterModuleUpgradeEventArgs({}, meta::kTestFoundation, 2, items::ShelterModuleStatus::Ready));
  Pass(0.5);
  EXPECT_TRUE(Sees(hub, "List"));
  EXPECT_TRUE(Sees(hub, "BuildTime")) << "the list counts down to the new level";
  EXPECT_TRUE(isCloseButtonVisible);
}

TEST_F(BuildHubTest, LevelsOpenOneAfterTheOther) {
  // The fixture starts at level 1. With level 0, level 2 has an unbuilt level before it.
  Module().CurrentLevel = 0;
  // Finds the entry by the end of its first localized text, which serves as the title. The search
  // is repeated on each call, so no entry from before an update of the list is kept. As it returns
  // a reference, a missing entry has to throw.
  const auto level2 = [this]() -> const ModuleLevelView& {
    for (const ModuleLevelView* entry : hub.Object().FindAllBelow<ModuleLevelView>()) {
      const std::string title = entry->Object().FindBelow<engine::LocalizedText>()->GetString().Text();
      if (title.ends_with("2")) return *entry;
    }
    throw engine::Error("The list has no second level");
  };
  const auto tapLevel2 = [&] { level2().Find<ButtonController>()->Click(); };
  PutInStash(meta::Cartridges, {0, 0}, 12);
  PutInStash(meta::Rubbish, {1, 0});
  // The level was changed directly on the component, so the hub has to be told by an event.
  events.Publish(meta::ShelterModuleUpgradeEventArgs({}, meta::kTestFoundation, 0, items::ShelterModuleStatus::Ready));
  Pass();
  EXPECT_FALSE(Sees(level2(), "Ready")) << "the items for level 2 are there, but level 1 isn't built";
  tapLevel2();
  Pass(0.5);
  EXPECT_EQ(ShownMessage(), "previous-level");
  const auto* box = engine::FindInScenes<MessageBox>();
  const engine::LocalizedString& message = box->Object().FindBelow<engine::LocalizedText>()->GetString();
  // The message names the level to build first: tapping level 2 with nothing built gives 1.
  EXPECT_EQ(message.Variables().Find<engine::IntVariable>("module-level")->Get(), 1);
  EXPECT_TRUE(Sees(hub, "List"));

  // Lifts the limit on looking at a page, but not the one on building: the page opens, yet offers
  // nothing to send. The message box is still open here, which doesn't matter because Click acts
  // on the button itself.
  configVars.Get("ui.build_hub.disable_module_view_restrictions")->SetValue("true");
  tapLevel2();
  Pass(0.5);
  EXPECT_TRUE(Sees(hub, "Takes"));
  EXPECT_FALSE(Sees(hub, "Send")) << "a level that can't be built yet takes no items";
}

TEST_F(BuildHubTest, ClosingMayLeadElsewhereAndOpeningLeadsToTheList) {
  int closings = 0;
  Select(meta::kTestFoundation);
  // The callback replaces the usual way back. The press is counted once and the module's page
  // stays, where the hub would otherwise return to its list.
  hub.OverrideCloseCallback([&] { ++closings; });
  ASSERT_TRUE(Press(hub, "Close"));
  Pass(0.5);
  EXPECT_EQ(closings, 1);
  EXPECT_TRUE(Sees(hub, "Takes"));

  bool isClosed = false;
  // The callback runs at the end of the fade and not within the call, so code that depends on a
  // closed screen belongs in it.
  hub.SetVisible(false, [&] { isClosed = true; });
  EXPECT_FALSE(isClosed) << "the screen is still fading out";
  Pass(0.5);
  EXPECT_TRUE(isClosed);
  EXPECT_FALSE(hub.IsVisible());
  // The module's page was open when the hub was hidden. Showing the hub again starts from the list
  // and doesn't restore that page.
  hub.SetVisible(true);
  Pass(0.5);
  EXPECT_TRUE(Sees(hub, "List"));
  EXPECT_FALSE(Sees(hub, "Takes"));
}

TEST_F(BuildHubTest, AQuestMayWantAnotherModuleChosen) {
  meta::QuestShelterModuleGuidelineData guideline;
  guideline.ShelterModuleFoundationId = design.Foundations.GetAllData()[1]->Id;
  guideline.ModuleLevel = 1;
  // While this alert is active, the hub accepts only the module that the guideline names. Any
  // other choice leaves the list open and publishes a reminder.
  alerts.ActivateAlert(guideline.CreateNotificationData({.IsFollowGuidelineRequired = true}));
  int reminders = 0;
  events.Subscribe<meta::ShowGuidelineFollowMessageEventArgs>([&](const auto&) { ++reminders; }, this);
  Pass();
  // Refused: the guideline wants the second module, so the count goes to 1 and no page opens.
  Select(meta::kTestFoundation);
  EXPECT_EQ(reminders, 1);
  EXPECT_TRUE(Sees(hub, "List"));
  // The wanted module opens its page without another reminder, so the count stays at 1.
  Select(guideline.ShelterModuleFoundationId);
  EXPECT_EQ(reminders, 1);
  EXPECT_TRUE(Sees(hub, "Takes"));
}

TEST(ModulesBuildList, NoLevelComesBeforeThoseBelowIt) {
  // Makes a module with one requirement entry for each account level given. The first entry
  // belongs to module level 1.
  const auto module = [](std::vector<int32_t> accountLevels) {
    auto data = std::make_shared<meta::ShelterModuleFoundationData>();
    data->Id = core::UniqueId::New();
    for (const int32_t level : accountLevels) data->BuildPerLevelRequirements.emplace_back().MinAccountLevel = level;
    return data;
  };
  // Level 3 asks for account level 6, but level 2 before it asks for 8. Level 3 therefore goes
  // into group 8 as well: the demands 1, 8, 6 are treated as 1, 8, 8.
  const auto first = module({1, 8, 6});
  // The demand of 0 ends up in group 1, together with the first level of the other module.
  const auto second = module({0, 5, 8});
  ModulesLevelsListViewData list;
  ListModulesByAccountLevel({first, second}, list.LevelsList);

  using Entries = std::vector<meta::ModuleLeveledId>;
  std::vector<std::pair<int32_t, Entries>> groups;
  for (const auto& [level, view] : list.LevelsList.GetAll())
    groups.emplace_back(level, view->Modules.Map().GetAllIds());
  // Groups go up by account level. Within a group the modules keep the order in which they were
  // passed, each with its levels going up.
  const std::vector<std::pair<int32_t, Entries>> expected = {{1, {{first->Id, 1}, {second->Id, 1}}},
                                                             {5, {{second->Id, 2}}},
                                                             {8, {{first->Id, 2}, {first->Id, 3}, {second->Id, 3}}}};
  EXPECT_EQ(groups, expected);
}

TEST_F(BuildingTest, RequirementListShowsItsProgress) {
  auto& list = Make<UnlockRequirementController>("UI/Building/Requirements");
  InjectScreen(*own, list.Object());
  // The list's callback reads this by reference, so a new value counts from the next call of
  // `show`. The same goes for `sending`, which `show` also captures by reference.
  int32_t sent = 2;
  UnlockRequirementController::Sending sending{
      .ItemDataProvider = [this](const core::UniqueId& id) { return uiItems.GetTemplateAsItem(id); },
      .ItemsChecker = [](const items::ItemAsResource&) { return true; },
      .ItemsCountChecker = [&](const core::UniqueId&) { return sent; },
      .CanSendResources = true};
  // Writes each active row as one word: "done" or "open", followed by "+send" if its button can be
  // pressed or "+wait" if it is shown but disabled. Inactive rows are skipped, because the same
  // list is filled again with fewer requirements.
  const auto rows = [&list] {
    std::string text;
    for (const ModuleRequirementController* row : list.Object().FindAllBelow<ModuleRequirementController>()) {
      if (!row->Object().IsActiveInHierarchy()) continue;
      text += row->Object().FindBelow<ToggleView>()->IsOn() ? "done" : "open";
      if (Sees(*row, "Send")) text += row->Object().FindBelow<ButtonController>()->IsInteractable() ? "+send" : "+wait";
      text += " ";
    }
    return text;
  };
  const auto show = [&](const items::UnlockRequirement& requirement) {
    list.InitializeFrom(requirement, modules.GetUnlockRequirementChecker(), sending);
    return rows();
  };
  const core::UniqueId unknown = core::UniqueId::New();
  const core::UniqueId quest = design.Quests.GetAllData()[0]->Id;
  const std::vector<items::ItemAsResource> threeChips = {{meta::IdOf(meta::Chip), 3}};
  // Three requirements go in and two rows come out, so a requirement doesn't always get a row of
  // its own.
  EXPECT_EQ(show({.CompletedQuestIds = {{quest}},
                  .BuiltLeveledShelterModules = {{{meta::kTestFoundation, 1}, {unknown, 1}}}}),
            "done open ");
  EXPECT_EQ(show({.MinAccountLevel = 99, .Items = threeChips}), "open open+send ");
  // The count has to match exactly. Of three chips, 2 sent left the row open above, 3 closes it
  // and 4 opens it again.
  sent = 3;
  EXPECT_EQ(show({.Items = threeChips}), "done ");
  sent = 4;
  EXPECT_EQ(show({.Items = threeChips}), "open+send ") << "too many items don't count as enough";
  // Takes the button away but leaves the row open, since the requirement itself is still not met.
  sending.CanSendResources = false;
  EXPECT_EQ(show({.Items = threeChips}), "open ");
  // An empty list of items differs from no list: it still gets a row, and that row counts as met.
  EXPECT_EQ(show({.Items = std::vector<items::ItemAsResource>()}), "done ");
}

TEST_F(BuildingTest, ThePlainListKeepsOneModuleSelected) {
  auto& list = Make<ShelterModulesListController>("UI/Building/ModuleRows");
  InjectScreen(*own, list.Object());
  const core::UniqueId& built = meta::kTestFoundation;
  const core::UniqueId& unbuilt = design.Foundations.GetAllData()[1]->Id;
  bool isAllowed = true;
  std::vector<bool> switched;
  // The result of OnModuleSelected is a veto: false keeps the former selection. The power callback
  // here just records what was asked for and doesn't change the switch.
  list.InitializeFrom({.OnModuleSelected = [&](const core::UniqueId&, const core::UniqueId&) { return isAllowed; },
                       .OnPowerSwitchCallback = [&](const core::UniqueId&, bool value) { switched.push_back(value); },
                       .ShowPowerSwitcher = true});
  list.SetVisible(true);
  // The built module comes last, after an unknown and an unbuilt one, so simply taking the first
  // entry would fail the check below.
  list.UpdateWithDisplayList({core::UniqueId::New(), unbuilt, built}, true);
  EXPECT_EQ(list.SelectedModuleFoundationId(), built) << "the first built module is selected";
  isAllowed = false;
  list.SelectModule(unbuilt);
  EXPECT_EQ(list.SelectedModuleFoundationId(), built);
  // The selected module is missing from this display list but stays selected, as the flag is false
  // and the callback still refuses.
  list.UpdateWithDisplayList({unbuilt}, false);
  EXPECT_EQ(list.SelectedModuleFoundationId(), built);
  isAllowed = true;
  // With the flag set and the callback agreeing, the selection moves to the one module listed,
  // even though it isn't built.
  list.UpdateWithDisplayList({unbuilt}, true);
  EXPECT_EQ(list.SelectedModuleFoundationId(), unbuilt);

  // The last display list left the built module out. Its row is needed below, where the search
  // result is used without a check.
  list.ShowAllModules();
  const auto rows = list.Object().FindAllBelow<ShelterModuleInListController>();
  const auto row = std::ranges::find_if(rows, [&](const auto* each) { return each->ModuleFoundationId() == built; });
  auto& power = *(*row)->Object().FindBelow<ToggleController>();
  ASSERT_TRUE(power.IsVisible());
  // The switch was off, so the callback gets true as the wanted value.
  power.Find<ButtonController>()->Click();
  EXPECT_EQ(switched, std::vector{true});
  EXPECT_FALSE(power.IsOn()) << "only the list's owner may change the switch";
  // The fixture doesn't know this list, so the test shuts it down itself. The list's callbacks
  // refer to local variables that end with the test.
  list.Shutdown();
}

TEST_F(BuildingTest, TheUpgradeButtonTellsTheScreensOrItsOwner) {
  auto& widget = Make<UpgradeButtonWidgetController>("UI/Building/UpgradeButton");
  InjectScreen(*own, widget.Object());
  std::vector<core::UniqueId> asked;
  events.Subscribe<UpgradeButtonClickedEventArgs>(
      [&](const UpgradeButtonClickedEventArgs& click) { asked.push_back(click.ModuleFoundationId); }, this);
  // Without a callback of its own, the widget announces a click as an event that carries this id.
  widget.SetModuleFoundationId(meta::kTestFoundation);
  ASSERT_TRUE(Press(widget, "Button"));
  Pass();
  EXPECT_EQ(asked, std::vector{meta::kTestFoundation});
  int calls = 0;
  // Takes the place of the event: the next press raises `calls`, while `asked` keeps its single
  // entry.
  widget.SetOnClickCallback([&] { ++calls; });
  Press(widget, "Button");
  Pass();
  EXPECT_EQ(asked.size(), 1u);
  EXPECT_EQ(calls, 1);

  // A time ahead swaps the text for a countdown, and a time that has passed swaps it back. Both
  // happen within the call, so no Pass is needed before the checks.
  widget.SetWillBeReadyAtUtc(core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(90));
  EXPECT_TRUE(Sees(widget, "BuildTime"));
  EXPECT_FALSE(Sees(widget, "Text"));
  widget.SetWillBeReadyAtUtc(core::DateTimeUtils::UtcNow() - engine::Duration::FromSeconds(1));
  EXPECT_FALSE(Sees(widget, "BuildTime"));
  EXPECT_TRUE(Sees(widget, "Text"));
}

TEST_F(BuildingTest, BlockPanelDescribesItsModules) {
  auto& panel = Make<BlockInformationPanelView>("UI/Shelter/BlockPanel");
  panel.InjectFrom(*own);
  int selected = 0;
  panel.SetSelectModuleCallback([&] { ++selected; });
  const auto& foundations = design.Foundations.GetAllData();

  panel.InitializeFrom(meta::kTestFoundation);
  Pass();
  EXPECT_EQ(panel.Object().FindAllBelow<ShelterModuleInfoView>().size(), 1u);
  EXPECT_TRUE(Sees(panel, "Built"));
  // Status and time are written directly, with no event, so the panel has to be initialised again
  // to read them.
  Module().Status = items::ShelterModuleStatus::Building;
  Module().WillBeReadyAtUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(90);
  panel.InitializeFrom(meta::kTestFoundation);
  Pass();
  EXPECT_FALSE(Sees(panel, "Built"));
  EXPECT_TRUE(Sees(panel, "BuildTime"));
  panel.InitializeFrom(foundations[2]->Id);
  EXPECT_TRUE(Sees(panel, "BuildTime")) << "a module without a block doesn't change the panel";

  panel.InitializeFrom(foundations[1]->Id);
  Pass();
  EXPECT_FALSE(Sees(panel, "Modules")) << "a module that isn't built has no list";
  EXPECT_FALSE(Sees(panel, "Select"));
  // Clicks whatever is still active, without relying on a name. The count of 1 shows that exactly
  // one of these clicks reaches the select callback.
  for (const ButtonController* button : panel.Object().FindAllBelow<ButtonController>())
    if (button->Object().IsActiveInHierarchy()) button->Click();
  EXPECT_EQ(selected, 1);
}

}  // namespace ui
