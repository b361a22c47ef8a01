/*
 * Fills the view of a store entry from its product and empties it again. InitializeFrom and Clear
 * work as a pair: the first creates UI items and subscribes to the purchase event, the second
 * gives the items back and ends the subscription. The mapper keeps no state per product, so one
 * instance can serve many entries.
 */
#pragma once

#include <functional>
#include <memory>

#include "items/spawn/ItemPresets.h"
#include "ui/shops/InAppStoreViewData.h"

namespace ui {

class IUiItemsManager;

// Shows a product of the store, with its price and its items.
class InAppEntryMapper final : public IController<items::ItemPtr, InAppStoreEntryViewData> {
 public:
  using PurchaseCallback = std::function<void(const items::ItemPtr& product)>;

  // The references are kept, not copied, so these objects have to outlive the mapper.
  InAppEntryMapper(IUiItemsManager& uiItemsManager,
                   std::shared_ptr<IController<items::ItemPtr, ItemViewData>> packItems, PurchaseCallback purchase,
                   const items::IItemTemplatesRepository& itemTemplatesRepository,
                   const items::IItemPresetDataRepository& itemPresetDataRepository)
      : _uiItemsManager(uiItemsManager),
        _packItems(std::move(packItems)),
        _purchase(std::move(purchase)),
        _itemTemplatesRepository(itemTemplatesRepository),
        _itemPresetDataRepository(itemPresetDataRepository) {}

  void InitializeFrom(const items::ItemPtr& product, InAppStoreEntryViewData& view) override;
  void Clear(InAppStoreEntryViewData& view) override;

 private:
  std::vector<items::ItemPtr> CreateItems(const meta::InAppPurchaseComponent& purchase) const;

  IUiItemsManager& _uiItemsManager;
  const std::shared_ptr<IController<items::ItemPtr, ItemViewData>> _packItems;
  const PurchaseCallback _purchase;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const items::IItemPresetDataRepository& _itemPresetDataRepository;
};

}  // namespace ui
