#pragma once

#include <optional>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "meta/shops/SellPriceManager.h"
#include "ui/items/screens/dragging/ItemReceiverButtons.h"

namespace core {
class EventManager;
}
namespace items {
class CommodityComponent;
class ItemsOperationContext;
}  // namespace items
namespace meta {
class IWallet;
class LobbyShopManager;
class ShopComponent;
}  // namespace meta

namespace ui {

class ItemMessageBoxController;
class MessageBox;
class QuestGuidelineManager;
class UiManager;

// Sells items to the shop that buys all kinds of items, after the player has chosen the number and confirmed the price.
// Only works in the shelter, and only once the shop's prices are loaded.
class SellItemController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(SellItemController)

  // Does nothing in raids, where the button stays hidden.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

  using AbstractController::SetVisible;
  // The button appears as soon as the shop is loaded.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

  void OnDestroy() override { Shutdown(); }

 private:
  engine::Task<> FindShop();
  const meta::ShopComponent& Shop() const;
  // Why the item has to stay where it is, as a part of the body or a fixed part of a weapon.
  items::ErrorInfo WhyItStays(items::Item& item) const;
  // Null for items that the shop doesn't buy.
  const items::CommodityComponent* PriceOf(items::Item& item);
  void Confirm(const items::ItemPtr& item, int32_t quantity);
  // The message box stays open until the meta server has answered.
  void Sell(const core::UniqueId& itemId, int32_t quantity);
  void ShowNotice(const engine::LocalizedString& message) const;
  // Tells the player when the shop will have money again.
  void ShowLowBalance();

  battle::MessageBoxConfiguration _confirmMessage;  // contains {money-count}
  engine::LocalizedString _notEnoughShopBalance;    // contains {next-update}
  engine::LocalizedString _sellContainerWithItemsError;
  engine::LocalizedString _incompatibleItemError;

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  const items::ItemsOperationContext* _itemsOperationContext = nullptr;
  meta::LobbyShopManager* _lobbyShopManager = nullptr;  // null in raids
  items::IItemsManager* _itemsManager = nullptr;
  ItemMessageBoxController* _messageBoxController = nullptr;
  UiManager* _uiManager = nullptr;
  const meta::IWallet* _wallet = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::ShopSettingsData* _shopSettings = nullptr;

  items::ItemPtr _shop;                   // null until the shop is loaded
  engine::Ref<MessageBox> _confirmation;  // null unless the player is being asked
  std::optional<meta::SellPriceManager> _inventoryPriceManager;
  bool _isWanted = false;
};

}  // namespace ui
