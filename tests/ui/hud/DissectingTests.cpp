/*
 * Drives the screen for cutting up a body from a tap on a slot, through a message box and its
 * answer, to the operation that follows. The operation processor is a counting stub in a child
 * scope, so the test decides whether a cut is allowed and sees how many were started. The same
 * screen is tapped three times: without a tool, with a tool but a refusal, and with a tool and
 * consent. The last tap alone may start an operation and close the screen.
 */
#include "engine/ui/Label.h"
#include "items/components/DissectableComponent.h"
#include "items/equipment/Equipment.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/controllers/MessageBox.h"
#include "ui/hud/CharacterDissectingController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using items::EquipmentSlotType;

namespace {

// Begins operations if allowed, and remembers them.
struct Surgeon final : items::IItemsOperationProcessor {
  bool IsBattleSession() const override { return true; }
  void Update(float) override {}
  // The callback is dropped, so the closing that the test expects at the end can't depend on it.
  bool Execute(const items::ItemOperationPtr&, ResultCallback, const core::ConnectionIdPtr&) override {
    ++count;
    return true;
  }
  bool CanExecute(items::AbstractItemOperation& operation, const core::ConnectionIdPtr&) override {
    // A refusal is told twice: as false, and as an error code written into the caller's operation.
    if (!hasTool) operation.ErrorCode = items::ErrorCodes::NoAngleGrinderDisk;
    return hasTool;
  }
  void ReceiveOperation(const items::ItemOperationPtr&, const core::ConnectionIdPtr&) override {}
  bool HasContinuousOperationInProgress(int32_t, int32_t) const override { return false; }
  void Cancel(int32_t, const core::ConnectionIdPtr&) override {}
  void Abort(const core::ConnectionIdPtr&) override {}
  const engine::TypeInfo* GetOperationType(int32_t) const override { return nullptr; }

  bool hasTool = true;
  int count = 0;
};

// Both slots are dissectable, so what differs between index 0 and index 1 in the test comes from
// the items, not from the slots.
items::EquipmentSettingsData Body() {
  items::EquipmentSettingsData settings;
  for (const EquipmentSlotType slotType : {EquipmentSlotType::BodyPartLeftArm, EquipmentSlotType::BodyPartRightArm})
    settings.ItemSlots.emplace_back(static_cast<int32_t>(slotType));
  settings.DissectableItemSlots = {EquipmentSlotType::BodyPartLeftArm, EquipmentSlotType::BodyPartRightArm};
  return settings;
}

}  // namespace

TEST_F(ItemsUiTest, PartsOfABodyAreCutOffAfterAQuestion) {
  Surgeon surgeon;
  engine::ScopeBuilder b(services.get());
  // The stub is declared before the scope that refers to it, so it outlives the scope.
  b.Instance(surgeon).As<items::IItemsOperationProcessor>();
  b.Instance(Show<SplitItemController>("UI/Items/SplitItem"));
  b.Instance(Show<ItemActionListController>("UI/Items/ItemActionList"));
  const std::unique_ptr<engine::Scope> raid = b.Build();
  InjectScreen(*raid, raid->Get<ItemActionListController>().Object());
  auto& screen = Show<CharacterDissectingController>("UI/Screens/BodyDissectingView");
  InjectScreen(*raid, screen.Object());

  const items::EquipmentSettingsData settings = Body();
  items::Equipment body(core::UniqueId::New(), settings);
  const items::ItemPtr arm = account.Items.Create(meta::IdOf(meta::Torso));
  arm->AddComponent(std::make_unique<items::DissectableComponent>(
      items::DissectableComponentData{.MaxDissectsCount = 1, .MaxSegmentsCount = 3}));
  // Same template as the arm but without a DissectableComponent, which is why its slot must show
  // no cost.
  const items::ItemPtr prosthesis = account.Items.Create(meta::IdOf(meta::Torso));
  ASSERT_TRUE(body.EquipItem(*arm, 0) && body.EquipItem(*prosthesis, 1));
  bool isClosed = false;
  screen.InitializeFrom(body, [&] { isClosed = true; });
  screen.SetVisible(true);
  Pass();

  const auto& slots = *screen.Object().FindBelow<EquipmentController>();
  // A disabled label reads as an empty string.
  const auto cost = [&](int32_t slotIndex) {
    const auto* label = slots.GetSlotView(slotIndex)->Object().FindChild("Cost")->Find<engine::Label>();
    return label->IsEnabled() ? label->Text() : std::string();
  };
  // The 3 is MaxSegmentsCount. The > in front keeps a number such as 13 from passing.
  EXPECT_TRUE(cost(0).ends_with(">3")) << cost(0);
  EXPECT_EQ(cost(1), "");

  const auto tap = [&] {
    engine::PointerEvent e;
    slots.GetSlotView(0)->ItemView().OnPointer(engine::Pointer::Click, e);
    Pass();
  };
  const auto answer = [&](bool isAgreed) {
    const auto& box = *engine::FindInScenes<MessageBox>();
    (isAgreed ? box.ConfirmButton() : box.CancelButton()).Click();
    Pass(1);
  };
  surgeon.hasTool = false;
  tap();
  // Some other box answers a tap without the tool. It is confirmed too, and the count checked
  // further down proves that this started nothing.
  EXPECT_NE(ShownMessage(), "dissect-question");
  answer(true);
  surgeon.hasTool = true;
  tap();
  EXPECT_EQ(ShownMessage(), "dissect-question");
  answer(false);
  EXPECT_EQ(surgeon.count, 0);
  EXPECT_FALSE(isClosed);
  tap();
  ASSERT_EQ(ShownMessage(), "dissect-question");
  answer(true);
  EXPECT_EQ(surgeon.count, 1);
  EXPECT_TRUE(isClosed);
  // Comes while body and isClosed still exist, since the screen was given both by reference.
  screen.Shutdown();
}

}  // namespace ui
