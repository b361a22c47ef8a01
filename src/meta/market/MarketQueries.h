/*
 * Declares the read-only requests to the market and the answers that carry their results. On the
 * client a request only checks whether it can run; the market does the work in
 * ExecuteAuthoritativeAsync and returns the matching response as a plain operation. Since a
 * response does nothing when executed, the caller has to cast it and read its fields. The
 * factories fill in the request that suits a category or an item template.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/MarketOperations.h"

// The questions that clients ask the players' market. Wrong questions get empty answers.
namespace meta::market {

// A question that changes nothing.
class AbstractMarketQuery : public AbstractMarketOperationRequest {
 public:
  // Nothing is predicted locally: the result only tells whether the question may be sent, so a
  // request with its own CanExecute gets that check here as well.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override {
    return CanExecute(context, owner);
  }
  // There is nothing to undo, because ExecuteLocally changes nothing.
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// An answer, which its receiver reads.
class AbstractMarketAnswer : public items::AbstractItemOperationResponse {
 public:
  // Succeeds without touching the context; the data stays in the response's fields.
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// A page of the lots of a category or a template, the cheapest first. One of the two ids is empty.
class GetLotsToBuyItemOperationRequest final : public AbstractMarketQuery {
 public:
  ENGINE_TYPE(GetLotsToBuyItemOperationRequest)
  static constexpr int32_t kPageSize = 50;

  // CreateForCategory and CreateForItemTemplate take one id each, which keeps the two from being
  // mixed up.
  core::UniqueId CategoryId;
  core::UniqueId ItemTemplateId;
  // Counts from 0. With 50 lots to a page, page 2 starts after the first 100 lots.
  int32_t PageNumber = 0;

  static std::shared_ptr<GetLotsToBuyItemOperationRequest> CreateForCategory(const core::UniqueId& categoryId,
                                                                             int32_t pageNumber);
  static std::shared_ptr<GetLotsToBuyItemOperationRequest> CreateForItemTemplate(const core::UniqueId& itemTemplateId,
                                                                                 int32_t pageNumber);
  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetLotsToBuyItemOperationResponse final : public AbstractMarketAnswer {
 public:
  // A reader that wants later pages has to keep PagesCount from page 0, as 0 on the others doesn't
  // mean that there are no lots. For example, 120 lots need three pages of 50.
  ENGINE_TYPE(GetLotsToBuyItemOperationResponse)
  int32_t PagesCount = 0;  // only with page 0
  std::vector<MarketLotDto> Lots;
};

// How many lots a category or a template has. One of the two ids is empty.
class GetLotsCountItemOperationRequest final : public AbstractMarketQuery {
 public:
  ENGINE_TYPE(GetLotsCountItemOperationRequest)
  core::UniqueId CategoryId;
  core::UniqueId ItemTemplateId;

  static std::shared_ptr<GetLotsCountItemOperationRequest> CreateForCategory(const core::UniqueId& categoryId);
  static std::shared_ptr<GetLotsCountItemOperationRequest> CreateForItemTemplate(const core::UniqueId& itemTemplateId);
  std::string ToString() const override;
  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetLotsCountItemOperationResponse final : public AbstractMarketAnswer {
 public:
  // Since wrong questions get empty answers, 0 doesn't prove that the category exists.
  ENGINE_TYPE(GetLotsCountItemOperationResponse)
  int32_t Count = 0;
};

// How many lots each category or template directly inside a category has.
class GetLotsCountInsideCategoryItemOperationRequest final : public AbstractMarketQuery {
 public:
  ENGINE_TYPE(GetLotsCountInsideCategoryItemOperationRequest)
  core::UniqueId CategoryId;

  static std::shared_ptr<GetLotsCountInsideCategoryItemOperationRequest> CreateForCategory(
      const core::UniqueId& categoryId);
  std::string ToString() const override;
  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetLotsCountInsideCategoryItemOperationResponse final : public AbstractMarketAnswer {
 public:
  ENGINE_TYPE(GetLotsCountInsideCategoryItemOperationResponse)
  engine::OrderedMap<core::UniqueId, int32_t> IdToCount;
};

// Has no fields and no check of its own, so the inherited CanExecute decides.
class GetMarketConfigurationItemOperationRequest final : public AbstractMarketQuery {
 public:
  ENGINE_TYPE(GetMarketConfigurationItemOperationRequest)
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetMarketConfigurationItemOperationResponse final : public AbstractMarketAnswer {
 public:
  // Shared and read-only, so holders can keep it without copying; test it for null first.
  ENGINE_TYPE(GetMarketConfigurationItemOperationResponse)
  std::shared_ptr<const MarketConfigurationForClientDto> Configuration;  // null on an error
};

// The caller's own lots.
class GetSlotsItemOperationRequest final : public AbstractMarketQuery {
 public:
  // Carries no trader id: whose lots are meant has to follow from the context or the sender.
  ENGINE_TYPE(GetSlotsItemOperationRequest)
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetSlotsItemOperationResponse final : public AbstractMarketAnswer {
 public:
  // SlotsCount is a limit, not the size of Lots. When a lot is placed, HasFreeSlot compares such a
  // limit only with the lots that are offered.
  ENGINE_TYPE(GetSlotsItemOperationResponse)
  int32_t SlotsCount = 0;  // how many lots the trader can have
  float TraderRating = 0;
  std::vector<MarketLotDto> Lots;
};

}  // namespace meta::market
