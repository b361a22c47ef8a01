/*
 * Tests the repair screens: kits that are dropped on a body, repair for money, the marks and
 * frames of body parts, the comparison of attributes, and the question before unfinished work is
 * left. The fixture equips a torso and changes it on the client and the meta side alike, so that
 * both agree on its health. A test prepares the account, opens a screen or panel and acts on it.
 * Where the result needs time or an answer from the player, Pass lets time go on and the message
 * box is confirmed before the check.
 */
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/ShelterComponents.h"
#include "tests/ui/items/ShelterScreenFixture.h"
#include "ui/controllers/MessageBox.h"
#include "ui/repair/BodyPartHealthView.h"
#include "ui/repair/CharacterAttributesController.h"
#include "ui/repair/CharacterStatusAndItemsController.h"
#include "ui/repair/CharacterStatusController.h"
#include "ui/repair/ItemTuningController.h"

namespace ui {

struct RepairTest : ShelterItemsTest {
  // Changes the item on client and meta side.
  template <class F>
  void ForBoth(const items::Item& item, F change) {
    // Each side is searched by the item's id, as it may hold an object of its own. The item has to
    // be known to both, because the result of Find is dereferenced at once.
    for (meta::TestAccount* side : {&account, &metaSide}) change(*side->Items.Find(item.Id()));
  }
  void Hurt(float health) {
    ForBoth(torso, [&](items::Item& part) {
      // Starts from the default state for 100 and then sets the health, so Hurt(40) leaves 40 of
      // 100, whatever the torso had before.
      items::BodyPartState state = items::BodyPartState::CreateDefault(100);
      state.SetHealth(health, 100);
      part.GetComponent<items::BodyPartComponent>()->Set(state);
    });
    // Setting the component directly is not enough for a screen that is already open: the event
    // tells of the change, and Pass gives listeners the time to react.
    events.Publish(core::AccountHealthChangedEventArgs());
    Pass();
  }
  // Puts a kit into the stash that only restores health.
  items::Item& PutKitInStash() {
    items::Item& kit = PutInStash(meta::RepairKit, {0, 0});
    ForBoth(kit, [](items::Item& item) {
      // The component is made inside the callback, so each side owns one. Its single entry is for
      // damaged parts: an effect of 50 for one charge.
      item.AddComponent(std::make_unique<items::RepairKitComponent>(
          items::RepairKitComponentData{{{.RepairStatus = items::BodyPartStatus::Damaged,
                                          .RepairEffect = 50,
                                          .ChargesCost = 1,
                                          .DurationMultiplier = 1}}}));
    });
    return kit;
  }
  float Health() const { return torso.GetComponent<items::BodyPartComponent>()->BodyPartState().Health; }

