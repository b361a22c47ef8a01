/*
 * Plays the market service for screen tests. A test fills the public fields, the request methods
 * answer from them, and Told and the two counters record what a screen has asked for. Buying,
 * cancelling and offering append to Told and return the shared Answer without touching Pages or
 * OwnSlots, so a test must edit those itself to show the effect of a deal.
 */
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "meta/market/MarketDtos.h"
#include "meta/market/MarketRequests.h"

namespace ui {

// The market for a client. Answers at once; with `AnswersLater`, requests for pages wait for the test.
struct ScriptedMarket final : meta::market::IMarketRequests {
  engine::Task<LotsPage> GetLotsToBuy(core::UniqueId, int32_t page) override {
    ++PageRequests;
    // The task stays open until the test sets the source kept here. A deque keeps references to
    // earlier sources valid while more are added at its end.
    if (AnswersLater) return LateAnswers.emplace_back().GetTask();
    engine::TaskSource<LotsPage> answer;
    answer.Set(page < std::ssize(Pages) ? Pages[page] : LotsPage{.PagesCount = 1});
    return answer.GetTask();
  }
  engine::Task<OperationResult> BuyLot(core::UniqueId lotId, int32_t count) override {
    Told += "buy " + std::to_string(count) + " of " + lotId.ToString().substr(34) + "; ";
    // Runs after the deal is noted and before Answer is read, so the callback can still change the
    // answer.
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
    // Looking before indexing matters: operator[] would add a missing id with 0, and
    // GetLotsCountInsideCategory would then list it.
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
    // Counts of 7 and 3 at a price of 15 are noted as "offer 7 3 for 15; ". A price without items
    // throws here.
    Told += " for " + std::to_string(pricePerItem.Items.at(0).Count) + "; ";
    co_return Answer;
  }

  std::vector<LotsPage> Pages;
  int PageRequests = 0;
  bool AnswersLater = false;
  std::deque<engine::TaskSource<LotsPage>> LateAnswers;
  std::map<core::UniqueId, int32_t> OfferCounts;  // by item template
  std::function<void()> OnBuy;
  Slots OwnSlots;
  OperationResult Answer{.Success = true};
  std::shared_ptr<meta::market::MarketConfigurationForClientDto> Configuration =
      std::make_shared<meta::market::MarketConfigurationForClientDto>();
  std::string Told;  // the deals that screens have requested
  int SlotsRequests = 0;
};

}  // namespace ui
