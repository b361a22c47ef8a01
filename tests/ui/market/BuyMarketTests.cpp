/*
 * Tests buying on the players' market, from the categories through the pages of offers to the
 * letter with the bought items. The fixture prepares the scripted service, opens the market and
 * keeps its buying screen; the tests then use its commands and buttons and read the result from
 * its view data. Most steps need a Pass before their result shows. The last test works without a
 * screen and checks the order that GetMarketEntries gives to a category's entries.
 */
#include "MarketFixture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/mailbox/MailboxEvents.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/market/BuyMarketController.h"
#include "ui/market/MarketCategories.h"
#include "ui/market/MarketController.h"
#include "ui/market/MarketLotView.h"
#include "ui/rewards/ClaimLetterItemsController.h"

namespace ui {

using items::ErrorCodes;
using meta::IdOf;
using meta::market::MarketLotComponent;

class BuyMarketTest : public MarketScreenTest {
 protected:
  BuyMarketTest() {
    // The counts have to be set before the market opens, because its first list already shows
    // them.
    service.OfferCounts = {{IdOf(meta::Ration), 120}, {IdOf(meta::Heirloom), 0}, {IdOf(meta::MarketSupplies), 120}};
    screen = &Open<MarketController>("UI/Screens/MarketView");
    buying = screen->Object().FindBelow<BuyMarketController>(engine::Search::All);
  }

  const BuyMarketViewData& Data() const { return buying->ViewData(); }
  // Goes from the first category to the offers of rations.
  void OpenRations() {
    Tap(meta::MarketSupplies);
    Tap(meta::Ration);
  }
  // Runs the entry's command directly instead of clicking a button. FAIL() leaves only this
  // function, so a test goes on after a missing entry and may report further failures.
  void Tap(meta::TestTemplate entry) {
    for (const auto& [item, view] : Data().Items.GetAll()) {
      if (item->TemplateId() != IdOf(entry)) continue;
      view->SelectCommand.OnNext();
      // The loop has to end here, since a tap can replace the entries it runs over.
      return Pass();
    }
    FAIL() << "no such entry";
  }
  // The end of each entry's template id, with its number of offers.
  std::string Entries() const {
    // An id has 36 characters as text, so substr(34) keeps the last two: an id ending in 37 with
    // 120 offers gives "37:120 ".
    std::string all;
    for (const auto& [item, view] : Data().Items.GetAll())
      all += item->TemplateId().ToString().substr(34) + ":" + std::to_string(*view->QuantityOverride.Value()) + " ";
    return all;
  }
  std::string Lots() const {
    std::string all;
    for (const auto& [item, view] : Data().Lots.GetAll()) all += view->Count.Value() + " ";
    return all;
  }
  // The numbers in the pager, from left to right.
  std::string Pager() const {
    std::string all;
    const engine::SceneObject& pages = buying->Object().FindBelow<PaginationView>(engine::Search::All)->Object();
    for (const char* part : {"First", "Previous", "Current", "Next", "Last"}) {
      const engine::SceneObject* object = pages.FindChild(part);
      // Hidden parts add nothing. On the first of five pages only the current, next and last
      // numbers remain, which gives "1 2 5 ".
      if (object->IsActiveInHierarchy()) all += object->FindBelow<engine::Label>()->Text() + " ";
    }
    return all;
  }
  void Confirm() {
    const auto boxes = uiManager.Object().FindAllBelow<MessageBox>(engine::Search::Active);
    // Stops before front() is used on an empty list, and also fails if a second message lies over
    // the first.
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_TRUE(Press(*boxes.front(), "Confirm"));
    Pass(1);
  }
  // Buys the selected offer, and confirms all questions.
  void Buy() {
    EXPECT_TRUE(Press(*buying, "Buy"));
    Pass();
    // This question is optional: if its button can't be pressed, the step is skipped. The message
    // box confirmed afterwards is required.
    if (Press(services->Get<ItemMessageBoxController>(), "Confirm")) Pass();
    Confirm();
  }
  // Delivers one ration in a letter. The lot's id in the reward's origin connects the letter with
  // the purchase, so it must be the id of the lot that was bought.
  void SendBoughtRations(const core::UniqueId& lotId) {
    const auto origin = std::make_shared<items::MarketOrigin>();
    origin->LotId = lotId;
    const auto reward = std::make_shared<items::ItemsReward>();
    reward->RewardOrigin = origin;
    // The ration is made without registration, so it exists only as data in the letter and is not
    // yet an item of metaSide.
    reward->Items = {
        items::ItemFactory::CreateDtoWithContainerFrom(*metaSide.Items.CreateWithoutRegistration(IdOf(meta::Ration)))};
    items::LetterToSendDescription letter;
    letter.Rewards = {reward};
    // The event carries a whole mailbox, so the new letter is added to a copy of the present state
    // and earlier letters are kept.
    items::MailboxDto dto = mailbox.GetMailbox().GetDto();
    dto.Letters.push_back(items::MailboxUtils::CreateLetter(std::move(letter)));
    events.Publish(meta::UpdateMailboxFromDtoEventArgs(std::move(dto)));
    Pass();
  }

