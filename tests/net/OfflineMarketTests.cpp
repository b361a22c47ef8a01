/*
 * Tests the offline market through its lots: who may buy or cancel them, how they are paged and
 * how they are counted per category. The fixture loads six item templates that form a small
 * category tree, and the tests put lots up through `Offer` and read them back from `lots`. Time
 * stands still unless a test advances `clock`, and a test that looks at category counts has to
 * call `Tick` after that.
 */
#include <gtest/gtest.h>

#include "core/Register.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/ManualClock.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "meta/Register.h"
#include "net/offline/OfflineMarket.h"

namespace net {

namespace {

using core::UniqueId;
using meta::market::MarketLotPtr;
using meta::market::MarketLotState;
using meta::market::MarketLotTable;

// The number must have a single digit: the text before it leaves room for just the last of the
// twelve digits in the final group.
UniqueId Id(int number) {
  return *UniqueId::Parse("00000000-0000-0000-0000-00000000000" + std::to_string(number));
}
// Ids 1 to 3 are categories and 4 to 6 are items. `kTemplates` spells the same ids out, so both
// must change together.
const UniqueId kRoot = Id(1), kGear = Id(2), kTools = Id(3), kKnife = Id(4), kRope = Id(5), kSaw = Id(6);

// The root accepts the categories 2 and 3. Category 2 accepts the root again and the items 4 and 5, category 3 accepts
// the item 6.
constexpr std::string_view kTemplates = R"([
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent},
    {"$type": @FleaMarketCategory, "_readonlyData": {"ItemsFilter": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 1,
      "_templateIds": ["00000000-0000-0000-0000-000000000002", "00000000-0000-0000-0000-000000000003"]}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [{"$type": @BaseComponent},
    {"$type": @FleaMarketCategory, "_readonlyData": {"ItemsFilter": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 1,
      "_templateIds": ["00000000-0000-0000-0000-000000000001", "00000000-0000-0000-0000-000000000004",
                       "00000000-0000-0000-0000-000000000005"]}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000003", "_components": [{"$type": @BaseComponent},
    {"$type": @FleaMarketCategory, "_readonlyData": {"ItemsFilter": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 1,
      "_templateIds": ["00000000-0000-0000-0000-000000000006"]}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000004", "_components": [{"$type": @BaseComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000005", "_components": [{"$type": @BaseComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000006", "_components": [{"$type": @BaseComponent}]}])";

class OfflineMarketTest : public testing::Test {
 protected:
  // The members are built before this body runs, so the market receives its repositories while
  // they are still empty, and they are filled only here. `MarketCategories` names id 1 as the root
  // of the tree.
  OfflineMarketTest() {
    Load(_templates, kTemplates);
    Load(_parameters, R"({"MarketCategories": "00000000-0000-0000-0000-000000000001"})");
    Load(_configuration, "{}");
  }
  MarketLotPtr Offer(const UniqueId& templateId, uint64_t price, int32_t count = 1,
                     MarketLotState state = MarketLotState::ReadyToBuy) {
    // The state is set before the lot is handed over, so that the market first sees it in the
    // state under test. The returned pointer lets tests check that they get this very lot back,
    // not just an equal one.
    const auto lot =
        std::make_shared<MarketLotTable>(MarketLotTable::Create(templateId, count, seller, price, "{}", "{}"));
    lot->State = state;
    EXPECT_TRUE(lots.CreateLot(lot));
    return lot;
  }
  void Tick() {
    market.Tick([](const UniqueId&, items::LetterToSendDescription) {});
  }
  // Asks for knives and ropes only, so a saw on offer must not show up in a page.
  std::vector<MarketLotPtr> Page(int32_t page, int32_t size) {
    std::vector<MarketLotPtr> found;
    for (const auto& row : lots.GetLotsOnPage(std::vector{kKnife, kRope}, page, size)) found.push_back(row.Lot);
    return found;
  }

 private:
  // `@Item` and the like aren't JSON, so the text has to pass through `WithTypeIds` before the
  // repository parses it.
  void Load(core::DataRepository& repository, std::string_view text) {
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(_types, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(repository.Load(engine::WithTypeIds(std::string(text))));
  }
  // Runs as the initializer of `_types`, so the types are registered before the resolver is built.
  // The registry is shared, so the same types are registered again for every test of this fixture.
  static engine::TypeRegistry& Types() {
    engine::TypeRegistry& types = engine::TypeRegistry::Shared();
    core::RegisterTypes(types);
    items::RegisterTypes(types);
    meta::RegisterTypes(types);
    return types;
  }

  core::TypeResolver _types{Types()};
  items::ItemTemplatesRepository _templates;
  items::UnclassifiedGameParametersDataRepository _parameters;
  meta::market::MarketConfigurationDataRepository _configuration;

 protected:
  // Declared before `market`, so that the manual clock is in place when the market is built and is
  // still there when it is destroyed.
  engine::ManualClock clock;
  OfflineMarketService market{_templates, _parameters, _configuration, _types};
  OfflineLots& lots = market.Lots();
  const UniqueId seller = UniqueId::New();
  const UniqueId buyer = UniqueId::New();
};

using Counts = engine::OrderedMap<UniqueId, int32_t>;

}  // namespace

TEST_F(OfflineMarketTest, CountsTheLotsOfEachCategoryEveryTenSeconds) {
  // Lots are counted, not units: these 30 knives are one lot. With the lot whose cancellation is
  // requested that makes 2 knives, while the pending rope isn't counted.
  Offer(kKnife, 1, 30);
  Offer(kKnife, 2, 1, MarketLotState::CancelRequested);
  Offer(kRope, 3, 1, MarketLotState::Pending);
  Tick();
  // Comes after the first count. At 9 seconds the root still shows only `kGear` with 2; at 10
  // seconds the next count adds `kTools` with 1.
  Offer(kSaw, 3);
  clock.Advance(engine::Duration::FromSeconds(9));
  Tick();
  EXPECT_EQ(lots.GetLotsCountForItemTemplate(kKnife), 2);
  EXPECT_EQ(lots.GetLotsCountForCategory(kRoot), 2);
  EXPECT_EQ(lots.GetLotsCountInsideCategory(kRoot), (Counts{{kGear, 2}}));
  EXPECT_EQ(lots.GetLotsCountInsideCategory(kGear), (Counts{{kKnife, 2}}));
  // Category 2 contains the root again, so the walk through the tree has to end in spite of the
  // cycle and name each item once.
  EXPECT_EQ(lots.GetItemTemplatesForCategory(kRoot), (std::vector{kKnife, kRope, kSaw}));
  EXPECT_TRUE(lots.GetItemTemplatesForCategory(kKnife).empty());
  clock.Advance(engine::Duration::FromSeconds(1));
  Tick();
  EXPECT_EQ(lots.GetLotsCountInsideCategory(kRoot), (Counts{{kGear, 2}, {kTools, 1}}));
}

TEST_F(OfflineMarketTest, ListsTheCheapestFirst) {
  // Equal prices keep the order in which the lots were created, so the rope for 3 comes first,
  // then `five`, then `another`.
  const MarketLotPtr five = Offer(kKnife, 5), three = Offer(kRope, 3), another = Offer(kKnife, 5);
  Offer(kSaw, 1);
  Offer(kKnife, 1, 1, MarketLotState::Pending);
  EXPECT_EQ(Page(0, 50), (std::vector{three, five, another}));
  // Pages count from 0. Page 1 of size 2 begins at the third lot, and page 2 would begin at the
  // fifth of three, so it is empty.
  EXPECT_EQ(Page(1, 2), std::vector{another});
  EXPECT_TRUE(Page(2, 2).empty());
  // The first index, 2147483647 * 50, doesn't fit into 32 bits. Such a page has to be empty, not
  // wrap around to lots that exist.
  EXPECT_TRUE(Page(std::numeric_limits<int32_t>::max(), 50).empty());
}

TEST_F(OfflineMarketTest, SellsEachUnitOnce) {
  const MarketLotPtr lot = Offer(kKnife, 5, 2);
  // None of these four may change the lot: the seller can't buy from himself, 3 is more than the 2
  // units there are, and a count has to be positive.
  EXPECT_FALSE(lots.TryDecreaseLotCount(lot->Id, 1, seller));
  EXPECT_FALSE(lots.TryDecreaseLotCount(lot->Id, 3, buyer));
  EXPECT_FALSE(lots.TryDecreaseLotCount(lot->Id, 0, buyer));
  EXPECT_FALSE(lots.TryDecreaseLotCount(lot->Id, -1, buyer));
  EXPECT_EQ(lots.TryDecreaseLotCount(lot->Id, 1, buyer), lot);
  EXPECT_FALSE(lots.CancelLot(buyer, lot->Id));
  EXPECT_EQ(lots.CancelLot(seller, lot->Id), lot);
  EXPECT_FALSE(lots.CancelLot(seller, lot->Id));
  // A requested cancellation doesn't stop the sale of the unit that is left. The purchase after it
  // finds a count of 0 and fails.
  EXPECT_EQ(lots.TryDecreaseLotCount(lot->Id, 1, buyer), lot);
  EXPECT_FALSE(lots.TryDecreaseLotCount(lot->Id, 1, buyer));
  lots.TryDeleteEmptyLot(lot->Id);
  // The empty lot has been deleted, so there is nothing left to give the unit back to.
  EXPECT_FALSE(lots.RevertDecreaseLotCount(lot->Id, 1));
}

}  // namespace net
