/*
 * Trades between two accounts on the offline market and checks that money and goods add up
 * afterwards. Most tests send requests through the server as JSON, as a client does, by way of
 * Trade. The test of failing steps runs the operation manager directly over a provider that breaks
 * at a chosen call. CountAll is the common measure: it sums stashes, letters and lots of seller
 * and buyer, so only fees may change it. Some tests also save, end and reopen the game, to see
 * that lots and cancellations outlast a restart.
 */
#include <functional>

#include "OfflineMetaServerFixture.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "meta/api/MarketApi.h"
#include "meta/market/BuyLotOperation.h"
#include "meta/market/CancelLotOperation.h"
#include "meta/market/InternalOperations.h"
#include "meta/market/MarketOperationManager.h"
#include "meta/market/PlaceLotOperation.h"
#include "meta/operations/ItemOperationManager.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMarketProvider.h"

namespace app {

namespace {

using core::UniqueId;
using meta::market::BuyLotItemOperationRequest;
using meta::market::BuyLotItemOperationResponse;
using meta::market::CancelLotItemOperationRequest;
using meta::market::CancelLotItemOperationResponse;
using meta::market::PlaceLotItemOperationRequest;
using meta::market::PlaceLotItemOperationResponse;

// Templates of items. Parse gives an optional that is dereferenced at once, so these texts must be
// valid ids.
const UniqueId kMoney = *UniqueId::Parse("17e00000-0000-4000-8000-000000000001");
const UniqueId kCartridges = *UniqueId::Parse("17e00000-0000-4000-8000-000000000003");  // has stacks of 60
const UniqueId kPistolCartridges = *UniqueId::Parse("17e00000-0000-4000-8000-000000000022");
const UniqueId kMagazine = *UniqueId::Parse("17e00000-0000-4000-8000-000000000004");
const UniqueId kRifle = *UniqueId::Parse("17e00000-0000-4000-8000-000000000005");

// The fee for the usual price is 10 percent, traders have a slot up to a rating of 100, and cancelled lots return after
// 60 seconds.
constexpr const char* kMarketConfiguration = R"({
  "PlaceLotCommissions": [{"Ti": 0.05, "Tr": 0.05, "PowerMultiplier": 1.25, "PowerBase": 4, "LogBase": 10}],
  "LotCancelationTimeout": 60, "LetterWithLotItemForConsumer": {},
  "RatingConfiguration": {"SuccessDealMultiplier": 0.001, "FailedDealMultiplier": 0.001}})";

// Fails at the given step of a deal. Steps are the calls that can fail.
class FailingProvider final : public meta::market::IMarketProvider {
 public:
  FailingProvider(net::OfflineMarketProvider& provider, int failingStep)
      : _provider(provider), _stepsLeft(failingStep) {}
  // False if the operation ended before it reached the failing step, which tells a test that it
  // has tried every step.
  bool HasFailed() const { return _stepsLeft <= 0; }

