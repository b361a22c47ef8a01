/*
 * Runs purchases through every source the client has: the app store, rewarded advertisements and
 * free gifts. The store, the advertisements and the meta side are scripted, so each test decides
 * when a step is answered and what happens when it isn't. Products have to be listed before one
 * can be bought. A purchase then passes through its source to the meta side, and a granted one
 * ends as an operation at the items processor. The fixture keeps the outcome as a short string.
 */
#include <set>

#include <gtest/gtest.h>

#include "QuietAnalytics.h"
#include "battle/client/payments/AdsManager.h"
#include "battle/client/payments/PurchaseManager.h"
#include "battle/client/payments/StoreInAppPurchaseManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/time/Scheduler.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ScriptedServices.h"
#include "engine/testing/TestFrames.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/api/ShelterApi.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "tests/items/operations/IdleProcessor.h"
#include "tests/net/ScriptedSender.h"

namespace battle {

using core::UniqueId;
using meta::ProductPurchasePaidApi;

namespace {

// Stores operations instead of running them, so a test can count what was delivered.
class TakingProcessor final : public items::IdleProcessor {
 public:
  std::vector<items::ItemOperationPtr> Received;

  void ReceiveOperation(const items::ItemOperationPtr& operation, const core::ConnectionIdPtr&) override {
    Received.push_back(operation);
  }
};

// The meta side's answer to a successful purchase. The tracking id is what the buyer's callback
// reports at the end.
ProductPurchasePaidApi::Response Granted(const UniqueId& trackingId) {
  auto operation = std::make_shared<meta::PurchaseAcknowledgedOperation>();
  operation->TrackingId = trackingId;
  ProductPurchasePaidApi::Response response;
  response.ResultOperation = std::move(operation);
  return response;
}

// A client in the shelter, with every way to pay.
class PurchaseManagerTest : public testing::Test {
 protected:
  // The order matters: config vars and account come first, then the advertisements, which the
  // rewarded source refers to, then the sources with their processor, and last the manager that
  // holds pointers to them.
  PurchaseManagerTest() {
    AppLovinAds::RegisterConfigVars(vars);
    accountManager.InitializeFrom(account.Account, &account.Items);
    accountManager.SetAccountContext(account.MakeContext());
    account.Account.ExternalLoginProvider = core::ExternalLoginProvider::GooglePlayGamesServices;
    ads.emplace(adService, scheduler, accountManager);
    store.emplace(products, sender, analytics.Manager, accountManager, storeService);
    rewardedAds.emplace(products, sender, analytics.Manager, accountManager, *ads);
    free.emplace(products, sender, analytics.Manager, accountManager);
    for (PurchaseSource* source : std::initializer_list<PurchaseSource*>{&*store, &*rewardedAds, &*free})
      source->InitializeFrom(&processor);
    manager.emplace(std::vector<IInAppPurchaseManager*>{&*rewardedAds, &*store, &*free});
  }

  // Ten short frames, 0.1 seconds in all, let pending tasks finish. The scheduler isn't ticked
  // here, so its timers stand still.
  void Pass() {
    for (int i = 0; i < 10; ++i) frames.Step(0.01);
  }
  std::string Products() {
    std::string skus;
    // The callback writes to a local string, so the listing has to end before this function
    // returns. The loop below answers every open question to bring that about.
    manager->GetProducts([&](InitializationResult, const std::vector<items::ItemPtr>& found) {
      for (const items::ItemPtr& product : found)
        skus += product->GetComponent<meta::InAppPurchaseComponent>()->Sku() + " ";
    });
    while (sender.Count()) {
      // Further questions can follow from an answer, so the loop runs until none is left. Each
      // product is allowed unless its name is in taken.
      if (const auto* question = sender.Next<meta::CanPurchaseProductApi::Request>()) {
        meta::CanPurchaseProductApi::Response response;
        response.Success = !taken.contains(question->Sku);
        sender.Answer<meta::CanPurchaseProductApi::Request>(response);
      } else {
        meta::GetProductsApi::Response response;
        response.Products = {IdOf(meta::StashProduct), IdOf(meta::StashOffer)};
        sender.Answer<meta::GetProductsApi::Request>(std::move(response));
      }
    }
    Pass();
    return skus;
  }
  // Returns whether the purchase was accepted at all. The outcome comes later in result, as the
  // number of the type and, if there is one, the purchase's id; until then it stays empty.
  bool Buy(const std::string& sku) {
    result.clear();
    return manager->MakePurchase(sku, [this](MakePurchaseResultType type, const UniqueId& id, meta::PaymentType) {
      result = std::to_string(static_cast<int>(type)) + (id.IsEmpty() ? "" : " " + id.ToString());
    });
  }