  // Initialized before the body of each test runs, so a screen that a test opens already finds the
  // torso equipped.
  items::Item& torso = Equip(meta::Torso, items::EquipmentSlotType::BodyPartTorso);
};

TEST_F(RepairTest, KitsRepairTheBodyTheyAreDroppedOn) {
  // The kit has to be in the stash before the screen opens, and it is the one that the first
  // ItemView below "Kits" is expected to show.
  items::Item& kit = PutKitInStash();
  auto& screen = Open<CharacterStatusAndItemsController>("UI/Screens/RepairView");
  auto& body = *screen.Object().FindBelow<CharacterStatusController>();
  const auto* kitView = screen.Object().FindChild("Panels")->FindChild("Kits")->FindBelow<ItemView>();
  const auto isDim = [&] { return kitView->Object().FindChild("Dim")->IsActiveSelf(); };
  const auto drop = [&] {
    engine::PointerEvent e;
    e.position = {548, 704};  // on the part with the number of the test's torso
    body.OnDropItem(e, kit);
    Pass();
  };
  EXPECT_TRUE(isDim()) << "a healthy body needs no kit";
  drop();
  EXPECT_NE(ShownMessage(), "");
  // The message about the useless drop is still open; it is closed here so that the next steps act
  // on the screen itself.
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Pass(1);

  Hurt(40);
  EXPECT_TRUE(screen.HasNotification());
  EXPECT_FALSE(isDim());
  drop();
  EXPECT_GT(Health(), 40);
  EXPECT_TRUE(isDim()) << "a kit in use is dimmed";
  // Taken while the first repair still runs. The second drop must leave this number alone, which
  // shows that it spent nothing.
  const float durability = kit.GetComponent<items::DurabilityComponent>()->Durability();
  drop();
  EXPECT_EQ(kit.GetComponent<items::DurabilityComponent>()->Durability(), durability)
      << "only a single repair runs at a time";
  // Gives the running repair time to end. Otherwise the kit would still be dimmed for being in
  // use, and the last check would say nothing about the new wound.
  Pass(3);
  Hurt(30);
  EXPECT_FALSE(isDim()) << "after a new wound the kit can be used again";
}

TEST_F(RepairTest, MarksStandInPlaceOfTheNumbersOfJammedAndLeakingParts) {
  using enum items::BodyPartStatus;
  auto& screen = Open<CharacterStatusAndItemsController>("UI/Screens/RepairView");
  auto* part = screen.Object().FindBelow<BodyPartHealthView>();
  // Joins the names of the active marks, each with a space behind it, and then adds "with numbers"
  // if the health label is enabled. A leaking part therefore gives "Leaking " with the space at
  // its end, and a disabled one "Disabled with numbers".
  const auto shown = [&] {
    std::string text;
    for (const char* mark : {"Leaking", "Jammed", "Disabled"})
      if (part->Object().FindChild(mark)->IsActiveSelf()) text += std::string(mark) + " ";
    return text + (part->Object().FindChild("Health")->Find<engine::Label>()->IsEnabled() ? "with numbers" : "");
  };
  // All statuses go through the same view, so each step also checks that the mark of the step
  // before has gone out again.
  for (const auto& [status, text] : {std::pair(Normal, "with numbers"),
                                     {Leaking, "Leaking "},
                                     {Jammed, "Jammed "},
                                     {Disabled, "Disabled with numbers"},
                                     {Damaged, "with numbers"}}) {
    part->SetStatus(status);
    EXPECT_EQ(shown(), text);
  }
  // Fractions are cut off, not rounded: 100.9 would round to 101, yet the label has to say 100 for
  // both values.
  part->SetMaxHealth(100.9f);
  part->SetHealth(100.4f);
  EXPECT_EQ(part->Object().FindChild("Health")->Find<engine::Label>()->Text(), "100/100");
}

TEST_F(RepairTest, KitsLightUpThePartsThatTheyCanHelp) {
  items::Item& kit = PutKitInStash();
  auto& screen = Open<CharacterStatusAndItemsController>("UI/Screens/RepairView");
  auto& part = *screen.Object().FindBelow<BodyPartHealthView>();
  const auto* frame = part.Object().FindChild("Highlight")->Find<engine::Image>();
  part.SetMaxHealth(100);
  // Both flags stay set in both rounds, so only the health can make the difference between the two
  // colors.
  part.SetStatus(items::BodyPartStatus::Damaged | items::BodyPartStatus::Disabled);
  std::vector<engine::Color> colors;
  // The colors are kept in this order: colors[0] belongs to a health of 40, colors[1] to a health
  // of 0.
  for (const float health : {40.0f, 0.0f}) {
    part.SetHealth(health);
    part.UpdateOutlineHighlighters(kit);
    colors.push_back(frame->GetColor());
  }
  EXPECT_GT(colors[0].g, 0.5f);
  EXPECT_EQ(colors[1].g, 0) << "a part without health can't be repaired, so its frame is red";
}

TEST_F(RepairTest, MoneyMendsTheWholeBody) {
  PutInStash(meta::Coins, {0, 0}, 10);
  Hurt(40);
  // The four times span one minute that starts now, and both sides get the same values. The screen
  // has to show its "AutoRepair" object for them.
  const engine::UtcTime now = core::DateTimeUtils::UtcNow(), end = now + engine::Duration::FromSeconds(60);
  account.AutoRepairData = metaSide.AutoRepairData = {now, now, end, end};
  auto& screen = Open<CharacterStatusAndItemsController>("UI/Screens/RepairView");
  const engine::SceneObject& body = *screen.Object().FindChild("Panels")->FindChild("Body");
  EXPECT_TRUE(body.FindChild("AutoRepair")->IsActiveSelf());
  // The press only brings up the question. Health stays at 40 even after a second, and goes to 100
  // once the box is confirmed.
  ASSERT_TRUE(Press(screen, "RepairAll"));
  Pass(1);
  EXPECT_EQ(Health(), 40) << "the player has to confirm first";
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Pass(1);
  EXPECT_EQ(Health(), 100);
  Pass(5);
  EXPECT_FALSE(Press(screen, "RepairAll")) << "a healthy body can't be repaired";
}

TEST_F(RepairTest, AttributesAreComparedWithTheFormerBody) {
  // A small screen made for this test: the controller puts its rows below its own object and takes
  // them from a pool of the real attribute template.
  app.Assets().AddFile("Attributes",
                       R"({"format": 1, "objects": [{"name": "Rows", "id": "rows", "rect": {}, "components": [
      {"type": "CharacterAttributesController", "_attributesRoot": {"ref": "rows"},
       "_attributesPool": {"_template": {"asset": "UI/Items/ItemAttribute"}},
       "_healthValue": {"table": "Repair", "key": "health-value"}}]}]})");
  auto& panel = ShowOnScreen<CharacterAttributesController>("Attributes");
  // Looks the row up anew at each call, because a refresh may replace it. The sign comes before
  // the value, so a better body reads like "▲" followed by a text that ends with the number.
  const auto text = [&] {
    const engine::SceneObject& row = *panel.Object().FindChild("ItemAttribute");
    return row.FindChild("Sign")->Find<engine::Label>()->Text() + row.FindChild("Value")->Find<engine::Label>()->Text();
  };
  panel.InitializeFrom(account.Loadout, account.Items.FindTemplate(account.Account.GetCharacterTemplateId()));
  Pass();
  EXPECT_TRUE(text().ends_with("100"));
  EXPECT_EQ(text().find("▲"), std::string::npos);

  // A rubbish item becomes a better torso by getting a body part with 130 health. Compared with
  // the former 100 this is a gain, so the arrow has to appear.
  const items::ItemPtr better = account.Items.Create(meta::IdOf(meta::Rubbish));
  better->AddComponent(std::make_unique<items::BodyPartComponent>(items::BodyPartComponentData{.MaxHealth = 130}));
  // The old torso leaves the loadout first, which frees the slot for the new one.
  account.Loadout.RemoveItem(torso);
  account.Loadout.EquipItem(*better, account.Loadout.GetSlotTypeIndex(items::EquipmentSlotType::BodyPartTorso));
  Pass();
  EXPECT_NE(text().find("▲"), std::string::npos);
  EXPECT_TRUE(text().ends_with("130"));
  panel.Shutdown();
}