  // Calls that are simply passed on, like these three, don't count as steps.
  UniqueId AccountId() const override { return _provider.AccountId(); }
  meta::market::ILots& Lots() override { return _provider.Lots(); }
  meta::market::ITraders& Traders() override { return _provider.Traders(); }
  // A failure looks like an account that is gone.
  bool HasAccount(const UniqueId& accountId) const override { return !Fails() && _provider.HasAccount(accountId); }
  void SendLetterWithMoneyToTrader(std::vector<items::ItemWithContainerDto> money, const UniqueId& traderAccountId,
                                   const UniqueId& lotId) override {
    _provider.SendLetterWithMoneyToTrader(std::move(money), traderAccountId, lotId);
  }
  // Takes its arguments by value, so the coroutine owns them while it's suspended.
  engine::Task<items::ItemOperationPtr> ExecuteInternalOperationOnMeta(items::ItemOperationPtr operation,
                                                                       std::string requestId) override {
    // One call makes two steps, because it can fail in two ways: by an exception and by an empty
    // response. Both happen before the real operation runs, so nothing has changed in the account
    // yet.
    if (Fails()) throw engine::Error("The account's service is gone");
    if (Fails()) co_return nullptr;
    const auto task = _provider.ExecuteInternalOperationOnMeta(std::move(operation), std::move(requestId));
    const items::ItemOperationPtr response = co_await task;
    // Runs after the account has changed but before the market's operation goes on, so a test can
    // interfere just between the two.
    if (AfterOperation) AfterOperation(*response);
    co_return response;
  }
  std::optional<items::LetterToSendDescription> CreateLetterWithLotItemForConsumer(const std::string& lotItemJson,
                                                                                   int32_t count, const UniqueId& lotId,
                                                                                   const UniqueId& traderId) override {
    // Fails as an empty optional, which the caller must handle before it gives the goods away.
    if (Fails()) return std::nullopt;
    return _provider.CreateLetterWithLotItemForConsumer(lotItemJson, count, lotId, traderId);
  }
  const meta::market::MarketConfigurationData& GetMarketConfiguration() const override {
    return _provider.GetMarketConfiguration();
  }
  std::optional<meta::market::BigAmounts> CalculateLotTax(const items::Item& itemForLot, int32_t count,
                                                          const items::PriceDto& pricePerItem) const override {
    return Fails() ? std::nullopt : _provider.CalculateLotTax(itemForLot, count, pricePerItem);
  }
  items::PriceDto PriceFromJson(const std::string& jsonString) const override {
    // Here a failure is an exception, as the return type has no empty value.
    if (Fails()) throw engine::Error("Nobody can read this");
    return _provider.PriceFromJson(jsonString);
  }
  std::string PriceToJson(const items::PriceDto& price) const override { return _provider.PriceToJson(price); }
  std::string ItemToJson(const items::Item& item) const override { return _provider.ItemToJson(item); }
  items::ItemPtr CreateItemForLot(const items::ItemWithContainerDto& itemWithContainer) const override {
    return Fails() ? nullptr : _provider.CreateItemForLot(itemWithContainer);
  }
  std::vector<items::ItemWithContainerDto> CreateCartridges(
      std::span<const items::ItemWithContainerDto> items) const override {
    return _provider.CreateCartridges(items);
  }

  // Optional: an empty function is skipped. Set it before the operation starts.
  std::function<void(const items::AbstractItemOperation& response)> AfterOperation;

 private:
  // True exactly once. With a failing step of 3 the counter goes 2, 1, 0, and the third call
  // fails; the fourth makes it -1 and works again. The code that cleans up after the failure
  // therefore meets a working provider.
  bool Fails() const { return --_stepsLeft == 0; }

  net::OfflineMarketProvider& _provider;
  // Mutable, since const methods count as steps too. Zero or less means that the failure has
  // happened.
  mutable int _stepsLeft;
};

class OfflineMarketTest : public OfflineMetaServerTest {
 protected:
  // The configuration must be in place before the server starts. Open is separate so that tests
  // can start again later without adding the file twice.
  void SetUp() override {
    host.Assets().AddFile("Repositories/market_configuration.json", kMarketConfiguration);
    Open();
  }
  // The seller logs in first, so the buyer is the client's current account afterwards. Trade names
  // its account explicitly and doesn't depend on this. After a restart from saved data the same
  // devices get their accounts back.
  void Open() {
    Start();
    seller = LogIn();
    buyer = LogIn("another device");
  }

