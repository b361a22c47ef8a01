#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/state/CraftBench.h"

// Operations on the shelter's craft benches. Nothing changes on the client before the meta server's answer.
namespace meta {

class AccountContext;
struct CraftRecipeData;

class CraftOperationRequest : public items::AbstractItemOperation {
 public:
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// --- Starting a craft, which uses up the items at once

class StartCraftOperationRequest final : public CraftOperationRequest {
 public:
  ENGINE_TYPE(StartCraftOperationRequest)
  StartCraftOperationRequest() = default;
  StartCraftOperationRequest(const core::UniqueId& craftRecipeDataId, std::vector<core::UniqueId> selectedItemIds,
                             int32_t stackableMultiplier)
      : CraftRecipeDataId(craftRecipeDataId),
        SelectedItemIds(std::move(selectedItemIds)),
        StackableMultiplier(stackableMultiplier) {}

  core::UniqueId CraftRecipeDataId;
  std::vector<core::UniqueId> SelectedItemIds;  // at least as many as the recipe needs
  int32_t StackableMultiplier = 0;              // how often the recipe is made at once

  // Returns the idle bench for the recipe, or null if the craft can't start now.
  static CraftBenchDto* CanStartCraft(const CraftRecipeData& recipe, AccountContext& accountContext);
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class StartCraftOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(StartCraftOperationResponse)
  struct ResultDto {
    ENGINE_RECORD(ResultDto)
    std::vector<core::UniqueId> RemovedItemIds;
    std::vector<items::ItemDto> ChangedItems;
    std::optional<meta::CraftBenchDto> CraftBenchDto;
  };
  ResultDto StartCraftResultDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// --- Finishing a craft at once, for a price that grows with each time on the same day

class BoostCraftRecipeOperationRequest final : public CraftOperationRequest, public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(BoostCraftRecipeOperationRequest)
  BoostCraftRecipeOperationRequest() = default;
  explicit BoostCraftRecipeOperationRequest(const core::UniqueId& craftRecipeDataId)
      : CraftRecipeDataId(craftRecipeDataId) {}

  core::UniqueId CraftRecipeDataId;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class BoostCraftRecipeOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostCraftRecipeOperationResponse)
  std::vector<core::UniqueId> RemovedItemIds;  // of currencies, as are ChangedItems
  std::vector<items::ItemDto> ChangedItems;
  std::optional<meta::CraftBenchDto> CraftBenchDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// --- Taking the results of a craft. Without room for all of them, they stay on the bench

class TakeCraftResultOperationRequest final : public CraftOperationRequest {
 public:
  ENGINE_TYPE(TakeCraftResultOperationRequest)
  TakeCraftResultOperationRequest() = default;
  explicit TakeCraftResultOperationRequest(const core::UniqueId& craftRecipeDataId)
      : CraftRecipeDataId(craftRecipeDataId) {}

  core::UniqueId CraftRecipeDataId;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeCraftResultOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeCraftResultOperationResponse)
  struct ResultDto {
    ENGINE_RECORD(ResultDto)
    std::optional<std::vector<items::ItemDto>> CraftedItems;
    std::optional<meta::CraftBenchDto> CraftBenchDto;
  };
  ResultDto TakeCraftResultDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// --- Requesting the benches that aren't idle

class GetCraftBenchesOperationRequest final : public CraftOperationRequest {
 public:
  ENGINE_TYPE(GetCraftBenchesOperationRequest)

  // Also updates the Locked status of idle benches.
  static std::vector<CraftBenchDto> ExecuteAuthoritativeInternal(AccountContext& accountContext);
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class GetCraftBenchesOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(GetCraftBenchesOperationResponse)
  std::vector<CraftBenchDto> BenchesInProgress;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
