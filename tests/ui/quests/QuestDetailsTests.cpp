/*
 * Checks the panel that shows one quest with its objectives, rewards and buttons. The fixture
 * connects the panel to callbacks that record what was taken or handed over instead of changing
 * the account, and to a price that a test can replace. A test usually sets a quest together with a
 * state, presses a button by name, steps the app and then compares the recorded values or the
 * shown message. The state is passed separately from the quest and decides what is displayed.
 */
#include "QuestUiFixture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "items/data/RewardData.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/ToggleView.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/quests/QuestFullController.h"
#include "ui/quests/QuestObjectiveController.h"

namespace ui {

using meta::QuestState;

struct QuestDetailsTest : QuestUiTest {
  QuestDetailsTest() { Initialize(false); }
  // Runs once from the constructor for play at home. A test that needs a raid calls it again,
  // which replaces the earlier setup.
  void Initialize(bool isInSession) {
    details.InitializeFrom(
        &account.ItemsProvider,
        [this](const core::UniqueId&, int32_t stage, int32_t objective) -> engine::Task<> {
          taken.emplace_back(stage, objective);
          return Done();
        },
        [this](const core::UniqueId&, int32_t, int32_t, const std::vector<core::UniqueId>& items) -> engine::Task<> {
          given = items;
          return Done();
        },
        [this] { return price; }, isInSession);
  }
  std::vector<QuestObjectiveController*> Rows() const {
    // The search is limited to active rows, so rows of hidden objectives are not counted.
    return details.Object().FindAllBelow<QuestObjectiveController>(engine::Search::Active);
  }
  // The progress in the row's text, as "3/5".
  static std::string Progress(const QuestObjectiveController& row) {
    // Reads the variables behind the text and not the text itself, so the check does not depend on
    // the wording. Both variables must exist, as the results are used without a test for null.
    const engine::VariableList& values = row.Object().FindBelow<engine::LocalizedText>()->GetString().Variables();
    const auto value = [&](std::string_view name) {
      return std::to_string(values.Find<engine::LongVariable>(name)->Get());
    };
    return value("progress") + "/" + value("target-progress");
  }