  items::IItemsContainer& StashOf(const UniqueId& accountId) {
    return *MetaServer().GetAccountContext(accountId)->GetInventoryContainer();
  }
  // Only for stackable templates, as the quantity is set on that component without a check.
  // Returns the id by which the stack can be offered.
  UniqueId Give(const UniqueId& accountId, const UniqueId& templateId, int32_t quantity) {
    const items::ItemPtr item = MetaServer().GetAccountContext(accountId)->ItemsManager().Create(templateId);
    item->GetComponent<items::StackableComponent>()->Quantity = quantity;
    EXPECT_TRUE(items::ItemsContainerUtils::AddItemInNestedContainer(StashOf(accountId), *item));
    return item->Id();
  }
  // Adds up quantities and not stacks: stacks of 60 and 10 count as 70.
  int32_t CountInStash(const UniqueId& accountId, const UniqueId& templateId) {
    int32_t count = 0;
    for (const items::Item& item : StashOf(accountId).GetItems(true))
      if (item.TemplateId() == templateId) count += items::ItemUtils::GetQuantity(item);
    return count;
  }
  // The items of a template in all letters, as new items.
  std::vector<items::ItemPtr> ReadLetters(const UniqueId& accountId, const UniqueId& templateId) {
    items::MetaItemsManager itemsManager(entry->RootScope().Get<items::IItemTemplatesRepository>());
    std::vector<items::ItemPtr> found;
    for (const items::Letter& letter : MetaServer().GetAccountContext(accountId)->Mailbox()) {
      // Letters without items are skipped. Reading doesn't claim a letter, so its items stay there
      // and can be counted again.
      const auto* reward = letter.GetReward<items::ItemsReward>();
      if (!reward) continue;
      for (const items::ItemWithContainerDto& dto : reward->Items)
        if (dto.Item.TemplateId == templateId) found.push_back(itemsManager.Create(dto.Item));
    }
    return found;
  }
  int32_t CountInLetters(const UniqueId& accountId, const UniqueId& templateId) {
    int32_t count = 0;
    for (const items::ItemPtr& item : ReadLetters(accountId, templateId)) count += items::ItemUtils::GetQuantity(*item);
    return count;
  }
  // Counts in the stashes and letters of buyer and seller, and on the market.
  int32_t CountAll(const UniqueId& templateId) {
    int32_t count = 0;
    for (const UniqueId& accountId : {seller, buyer}) {
      count += CountInStash(accountId, templateId) + CountInLetters(accountId, templateId);
      // An account that has never traded may have no trader, and then has nothing on the market.
      if (const auto trader = MetaServer().Market().Traders().GetTraderWithLots(accountId))
        for (const auto& lot : trader->Lots) count += lot->ItemTemplateId == templateId ? lot->Count : 0;
    }
    return count;
  }

  // Serializes the request and the answer, so their JSON form is tested along with the trade.
  // Every call has a new request id, so repeating a trade is a new request and not a second
  // sending of the old one.
  template <class TResponse>
  std::shared_ptr<TResponse> Trade(const UniqueId& accountId,
                                   std::shared_ptr<meta::market::AbstractMarketOperationRequest> operation) {
    const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
    meta::MarketOperationApi::Request request;
    request.Operation = std::move(operation);
    const engine::HttpResponse response = Post(accountId, std::string(meta::MarketOperationApi::Request::kRelativeUrl),
                                               UniqueId::New().ToString(), serializer.SerializeObject(request));
    const auto answer = serializer.DeserializeObject<meta::MarketOperationApi::Response>(response.body);
    auto result = std::dynamic_pointer_cast<TResponse>(answer.Result);
    EXPECT_TRUE(result) << response.body << log.Text();
    // After a failed expectation callers still get an object, as they dereference the result at
    // once.
    return result ? result : std::make_shared<TResponse>();
  }
  // Ids and counts belong together by index: {a, b} with {60, 10} offers 60 of a and 10 of b. The
  // price is for one unit, in money. Lists that don't fit together are allowed, for tests of
  // refusals.
  static auto MakeOffer(std::vector<UniqueId> itemIds, std::vector<int32_t> counts, int32_t price) {
    const auto request = std::make_shared<PlaceLotItemOperationRequest>();
    request->ItemIds = std::move(itemIds);
    request->ItemCounts = std::move(counts);
    request->PricePerItem.Items = {{kMoney, price}};
    return request;
  }
  // Expects success. Gives the empty id if no lot was created.
  UniqueId Offer(std::vector<UniqueId> itemIds, std::vector<int32_t> counts, int32_t price) {
    const auto response = Trade<PlaceLotItemOperationResponse>(seller, MakeOffer(itemIds, counts, price));
    EXPECT_EQ(response->Status, PlaceLotItemOperationResponse::Statuses::Success) << log.Text();
    return response->CreatedLot ? response->CreatedLot->Id : UniqueId::Empty;
  }
  static auto MakePurchase(const UniqueId& lotId, int32_t count) {
    const auto request = std::make_shared<BuyLotItemOperationRequest>();
    request->LotId = lotId;
    request->Count = count;
    return request;
  }
  auto Buy(const UniqueId& accountId, const UniqueId& lotId, int32_t count) {
    return Trade<BuyLotItemOperationResponse>(accountId, MakePurchase(lotId, count))->Status;
  }
  auto Cancel(const UniqueId& accountId, const UniqueId& lotId) {
    const auto request = std::make_shared<CancelLotItemOperationRequest>();
    request->LotId = lotId;
    return Trade<CancelLotItemOperationResponse>(accountId, request)->Status;
  }
  // The seller must have a trader already, as after a first offer.
  float RatingOfSeller() { return MetaServer().Market().Traders().GetTraderWithLots(seller)->Rating; }

