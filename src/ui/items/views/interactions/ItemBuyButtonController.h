#pragma once

#include <memory>
#include <unordered_map>

#include "ui/framework/data/IController.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace core {
class EventManager;
}
namespace meta {
class IWallet;
}

namespace ui {

class BuyCommodityController;
struct OwnLotViewData;

// The button that buys an article of a list: shows whether the player can pay the price, and opens the dialog.
class ItemBuyButtonController final : public IController<items::ItemPtr, ItemViewData> {
 public:
  // Without the permission to buy, there are no such buttons. All arguments but the dialog have to outlive the button.
  ItemBuyButtonController(core::EventManager& eventManager, std::shared_ptr<BuyCommodityController> buyCommodity,
                          const meta::IWallet& wallet, const Property<bool>& canBuyItems)
      : _eventManager(eventManager),
        _buyCommodityController(std::move(buyCommodity)),
        _wallet(wallet),
        _canBuyItems(canBuyItems) {}

  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override { InitializeFrom(item, view, nullptr); }
  // For an offer of the players' market. Instead of buying their own offers, players can withdraw them.
  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view, OwnLotViewData* lot);
  void Clear(ItemViewData& view) override;

 private:
  void Buy(const items::ItemPtr& item, ItemViewData& view);

  core::EventManager& _eventManager;
  const std::shared_ptr<BuyCommodityController> _buyCommodityController;
  const meta::IWallet& _wallet;
  const Property<bool>& _canBuyItems;
  std::unordered_map<ItemViewData*, engine::Subscription> _clicks;  // on the button to buy or to withdraw
};

}  // namespace ui
