#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/controllers/AbstractController.h"
#include "ui/crafting/CraftHubMappers.h"
#include "ui/crafting/CraftHubView.h"
#include "ui/crafting/ModulesListSelectionController.h"
#include "ui/crafting/PowerGeneratorController.h"
#include "ui/screens/ShelterScreen.h"

namespace battle {
class AnalyticManager;
class PriceLocalizationService;
}  // namespace battle
namespace meta {
class IAlertNotificationManager;
class IPaymentService;
class IPrice;
struct CraftBenchDto;
struct CraftRecipeData;
}  // namespace meta

namespace ui {

class ItemActionListController;
class ItemSelectionController;
class QuestGuidelineManager;
class SplitItemController;

// The craft benches of the shelter's modules. One module and one of its benches are selected; there is a bench for each
// recipe. The player starts the bench, can pay to finish the work at once, and takes the product. A recycler takes
// items apart instead, several at a time. All counts are those of the stash.
class CraftHub final : public GenericController<CraftHubView>, public IShelterScreen {
 public:
  ENGINE_TYPE(CraftHub)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;
  void UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) override;
  // Ignores modules that aren't listed.
  void SelectModule(const core::UniqueId& foundationId);
  void SelectBench(const core::UniqueId& benchId);  // one of the selected module

  bool CanBecomeInvisible() const override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  using ItemIds = std::vector<core::UniqueId>;

  // Exists from InitializeFrom to Shutdown. Later members use earlier ones.
  struct State {
    State(CraftHub& hub, IItemsChecker& itemsProvider);

    IItemsChecker& ItemsProvider;
    CraftHubViewData ViewData;
    const std::shared_ptr<BenchStatusMapper> BenchStatus;
    ModulesListSelectionController ModulesList;
    PowerGeneratorController PowerGenerator;
    std::vector<engine::Subscription> Commands;
    std::vector<engine::Subscription> Changes;  // the subscriptions while the screen is open
  };
  // The bench and its recipe are null if no bench is selected. Don't store them: events can replace benches.
  struct SelectedBench {
    const meta::CraftBenchDto* Bench = nullptr;
    const meta::CraftRecipeData* Recipe = nullptr;
  };
  SelectedBench FindSelectedBench() const;

  void SetupLists(State& state);
  bool ModuleHasAlerts(const core::UniqueId& foundationId) const;
  void RefreshSelectedModule();

  void SetCraftList();
  bool IsOffered(const meta::CraftBenchDto& bench, const meta::CraftRecipeData& recipe) const;
  void UpdateSelectedBenchData();
  void ShowSelectedBench();
  void ShowDuration(const meta::CraftBenchDto& bench, const meta::CraftRecipeData& recipe);
  void UpdateBoostCraft();
  void OnCraftBenchUpdate(const core::UniqueId& benchId);
  void RefreshCraftBenchStatuses();

  void StartCraft();
  void StartRecycling(const meta::CraftBenchDto& bench, const meta::CraftRecipeData& recipe,
                      const std::vector<items::Item*>& compatibleItems);
  float CalculateOutputsSize(const meta::CraftRecipeData& recipe) const;
  void ConfirmRecycling(const core::UniqueId& benchId, ItemIds items, int32_t multiplier);
  engine::Task<> Start(core::UniqueId benchId, ItemIds items, int32_t multiplier);
  engine::Task<> CollectCraftResults();
  engine::Task<> BoostCraftSelected();
  // Returns whether the player has paid.
  engine::Task<bool> PayForBoost(core::UniqueId benchId, std::shared_ptr<const meta::IPrice> price);

  engine::LocalizedString _moduleTitle;  // with {module-name} and {module-level}
  engine::LocalizedString _moduleLevel;  // the text for {module-level}; contains the number
  engine::LocalizedString _startCraft;
  engine::LocalizedString _recycle;
  engine::LocalizedString _nothingToMake;
  engine::LocalizedString _nothingToRecycle;
  engine::LocalizedString _craftDuration;  // with {time}
  engine::LocalizedString _recycleDuration;
  battle::MessageBoxConfiguration _notEnoughResources;
  battle::MessageBoxConfiguration _notEnoughSpaceMessage;
  battle::MessageBoxConfiguration _noFuelMessage;
  battle::MessageBoxConfiguration _tankIsFullMessage;
  battle::MessageBoxConfiguration _doYouWantToContinueMessage;
  battle::MessageBoxConfiguration _craftCompletedAfterBoost;
  battle::MessageBoxConfiguration _craftResultsCollected;
  engine::Ref<MultipleItemsSelectionController> _itemsSelectionController;
  engine::Ref<ItemSelectionController> _itemSelectionController;

  meta::LobbyCraftManager* _craftManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  SplitItemController* _splitItemController = nullptr;
  meta::IPowerGenerator* _powerGenerator = nullptr;
  UiManager* _uiManager = nullptr;
  core::SparseUpdateManager* _sparseUpdateManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  battle::PriceLocalizationService* _priceLocalization = nullptr;
  meta::IPaymentService* _paymentService = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;

  std::unique_ptr<State> _state;
};

}  // namespace ui
