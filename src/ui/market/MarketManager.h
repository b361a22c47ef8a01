#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/LocalizedReference.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/market/MarketProvider.h"
#include "meta/market/MarketRequests.h"
#include "ui/controllers/tabs/TabBarChecker.h"

namespace core {
class ConfigVar;
class ConfigVarManager;
class IEventPublisher;
}  // namespace core
namespace engine {
class ScopeBuilder;
}
namespace items {
class IItemsManager;
struct ShopSettingsData;
struct UnclassifiedGameParametersData;
}  // namespace items
namespace meta {
class IWallet;
}
namespace meta::market {
class TradersManager;
}

namespace ui {

class IUiItemsManager;

// The players' market for the screens of the shelter: its categories, its rules for sellers, and all requests to it.
// Once the market can't be reached, it stays closed until the player comes to the shelter again. Main thread only.
class MarketManager final : public engine::IInitializable, public engine::TaskOwner {
 public:
  using Items = meta::market::IMarketRequests::Items;
  using LotsPage = meta::market::IMarketRequests::LotsPage;
  using Slots = meta::market::IMarketRequests::Slots;
  using OperationResult = meta::market::IMarketRequests::OperationResult;
  using LotsCounts = engine::OrderedMap<core::UniqueId, int32_t>;

  // Whether categories also show goods that nobody offers.
  static core::ConfigVar* ShowItemCategoriesWithoutLots;
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // All services have to outlive the manager.
  struct Services {
    const items::IItemTemplatesRepository& ItemTemplates;
    items::IItemsManager& ItemsManager;  // of the account
    IUiItemsManager& UiItemsManager;
    const items::UnclassifiedGameParametersData& GameParameters;
    const items::ShopSettingsData& ShopSettings;
    meta::market::IMarketRequests& MarketRequests;
    meta::market::TradersManager& TradersManager;
    const meta::IWallet& Wallet;
    core::IEventPublisher& EventPublisher;
    const ui::LocalizationHelper& LocalizationHelper;
  };
  explicit MarketManager(const Services& services);
  ~MarketManager() override;

  // Asks the market for its rules, unless it is switched off.
  void Initialize() override;
  // Before this call, no account meets the requirements of the market.
  void InitializeFrom(std::shared_ptr<meta::AccountContext> accountContext);

  // Whether the market is switched off for this client.
  static bool Disabled();
  // Whether the market can be reached. MarketConfigurationChangedEventArgs tells of changes.
  bool IsAvailable() const { return _configuration != nullptr; }

  // --- Categories. They are items with a FleaMarketCategory component, and no items of the account

  items::Item* GetRootCategory() const { return _categoryTree.get(); }  // null when the design data has none
  // Fills a category with its entries at the first call; call it before showing one. The first entry stands for all
  // lots of the category: it has the same template, but isn't a category.
  void UpdateCategory(items::Item& categoryItem);

  // The number of lots of a template or category; 0 on errors.
  engine::Task<int32_t> GetLotsCount(core::UniqueId templateId);
  // The numbers for the templates of all entries, and their sum for the category's own template. Nothing on errors.
  engine::Task<std::optional<LotsCounts>> GetLotsCountInsideCategory(items::ItemPtr category);

  // --- Lots. They are items with a CommodityComponent and the components of MarketComponents.h. All of these tasks
  // end: without an answer, with an error and an empty list.

  // Pages count from 0. The id is that of an item's template or a category.
  engine::Task<LotsPage> GetItemsToBuy(core::UniqueId templateId, int32_t page);
  // The player's own lots. They may be some minutes old without `noCache`.
  engine::Task<Slots> RequestSlots(bool noCache);
  struct SlotsCount {
    int32_t UsedSlots = 0;
    int32_t SlotsCount = 0;
    float Rating = 0;
    items::ErrorCodes Error = items::ErrorCodes::None;  // the numbers are unknown on errors
  };
  engine::Task<SlotsCount> GetSlotsCount();

  // --- Deals. Success is only true when the market agreed. ui::ExecuteForScreen can wait for these tasks.

  // The goods come by letter. With the error CantFindLotInMarketCache, ask for the page again: without success the
  // offer is gone, or has fewer units; with success its page was replaced meanwhile.
  engine::Task<OperationResult> Buy(core::UniqueId lotId, int32_t count);
  // For a lot that was sold meanwhile, LotAlreadyBoughtEventArgs is published, and the result has no error code.
  engine::Task<OperationResult> CancelLot(core::UniqueId lotId);
  // Puts all units of the items on sale as one lot.
  engine::Task<OperationResult> CreateLot(std::vector<core::UniqueId> itemIds, items::PriceDto pricePerItem);

  // --- Rules for sellers

  // Whether the player can choose the item for a new lot. `alreadyInLot` is the first item chosen, or null.
  bool CanAddToLot(const items::Item* alreadyInLot, const core::UniqueId& itemId) const;
  // The usual price of one unit. Nothing for things that have none.
  std::optional<items::PriceDto> GetBasePrice(const items::Item& item) const;
  // The fee for a lot, by currencies. Nothing without an item (null), a price or the rules of the market.
  std::optional<meta::market::BigAmounts> CalculateFee(const items::Item* item, int32_t quantity,
                                                       const items::PriceDto& price) const;
  bool CanPay(const meta::market::BigAmounts& fee) const;
  // When the goods come back if the player withdraws a lot now.
  engine::UtcTime CalculateLotReturnTime() const;

  // --- The player

  // Whether the player may open the market, or sell there. Otherwise the message tells why.
  TabBarChecker::Availability ValidateMarketUnlockRequirement() const;
  TabBarChecker::Availability ValidatePlaceLotUnlockRequirement() const;
  std::string GetBalance() const;
  float GetOwnRating() const;
  // For LotAlreadyBoughtEventArgs. Nothing while the market can't be reached.
  std::optional<core::LocalizedReference> GetLotAlreadyBoughtMessage() const;

 private:
  using Configuration = std::shared_ptr<const meta::market::MarketConfigurationForClientDto>;

  engine::Task<> RequestConfiguration();
  void InitializeSettings(Configuration configuration);
  void Close();
  void CloseIfUnavailable(items::ErrorCodes error);
  const items::IItemsFilter* PlaceLotRestriction() const;  // null: everything can be sold

  void AddMarketRarity(items::Item& item) const;  // unless it has a rarity
  static bool AddEntry(items::Item& category, items::Item& entry);

  static TabBarChecker::Availability RefuseWhileClosed();
  TabBarChecker::Availability Validate(const items::ItemsFilterPtr& requirement,
                                       const core::LocalizedReference& message) const;

  const Services _services;
  items::ItemPtr _categoryTree;
  Configuration _configuration;  // null until the market has answered, and from the first failure on
  std::shared_ptr<meta::AccountContext> _accountContext;
};

// The market's rules have arrived, or the market can't be reached any more: see MarketManager::IsAvailable.
class MarketConfigurationChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MarketConfigurationChangedEventArgs)
};

namespace MarketBuilderExtensions {
// Adds the client's services of the market to the scope of the shelter's screens.
void RegisterMarket(engine::ScopeBuilder& builder);
}  // namespace MarketBuilderExtensions

}  // namespace ui
