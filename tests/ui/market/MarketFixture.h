#pragma once

#include <deque>
#include <map>

#include "../items/ShelterScreenFixture.h"
#include "battle/client/home/MailboxManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/time/DateTimeUtils.h"
#include "items/components/EconomicComponents.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/TradersManager.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/market/MarketManager.h"

namespace ui {

// The market as the client sees it: answers at once, or questions for pages later if the test says so.
struct ScriptedMarket final : meta::market::IMarketRequests {
  engine::Task<LotsPage> GetLotsToBuy(core::UniqueId, int32_t page) override {
    ++PageRequests;
    if (AnswersLater) return LateAnswers.emplace_back().GetTask();
    engine::TaskSource<LotsPage> answer;
    answer.Set(page < std::ssize(Pages) ? Pages[page] : LotsPage{.PagesCount = 1});
    return answer.GetTask();
  }
  engine::Task<OperationResult> BuyLot(core::UniqueId lotId, int32_t count) override {
    Told += "buy " + std::to_string(count) + " of " + lotId.ToString().substr(34) + "; ";
    if (OnBuy) OnBuy();
    co_return Answer;
  }
  engine::Task<Slots> GetSlots(bool) override {
    ++SlotsRequests;
    co_return OwnSlots;
  }
  engine::Task<OperationResult> CancelLot(core::UniqueId lotId) override {
    Told += "cancel " + lotId.ToString().substr(34) + "; ";
    co_return Answer;
  }
  engine::Task<Count> GetLotsCount(core::UniqueId id) override {
    const Count answer{OfferCounts.contains(id) ? OfferCounts[id] : 0};
    co_return answer;
  }
  engine::Task<Counts> GetLotsCountInsideCategory(items::ItemPtr) override {
    Counts answer;
    answer.IdToCount.emplace();
    for (const auto& [id, count] : OfferCounts) answer.IdToCount->Add(id, count);
    co_return answer;
  }
  engine::Task<std::shared_ptr<const meta::market::MarketConfigurationForClientDto>> GetMarketSettings() override {
    co_return Configuration;
  }
  engine::Task<OperationResult> CreateLot(std::vector<core::UniqueId>, std::vector<int32_t> counts,
                                          items::PriceDto pricePerItem) override {
    Told += "offer";
    for (const int32_t count : counts) Told += " " + std::to_string(count);
    Told += " for " + std::to_string(pricePerItem.Items.at(0).Count) + "; ";
    co_return Answer;
  }

  std::vector<LotsPage> Pages;
  int PageRequests = 0;
  bool AnswersLater = false;
  std::deque<engine::TaskSource<LotsPage>> LateAnswers;
  std::map<core::UniqueId, int32_t> OfferCounts;  // by templates
  std::function<void()> OnBuy;
  Slots OwnSlots;
  OperationResult Answer{.Success = true};
  std::shared_ptr<meta::market::MarketConfigurationForClientDto> Configuration =
      std::make_shared<meta::market::MarketConfigurationForClientDto>();
  std::string Told;  // the deals that the screens asked for
  int SlotsRequests = 0;
};

// For the screens of the players' market.
class MarketScreenTest : public ShelterItemsTest {
 protected:
  MarketScreenTest() {
    constants.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(constants.Load(R"({"ItemSettings": {"DefaultCurrencyTemplateId": ")" +
                               meta::IdOf(meta::Coins).ToString() + R"("}})"));
    configVars.Get("game.market.disabled")->SetValue("false");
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
    Pass();
  }

  items::ItemPtr MakeLot(int number, const core::UniqueId& sellerId, int32_t count, int32_t price,
                         meta::TestTemplate itemTemplate = meta::Ration) {
    const items::ItemPtr lot = account.Items.Create(meta::IdOf(itemTemplate));
    auto component = std::make_unique<meta::market::MarketLotComponent>(
        count, core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(90));
    component->LotId = *core::UniqueId::Parse("00000000-0000-0000-0000-0000000000" + std::to_string(number));
    lot->AddComponent(std::move(component));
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
