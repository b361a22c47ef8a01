/*
 * Checks selling an item by handing it to the sell button of the item control panel. The fixture
 * puts a shop manager into a scope on top of the shelter's, shows the panel and answers the
 * request for the first shop's price list. A test then passes an item to the button and reads the
 * message that appears. The server's part is played by scripted answers and a second account.
 */
#include "ShelterScreenFixture.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "meta/api/ShopApi.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/SellItemController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"

namespace ui {

struct SellItemTest : ShelterItemsTest {
  SellItemTest() {
    people.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
    shops.InitializeFrom(account.Items, meta::ShoppingManagerUtils::GetShops(*seller, {}));
    // Built on the shelter's scope, so the panel finds the shop manager as well as the shelter's
    // services.
    engine::ScopeBuilder b(shelter.get());
    b.Instance(shops);
    b.Instance(Make<ItemMessageBoxController>("UI/Items/ItemMessageBox"));
    withShops = b.Build();
    InjectScreen(*withShops, panel.Object());
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr, {});
    panel.InitializeFrom(account.Loadout, selection, nullptr, {});
    panel.SetVisible(true);
    meta::GetShopDetailsResponse details;
    details.Pricelist = *meta::ShoppingManagerUtils::GetShopDetails(shops.GetFirstShopId(), *seller);
    // The answer below needs a request that has been made, so the manager gets its tick first.
    shops.Tick();
    sender.Answer<meta::GetShopDetailsRequest>(details);
    Pass();
  }
  // The base class shuts down only screens opened with Open. The panel comes from Make, and has to
  // end while `withShops` still exists.
  ~SellItemTest() override { panel.Shutdown(); }

  const std::shared_ptr<meta::AccountContext> seller = metaSide.MakeContext();
  meta::NpcBioDataRepository people;
  meta::LobbyShopManager shops{sender, people, alerts, events};
  // Declared after `shops`, so the scope ends before the manager it hands out.
  std::unique_ptr<engine::Scope> withShops;
  ItemSelectionController& selection = ShowSelection();
  ItemControlPanelController& panel = Make<ItemControlPanelController>("UI/Items/ItemControlPanel");
  SellItemController& button = *panel.Object().FindBelow<SellItemController>();
};

TEST_F(SellItemTest, TheBoxStaysUntilTheShopHasAnswered) {
  ASSERT_TRUE(button.IsVisible());
  items::Item& ration = PutInStash(meta::Ration, {0, 0});
  button.ProcessReceivedItem(ration);
  Pass(1);
  const std::string question = ShownMessage();
  // Without the item the meta side refuses the sale.
  metaSide.Items.Find(ration.Id())->Parent()->Container()->RemoveItem(ration);
  const auto* box = engine::FindInScenes<MessageBox>();
  box->ConfirmButton().Click();
  // No time has passed since the click, so the answer isn't in yet.
  EXPECT_TRUE(box->IsVisible());
  Pass(1);
  EXPECT_NE(ShownMessage(), "");
  EXPECT_NE(ShownMessage(), question) << "the message gives the reason";
  EXPECT_EQ(ration.Parent(), account.StashItem.get());
}

TEST_F(SellItemTest, TheShopMayChangeItsMind) {
  // The order of the answers matters: the renewed list of shops comes first, and the details are
  // asked for again only after it.
  events.Publish(meta::RequestUpdateShopsEventArgs());
  Pass();
  shops.Tick();
  meta::GetShopsResponse renewed;
  renewed.Shops = meta::ShoppingManagerUtils::GetShops(*seller, {});
  sender.Answer<meta::GetShopsRequest>(renewed);
  Pass();
  sender.Answer<meta::GetShopDetailsRequest>();  // the shop no longer buys items
  Pass();
  button.ProcessReceivedItem(PutInStash(meta::Ration, {0, 0}));
  EXPECT_EQ(ShownMessage(), "not-bought");
}

TEST_F(SellItemTest, UnsellableItemShowsAMessage) {
  items::Item& rubbish = PutInStash(meta::Rubbish, {0, 0});
  // Starts after the item is in the stash, so it counts only errors from the two calls to the
  // button.
  engine::LogCapture log;
  button.UpdateOutlineHighlighters(rubbish);
  button.ProcessReceivedItem(rubbish);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
  EXPECT_NE(ShownMessage(), "");
}

}  // namespace ui
