/*
 * Checks parts of the character screen one at a time: the header of a container, the account
 * balance, the progress of repairs and the dressed figure. Each test shows one controller, feeds
 * it items, schedules or events, and reads back labels, bars or scene objects. Published events
 * take effect in a later frame, so a test has to call Pass between publishing and reading.
 */
#include <sstream>

#include "ItemsUiFixture.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/events/GameEvents.h"
#include "engine/bridge/Register.h"
#include "engine/ui/Label.h"
#include "items/components/CharacterComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "meta/payments/IWallet.h"
#include "ui/framework/ProgressBars.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/information/ItemHeaderController.h"
#include "ui/items/screens/information/RepairProgressController.h"

namespace ui {

struct CharacterScreenTest : ItemsUiTest {
  // A disabled label counts as empty text, so tests can compare what the player sees. The object
  // and its label have to exist.
  static std::string TextIn(const AbstractController& controller, std::string_view object) {
    const auto* label = controller.Object().FindChild(object)->Find<engine::Label>();
    return label->IsEnabled() ? label->Text() : std::string();
  }
};

TEST_F(CharacterScreenTest, HeaderTellsHowManyCellsAreTaken) {
  items::Item& backpack = PutInStash(meta::Backpack, {0, 0});  // has 4 x 4 cells
  items::Item& board = Put(meta::Board, backpack, {0, 0});     // takes 1 x 3 cells
  items::Item& engine = Put(meta::Engine, backpack, {2, 2});   // takes 2 x 2 cells
  auto& header = ShowOnScreen<ItemHeaderController>("UI/Items/ItemHeader");
  // Returns what follows the last space. Without a space, rfind gives npos, and npos + 1 wraps to
  // 0, so the whole text is returned and an empty text stays empty.
  const auto shownCells = [&] {
    const std::string text = TextIn(header, "Space");  // begins with an icon
    return text.substr(text.rfind(' ') + 1);
  };

  header.InitializeFrom(&backpack);
  // 1 x 3 and 2 x 2 cells make 7 of the 4 x 4 = 16.
  EXPECT_EQ(shownCells(), "7/16");

  backpack.Container()->RemoveItem(engine);
  // This event names the stash, so the header keeps its old text although the engine is gone. The
  // update comes with the backpack's own id.
  events.Publish(items::ContainerChangedEventArgs(account.StashItem->Id()));
  Pass();
  EXPECT_EQ(shownCells(), "7/16");
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(shownCells(), "3/16");

  // A stock of 0 means sold out. The board is still in the container, but its three cells no
  // longer count.
  board.AddComponent(std::make_unique<items::CommodityComponent>(items::PriceDto(), 0));
  items::ItemChangedEventArgs changed;
  changed.ItemId = board.Id();
  events.Publish(changed);
  Pass();
  EXPECT_EQ(shownCells(), "0/16") << "a merchant has sold the board";

  backpack.Container()->SetInspected(false);
  // No event tells of the change above, so the header has to be initialized again to read it.
  header.InitializeFrom(&backpack);
  EXPECT_EQ(shownCells(), "");  // the contents are unknown before a search
}

TEST_F(CharacterScreenTest, HeaderCallsABodyWithoutAChipABody) {
  items::EquipmentSettingsData settings;
  settings.ItemSlots.emplace_back(static_cast<int32_t>(items::EquipmentSlotType::Backpack));
  items::Equipment worn(core::UniqueId::New(), settings);
  const items::ItemPtr body = items::EquipmentUtils::CreateEquipmentItem(worn);
  auto& header = ShowOnScreen<ItemHeaderController>("UI/Items/ItemHeader");
  header.InitializeFrom(body.get());
  EXPECT_EQ(TextIn(header, "Name"), "Body of a stranger");
}

TEST_F(CharacterScreenTest, BalanceIsWrittenOnceAFrame) {
  // Returns the number of reads so far as the balance, so the label shows how often the controller
  // has asked.
  struct Wallet final : meta::IWallet {
    core::UniqueId Id() const override { return id; }
    std::string GetCurrenciesAsString() const override { return std::to_string(++count); }
    bool CanDecreaseCurrencies(const items::PriceDto&) const override { return true; }
    core::UniqueId id;
    mutable int count = 0;
  } wallet;
  // The wallet counts the stash with this id. The backpack lies in that stash, so a change in it
  // concerns the wallet.
  wallet.id = account.StashItem->Id();
  engine::ScopeBuilder b(services.get());
  b.Instance(wallet).As<meta::IWallet>();
  // Declared after the wallet it refers to, so it is destroyed first.
  const std::unique_ptr<engine::Scope> shelter = b.Build();
  const items::Item& backpack = PutInStash(meta::Backpack, {0, 0});
  auto& balance = Show<AccountBalanceController>("UI/Items/AccountBalance");
  InjectScreen(*shelter, balance.Object());
  balance.InitializeFrom();
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "1");

  // Both events ask for a new text in the same frame, but there is one read: the count goes from 1
  // to 2, not to 3.
  events.Publish(core::AccountBalanceChangedEventArgs());
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "2");

  wallet.id = core::UniqueId::New();  // the wallet now counts another stash
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "2");
}

