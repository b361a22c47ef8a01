#pragma once

#include <unordered_map>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "ui/framework/data/IController.h"
#include "ui/items/screens/information/ItemViewData.h"
#include "ui/market/MarketManager.h"

// The entries of a category of the players' market: smaller categories, things, and one entry for all its offers.
namespace ui {

// Shows the name of an entry, and how many offers it has.
class MarketCategoryInfoMapper final : public IController<items::ItemPtr, ItemViewData>, public engine::TaskOwner {
 public:
  // `allItemsName` names the entries that stand for all offers of their category.
  MarketCategoryInfoMapper(MarketManager& market, core::LocalizedReference allItemsName)
      : _market(market), _allItemsName(std::move(allItemsName)) {}
  ~MarketCategoryInfoMapper() override { EndTasks(); }

  void InitializeFrom(const items::ItemPtr& entry, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  engine::Task<> ShowLotsCount(core::UniqueId templateId, ItemViewData* view);

  MarketManager& _market;
  const core::LocalizedReference _allItemsName;
  std::unordered_map<ItemViewData*, engine::Task<>> _requests;
};

// The entries in the order of the screen: categories by their order in the design data, highest first, then the things
// by their price. Without `showAll`, leaves out the things that nobody offers.
std::vector<items::ItemPtr> GetMarketEntries(const items::Item& category, const MarketManager::LotsCounts& lotsCounts,
                                             bool showAll);

}  // namespace ui