  const core::UniqueId seller = core::UniqueId::New();
  MarketController* screen = nullptr;
  BuyMarketController* buying = nullptr;
};

TEST_F(BuyMarketTest, CategoriesLeadToThePagesOfAnItem) {
  EXPECT_EQ(Entries(), "37:120 36:0 ");
  // Page 1 gets lot 11 with a count of 1, page 5 gets lot 15 with a count of 5. The count shown by
  // Lots() therefore tells which page is open.
  for (int page = 0; page < 5; ++page)
    service.Pages.push_back({.PagesCount = 5, .Lots = {MakeLot(11 + page, seller, page + 1, 20)}});
  Tap(meta::MarketSupplies);
  EXPECT_EQ(Entries(), "37:120 18:120 ") << "all offers come first, then items with offers";
  EXPECT_EQ(Pager(), "");
  Tap(meta::Ration);
  EXPECT_EQ(Lots(), "1 ");
  EXPECT_EQ(Pager(), "1 2 5 ");

  // The pager shows the current page, its neighbours and both ends, each number once. Page 3 gives
  // "1 2 3 4 5 ", but page 4 gives "1 3 4 5 ", as its next page is also the last.
  const std::pair<const char*, const char*> steps[] = {
      {"Next", "1 2 3 5 "}, {"Next", "1 2 3 4 5 "}, {"Next", "1 3 4 5 "},    {"Next", "1 4 5 "},
      {"First", "1 2 5 "},  {"Last", "1 4 5 "},     {"Previous", "1 3 4 5 "}};
  for (const auto& [button, shown] : steps) {
    EXPECT_TRUE(Press(*buying, button));
    Pass();
    EXPECT_EQ(Pager(), shown) << button;
  }
  EXPECT_EQ(Lots(), "4 ");

  // The first step back leads from the offers to the supplies and the second to the first list.
  // From there no step is left, so Back returns false.
  EXPECT_TRUE(buying->Back());
  Pass();
  EXPECT_EQ(Entries(), "37:120 18:120 ");
  EXPECT_TRUE(buying->Back());
  Pass();
  EXPECT_FALSE(buying->Back());
}

TEST_F(BuyMarketTest, CategoriesKeepTheirPictureOnceTheyAreFilled) {
  struct : battle::IPhotoStudio {
    void SetItemIcon(const items::Item* item, battle::IIconListener&, bool recursive) override {
      // The hash stands in for a picture. If it took in the category's content, it would change
      // once the category is filled.
      Picture = item->GetConfigurationHash(recursive);
    }
    void CancelRequestForItemView(battle::IIconListener&) override {}
    int32_t Picture = 0;
  } studio;
  ItemInfoController icons(studio, {});
  ItemViewData view;
  const items::ItemPtr category = Data().Items.GetAll().front().Data;
  icons.InitializeFrom(category, view);
  const int32_t picture = studio.Picture;
  Tap(meta::MarketSupplies);
  // Without this check the test could pass by comparing an empty category with itself.
  ASSERT_GT(category->Container()->ItemsCount(), 0);
  icons.InitializeFrom(category, view);
  EXPECT_EQ(studio.Picture, picture);
}

TEST_F(BuyMarketTest, PurchaseOpensItsLetter) {
  const items::ItemPtr lot = MakeLot(11, seller, 5, 20);
  service.Pages = {{.PagesCount = 1, .Lots = {lot, MakeLot(12, seller, 3, 20)}}};
  auto& component = *lot->GetComponent<MarketLotComponent>();
  // The lot's count is held by two components, so a sale has to lower both from 5 to 4. The page
  // holds the same lot object and shows the change.
  service.OnBuy = [&] { lot->GetComponent<items::CommodityComponent>()->Count = component.Count = 4; };
  OpenRations();
  Buy();
  EXPECT_EQ(service.Told, "buy 1 of 11; ");
  EXPECT_EQ(Lots(), "4 3 ");
  EXPECT_EQ(ShownMessage(), "") << "a purchase without its letter shows no error";
  const auto& letter = *buying->Object().FindBelow<ClaimLetterItemsController>(engine::Search::All);
  EXPECT_FALSE(letter.IsVisible());
  SendBoughtRations(component.LotId);
  EXPECT_TRUE(letter.IsVisible());

  EXPECT_TRUE(buying->Back()) << "the first step back closes only the letter";
  Pass();
  EXPECT_FALSE(letter.IsVisible());
  EXPECT_EQ(Lots(), "4 3 ");
  Confirm();  // confirms that the rest of the letter waits in the mailbox
  auto& cell = *buying->Object().FindBelow<MarketLotView>()->Object().FindChild("ItemView")->Find<ItemView>();
  engine::PointerEvent e;
  cell.OnPointer(engine::PointerKind::Click, e);
  Pass();
  const auto& panel = shelter->Get<ItemActionListController>();
  EXPECT_TRUE(panel.IsVisible()) << "a tap on an offer shows its panel again";
  EXPECT_TRUE(buying->Back());
  // No Pass lies between Back and this check, so the panel has to close within the call.
  EXPECT_FALSE(panel.IsVisible()) << "the panel closes with the list of offers";
}

TEST_F(BuyMarketTest, LetterClosesOnceItIsEmpty) {
  const items::ItemPtr lot = MakeLot(11, seller, 5, 20);
  service.Pages = {{.PagesCount = 1, .Lots = {lot}}};
  OpenRations();
  Buy();
  SendBoughtRations(lot->GetComponent<MarketLotComponent>()->LotId);
  const auto& panel = *buying->Object().FindBelow<ClaimLetterItemsController>(engine::Search::All);
  ASSERT_TRUE(panel.IsVisible());
  const items::Letter& letter = *mailbox.GetMailbox().begin();
  // The items are removed from the mailbox's own letter before the event is published, so the
  // panel finds the letter empty when it reacts. The cast throws if the reward is of another type.
  dynamic_cast<items::ItemsReward&>(*letter.Rewards.front()).Items.clear();
  items::LetterItemsListChangedEventArgs taken;
  taken.LetterId = letter.Id;
  events.Publish(taken);
  Pass(2);
  EXPECT_FALSE(panel.IsVisible());
}

TEST_F(BuyMarketTest, TellsWhyAPurchaseIsRefused) {
  service.Pages = {{.PagesCount = 1, .Lots = {MakeLot(11, seller, 1, 20)}}};
  OpenRations();
  service.Answer = {.Success = false, .ErrorInfo = ErrorCodes::CantFindLotInMarketCache};
  // Taken after the offers are open, so that only the reload caused by the refusal is counted.
  const int requests = service.PageRequests;
  Buy();
  EXPECT_EQ(ShownMessage(), "error-cant-find-lot-in-market-cache");
  EXPECT_EQ(service.PageRequests, requests + 1);
  Confirm();
  // The purchase must not leave the canvas blocked after the message is closed.
  EXPECT_TRUE(uiManager.BaseCanvas().ReceivesInput());
}

TEST_F(BuyMarketTest, OffersBehindMoveUpWhenAPageIsSoldOut) {
  const items::ItemPtr lot = MakeLot(11, seller, 1, 20), last = MakeLot(12, seller, 1, 20);
  service.Pages = {{.PagesCount = 2, .Lots = {lot}}, {.PagesCount = 2, .Lots = {last}}};
  service.OnBuy = [&] {
    // Both lots are sold out and the service now has a single page, so the second page, which is
    // open, no longer exists. The screen has to step back and load the first one with lot 13.
    for (const items::ItemPtr& each : {lot, last}) each->GetComponent<MarketLotComponent>()->Count = 0;
    service.Pages = {{.PagesCount = 1, .Lots = {MakeLot(13, seller, 7, 20)}}};
  };
  OpenRations();
  Press(*buying, "Next");
  Pass();
  Buy();
  EXPECT_EQ(Lots(), "7 ") << "the sold out page is replaced by the page before it";
  EXPECT_EQ(Pager(), "1 ");

  // This time the first page is sold out. There is no page before it, so the list and the pager
  // become empty.
  service.OnBuy = [&] { Data().Lots.GetAll().front().Data->GetComponent<MarketLotComponent>()->Count = 0; };
  Buy();
  EXPECT_EQ(Lots(), "");
  EXPECT_EQ(Pager(), "");
  EXPECT_TRUE(Data().NoItemsOnSale.Value());
}

TEST_F(BuyMarketTest, LateAnswersAreIgnored) {
  service.AnswersLater = true;
  OpenRations();
  EXPECT_TRUE(Data().Loading.Value());
  EXPECT_TRUE(buying->Back());
  Pass();
  EXPECT_FALSE(Data().Loading.Value());
  Tap(meta::Ration);
  // One request comes from the first visit and one from the second. The first was never answered,
  // as the player went back while it was loading.
  ASSERT_EQ(service.LateAnswers.size(), 2u);
  // This answers the visit that was left. Its count of 9 must not appear, and the loading for the
  // second request must go on.
  service.LateAnswers[0].Set({.PagesCount = 9, .Lots = {MakeLot(11, seller, 9, 20)}});
  Pass();
  EXPECT_EQ(Lots(), "");
  EXPECT_TRUE(Data().Loading.Value());
  service.LateAnswers[1].Set({.PagesCount = 1, .Lots = {MakeLot(12, seller, 2, 20)}});
  Pass();
  EXPECT_EQ(Lots(), "2 ");
  EXPECT_FALSE(Data().Loading.Value());

  Press(*buying, "Refresh");
  Pass();
  // The refresh made a third request, so its answer has index 2.
  service.LateAnswers[2].Set({.Error = ErrorCodes::NotCompatibleItems});
  Pass();
  EXPECT_FALSE(Data().Loading.Value()) << "an error ends the loading, too";
  EXPECT_NE(ShownMessage(), "");
}

TEST_F(BuyMarketTest, RefreshesOnceInHalfAMinute) {
  service.Pages = {{.PagesCount = 1, .Lots = {MakeLot(11, seller, 1, 20)}}};
  OpenRations();
  // The page loaded on opening is left out, so the results below count refreshes only.
  const int before = service.PageRequests;
  const auto refresh = [&](double after) {
    Pass(after);
    Press(*buying, "Refresh");
    Pass();
    return service.PageRequests - before;
  };
  EXPECT_EQ(refresh(0), 1);
  EXPECT_EQ(refresh(29), 1);
  // Now 29 + 1.5 = 30.5 seconds have passed since the accepted refresh. The refused one at 29
  // seconds must not start the wait again, or this one would be refused, too.
  EXPECT_EQ(refresh(1.5), 2);
}

TEST(MarketEntries, AreInOrder) {
  items::MetaItemsManager items(meta::TestDesignData::Get().Templates);
  const items::ItemPtr root = items.Create(IdOf(meta::MarketRoot));
  const auto add = [&](meta::TestTemplate itemTemplate, std::optional<int32_t> order = {}, int32_t price = 0) {
    const items::ItemPtr entry = items.Create(IdOf(itemTemplate));
    // The template may bring its own order and price. Both are removed, so that only the arguments
    // decide; without an order, or with a price of 0, the entry has no such component.
    entry->TryRemoveComponent<items::FleaMarketCategory>();
    entry->TryRemoveComponent<items::BasePriceComponent>();
    if (order) entry->AddComponent(std::make_unique<items::FleaMarketCategory>(items::FleaMarketCategoryData{*order}));
    if (price) {
      const items::PriceDto one{{{IdOf(meta::Coins), price}}};
      entry->AddComponent(std::make_unique<items::BasePriceComponent>(items::PriceComponentData{one}));
    }
    root->Container()->AddItem(*entry);
  };
  add(meta::MarketRoot);
  add(meta::Ration, {}, 30);
  add(meta::Board, 1);
  add(meta::Rifle, 5);
  add(meta::Rubbish);
  add(meta::Chip, 3);
  add(meta::Magazine, {}, 20);
  MarketManager::LotsCounts counts;
  counts.Add(IdOf(meta::Ration), 1);
  counts.Add(IdOf(meta::Magazine), 2);

  const auto listed = [&](bool showAll) {
    std::vector<core::UniqueId> ids;
    for (const items::ItemPtr& entry : GetMarketEntries(*root, counts, showAll)) ids.push_back(entry->TemplateId());
    return ids;
  };
  // Entries with an order come first, from high to low: 5, 3, 1. The entry with the root's own
  // template follows, then those with offers, the magazine for 20 before the ration for 30.
  // Rubbish has neither an order nor offers and is left out.
  EXPECT_EQ(listed(false), (std::vector{IdOf(meta::Rifle), IdOf(meta::Chip), IdOf(meta::Board), IdOf(meta::MarketRoot),
                                        IdOf(meta::Magazine), IdOf(meta::Ration)}));
  // With showAll the rubbish is listed as well, which makes all seven added entries.
  EXPECT_EQ(listed(true).size(), 7u);
}

}  // namespace ui
