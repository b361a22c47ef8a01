/*
 * Checks that a weapon's sell price follows from a price list and is worked out anew when its
 * slots change. SessionPriceManager sets the price from serialized rules, and
 * ChangedSlotContainersPriceUpdater has it do so again after a container event.
 */
#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "items/components/EconomicComponents.h"
#include "items/events/ItemEvents.h"
#include "items/filters/FilterGroups.h"
#include "meta/shops/PriceManagers.h"
#include "meta/shops/SessionPricelistDto.h"
#include "metatest/TestAccountContext.h"

namespace meta {

TEST(PriceManagers, PriceWeaponsAnewWhenTheirModulesChange) {
  TestAccount account;
  const auto create = [&](TestTemplate itemTemplate, int32_t coins) -> items::Item& {
    items::Item& item = *account.Items.Create(IdOf(itemTemplate));
    item.AddComponent(std::make_unique<items::BasePriceComponent>(
        items::PriceComponentData{.Price = {.Items = {{IdOf(Coins), coins}}}}));
    return item;
  };
  items::Item& rifle = create(Rifle, 100);
  const auto price = [&] {
    const auto* commodity = rifle.GetComponent<items::CommodityComponent>();
    // An item without a sell price has no CommodityComponent and counts as 0 here.
    return commodity ? commodity->Price.Items.at(0).Count : 0;
  };
  const core::JsonAbstractionSerializer serializer(TestDesignData::Get().TypeResolver,
                                                   core::JsonAbstractionSerializer::Form::DesignData);
  SessionPriceManager prices(account.Items, TestDesignData::Get().Constants.GetData().ShopSettings, serializer);
  core::EventManager events;
  const ChangedSlotContainersPriceUpdater updater(events, account.Items, prices);
  // An empty price list has no rule for the rifle, so no price can be set.
  prices.InitializeFrom({});
  EXPECT_FALSE(prices.ConfigureSellPrice(rifle));

  // The filter accepts every item, and the factor makes 100 * 0.5 = 50 coins.
  const std::vector<SellToShopData> rules{{0.5f, std::make_shared<items::TrueFilter>()}};
  prices.InitializeFrom({1, serializer.SerializeObject(rules)});
  EXPECT_TRUE(prices.ConfigureSellPrice(rifle));
  EXPECT_EQ(price(), 50);
  EXPECT_TRUE(rifle.Container()->AddItem(create(Magazine, 20)));
  events.Publish(items::ContainerChangedEventArgs(rifle.Id()));
  events.ProcessEvents(0);
  // The magazine counts towards the rifle: (100 + 20) * 0.5 = 60.
  EXPECT_EQ(price(), 60);
}

}  // namespace meta
