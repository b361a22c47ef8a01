/*
 * Checks the shopping screen with a real shop manager on the client, scripted answers to its
 * requests and a second account as the meta side. Opening the screen asks for the merchant's price
 * list, and the goods are there only after the fixture has answered. From then on a test drops
 * items into the cart, presses buttons by name in whatever is in front, and checks the cart, the
 * messages or the accounts. A second fixture adds a merchant whose products come from an in-app
 * store.
 */
#include "ItemsUiFixture.h"
#include "TestStore.h"
#include "battle/client/home/MailboxManager.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/operations/moving/AddItemOperation.h"
#include "meta/account/AccountContext.h"
#include "meta/api/ShopApi.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "net/account/AccountManager.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/shops/InAppStoreController.h"
#include "ui/shops/ShopCartController.h"
#include "ui/shops/ShopCartView.h"
#include "ui/shops/ShoppingController.h"
#include "ui/shops/ShoppingNpcController.h"
#include "ui/shops/ShoppingTabs.h"

namespace ui {

using core::UniqueId;

// Tests the screen with two merchants, the first of whom sells rations. Uses the shops of TestAccount.
class ShoppingTest : public ItemsUiTest {
 protected:
  ShoppingTest() {
    // Both sides start from the same account data, so that the result of a purchase can be
    // compared on the two.
    for (meta::TestAccount* side : {&account, &metaSide})
      side->Account.InitializeFrom({.Level = 50, .NextLevelExperienceGoal = 100}, {}, side->ItemsProvider, nullptr);
    people.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
    shops.InitializeFrom(account.Items, meta::ShoppingManagerUtils::GetShops(*server, {}));
    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(shops);
    b.Instance(store).As<battle::IInAppPurchaseManager>();
    b.Instance(purchaseChains);
    b.Instance(mailbox);
    b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
    b.Instance(design.ItemPresets).As<items::IItemPresetDataRepository>();
    b.Instance(design.Constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(Make<SplitItemController>("UI/Items/SplitItem"));
    b.Instance(Make<ItemActionListController>("UI/Items/ItemActionList"));
    shelter = b.Build();
    // Comes after the screen, the popups and the scope have been made, and before the screen is
    // initialized, which needs its services by then.
    InjectScreen(*shelter, uiManager.Object());
    screen.InitializeFrom({.DataProvider = dataProvider,
                           .AccountContext = *client,
                           .Equipment = account.Loadout,
                           .Inventory = *account.StashItem->Container(),
                           .ItemsCache = itemsCache});
    // A ration costs 20, so the two that a test buys leave 160.
    PutInStash(meta::Coins, {0, 0}, 200);
  }
  ~ShoppingTest() override {
    screen.Shutdown();
    engine::DestroyNow(&screen.Object());  // the screen has to end before its services
  }

  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Gives the price list of the first shop, taken from the server's side. A request for details
  // has to be waiting, as it is after the screen opens or comes to that merchant.
  void AnswerDetails() {
    meta::GetShopDetailsResponse response;
    response.Pricelist = *meta::ShoppingManagerUtils::GetShopDetails(firstShopId, *server);
    sender.Answer<meta::GetShopDetailsRequest>(response);
    Pass();
  }
  void Open() {
    screen.SetVisible(true);
    AnswerDetails();
  }
  // Presses a button in front: in a question, a message, or the screen itself.
  void Press(std::string_view name) {
    // A question goes before a message, and a message before the screen. Only the buttons of the
    // one in front are searched, so the same name can mean different buttons in turn: once Confirm
    // in the cart has opened a question, the next Confirm answers it.
    const engine::SceneObject* front = &screen.Object();
    const auto& question = services->Get<ItemMessageBoxController>();
    if (question.IsVisible()) {
      front = &question.Object();
    } else if (const auto* message = engine::FindInScenes<MessageBox>()) {
      front = &message->Object();
    }
    for (const ButtonController* button : front->FindAllBelow<ButtonController>(engine::Search::Active)) {
      if (button->Object().Name() != name) continue;
      button->Click();
      // Lets time pass, so that what the click opens or closes has settled before the next press
      // chooses the front.
      return Pass(0.6);
    }
    // Ends only this helper; the test goes on, marked as failed.
    FAIL() << "no button " << name;
  }
  // Puts the item into the cart, and enters the quantity if the screen asks for it.
  void PutInCart(items::Item& item, int32_t quantity) {
    Cart().OnDropItem(item);
    auto& question = services->Get<ItemMessageBoxController>();
    // Without a question the screen has already taken or refused the item, and `quantity` isn't
    // used.
    if (!question.IsVisible()) return;
    // The question starts at 1, so a quantity of 3 takes two clicks.
    for (int32_t i = 1; i < quantity; ++i)
      for (const ButtonController* button : question.Object().FindAllBelow<ButtonController>())
        if (button->Object().Name() == "More") button->Click();
    Press("Confirm");
  }
  // Finds only an active cart, so the screen has to be open.
  ShopCartController& Cart() const { return *screen.Object().FindBelow<ShopCartController>(engine::Search::Active); }
  // The goods exist only after AnswerDetails and may be other objects once the list is loaded
  // again, so call this afresh rather than keep the reference.
  items::Item& Rations() const { return *shops.GetShop(firstShopId)->Container()->GetItemAtIndex(0); }
  // An empty cart counts as 0 without being asked for its price. Only the first currency is read.
  int32_t TotalPrice() const { return Cart().HasItems() ? Cart().TotalPrice().Items.at(0).Count : 0; }
  // Lists the visible cells in order, each quantity followed by a space, the last one too.
  std::string Quantities() const {
    std::string quantities;
    for (const ItemView* cell : Cart().Object().FindAllBelow<ItemView>(engine::Search::Active))
      quantities += cell->Object().FindChild("Quantity")->Find<engine::Label>()->Text() + " ";
    return quantities;
  }
  // Whether a button beside the merchant can be pressed.
  bool CanPress(std::string_view name) const {
    return screen.Object()
        .FindBelow<ShoppingNpcController>()
        ->Object()
        .FindChild(name)
        ->Find<ButtonController>()
        ->IsInteractable();
  }

  meta::TestDesignData& design = meta::TestDesignData::Get();
  std::shared_ptr<meta::AccountContext> client = account.MakeContext(false);
  std::shared_ptr<meta::AccountContext> server = metaSide.MakeContext(true);
  meta::ItemsOperationContextDataProvider dataProvider{*client, design};
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  meta::NpcBioDataRepository people;
  meta::LobbyShopManager shops{sender, people, alerts, events};
  UiItemsManager uiItems{design.Templates, design.ItemPresets};
  TestStore store;
  meta::PurchaseChainFilterService purchaseChains{design.Templates};
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  battle::MailboxManager mailbox{sender, events, accountManager};
  // Declared after the services it hands out, so it is destroyed before them.
  std::unique_ptr<engine::Scope> shelter;
  // Read from `server`, which therefore has to be declared above.
  UniqueId firstShopId = meta::ShoppingManagerUtils::GetShops(*server, {}).at(0).Id;
  ShoppingController& screen = Make<ShoppingController>("UI/Screens/ShoppingView");
};

TEST_F(ShoppingTest, CartTakesNoMoreThanTheStock) {
  Open();
  items::Item& rations = Rations();
  rations.GetComponent<items::CommodityComponent>()->Count = 3;
  PutInCart(rations, 2);
  EXPECT_EQ(TotalPrice(), 40);
  PutInCart(rations, 2);
  // With 3 in stock and 2 in the cart, only 3 - 2 = 1 of the next 2 is taken. It gets a cell of
  // its own, and the total is 3 x 20 = 60.
  EXPECT_EQ(Quantities(), "2 1 ");
  EXPECT_EQ(TotalPrice(), 60);
  PutInCart(rations, 1);
  EXPECT_EQ(ShownMessage(), "all-in-cart");
  Press("Confirm");

  Press("Clear");
  EXPECT_FALSE(Cart().HasItems());
  const items::ItemPtr heirlooms = account.Items.Create(meta::IdOf(meta::Heirloom));  // has stacks of 60
  // No stock limits this item: all 130 go in, split by the stack size into 60 + 60 + 10.
  heirlooms->AddComponent(std::make_unique<items::CommodityComponent>(items::PriceDto(), -1));
  shops.GetShop(firstShopId)->Container()->AddItem(*heirlooms);
  PutInCart(*heirlooms, 130);
  EXPECT_EQ(Quantities(), "60 60 10 ");
}

TEST_F(ShoppingTest, LeavingAFullCartAsksFirst) {
  Open();
  PutInCart(Rations(), 2);
  Press("Next");
  EXPECT_EQ(ShownMessage(), "leave-cart");
  Press("Cancel");
  EXPECT_EQ(TotalPrice(), 40);
  // Had the screen moved on to the next merchant, a request for his details would be waiting here.
  EXPECT_EQ(sender.Count(), 0u);
  Press("Switch");
  Press("Confirm");
  EXPECT_FALSE(Cart().HasItems());
}

TEST_F(ShoppingTest, BuysTheWholeCart) {
  Open();
  PutInCart(Rations(), 2);
  ASSERT_TRUE(meta::ShoppingManagerUtils::ConfigureItemsManager(firstShopId, *server));
  // The first Confirm is the cart's button, the second answers the question it brings up.
  Press("Confirm");
  Press("Confirm");
  EXPECT_EQ(ShownMessage(), "");
  EXPECT_FALSE(Cart().HasItems());
  EXPECT_EQ(Rations().GetComponent<items::CommodityComponent>()->Count, 3);
  // Both sides must have paid 2 x 20 = 40 out of 200.
  EXPECT_EQ(account.Account.GetCurrenciesAsPriceDto().Items.at(0).Count, 160);
  EXPECT_EQ(metaSide.Account.GetCurrenciesAsPriceDto().Items.at(0).Count, 160);
  // The coins are one item, the two rations together the other.
  EXPECT_EQ(account.StashItem->Container()->ItemsCount(), 2);
}

TEST_F(ShoppingTest, ARefusedPurchaseKeepsTheCart) {
  Open();
  PutInCart(Rations(), 2);
  for (const auto& [reason, message] :
       {std::pair{items::ErrorCodes::NotEnoughSpaceInStorage, "error-not-enough-space-in-storage"},
        {items::ErrorCodes::ShopOutdated, "shop-outdated"}}) {
    // Each round presses Confirm three times: in the cart, in the question, and in the message
    // with the refusal, which has to be closed before the next round can reach the cart.
    refusal = reason;
    Press("Confirm");
    Press("Confirm");
    EXPECT_EQ(ShownMessage(), message);
    Press("Confirm");
    EXPECT_EQ(TotalPrice(), 40);
  }
  // After the refusal for an outdated shop the manager asks for the shops again on its tick, and
  // then for the goods. The cart held the old goods, so it must come out empty.
  shops.Tick();
  meta::GetShopsResponse response;
  response.Shops = meta::ShoppingManagerUtils::GetShops(*server, {});
  sender.Answer<meta::GetShopsRequest>(response);
  Pass();
  AnswerDetails();  // the goods are loaded again
  EXPECT_FALSE(Cart().HasItems());
  PutInCart(Rations(), 2);
  EXPECT_EQ(TotalPrice(), 40);
}

TEST_F(ShoppingTest, PricesGoWithTheMerchant) {
  items::Item& rations = PutInStash(meta::Ration, {1, 0}, 4);
  items::Item& backpack = PutInStash(meta::Backpack, {2, 0});
  items::Item& inside = Put(meta::Ration, backpack, {0, 0});
  Open();
  Press("Switch");
  ASSERT_TRUE(rations.HasComponent<items::CommodityComponent>());
  // This is what the merchant pays, 5, not the 20 he asks for a ration. Three of them make 15
  // below.
  EXPECT_EQ(rations.GetComponent<items::CommodityComponent>()->Price.Items.at(0).Count, 5);
  PutInCart(rations, 3);
  EXPECT_EQ(TotalPrice(), 15);
  PutInCart(inside, 1);
  EXPECT_EQ(TotalPrice(), 15) << "items inside of a backpack can't be sold";
  // The prices are attached to the player's own items in the stash, not to copies, so the screen
  // has to take them off when it closes.
  screen.SetVisible(false);
  for (const items::Item& item : account.StashItem->Container()->GetItems(true))
    EXPECT_FALSE(item.HasComponent<items::CommodityComponent>());
}

TEST_F(ShoppingTest, ItemsTurnedInTheStashFreeOnlyTheirOwnCellsInTheCart) {
  items::Item& board = PutInStash(meta::Board, {2, 0});  // takes 1 x 3 cells
  items::Item& ration = PutInStash(meta::Ration, {1, 0});
  Open();
  Press("Switch");
  auto& cart = *Cart().Object().FindBelow<ShopCartView>();
  const auto cells = [&cart] { return cart.Object().FindAllBelow<ItemView>(engine::Search::Active); };
  cart.AddItem(board, 1, {});
  cart.AddItem(ration, 1, {});
  // The turned board would take other cells now than when the cart laid it out. If the cart freed
  // cells by the new shape, the ration's cell could count as free, and the board would land on it
  // when added again.
  const auto turn =
      std::make_shared<items::AddItemOperation>(board.Id(), account.StashItem->Id(), items::Cell(4, 8), true);
  ASSERT_TRUE(processor.Execute(turn));
  cart.Remove(*cells().at(0));
  cart.AddItem(board, 1, {});
  // After the removal the ration is the first cell, and the board, added last, the second. The
  // left edge of the board must lie beyond the right edge of the ration.
  const auto cornersOf = [&](size_t i) { return engine::RectTransform::Of(cells().at(i)->Object())->WorldCorners(); };
  EXPECT_GT(cornersOf(1)[0].x, cornersOf(0)[2].x) << "the board lies on the ration";
}

TEST_F(ShoppingTest, OpensTheRequestedMerchantOnce) {
  screen.SetCurrentShopForOpen(shops.GetNextShopId(firstShopId));
  screen.SetVisible(true);
  if (sender.Count() > 0) sender.Answer<meta::GetShopDetailsRequest>();
  Pass();
  // The requested merchant is the last of the two, so there is only a way back.
  EXPECT_TRUE(CanPress("Previous"));
  EXPECT_FALSE(CanPress("Next"));
  // The request holds for one opening: the next one begins with the first merchant again, from
  // whom the way leads on.
  screen.SetVisible(false);
  Open();
  EXPECT_TRUE(CanPress("Next"));
}

TEST_F(ShoppingTest, ALockedMerchantWithoutAReasonSaysNothing) {
  std::vector<meta::ShopDto> all = meta::ShoppingManagerUtils::GetShops(*server, {});
  for (meta::ShopDto& shop : all) shop.Status = meta::ShopStatus::Locked;
  // Takes the place of the shops from the constructor. Only the status was changed, so the lock
  // comes without a reason to show.
  shops.InitializeFrom(account.Items, all);
  Open();
  Cart().OnDropItem(Rations());
  Pass();
  EXPECT_EQ(ShownMessage(), "");
}

// Adds a third merchant, who gives items away.
struct InAppStoreTest : ShoppingTest {
  InAppStoreTest() {
    std::vector<meta::ShopDto> all = meta::ShoppingManagerUtils::GetShops(*server, {});
    // A copy of the first shop with an id of its own. The reference holds only as long as nothing
    // more is added to `all`.
    meta::ShopDto& products = all.emplace_back(all[0]);
    products.Id = UniqueId::New();
    products.InAppShop = true;
    shops.InitializeFrom(account.Items, all);
    // The store offers two products, but the price list below names only the first, so one is
    // listed.
    store.products = {account.Items.CreateWithoutRegistration(meta::IdOf(meta::Gift)),
                      account.Items.CreateWithoutRegistration(meta::IdOf(meta::LateGift))};
    // Has to be set before the screen is shown, as the merchant is chosen on opening.
    screen.SetCurrentShopForOpen(products.Id);
    screen.SetVisible(true);
    meta::GetShopDetailsResponse response;
    response.Pricelist.Commodities.resize(1);
    response.Pricelist.Commodities[0].ItemDto.TemplateId = meta::IdOf(meta::Gift);
    sender.Answer<meta::GetShopDetailsRequest>(response);
    Pass();
    LoadProducts();
  }
  // Call this only while the screen waits for the products: the state is checked before the store
  // delivers them.
  void LoadProducts() {
    EXPECT_EQ(State(), InAppStoreViewData::InAppStoreState::Loading);
    store.Load();
    Pass();
  }
  InAppStoreViewData::InAppStoreState State() const { return Store().ViewData().State.Value(); }
  const InAppStoreController& Store() const { return *screen.Object().FindBelow<InAppStoreController>(); }
};

TEST_F(InAppStoreTest, CanBeUsedAfterEveryAnswer) {
  ASSERT_EQ(Store().ViewData().InAppItems.Count(), 1) << "only products of this merchant are listed";
  const struct {
    bool canBegin;
    battle::MakePurchaseResultType result;
    const char* message;
  } cases[] = {{true, battle::MakePurchaseResultType::NoError, ""},  // the player has cancelled
               {true, battle::MakePurchaseResultType::ContactSupport, "contact-support"},
               {true, battle::MakePurchaseResultType::ReloginRequired, ""},
               {false, battle::MakePurchaseResultType::NoError, "check-network-and-try-again"}};
  // Each round ends with the products loaded again and on show, which is where the next one
  // starts.
  for (const auto& c : cases) {
    store.canBegin = c.canBegin;
    Press("Buy");
    // The store holds only the purchase under way, so the number stays at 1 and doesn't grow from
    // round to round.
    EXPECT_EQ(store.purchases.size(), c.canBegin ? 1u : 0u);
    store.Finish(c.result);
    Pass();
    EXPECT_EQ(ShownMessage(), c.message);
    // Without a message no box is open, and Press would look for the button in the screen instead.
    if (*c.message) Press("Confirm");
    LoadProducts();
    EXPECT_EQ(State(), InAppStoreViewData::InAppStoreState::Showing);
  }
}

TEST_F(InAppStoreTest, BagsCanBeOpenedAfterTakingAPurchase) {
  const items::Item& backpack = PutInStash(meta::Backpack, {2, 0});
  screen.Object().FindBelow<ClaimLetterItemsController>()->SetVisible(true);
  Press("Close");
  // Moves on to the first merchant while the screen stays open, which calls for his price list.
  screen.SetNextShopForOpen(firstShopId);
  AnswerDetails();
  Press("Switch");
  const auto cells = screen.Object().FindAllBelow<ItemView>(engine::Search::Active);
  // The backpack has to be on show, as the result of the search is dereferenced directly: first
  // the iterator, then the pointer to the cell.
  ItemView& cell = **std::ranges::find(cells, backpack.Id(), &ItemView::ItemId);
  engine::PointerEvent tap;
  bool playSound = false;
  cell.ClickEventsHandler->OnItemClick(tap, cell, true, playSound);
  const auto& panels = shelter->Get<ItemActionListController>().Object();
  // The action list belongs to the scope, not to one screen, so it has to offer the backpack's
  // action even after the claim screen was shown and closed.
  EXPECT_EQ(panels.FindBelow<ButtonController>(engine::Search::Active)->Object().Name(), "Expand");
}

}  // namespace ui
