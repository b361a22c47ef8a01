#include "ItemsUiFixture.h"
#include "core/events/GameEvents.h"
#include "engine/ui/Label.h"
#include "items/events/ItemEvents.h"
#include "meta/payments/IWallet.h"
#include "ui/items/screens/AccountBalanceController.h"
#include "ui/items/screens/ItemHeaderController.h"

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

}  // namespace ui
