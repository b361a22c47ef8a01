/*
 * Checks how the objectives of a quest turn into marks on buttons, items and slots, and how a
 * required guideline holds back other actions. A test builds objectives, and Begin hands them to
 * the manager as a quest with one stage. Complete sets the progress and publishes an update. Both
 * let time pass before they return, so that the tests can read the outcome. Screens get their
 * marks when they are asked to update them, either directly by a test or from a subscription to
 * the alerts.
 */
#include "engine/ui/Canvas.h"
#include "items/ItemsUiFixture.h"
#include "items/filters/ItemValueFilters.h"
#include "items/operations/moving/AddItemOperation.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/screens/UiEvents.h"

namespace ui {

using Guideline = std::shared_ptr<const meta::AbstractQuestGuideline>;
using Objective = std::shared_ptr<meta::QuestObjective>;

class QuestGuidelineTest : public ItemsUiTest {
 protected:
  QuestGuidelineTest() {
    // Counts the messages that tell the player to follow the guideline; the tests expect one for
    // each action that was held back.
    events.Subscribe<meta::ShowGuidelineFollowMessageEventArgs>([this](const auto&) { ++messages; }, this);
  }
  static Guideline Element(int32_t id) {
    auto guideline = std::make_shared<meta::QuestUiElementGuidelineData>();
    guideline->UiElementId = id;
    return guideline;
  }
  // With isFollowRequired the guideline does more than mark an element: other buttons and item
  // moves are refused while the objective is open.
  static Objective MakeObjective(Guideline guideline, bool isFollowRequired = false) {
    auto data = std::make_shared<meta::QuestObjective::ReadonlyData>();
    data->Guidelines = {std::move(guideline)};
    data->FollowGuidelineRequired = isFollowRequired;
    auto objective = std::make_shared<meta::UiWindowInteractObjective>();
    objective->Data = std::move(data);
    return objective;
  }
  // Begins a quest with a single stage.
  void Begin(std::vector<Objective> objectives) {
    auto data = std::make_shared<meta::QuestData>();
    data->Id = core::UniqueId::New();
    // The stage below is built from Stages[0], so this entry must exist first.
    data->Stages.emplace_back().ParentStageIndex = -1;
    const core::UniqueId id = core::UniqueId::New();
    std::vector<std::unique_ptr<meta::AbstractQuestStage>> stages;
    stages.push_back(std::make_unique<meta::QuestStage>(id, data->Id, 0, data->Stages[0], meta::QuestModifiers(),
                                                        std::move(objectives)));
    guidelines.InitializeFrom({std::make_shared<meta::Quest>(id, data, std::move(stages))});
    Pass();
  }
  void Complete(const Objective& objective) {
    // The progress comes before the event, so that whoever handles the update already finds the
    // objective done.
    objective->SetProgressManually(1);
    events.Publish(meta::QuestUpdatedEventArgs(core::UniqueId::Empty));
    Pass();
  }
  // The ids of the elements that have a guideline.
  std::string Elements() const {
    // Lists the ids in rising order, so "13" would mean that both 1 and 3 have a guideline. Other
    // ids aren't looked at.
    std::string elements;
    for (const int32_t id : {1, 2, 3})
      if (guidelines.HasUiElementsGuidelines(id)) elements += std::to_string(id);
    return elements;
  }