  // Created as a member, so the panel exists by the time the constructor body initializes it.
  QuestFullController& details = ShowWithQuests<QuestFullController>("UI/Quests/QuestDetails");
  std::optional<QuestFullController::RefreshPrice> price;
  std::vector<std::pair<int32_t, int32_t>> taken;
  std::vector<core::UniqueId> given;
};

TEST_F(QuestDetailsTest, ObjectivesTellHowFarTheyAre) {
  const auto objective = HandOver(meta::Board, 5);
  auto data = *objective->Data;
  data.SpriteAtlasName = "UI/Widgets";
  data.SpriteName = "Panel";  // has a square picture
  objective->Data = std::make_shared<meta::QuestObjective::ReadonlyData>(data);
  const auto hidden = HandOver(meta::Chip, 1);
  // The local is overwritten with the second objective's own data, so the picture set above does
  // not carry over to it.
  data = *hidden->Data;
  data.HideInObjectives = true;
  hidden->Data = std::make_shared<meta::QuestObjective::ReadonlyData>(data);
  const meta::QuestPtr quest = Run(AddQuest({objective, hidden}));
  quest->GetObjective(0, 0)->SetProgressManually(3);

  details.SetQuest(quest, QuestState::InProgress);
  // The quest has two objectives, but the one with HideInObjectives gets no row.
  ASSERT_EQ(Rows().size(), 1);
  // The reference is used again after the next SetQuest, so the test relies on the row being kept
  // for the same quest.
  const QuestObjectiveController& row = *Rows().front();
  EXPECT_EQ(Progress(row), "3/5");
  const engine::SceneObject& picture = *row.Object().FindChild("Icon");
  EXPECT_TRUE(picture.IsActiveSelf());
  // The layout needs a step before the preferred sizes can be compared. A square picture must get
  // equal width and height.
  Pass();
  const auto& size = *picture.Find<engine::LayoutElement>();
  EXPECT_EQ(size.Preferred(engine::Axis::X), size.Preferred(engine::Axis::Y));
  EXPECT_FALSE(row.Object().FindBelow<ToggleView>()->IsOn());

  details.SetQuest(quest, QuestState::ReadyToGiveReward);
  // The quest itself still stands at 3. The row shows 5/5 because of the state that was passed,
  // and the toggle takes the place of the picture.
  EXPECT_EQ(Progress(row), "5/5");
  EXPECT_FALSE(picture.IsActiveSelf());
  EXPECT_TRUE(row.Object().FindBelow<ToggleView>()->IsOn());
}

TEST_F(QuestDetailsTest, HandsOverAvailableItems) {
  const auto quest = Run(AddQuest({HandOver(meta::Ration, 12)}));
  // The stash holds nothing that fits yet, so the button works but leads to a message instead of a
  // dialog.
  details.SetQuest(quest, QuestState::InProgress);
  EXPECT_TRUE(Press("HandIn"));
  Pass();
  EXPECT_EQ(ShownMessage(), "nothing-to-hand-in");

  const core::UniqueId first = PutInStash(meta::Ration, {0, 0}, 10).Id();
  const core::UniqueId second = PutInStash(meta::Ration, {1, 0}, 10).Id();
  // Twelve rations are needed and the stacks hold ten each, so the first two cover it (10 + 2).
  // This third stack and the board must stay out of the selection.
  PutInStash(meta::Ration, {2, 0}, 10);
  PutInStash(meta::Board, {3, 0});
  details.SetQuest(quest, QuestState::InProgress);
  EXPECT_TRUE(Press("HandIn"));
  Pass();
  const auto& dialog = *uiManager.Object().FindBelow<MultipleItemsSelectionController>();
  EXPECT_TRUE(dialog.IsVisible());
  // The quest panel has a "Confirm" button too, and Press would take the first usable one it
  // finds, so the search is limited to the dialog.
  for (const ButtonController* button : dialog.Object().FindAllBelow<ButtonController>())
    if (button->Object().Name() == "Confirm") button->Click();
  Pass();
  EXPECT_EQ(given, (std::vector{first, second}));
  EXPECT_FALSE(dialog.IsVisible());
}

TEST_F(QuestDetailsTest, RaidsOnlyShowQuests) {
  Initialize(true);
  const auto take = std::make_shared<meta::TakeItemsObjective>();
  // A fitting item is in the stash, so the refusal below comes from the raid and not from a lack
  // of items.
  PutInStash(meta::Board, {0, 0});
  const meta::QuestPtr quest = Run(AddQuest({HandOver(meta::Board, 1), take}));
  details.SetQuest(quest, QuestState::InProgress);
  for (const char* button : {"HandIn", "Take"}) {
    EXPECT_TRUE(Press(button));
    Pass();
    EXPECT_EQ(ShownMessage(), "only-at-home") << button;
    Press("Confirm");
    Pass(1);
  }
  EXPECT_TRUE(taken.empty());
}

TEST_F(QuestDetailsTest, TakenRewardsAreOfferedNoMore) {
  const meta::QuestPtr quest = Run(AddQuest({HandOver(meta::Board, 1)}));
  // Completed stands between two states that offer the button, so the test also covers that the
  // button comes back. Only the first entry spells out its type, from which the others are
  // deduced.
  for (const auto& [state, isOffered] : {std::pair(QuestState::ReadyToGiveReward, true),
                                         {QuestState::Completed, false},
                                         {QuestState::Available, true}}) {
    details.SetQuest(quest, state);
    Pass();
    EXPECT_EQ(Press("Confirm"), isOffered) << static_cast<int>(state);
  }
}

TEST_F(QuestDetailsTest, DailyMissionsCanBeChangedForAPrice) {
  const meta::QuestPtr quest = Run(AddQuest({HandOver(meta::Board, 1)}, 1));
  int32_t paidIndex = -1;
  details.SetRefreshClickCallback([&](int32_t priceIndex) -> engine::Task<> {
    paidIndex = priceIndex;
    return Done();
  });
  // Sets the price before the quest, since the panel asks for it through the callback, and returns
  // whether the button could be pressed.
  const auto refresh = [&](std::optional<QuestFullController::RefreshPrice> offered) {
    price = std::move(offered);
    details.SetQuest(quest, QuestState::InProgress);
    const bool isPressed = Press("RefreshButton");
    Pass();
    return isPressed;
  };
  const auto free = std::make_shared<meta::ForFree>();
  EXPECT_FALSE(refresh({}));
  EXPECT_FALSE(refresh({{.Price = free, .Index = 1, .CanPay = false}}));
  // The callback must receive the Index of the offered price. The earlier offer had 1 and could
  // not be paid, so 2 shows that just this press got through.
  EXPECT_TRUE(refresh({{.Price = free, .Index = 2, .CanPay = true}}));
  EXPECT_EQ(paidIndex, 2);
  // The payable price is still in place, so it is the kind of quest alone that keeps the button
  // away.
  details.SetQuest(Run(AddQuest({HandOver(meta::Board, 1)})), QuestState::InProgress);
  EXPECT_FALSE(Press("RefreshButton"));
}

TEST_F(QuestDetailsTest, RewardIconsReleaseTheirItems) {
  // Counts the items that exist for icons at the moment: one up when an item is added, one down
  // when it is removed.
  int made = 0;
  const auto adding = uiItems.Manager().ItemAdded().Subscribe([&](const items::Item&) { ++made; });
  const auto removal = uiItems.Manager().ItemRemoved().Subscribe([&](const items::Item&) { --made; });
  const auto items = std::make_shared<items::ItemsRewardData>();
  items->ItemRewards = {{.Count = 1, .ItemTemplateId = meta::IdOf(meta::Board)},
                        {.Count = 1, .ItemTemplateId = meta::IdOf(meta::Chip)}};
  const auto data = AddQuest();
  details.SetQuest(data, QuestState::Available, meta::QuestReward{.Rewards = {items}});
  EXPECT_EQ(made, 2);
  // The quest stays the same and only the reward is gone, so a count of 0 means that both items
  // were released and not just hidden.
  details.SetQuest(data, QuestState::Available, {});
  EXPECT_EQ(made, 0);
}

}  // namespace ui
