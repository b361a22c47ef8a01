#include <sstream>

#include "ItemsUiFixture.h"
#include "core/events/GameEvents.h"
#include "engine/ui/Label.h"
#include "items/events/ItemEvents.h"
#include "meta/payments/IWallet.h"
#include "ui/framework/ProgressBars.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/information/ItemHeaderController.h"
#include "ui/items/screens/information/RepairProgressController.h"

namespace ui {

struct CharacterScreenTest : ItemsUiTest {
  static std::string TextIn(const AbstractController& controller, std::string_view object) {
    const auto* label = controller.Object().FindChild(object)->Find<engine::Label>();
    return label->IsEnabled() ? label->Text() : std::string();
  }
};

TEST_F(CharacterScreenTest, HeaderTellsHowManyCellsAreTaken) {
  items::Item& backpack = PutInStash(meta::Backpack, {0, 0});  // 4 x 4
  Put(meta::Board, backpack, {0, 0});                          // 1 x 3
  items::Item& engine = Put(meta::Engine, backpack, {2, 2});   // 2 x 2
  auto& header = ShowOnScreen<ItemHeaderController>("UI/Items/ItemHeader");

  header.InitializeFrom(&backpack);
  EXPECT_EQ(TextIn(header, "Space"), "7/16");

  backpack.Container()->RemoveItem(engine);
  events.Publish(items::ContainerChangedEventArgs(account.StashItem->Id()));
  Pass();
  EXPECT_EQ(TextIn(header, "Space"), "7/16");
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(TextIn(header, "Space"), "3/16");

  backpack.Container()->SetInspected(false);
  header.InitializeFrom(&backpack);
  EXPECT_EQ(TextIn(header, "Space"), "");  // nobody knows yet
}

TEST_F(CharacterScreenTest, BalanceIsWrittenOnceAFrame) {
  struct Wallet final : meta::IWallet {
    core::UniqueId Id() const override { return id; }
    std::string GetCurrenciesAsString() const override { return std::to_string(++count); }
    bool CanDecreaseCurrencies(const items::PriceDto&) const override { return true; }
    core::UniqueId id;
    mutable int count = 0;
  } wallet;
  wallet.id = account.StashItem->Id();
  engine::ScopeBuilder b(services.get());
  b.Instance(wallet).As<meta::IWallet>();
  const std::unique_ptr<engine::Scope> shelter = b.Build();
  const items::Item& backpack = PutInStash(meta::Backpack, {0, 0});
  auto& balance = Show<AccountBalanceController>("UI/Items/AccountBalance");
  InjectScreen(*shelter, balance.Object());
  balance.InitializeFrom();
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "1");

  events.Publish(core::AccountBalanceChangedEventArgs());
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "2");

  wallet.id = core::UniqueId::New();  // somebody else's things
  events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
  Pass();
  EXPECT_EQ(TextIn(balance, "AccountBalance"), "2");
}

TEST_F(CharacterScreenTest, RepairsAreShownStepByStep) {
  auto& repair = ShowOnScreen<RepairProgressController>("UI/Items/RepairProgress");
  const auto segments = [&repair] {
    std::ostringstream text;
    for (const auto* bar : repair.Object().FindAllBelow<FillProgressBarView>()) {
      const float width = bar->Find<engine::LayoutElement>()->Flexible(engine::Axis::X);
      if (bar->IsVisible()) text << bar->GetProgress() << "% of " << width << ' ';
    }
    return text.str();
  };
  const items::RepairTask schedule[] = {{.BodyPartId = 1, .RepeatCount = 1, .Duration = 10},
                                        {.BodyPartId = 3, .RepeatCount = 2, .Duration = 5}};
  repair.SetRepairSchedule(schedule, -1);
  repair.SetProgress(15);
  EXPECT_EQ(segments(), "100% of 0.5 50% of 0.5 ");
  repair.SetRepairSchedule(schedule, 3);
  EXPECT_EQ(segments(), "0% of 0.5 ");
  repair.SetVisible(false);
  EXPECT_TRUE(repair.IsEmpty());
  repair.SetRepairSchedule(8);
  repair.SetProgress(2);
  EXPECT_EQ(segments(), "25% of 1 ");
}

}  // namespace ui
