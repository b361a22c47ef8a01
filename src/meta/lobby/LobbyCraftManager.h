#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/components/ShelterComponents.h"
#include "items/model/Item.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/state/CraftBench.h"
#include "meta/state/CraftRecipeData.h"

namespace core {
class EventManager;
}

namespace meta {

class AccountContext;
class IPowerGenerator;
class IPrice;
class PaymentServiceConfigurationManager;

class ICraftInfoProvider {
 public:
  virtual ~ICraftInfoProvider() = default;

  // Appends the templates that the module can craft from that level on, without duplicates. Stops at `maxCount`
  // templates; 0: no limit.
  virtual void GetUnlockedCraftItems(const core::UniqueId& moduleFoundationId, int32_t moduleLevel,
                                     std::vector<core::UniqueId>& unlockItemsCache, int32_t maxCount) = 0;
};

// The craft benches of the shelter, for the client's screens.
class LobbyCraftManager final : public ICraftInfoProvider, public engine::TaskOwner {
 public:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  // All arguments have to outlive the manager.
  LobbyCraftManager(const ICraftRecipeDataRepository& craftRecipeDataRepository, core::EventManager& eventManager,
                    const IPowerGenerator& powerGenerator, items::IItemsOperationProcessor& itemsOperationProcessor,
                    const PaymentServiceConfigurationManager& paymentServiceConfigurationManager);
  ~LobbyCraftManager();

  // `benchesInProgress` comes from the meta server. Before this call there are no benches.
  void InitializeFrom(std::shared_ptr<AccountContext> accountContext, std::span<const CraftBenchDto> benchesInProgress);

  // --- Queries. They return null for unknown ids

  std::span<const CraftBenchDto> GetCraftBenches() const;
  std::vector<CraftBenchDto> GetCraftBenchesByFoundationId(const core::UniqueId& foundationId) const;  // not locked
  const CraftBenchDto* GetCraftBench(const core::UniqueId& craftBenchId) const;
  const CraftRecipeData* GetCraftRecipeData(const core::UniqueId& craftRecipeDataId) const {
    return _craftRecipeDataRepository.TryGetData(craftRecipeDataId);
  }
  // In seconds, with the current boost.
  struct CraftDuration {
    float LeftDuration = 0;
    float FullDuration = 0;
  };
  CraftDuration GetCraftDuration(const CraftBenchDto& bench, const CraftRecipeData& recipe) const;
  std::shared_ptr<const IPrice> TryGetBoostPrice() const;
  void GetUnlockedCraftItems(const core::UniqueId& moduleFoundationId, int32_t moduleLevel,
                             std::vector<core::UniqueId>& unlockItemsCache, int32_t maxCount) override;

  // --- Actions of the player. The bench is updated when the task ends

  engine::Task<OperationResult> StartCraft(core::UniqueId craftBenchId, std::vector<core::UniqueId> selectedItems,
                                           int32_t stackableMultiplier);
  engine::Task<bool> BoostCraft(core::UniqueId craftBenchId);
  engine::Task<OperationResult> TakeCraftResults(core::UniqueId craftRecipeId);

 private:
  void SetBenches(std::span<const CraftBenchDto> benchesInProgress);
  engine::Task<> UpdateBenches();
  const CraftBenchDto* FindBenchToUse(const core::UniqueId& craftBenchId) const;
  // Publishes the bench for the screens. False without a bench.
  bool PublishBench(const std::optional<CraftBenchDto>& bench, const core::UniqueId& craftRecipeDataId);

  const ICraftRecipeDataRepository& _craftRecipeDataRepository;
  core::EventManager& _eventManager;
  const IPowerGenerator& _powerGenerator;
  items::IItemsOperationProcessor& _itemsOperationProcessor;
  const PaymentServiceConfigurationManager& _paymentServiceConfigurationManager;
  std::shared_ptr<AccountContext> _accountContext;
  // Represents any module of any level when requirements are checked.
  const items::ItemPtr _fakeModuleItem = items::Item::CreateDefault();
};

}  // namespace meta