  QuestGuidelineManager& guidelines = services->Get<QuestGuidelineManager>();
  int messages = 0;
};

TEST_F(QuestGuidelineTest, FirstOpenObjectiveGivesTheGuideline) {
  const std::vector<Objective> objectives = {MakeObjective(Element(1)), MakeObjective(Element(2)),
                                             MakeObjective(Element(3))};
  Begin(objectives);
  EXPECT_EQ(Elements(), "1");
  // The second objective is done out of order. The first is still open and keeps its guideline;
  // when it is done too, the guideline skips 2 and goes to 3.
  Complete(objectives[1]);
  EXPECT_EQ(Elements(), "1");
  EXPECT_EQ(alerts.GetAllAlerts<meta::QuestUiElementGuidelineNotificationData>().size(), 1u);
  Complete(objectives[0]);
  EXPECT_EQ(Elements(), "3");
  Complete(objectives[2]);
  EXPECT_EQ(Elements(), "");
}

TEST_F(QuestGuidelineTest, CanBeSwitchedOff) {
  // The variable is set before the quest begins. Even a required guideline then gives no mark, and
  // the check of a mission accepts 7, which no guideline names.
  configVars.Get("offline.disable_quests_guidelines")->SetValue("true");
  Begin({MakeObjective(Element(1), true)});
  EXPECT_EQ(Elements(), "");
  EXPECT_TRUE(guidelines.IsCorrectGuidelineDeployToMissionInteraction(7, true));
}

TEST_F(QuestGuidelineTest, OwnersKeepTheFirstElementUntilItsObjectiveIsDone) {
  const std::vector<Objective> objectives = {MakeObjective(Element(1), true), MakeObjective(Element(2))};
  Begin(objectives);
  // Offers an element for the owner uiManager and returns the one that the manager holds
  // afterwards. The first element offered stays: neither another one nor nullptr replaces it.
  const auto follow = [this](engine::SceneObject* element) {
    guidelines.SetActiveFollowingGuideline(guidelines.GetUiElementGuidelineNotification(), element, uiManager);
    QuestGuidelineManager::ActiveGuidelineInfo found;
    guidelines.HasAnyActiveFollowingGuideline(false, &found);
    return found.ElementObject.Get();
  };
  EXPECT_FALSE(follow(nullptr));
  EXPECT_EQ(follow(&dragAndDrop), &dragAndDrop);
  EXPECT_EQ(follow(&uiManager.Object()), &dragAndDrop);
  EXPECT_EQ(follow(nullptr), &dragAndDrop);
  // An update without progress must not drop the requirement. It ends below when the first
  // objective is done, because the guideline of the second isn't required.
  events.Publish(meta::QuestUpdatedEventArgs(core::UniqueId::Empty));
  Pass();
  EXPECT_TRUE(guidelines.IsFollowingGuidelineRequired(uiManager));
  Complete(objectives[0]);
  EXPECT_FALSE(guidelines.IsFollowingGuidelineRequired(uiManager));
}

TEST_F(QuestGuidelineTest, OnlyTheMarkedButtonCanBePressed) {
  app.Assets().AddFile("Buttons", R"({"format": 1, "objects": [{"name": "Buttons", "rect": {},
      "components": [{"type": "BaseView"}], "children": [
      {"template": "UI/IconButton", "components": [{"type": "UiElementComponent", "_id": 1}]},
      {"template": "UI/IconButton", "components": [{"type": "UiElementComponent", "_id": 2}]}]}]})");
  const auto& screen = ShowOnScreen<BaseView>("Buttons");
  const std::vector<ButtonController*> buttons = screen.Object().FindAllBelow<ButtonController>();
  std::string clicks;
  for (const ButtonController* button : buttons)
    button->OnClick().Add(button, [&, button] { clicks += button == buttons[0] ? "1" : "2"; });
  // Clicks each button once and returns the ids of those that reacted, so "12" means that none was
  // held back. The log is emptied for the next call.
  const auto press = [&] {
    for (const ButtonController* button : buttons) button->Click();
    Pass();
    return std::exchange(clicks, {});
  };
  const Objective objective = MakeObjective(Element(2), true);
  Begin({objective});
  // The quest alone holds back no button. That starts when the guidelines of this screen are
  // updated.
  EXPECT_EQ(press(), "12");

  // The result tells whether the screen has an element with a guideline: true here, false once the
  // objective is done. After that call both buttons work again.
  EXPECT_TRUE(guidelines.UpdateUiElementsGuidelines(screen, false));
  EXPECT_FALSE(buttons[0]->GetGuidelineVisible());
  EXPECT_TRUE(buttons[1]->GetGuidelineVisible());
  EXPECT_EQ(press(), "2");
  // The click on the first button was refused and led to the message.
  EXPECT_EQ(messages, 1);

  const auto& mark = *buttons[1]->Object().FindChild("Guideline")->Find<engine::CanvasGroup>();
  // Hiding the button drops its mark, and showing it again isn't enough to bring it back, so the
  // guidelines are updated once more.
  buttons[1]->Object().SetActive(false);
  buttons[1]->Object().SetActive(true);
  guidelines.UpdateUiElementsGuidelines(screen, false);
  EXPECT_TRUE(buttons[1]->GetGuidelineVisible()) << "a hidden button gets its mark back";
  // The pulse is fading at this point. If the second update started it anew, the alpha wouldn't be
  // lower after another 0.02.
  Pass(0.3);
  const float alpha = mark.Alpha();
  guidelines.UpdateUiElementsGuidelines(screen, false);
  Pass(0.02);
  EXPECT_LT(mark.Alpha(), alpha) << "a second call doesn't start the pulse anew";

  Complete(objective);
  EXPECT_FALSE(guidelines.UpdateUiElementsGuidelines(screen, false));
  EXPECT_FALSE(buttons[1]->GetGuidelineVisible());
  EXPECT_EQ(press(), "12");
}

