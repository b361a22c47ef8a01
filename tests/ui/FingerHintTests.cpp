/*
 * Checks the hint manager by letting simulated time pass and reading where its fingers stand. A
 * test puts anchors on the screen, builds hints that name them, hands the hints to Begin as
 * objectives of one quest, and then alternates Pass with checks of IsShown and Place. The places
 * differ in their x coordinate, so one number tells which anchor, and so which hint, a finger is
 * at.
 */
#include "battle/client/loading/SceneManager.h"
#include "items/ItemsUiFixture.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/MessageBox.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/screens/UiEvents.h"

namespace ui {

class FingerHintTest : public ItemsUiTest {
 protected:
  using Hint = meta::FingerHintConfiguration;
  static constexpr int kTap = 1, kDrag = 2;

  FingerHintTest() {
    // Anchor 11 stands at x = -300 and anchor 12 at x = 300; many expected values of Place rest on
    // these numbers.
    app.Assets().AddFile("Places", R"({"format": 1, "objects": [{"name": "Places", "rect": {},
        "components": [{"type": "BaseView"}], "children": [
        {"name": "One", "rect": {"position": [-300, 0]}, "components": [{"type": "FingerHintAnchorComponent", "_anchorId": 11}]},
        {"name": "Two", "rect": {"position": [300, 0]}, "components": [{"type": "FingerHintAnchorComponent", "_anchorId": 12}]}
        ]}]})");
    places = &ShowOnScreen<BaseView>("Places").Object();
  }

  // `places` are anchor ids in the order in which the finger visits them.
  static std::shared_ptr<Hint> MakeHint(int appearance, std::vector<int> places) {
    auto hint = std::make_shared<Hint>();
    hint->Appearance = appearance;
    for (const int place : places) {
      auto anchor = std::make_shared<meta::FingerHintIdAnchor>();
      anchor->AnchorId = place;
      // The size before the insertion is the anchor's rank: {12, 11} gives 12 the order 0 and 11
      // the order 1, while the list itself ends up as 11, 12.
      anchor->AnchorOrder = static_cast<int32_t>(hint->Anchors.size());
      hint->Anchors.insert(hint->Anchors.begin(), std::move(anchor));  // the data's order doesn't matter
    }
    return hint;
  }
  // Begins a quest with a single stage, and an objective for each hint.
  void Begin(const std::vector<std::shared_ptr<Hint>>& hints) {
    // Call it once per test: `objectives` is only appended to, so a second quest would also get
    // the objectives of the first.
    auto data = std::make_shared<meta::QuestData>();
    data->Stages.emplace_back().ParentStageIndex = -1;
    for (const auto& hint : hints) {
      auto objectiveData = std::make_shared<meta::QuestObjective::ReadonlyData>();
      objectiveData->FingerHints = {hint};
      objectives.push_back(std::make_shared<meta::UiWindowInteractObjective>());
      objectives.back()->Data = std::move(objectiveData);
    }
    std::vector<std::unique_ptr<meta::AbstractQuestStage>> stages;
    stages.push_back(std::make_unique<meta::QuestStage>(core::UniqueId::Empty, core::UniqueId::Empty, 0,
                                                        data->Stages[0], meta::QuestModifiers(), objectives));
    manager.InitializeFrom({std::make_shared<meta::Quest>(core::UniqueId::Empty, data, std::move(stages))},
                           account.ItemsProvider);
  }
  // Hides the base fixture's Pass and counts in tenths of a second, so Pass(15) is 1.5 seconds.
  // The manager ticks once per step, before the time moves on.
  void Pass(int tenths = 2) {
    for (int i = 0; i < tenths; ++i) {
      manager.Tick();
      ItemsUiTest::Pass(0.1);
    }
  }
  bool IsShown(const char* finger) const { return canvas.Object().FindChild(finger)->IsActiveSelf(); }
  float Place(const char* finger) const { return canvas.Object().FindChild(finger)->GetTransform().LocalPosition().x; }

  battle::SceneManager scenes;
  FingerHintManager manager{uiManager, scenes, events, services->Get<items::IItemsManager>()};
  FingerHintCanvasController& canvas = *uiManager.Object().FindBelow<FingerHintCanvasController>();
  engine::SceneObject* places = nullptr;
  std::vector<std::shared_ptr<meta::QuestObjective>> objectives;
};