  // Answers the purchase, and the request for the inventory's pages that follows at once.
  ProductPurchasePaidApi::Request AnswerPurchase(const ProductPurchasePaidApi::Response& response) {
    // The request is returned so that a test can look at what was sent, such as the receipt.
    const auto request = sender.Answer<ProductPurchasePaidApi::Request>(response);
    meta::GetInventoryConfigurationUpdateResponse pages;
    pages.Inventory = accountManager.GetAccountContext()->GetInventoryConfigurationUpdateDto();
    sender.Answer<meta::GetInventoryConfigurationUpdateRequest>(pages);
    return request;
  }

  engine::TestFrames frames;
  core::ConfigVarManager vars;
  core::EventManager events;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  meta::TestAccount account;
  const items::ItemTemplatesRepository& products = meta::TestDesignData::Get().Templates;
  net::AccountManager accountManager{meta::TestDesignData::Get().Equipments, sender, auth, events, [] {}};
  QuietAnalytics analytics{accountManager};
  engine::ScriptedRewardedAds adService;
  engine::ScriptedStore storeService;
  core::Scheduler scheduler;
  TakingProcessor processor;
  // Optional, because these objects can be made only once the constructor has prepared vars and
  // account. Members are destroyed in reverse order, so the manager goes before the sources it
  // points to, and they go before the advertisements.
  std::optional<AppLovinAds> ads;
  std::optional<StoreInAppPurchaseManager> store;
  std::optional<RewardedAdManager> rewardedAds;
  std::optional<FreePurchaseManager> free;
  std::optional<PurchaseManager> manager;
  std::set<std::string> taken;  // products that the meta side no longer grants
  std::string result;
  const UniqueId purchase = UniqueId::New();
};

}  // namespace

TEST_F(PurchaseManagerTest, StorePurchasesTakeTheMetaSideTwice) {
  storeService.offers.Set("stash", {"4,99 EUR", "4.99", "EUR", true, false});
  storeService.offers.Set("stash-sale", {"2,99 EUR", "2.99", "EUR", true, false});
  EXPECT_FALSE(Buy("stash")) << "products can't be bought before they are listed";
  // The gifts come first although their source is the last one given to the manager.
  EXPECT_EQ(Products(), "gift gift-late stash stash-sale ");
  ASSERT_TRUE(Buy("stash"));
  EXPECT_FALSE(manager->MakePurchase("stash-sale", {})) << "only a single purchase runs at a time";
  meta::CanPurchaseProductApi::Response yes;
  yes.Success = true;
  // First contact with the meta side: the store is asked for money only after this permission.
  sender.Answer<meta::CanPurchaseProductApi::Request>(yes);
  Pass();
  EXPECT_EQ(storeService.calls.back(), "Buy(stash)");
  // Second contact: the receipt from the store goes to the meta side as the token of the request.
  storeService.Arrived.Raise("stash", "receipt");
  EXPECT_EQ(AnswerPurchase(Granted(purchase)).Token, "receipt");
  Pass();
  EXPECT_EQ(result, "0 " + purchase.ToString());
  EXPECT_EQ(processor.Received.size(), 1u);
  // The store is told last, after the grant, so a purchase isn't closed there before the player
  // has it.
  EXPECT_EQ(storeService.calls.back(), "Confirm(stash)");

  // The client asks for the products again. Each offer of the bought product counts as bought.
  storeService.offers.Find("stash")->hasReceipt = true;
  Products();
  EXPECT_TRUE(manager->AlreadyBought("stash-sale"));
  ASSERT_TRUE(Buy("stash-sale"));
  sender.Answer<meta::CanPurchaseProductApi::Request>(yes);
  Pass();
  storeService.Failed.Raise("stash-sale", engine::PurchaseFailure::CancelledByPlayer, "");
  // Type 0 without an id: this is how a cancelled purchase differs from a successful one, which
  // carries its id.
  EXPECT_EQ(result, "0") << "a cancelled purchase ends without an error";

  ASSERT_TRUE(Buy("stash-sale"));
  sender.Answer<meta::CanPurchaseProductApi::Request>(yes);
  Pass();
  // The purchase above still waits for the store. Initializing the source again drops it, and
  // after a new listing the product can be bought once more.
  store->InitializeFrom(&processor);
  Products();
  EXPECT_TRUE(Buy("stash-sale")) << "an abandoned purchase doesn't block the next";
}

TEST_F(PurchaseManagerTest, GiftsAreGoneOnceTheyWereTaken) {
  const engine::LogCapture log;
  Products();
  ASSERT_TRUE(Buy("gift"));
  ProductPurchasePaidApi::Response failure;
  failure.ErrorInfo = {"failed", meta::ErrorInfo::Code::UnknownError};
  // A gift goes straight to the purchase request, with no question beforehand. The failure leaves
  // it available for another try.
  AnswerPurchase(failure);
  Pass();
  EXPECT_EQ(result, "2");
  ASSERT_TRUE(Buy("gift"));
  AnswerPurchase(Granted(purchase));
  Pass();
  EXPECT_EQ(result, "0 " + purchase.ToString());
  EXPECT_EQ(Products(), "gift-late stash stash-sale ");
}

TEST_F(PurchaseManagerTest, GiftsNeedNoStore) {
  const engine::LogCapture log;
  storeService.servicesError = "no services";
  EXPECT_EQ(Products(), "gift gift-late ");
  taken = {"gift"};
  // The source is reset before the second listing, so that the changed answer about "gift" shows
  // in it.
  free->ResetStore();
  EXPECT_EQ(Products(), "gift-late ");
}

TEST_F(PurchaseManagerTest, UnpaidPurchasesAreNotDelivered) {
  const engine::LogCapture log;
  Products();
  // Wraps the manager for operations that have to be paid for, and reports an error code instead
  // of a result type.
  InAppPaymentService payments(*manager);
  meta::InAppPrice price;
  price.Sku = "stash";
  const std::function<void()> endings[] = {
      [&] { storeService.Failed.Raise("stash", engine::PurchaseFailure::CancelledByPlayer, ""); },
      [&] { storeService.Arrived.Raise("stash", ""); }};
  // Both endings must look the same to the payer: an error, and no request to the meta side. The
  // second one counts as unpaid although the store raises Arrived.
  for (const auto& end : endings) {
    // Fresh in each round and empty until the callback runs, so a callback that never comes fails
    // the comparison too.
    std::optional<items::ErrorCodes> error;
    payments.Pay(purchase, price, [&](const meta::PaymentResult& payment) { error = payment.Error; });
    meta::CanPurchaseProductApi::Response yes;
    yes.Success = true;
    sender.Answer<meta::CanPurchaseProductApi::Request>(yes);
    Pass();
    end();
    EXPECT_EQ(error, items::ErrorCodes::ServiceUnavailable);
    EXPECT_EQ(sender.Count(), 0u);
  }
}

TEST_F(PurchaseManagerTest, AdvertisementsAreLoadedAgainAndAgain) {
  const engine::LogCapture log;
  EXPECT_EQ(Products().find("supplies"), std::string::npos);
  adService.Initialized.Raise(true);
  // The wait doubles after each failure and stays at 16 seconds. For a wait of 4, nothing is
  // called after 3.5 seconds and exactly one call is made after 4.
  for (const int wait : {2, 4, 8, 16, 16}) {
    adService.calls.clear();
    adService.LoadFailed.Raise("");
    frames.Step(wait - 0.5);
    scheduler.SparseTick(0.5f);
    EXPECT_TRUE(adService.calls.empty()) << wait;
    frames.Step(0.5);
    scheduler.SparseTick(0.5f);
    EXPECT_EQ(adService.calls.size(), 1u) << wait;
  }
  EXPECT_FALSE(ads->IsReady());
  // Products paid with an advertisement are listed only while one is ready, so "supplies" appears
  // from here on.
  adService.isReady = true;
  adService.Loaded.Raise("");
  EXPECT_EQ(Products(), "gift gift-late supplies stash stash-sale ");
  for (const bool isShown : {false, true}) {
    ASSERT_TRUE(Buy("supplies"));
    EXPECT_EQ(adService.calls.back(), "Show()");
    // While the advertisement is on screen the meta side hears nothing; it is asked only once the
    // advertisement was displayed.
    EXPECT_EQ(sender.Count(), 0u);
    (isShown ? adService.Displayed : adService.DisplayFailed).Raise("");
    Pass();
    EXPECT_EQ(sender.Count(), isShown ? 2u : 0u) << result;
    // After a displayed advertisement the result is still empty, because the requests haven't been
    // answered. A failed one ends the purchase at once.
    EXPECT_EQ(result, isShown ? "" : "1") << "a failed advertisement doesn't ask for a new login";
    // Each attempt uses up the advertisement, so another has to be reported as loaded before the
    // next round.
    adService.Loaded.Raise("");
  }
}

}  // namespace battle