TEST_F(QuestGuidelineTest, ItemIsMarkedBeforeItsSlot) {
  auto wanted = std::make_shared<meta::QuestItemsGuidelineData>();
  wanted->ItemsFilter =
      std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{meta::IdOf(meta::Rifle)});
  auto slotGuideline = std::make_shared<meta::QuestEquipmentSlotGuidelineData>();
  slotGuideline->EquipmentSlotType = items::EquipmentSlotType::PrimaryWeapon;
  // Joins two guidelines into steps: the item is marked until it is picked up, then the slot that
  // it should go to.
  auto tapAndTap = std::make_shared<meta::QuestTapAndTapItemInteractionGuidelineData>();
  tapAndTap->ItemGuidelineData = wanted;
  tapAndTap->DestinationGuidelineData = slotGuideline;

  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& board = PutInStash(meta::Board, {6, 0});
  ItemSelectionController& selection = ShowSelection();
  selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr,
                           {.EnableClickInteraction = true});
  auto& stash = ShowOnScreen<ItemsContainerController>("UI/Items/ItemsContainer");
  stash.InitializeFrom(*account.StashItem->Container(), selection, {});
  app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"template": "UI/Items/EquipmentPanel", "set": {
      "controller._overrideVisibleSlots": true, "controller._overrideVisibleSlotList": ["PrimaryWeapon"]}}]})");
  auto& worn = ShowOnScreen<EquipmentController>("Panel");
  worn.InitializeFrom(account.Loadout, items::ItemSlotAccess::ForOwner, selection);
  // Both screens update their marks whenever the alerts change. The active guideline of the panel
  // is cleared first, since an owner otherwise keeps its first element and the mark couldn't move
  // on. The lambda holds references to local variables, so it must be unsubscribed before the test
  // ends.
  alerts.Subscribe(
      [&] {
        stash.UpdateGuideline();
        guidelines.ClearActiveFollowingGuideline(worn);
        worn.UpdateGuidelines(worn);
      },
      this, false);
  EquipSlotView& slot = *worn.View().Slots().front();
  const auto isMarked = [](const BaseView& view) {  // the mark of the view itself, not of a view inside
    for (size_t i = 0; i < view.Object().ChildCount(); ++i)
      if (view.Object().Child(i).Name() == "Guideline") return view.Object().Child(i).IsActiveSelf();
    return false;
  };
  const auto marks = [&] {
    const ItemView* cell = stash.View().FindItemView(rifle.Id());
    // The rifle has no view in the stash once it is equipped, so the cell may be null.
    return std::string(cell && isMarked(*cell) ? "item " : "") + (isMarked(slot) ? "slot" : "");
  };
  const auto tap = [&](const items::Item& item) {
    engine::PointerEvent e;
    bool playSound = false;
    // The view is used without a check, so the item must still be in the stash.
    selection.OnItemClick(e, *stash.View().FindItemView(item.Id()), true, playSound);
    Pass();
  };

  const Objective objective = MakeObjective(tapAndTap, true);
  Begin({objective});
  EXPECT_EQ(marks(), "item ");
  items::ErrorInfo error;
  // The board isn't the item that the guideline asks for, so moving it to another cell is refused,
  // with one message.
  const auto move = std::make_shared<items::AddItemOperation>(board.Id(), account.StashItem->Id(), items::Cell(8, 0));
  EXPECT_FALSE(services->Get<IItemsInteractionManager>().Interact(move, error, {}, {}));
  Pass();
  EXPECT_EQ(messages, 1);

  tap(rifle);
  EXPECT_EQ(marks(), "slot");
  tap(rifle);
  EXPECT_EQ(marks(), "item ") << "the second tap deselects the item";
  // Dragging counts as picking the item up, like a tap: the mark goes to the slot and returns to
  // the item when the drag ends.
  events.Publish(ItemDragStartedEventArgs(rifle.shared_from_this()));
  Pass();
  EXPECT_EQ(marks(), "slot");
  events.Publish(ItemDragFinishedEventArgs(rifle.shared_from_this()));
  Pass();
  EXPECT_EQ(marks(), "item ");

  tap(rifle);
  engine::PointerEvent e;
  // The rifle is selected by the tap before, so a click on the slot equips it.
  worn.OnClickItemInSlot(e, slot);
  Pass();
  EXPECT_EQ(account.Loadout.GetItemFromSlot(items::EquipmentSlotType::PrimaryWeapon), &rifle);
  Complete(objective);
  EXPECT_EQ(marks(), "");
  // Still the one message of the board: following the guideline step by step caused no other.
  EXPECT_EQ(messages, 1);
  alerts.UnsubscribeByKey(this);
  worn.Clear();
}

}  // namespace ui