TEST_F(FingerHintTest, DragHintNeedsBothOfItsPlaces) {
  const auto hint = MakeHint(kDrag, {12, 11});
  hint->LoopSettings.FirstTimeDelayDuration = 1;
  engine::SceneObject& target = *places->FindChild("One");
  target.SetActive(false);
  Begin({hint});
  // Longer than the delay of 1 second, so the finger is missing because of the inactive place and
  // not because of the delay.
  Pass(15);
  EXPECT_FALSE(IsShown("Drag"));
  target.SetActive(true);
  // The delay starts only when both places are there: hidden after 0.5 seconds, shown after 1.5.
  Pass(5);
  EXPECT_FALSE(IsShown("Drag"));
  Pass(10);
  EXPECT_TRUE(IsShown("Drag"));
  EXPECT_NEAR(Place("Drag"), 300, 1);
  // The finger starts at 12, the first in the order, and has reached 11 after another 3.3 seconds.
  Pass(33);
  EXPECT_NEAR(Place("Drag"), -300, 1);

  // True only if the finger is gone after 0.2 seconds and back 1.5 seconds after the cause has
  // ended, which leaves room for the delay of 1 second. The state is read before end() runs.
  const auto isHiddenBy = [&](const auto& begin, const auto& end) {
    begin();
    Pass();
    const bool isHidden = !IsShown("Drag");
    end();
    Pass(15);
    return isHidden && IsShown("Drag");
  };
  EXPECT_TRUE(isHiddenBy([&] { events.Publish(GamePreferencesViewVisibleChangedEventArgs(true)); },
                         [&] { events.Publish(GamePreferencesViewVisibleChangedEventArgs(false)); }));
  MessageBox* box = nullptr;
  EXPECT_TRUE(
      isHiddenBy([&] { box = &uiManager.ShowMessageBox(engine::LocalizedString(), {}, false, {}, false, 0, 0); },
                 [&] { box->SetVisible(false); }));
  // Begin gave the quest the empty id, so the event names that quest.
  objectives[0]->SetProgressManually(1);
  events.Publish(meta::QuestUpdatedEventArgs(core::UniqueId::Empty));
  Pass();
  EXPECT_FALSE(IsShown("Drag"));
}

TEST_F(FingerHintTest, FollowsTheWeaponAndItsSlot) {
  const auto show = [&](const items::Item& item, float x) -> engine::Transform& {
    auto& cell = ShowOnScreen<ItemView>("UI/Items/ItemView");
    cell.InitializeFrom(&item, true, true);
    cell.SetVisible(true);
    cell.GetTransform().SetLocalPosition({x, 0, 0});
    return cell.GetTransform();
  };
  // The ration at 100 and the backpack slot at -100 are decoys: a finger there would mean that the
  // filter or the slot type was ignored.
  show(PutInStash(meta::Ration, {0, 4}), 100);
  engine::Transform& rifle = show(PutInStash(meta::Rifle, {0, 0}), 200);
  engine::Transform* target = nullptr;
  // The primary weapon comes last, so `target` ends up as its slot, at -200.
  for (const auto type : {items::EquipmentSlotType::Backpack, items::EquipmentSlotType::PrimaryWeapon}) {
    auto& slot = ShowOnScreen<EquipSlotView>("UI/Items/EquipSlot");
    slot.SlotIndex = account.Loadout.GetSlotTypeIndex(type);
    slot.GetTransform().SetLocalPosition({type == items::EquipmentSlotType::Backpack ? -100.0f : -200.0f, 0, 0});
    target = &slot.GetTransform();
  }

  const auto hint = MakeHint(kDrag, {});
  const auto weapon = std::make_shared<meta::FingerHintItemAnchor>();
  weapon->AnchorId = 1;
  weapon->Filter =
      std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{meta::IdOf(meta::Rifle)});
  const auto itsSlot = std::make_shared<meta::FingerHintEquipmentSlotAnchor>();
  itsSlot->AnchorId = 2;
  // The weapon keeps the default order, and 1 puts the slot after it.
  itsSlot->AnchorOrder = 1;
  itsSlot->SlotType = items::EquipmentSlotType::PrimaryWeapon;
  hint->Anchors = {weapon, itsSlot};
  Begin({hint});
  Pass(5);
  EXPECT_NEAR(Place("Drag"), 200, 1);
  rifle.SetLocalPosition({300, 0, 0});  // the player scrolls
  Pass(2);
  EXPECT_NEAR(Place("Drag"), 300, 1);
  // Moved before the finger has arrived: it has to end at -400, not at -200 where the slot was
  // when the hint began.
  target->SetLocalPosition({-400, 0, 0});
  Pass(31);
  EXPECT_NEAR(Place("Drag"), -400, 1);
  target->SetLocalPosition({-500, 0, 0});
  Pass(2);
  EXPECT_NEAR(Place("Drag"), -500, 1);
}

TEST_F(FingerHintTest, OnlyHintsThatAllowItAppearTogether) {
  const auto tap = MakeHint(kTap, {11}), drag = MakeHint(kDrag, {11, 12}), alone = MakeHint(kTap, {12});
  tap->DisplaySettings.ShowMultiFingerHint = drag->DisplaySettings.ShowMultiFingerHint = true;
  // This hint doesn't allow company. Its repeat delay of 3 must have no effect, since it runs only
  // once.
  alone->LoopSettings = {.Loop = meta::FingerHintLoopType::Once, .RepeatDelayDuration = 3};
  Begin({tap, drag, alone});
  Pass(5);
  // 300 is the place of `alone`; `tap` would put the same finger at -300.
  EXPECT_NEAR(Place("Tap"), 300, 1);
  EXPECT_FALSE(IsShown("Drag"));
  // While a hint is shown, changes of the screen don't bring up the other hints.
  places->FindChild("One")->SetActive(false);
  places->FindChild("One")->SetActive(true);
  Pass(5);
  EXPECT_NEAR(Place("Tap"), 300, 1);
  // A hint that runs once never returns.
  Pass(30);
  manager.UpdateFingerHint();
  Pass(5);
  EXPECT_TRUE(IsShown("Drag"));
  EXPECT_NEAR(Place("Tap"), -300, 1);
}

}  // namespace ui