TEST_F(RepairTest, LeavingUnfinishedWorkAsksFirst) {
  const core::UniqueId moduleId = account.Build(meta::Storeroom).Id();
  items::Item& module = *account.Items.Find(moduleId);
  module.AddComponent(std::make_unique<items::WeaponsWorkbenchComponent>());
  module.Container()->SetInspected(true);
  auto& screen = Open<ItemTuningController>("UI/Screens/TuningView");
  int left = 0;
  // With an empty workbench there is nothing to ask: the callback has run by the time SetVisible
  // returns, without any Pass.
  screen.SetVisible(false, [&] { ++left; });
  EXPECT_EQ(left, 1);

  // An item in the workbench is what counts as unfinished work. Now hiding waits for the answer:
  // left stays at 1 and the screen stays visible until the box is confirmed.
  const items::ItemPtr rifle = account.Items.Create(meta::IdOf(meta::Rifle));
  module.Container()->AddItem(*rifle);
  screen.SetVisible(true);
  screen.SetVisible(false, [&] { ++left; });
  Pass();
  EXPECT_EQ(left, 1);
  EXPECT_TRUE(screen.IsVisible());
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Pass(1);
  EXPECT_EQ(left, 2);
  EXPECT_FALSE(screen.IsVisible());

  screen.SetVisible(true);
  // "Return" clears the workbench, so the rifle has to end up in the stash again.
  ASSERT_TRUE(Press(screen, "Return"));
  EXPECT_EQ(rifle->Parent(), account.StashItem.get());
}

}  // namespace ui
