/*
 * Gives tests an open market whose answers come from a scripted service, together with a mailbox,
 * traders and a MarketManager. The constructor loads the constants, switches the market on and
 * puts these objects into a new scope over the shelter's former one, where screens can find them.
 * Only then is the manager connected to the account and initialized. Tests fill the service with
 * offers from MakeLot.
 */
#pragma once

#include "ScriptedMarket.h"
#include "battle/client/home/MailboxManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/time/DateTimeUtils.h"
#include "items/components/EconomicComponents.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/TradersManager.h"
#include "tests/ui/items/ShelterScreenFixture.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/market/MarketManager.h"

namespace ui {

// For tests of screens of the players' market.
class MarketScreenTest : public ShelterItemsTest {
 protected:
  MarketScreenTest() {
    constants.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    // Makes coins the default currency, the same one in which MakeLot states its prices.
    EXPECT_TRUE(constants.Load(R"({"ItemSettings": {"DefaultCurrencyTemplateId": ")" +
                               meta::IdOf(meta::Coins).ToString() + R"("}})"));
    configVars.Get("game.market.disabled")->SetValue("false");
    // The new scope is built on the former one, which therefore has to stay alive in parent while
    // shelter is replaced.
    parent = std::move(shelter);
    engine::ScopeBuilder b(parent.get());
    b.Instance(constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(mailbox);
    b.Instance(traders);
    b.Instance(market);
    shelter = b.Build();
    mailbox.Initialize({});
    market.InitializeFrom(accountContext);
    market.Initialize();
    // Initialize only starts the request for the market's configuration; the answer is handled
    // here, before a test begins.
    Pass();
  }

  items::ItemPtr MakeLot(int number, const core::UniqueId& sellerId, int32_t count, int32_t price,
                         meta::TestTemplate itemTemplate = meta::Ration) {
    const items::ItemPtr lot = account.Items.Create(meta::IdOf(itemTemplate));
    auto component = std::make_unique<meta::market::MarketLotComponent>(
        count, core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(90));
    // The text has 34 fixed characters, so the number must have two digits to complete an id: 11
    // gives one that ends in 11. Otherwise Parse has no id to return.
    component->LotId = *core::UniqueId::Parse("00000000-0000-0000-0000-0000000000" + std::to_string(number));
    lot->AddComponent(std::move(component));
    // The count is stored here and in the lot component. A test that simulates a sale may have to
    // change both.
    lot->AddComponent(
        std::make_unique<items::CommodityComponent>(items::PriceDto{{{meta::IdOf(meta::Coins), price}}}, count));
    lot->AddComponent(std::make_unique<meta::market::OwnerComponent>(sellerId));
    return lot;
  }

  ScriptedMarket service;
  items::GameplayConstantsDataRepository constants;
  battle::MailboxManager mailbox{sender, events, accountManager};
  LocalizationHelper texts{design.Templates, design.Foundations};
  meta::market::TradersManager traders{account.Items, design.Parameters.GetData(), ItemsUiTest::wallet};
  // Takes the service, the traders and the texts, so they have to be declared above it.
  MarketManager market{{.ItemTemplates = design.Templates,
                        .ItemsManager = account.Items,
                        .UiItemsManager = uiItems,
                        .GameParameters = design.Parameters.GetData(),
                        .ShopSettings = design.Constants.GetData().ShopSettings,
                        .MarketRequests = service,
                        .TradersManager = traders,
                        .Wallet = ItemsUiTest::wallet,
                        .EventPublisher = events,
                        .LocalizationHelper = texts}};
  std::unique_ptr<engine::Scope> parent;
};

}  // namespace ui