TEST_F(CharacterScreenTest, RepairsAreShownStepByStep) {
  auto& repair = ShowOnScreen<RepairProgressController>("UI/Items/RepairProgress");
  // Writes an entry such as "50% of 0.5 " for each visible bar. The second number is the bar's
  // flexible width, its share of the row.
  const auto segments = [&repair] {
    std::ostringstream text;
    for (const auto* bar : repair.Object().FindAllBelow<FillProgressBarView>()) {
      const float width = bar->Find<engine::LayoutElement>()->Flexible(engine::Axis::X);
      if (bar->IsVisible()) text << bar->GetProgress() << "% of " << width << ' ';
    }
    return text.str();
  };
  // Both parts take 10 s, as 1 x 10 and 2 x 5, so each bar gets half of the width.
  const items::RepairTask schedule[] = {{.BodyPartId = 1, .RepeatCount = 1, .Duration = 10},
                                        {.BodyPartId = 3, .RepeatCount = 2, .Duration = 5}};
  repair.SetRepairSchedule(schedule, -1);
  // After 15 s the first part's 10 s are full, and 5 of the second part's 10 s are done.
  repair.SetProgress(15);
  EXPECT_EQ(segments(), "100% of 0.5 50% of 0.5 ");
  // Shows body part 3 alone, where -1 showed them all. It keeps its share of 0.5, and the progress
  // begins again at 0.
  repair.SetRepairSchedule(schedule, 3);
  EXPECT_EQ(segments(), "0% of 0.5 ");
  repair.SetVisible(false);
  EXPECT_TRUE(repair.IsEmpty());
  // This overload takes just a duration: one bar of 8 s over the full width, so 2 s are 25%.
  repair.SetRepairSchedule(8);
  repair.SetProgress(2);
  EXPECT_EQ(segments(), "25% of 1 ");
}

TEST_F(CharacterScreenTest, CharactersAreSeenOnceTheyAreDressed) {
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  // Gives the same character for any id. The rows have to be filled before the first call, since
  // rows[0] isn't checked.
  struct Templates final : items::IItemTemplatesRepository {
    const Rows& GetAllData() const override { return rows; }
    Rows GetDataByIds(std::span<const core::UniqueId>) const override { return rows; }
    const items::Item& GetData(const core::UniqueId&) const override { return *rows[0]; }
    const items::Item* TryGetData(const core::UniqueId&) const override { return rows[0].get(); }
    Rows rows;
  } templates;
  const auto makeTemplate = [](const char* visualName) {
    items::BaseComponentData base;
    base.VisualName = visualName;
    return items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base)));
  };
  const items::ItemPtr character = makeTemplate("Characters/Humanoid");
  character->AddComponent(std::make_unique<items::CharacterComponent>(items::CharacterComponentData()));
  templates.rows = {character};
  // The packs below are made with a raw pointer to this template, so it has to outlive both pieces
  // of equipment. Its place above them ensures that.
  const items::ItemPtr packTemplate = makeTemplate("Characters/Clothes/Backpack");
  items::EquipmentSettingsData settings;
  settings.ItemSlots.emplace_back(static_cast<int32_t>(items::EquipmentSlotType::Backpack));
  items::Equipment mine(core::UniqueId::New(), settings), yours(core::UniqueId::New(), settings);
  for (items::Equipment* equipment : {&mine, &yours})
    ASSERT_TRUE(equipment->EquipItem(*std::make_shared<items::Item>(core::UniqueId::New(), packTemplate.get()), 0));

  engine::ScopeBuilder b(services.get());
  b.Instance(templates).As<items::IItemTemplatesRepository>();
  const std::unique_ptr<engine::Scope> shelter = b.Build();
  auto& preview = Show<CharacterVisualController>("UI/Items/CharacterPreview");
  InjectScreen(*shelter, preview.Object());
  // Loading takes several frames, so this looks up to 20 times. A figure on layer 0 doesn't count
  // as seen yet. The first frame on another layer decides: if the pack is missing then, the answer
  // is false, as the player would have seen an undressed figure.
  const auto isSeenWithPack = [&] {
    for (int i = 0; i < 20; ++i) {
      Pass(0.02);
      const auto* outfit = preview.Object().FindBelow<battle::EquipmentVisualController>();
      if (!outfit || outfit->Object().Layer() == 0) continue;
      const engine::SceneObject* pack = outfit->GetAttachedVisualFromSlot(items::EquipmentSlotType::Backpack);
      return pack && pack->IsActiveInHierarchy();
    }
    return false;
  };
  preview.InitializeFrom(&mine, character->Id(), false);
  EXPECT_TRUE(isSeenWithPack());
  preview.InitializeFrom(&yours, character->Id(), false);
  EXPECT_TRUE(isSeenWithPack()) << "the figure is already loaded";
  // Slot 0 is the backpack's, the only one. The preview isn't called here and has to follow the
  // equipment by itself.
  yours.RemoveItemFromSlot(0);
  EXPECT_FALSE(isSeenWithPack());
  // The preview was given pointers to mine and yours, so it is shut down while both still exist.
  preview.Shutdown();
}

}  // namespace ui