  UniqueId seller, buyer;
};

using Bought = BuyLotItemOperationResponse::Statuses;
using Cancelled = CancelLotItemOperationResponse::Statuses;

}  // namespace

TEST_F(OfflineMarketTest, PlayersBuyAndSellLots) {
  const UniqueId first = Give(seller, kCartridges, 60), second = Give(seller, kCartridges, 60);
  const UniqueId third = Give(seller, kCartridges, 60);
  Give(buyer, kMoney, 10'000);
  // Measured after the gifts, because the accounts may own money and cartridges from the start.
  const int32_t richness = CountInStash(buyer, kMoney);
  const int32_t savings = CountInStash(seller, kMoney), stock = CountInStash(seller, kCartridges);
  // Three stacks become one lot of 60 + 60 + 10 = 130 units. At 4 each that is 520, and the fee of
  // 10 percent is 52, paid at once.
  const UniqueId lot = Offer({first, second, third}, {60, 60, 10}, 4);
  EXPECT_EQ(CountInStash(seller, kMoney), savings - 52);
  EXPECT_EQ(CountInStash(seller, kCartridges), stock - 130);

  // Sellers can't buy their own lots, and asking for more than is left gets the same answer as a
  // sold lot. Counts below 1 are refused as incorrect. None of these four may change the lot, or
  // the purchase of 129 would fail.
  EXPECT_EQ(Buy(seller, lot, 1), Bought::AlreadyBought);
  EXPECT_EQ(Buy(buyer, lot, 0), Bought::IncorrectRequest);
  EXPECT_EQ(Buy(buyer, lot, -5), Bought::IncorrectRequest);
  EXPECT_EQ(Buy(buyer, lot, 131), Bought::AlreadyBought);
  EXPECT_EQ(Buy(buyer, lot, 129), Bought::Success);
  EXPECT_EQ(CountInStash(buyer, kMoney), richness - 4 * 129);
  // The seller is paid by letter, the whole price without another deduction.
  EXPECT_EQ(CountInLetters(seller, kMoney), 4 * 129);
  std::vector<int32_t> stacks;
  for (const items::ItemPtr& item : ReadLetters(buyer, kCartridges)) {
    stacks.push_back(items::ItemUtils::GetQuantity(*item));
    EXPECT_EQ(items::ItemUtils::GetSelfStatuses(*item), items::ItemStatusId::FromMarket);
  }
  // 129 units are split again into stacks of at most 60: 60 + 60 + 9.
  EXPECT_EQ(stacks, (std::vector{60, 60, 9}));

  // Two players want the last unit.
  EXPECT_EQ(Buy(buyer, lot, 1), Bought::Success);
  EXPECT_EQ(Buy(LogIn("a third device"), lot, 1), Bought::AlreadyBought);
  EXPECT_EQ(Cancel(seller, lot), Cancelled::AlreadyBought);
  // The price only moved from buyer to seller, so the fee is all that left the two accounts.
  EXPECT_EQ(CountAll(kMoney), savings + richness - 52);
  // The rating grows by 0.001 of the money earned: 516 + 4 = 520 gives 0.52. The refused
  // cancellation costs nothing.
  EXPECT_NEAR(RatingOfSeller(), 0.52, 1e-4);
}

TEST_F(OfflineMarketTest, RefusesUnsellableItems) {
  const UniqueId cartridges = Give(seller, kCartridges, 60), money = Give(seller, kMoney, 5);
  const UniqueId foreign = Give(buyer, kCartridges, 60);
  const std::shared_ptr<net::OfflineAccountContext> account = MetaServer().GetAccountContext(seller);
  // A shelter module belongs to the seller's account too, but isn't an item that can be sold.
  const UniqueId module = (*account->GetShelterModules().begin()).Id();
  const int32_t stock = CountAll(kCartridges), savings = CountAll(kMoney);
  // In order: nothing, no units, more than the stack has, more counts than items, the same stack
  // twice, a price of zero, a negative price, different templates in one lot, money, an item of
  // another player, a module, and a fee nobody can pay. In the last, 60 units cost
  // 120'000'000'000, far beyond 32 bits, so the sum mustn't wrap to something small.
  const std::vector<std::shared_ptr<PlaceLotItemOperationRequest>> offers = {
      MakeOffer({}, {}, 4),
      MakeOffer({cartridges}, {0}, 4),
      MakeOffer({cartridges}, {61}, 4),
      MakeOffer({cartridges}, {1, 1}, 4),
      MakeOffer({cartridges, cartridges}, {1, 1}, 4),
      MakeOffer({cartridges}, {1}, 0),
      MakeOffer({cartridges}, {1}, -4),
      MakeOffer({cartridges, money}, {1, 1}, 4),
      MakeOffer({money}, {1}, 4),
      MakeOffer({foreign}, {1}, 4),
      MakeOffer({module}, {1}, 4),
      MakeOffer({cartridges}, {60}, 2'000'000'000)};  // the fee is too high for every player
  for (const auto& offer : offers) {
    EXPECT_NE(Trade<PlaceLotItemOperationResponse>(seller, offer)->Status,
              PlaceLotItemOperationResponse::Statuses::Success);
    // Checked after each offer, so that a refusal which keeps goods or fee is found at the offer
    // that caused it.
    EXPECT_EQ(CountAll(kCartridges), stock);
    EXPECT_EQ(CountAll(kMoney), savings);
  }
  EXPECT_TRUE(MetaServer().Market().Traders().GetTraderWithLots(seller)->Lots.empty());
  // This offer is good and fills the slot. The next would be good as well, with 59 cartridges left
  // in the stack, so only the slot can be the reason to refuse it.
  Offer({cartridges}, {1}, 4);
  EXPECT_NE(Trade<PlaceLotItemOperationResponse>(seller, MakeOffer({cartridges}, {1}, 4))->Status,
            PlaceLotItemOperationResponse::Statuses::Success)
      << "the trader has a single slot";
}

TEST_F(OfflineMarketTest, CartridgesComeBackFromWeaponsOnSale) {
  items::IItemsManager& itemsManager = MetaServer().GetAccountContext(seller)->ItemsManager();
  // Made by hand and not with Give, which needs a stackable item.
  const items::ItemPtr rifle = itemsManager.Create(kRifle), magazine = itemsManager.Create(kMagazine);
  const items::ItemPtr cartridges = itemsManager.Create(kCartridges);
  cartridges->GetComponent<items::StackableComponent>()->Quantity = 12;
  // Built from the inside out: cartridges into the magazine, magazine into the rifle, rifle into
  // the stash.
  ASSERT_TRUE(magazine->GetComponent<items::MagazineComponent>()->Load(*cartridges));
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine));
  ASSERT_TRUE(items::ItemsContainerUtils::AddItemInNestedContainer(StashOf(seller), *rifle));
  // So that the fee can't be what stops the offer.
  Give(seller, kMoney, 10'000);
  Offer({rifle->Id()}, {1}, 400);
  // The weapon is sold without its ammunition: all 12 cartridges return to the seller by letter.
  EXPECT_EQ(CountInLetters(seller, kCartridges), 12);
}

// Neither money nor goods may be lost or doubled, whichever step fails.
TEST_F(OfflineMarketTest, EveryStepMayFail) {
  Give(buyer, kMoney, 10'000);
  const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
  engine::Scope& scope = ClientScope();
  // The provider works with the same services as in the game, and only the layer above it is made
  // to fail.
  const net::OfflineMarketProvider::Services services{MetaServer(), scope.Get<meta::ItemOperationManager>(),
                                                      scope.Get<items::IItemTemplatesRepository>(),
                                                      scope.Get<items::IGameplayConstantsDataRepository>(), serializer};
  // Returns whether a step has failed.
  const auto run = [&](const UniqueId& accountId, const auto& request, int failingStep,
                       std::function<void(const items::AbstractItemOperation&)> afterOperation = {}) {
    net::OfflineMarketProvider provider(services, accountId);
    FailingProvider failing(provider, failingStep);
    failing.AfterOperation = std::move(afterOperation);
    meta::market::MarketOperationManager manager(failing);
    Finish(manager.ExecuteOperation(request, UniqueId::New().ToString()));
    return failing.HasFailed();
  };

  const UniqueId cartridges = Give(seller, kCartridges, 60);
  // Includes the buyer's 10'000 and must stay the same wherever the money moves.
  const int32_t stock = CountAll(kCartridges), savings = CountAll(kMoney);
  // Asks the market anew each time, as lots come and go between the runs.
  const auto getLots = [&] { return MetaServer().Market().Traders().GetTraderWithLots(seller)->Lots; };
  int steps = 1;
  // Tries to fail at step 1, then 2 and so on. The first run that gets through without a failure
  // returns false, ends the loop and leaves its lot on the market.
  for (; run(seller, MakeOffer({cartridges}, {20}, 4), steps); ++steps) {
    EXPECT_TRUE(getLots().empty()) << steps;
    EXPECT_EQ(CountAll(kCartridges), stock) << steps;
    EXPECT_EQ(CountAll(kMoney), savings) << steps;
  }
  // Placing a lot has six steps that can fail, and the seventh run succeeds. If an operation gains
  // or loses such a call, this number changes with it.
  EXPECT_EQ(steps, 7);
  ASSERT_EQ(getLots().size(), 1u) << log.Text();
  // 20 units at 4 are 80, with a fee of 8. Failed runs have cost nothing.
  EXPECT_EQ(CountAll(kMoney), savings - 8);

  const UniqueId lot = getLots()[0]->Id;
  // The same for the purchase of the whole lot. After a failure the lot must still offer all 20
  // units, ready for the next run.
  for (steps = 1; run(buyer, MakePurchase(lot, 20), steps); ++steps) {
    EXPECT_EQ(getLots().at(0)->Count, 20) << steps;
    EXPECT_EQ(CountAll(kCartridges), stock) << steps;
    EXPECT_EQ(CountAll(kMoney), savings - 8) << steps;
  }
  // Seven steps can fail, so the eighth run buys the lot.
  EXPECT_EQ(steps, 8);
  EXPECT_TRUE(getLots().empty());
  EXPECT_EQ(CountAll(kCartridges), stock);
  // The 80 are now in a letter to the seller and the cartridges in one to the buyer, and CountAll
  // sees both.
  EXPECT_EQ(CountAll(kMoney), savings - 8);

  // The lot disappears while its goods are being taken: goods and fee return by letter.
  run(seller, MakeOffer({cartridges}, {20}, 4), 100, [&](const items::AbstractItemOperation& response) {
    // Waits for the response that the goods were taken, as other operations on the account pass
    // here too. The first lot is sold, so the one at index 0 is the lot being placed. Step 100 is
    // never reached, so this deletion is the only disturbance.
    if (engine::As<meta::market::TakeItemsFromAccountItemOperationResponse>(&response))
      MetaServer().Market().Lots().DeleteLot(*getLots().at(0));
  });
  // Exactly 20 also shows that none of the failed runs above sent goods by letter.
  EXPECT_EQ(CountInLetters(seller, kCartridges), 20);
  EXPECT_EQ(CountAll(kCartridges), stock);
  // Only the 8 for the first lot are gone, so the second fee was returned.
  EXPECT_EQ(CountAll(kMoney), savings - 8);
}

TEST_F(OfflineMarketTest, UnsoldGoodsComeBackByLetter) {
  // Counted before the gift of 60, which is made inside the next statement.
  const int32_t stock = CountInStash(seller, kCartridges) + 60;
  const UniqueId lot = Offer({Give(seller, kCartridges, 60)}, {4}, 250);
  // Only the owner can cancel a lot.
  EXPECT_EQ(Cancel(buyer, lot), Cancelled::AlreadyBought);
  // Saving takes a while. Ending earlier would restart from data without the lot.
  WaitUntil([&] { return Saved().find(lot.ToString()) != std::string::npos; });
  EndWith(Saved());
  Open();
  const float rating = RatingOfSeller();
  EXPECT_EQ(Cancel(seller, lot), Cancelled::Success);
  EXPECT_EQ(Cancel(seller, lot), Cancelled::AlreadyBought);
  // A cancelled lot costs 0.001 of its value: 4 units at 250 are 1000, so the rating falls by 1.
  // The second attempt is refused and mustn't lower it again.
  EXPECT_NEAR(RatingOfSeller(), rating - 1, 1e-4);
  WaitUntil([&] { return Saved().find("CanceledAtUtc") != std::string::npos; });
  EndWith(Saved());
  Open();
  // 40 of the 60 seconds: the restart mustn't bring the goods back early, and meanwhile they're
  // neither in a letter nor in the stash.
  Wait(40);
  EXPECT_EQ(CountInLetters(seller, kCartridges), 0);
  EXPECT_EQ(CountInStash(seller, kCartridges), stock - 4);
  WaitUntil([&] { return CountInLetters(seller, kCartridges) > 0; });
  // The buyer's own cartridges are in CountAll too and are taken out here. What remains is the
  // seller's full stock, with the 4 back.
  EXPECT_EQ(CountAll(kCartridges) - CountInStash(buyer, kCartridges), stock);
  // Returned goods don't get the mark that bought ones carry.
  EXPECT_EQ(items::ItemUtils::GetSelfStatuses(*ReadLetters(seller, kCartridges).at(0)), items::ItemStatusId::None);
  EXPECT_EQ(Buy(buyer, lot, 1), Bought::AlreadyBought);
}

TEST_F(OfflineMarketTest, LotsOfAbsentPlayersCantBeBought) {
  const UniqueId bought = Give(seller, kPistolCartridges, 60);
  items::Item& item = *MetaServer().GetAccountContext(seller)->ItemsManager().Find(bought);
  // The old tracking is removed first, so that the item has just the one that marks it as bought
  // for real money.
  item.TryRemoveComponent<items::TrackingComponent>();
  item.AddComponent(std::make_unique<items::TrackingComponent>(items::TrackingType::InAppPurchase, UniqueId::New()));
  const UniqueId lot = Offer({bought}, {60}, 1);
  Give(buyer, kMoney, 10);
  MetaServer().AccountLeft(seller);
  // The account isn't unloaded at once. Until its context is gone, a purchase could still work.
  WaitUntil([&] { return !MetaServer().HasContext(seller); });
  EXPECT_EQ(Buy(buyer, lot, 1), Bought::AlreadyBought);
  EXPECT_EQ(LogIn(), seller);
  // The same lot sells again once its owner is back, and 59 units stay on the market.
  EXPECT_EQ(Buy(buyer, lot, 1), Bought::Success);
  // The flag only requests the wipe. The next request is the seller's, who logged in last, and
  // after the new login the lot must be gone.
  MetaServer().GetAccountContext(seller)->PartialWipeRequested.emplace();
  Ask(meta::GetAccountInfoRequest());
  EXPECT_EQ(LogIn(), seller);
  EXPECT_EQ(Buy(buyer, lot, 1), Bought::AlreadyBought);
  // One unit stands for the 59 that were left.
  EXPECT_EQ(CountInLetters(seller, kPistolCartridges), 1) << "goods bought for real money return as a single unit";
}

}  // namespace app
