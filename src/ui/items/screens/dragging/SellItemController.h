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
}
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

// Sells items to the shop that buys everything, after the player has said how many and has agreed to the price. Only in
// the shelter, and only once it is known what that shop pays.
class SellItemController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(SellItemController)

  // Does nothing in raids: then the button stays hidden.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

  using AbstractController::SetVisible;
  // It appears as soon as it can.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

  void OnDestroy() override { Shutdown(); }

 private:
  engine::Task<> FindShop();
  const meta::ShopComponent& Shop() const;
  // Null for what the shop doesn't buy.
  const items::CommodityComponent* PriceOf(items::Item& item);
  void Confirm(const items::ItemPtr& item, int32_t quantity);
  // The box stays open until the answer is there.
  void Sell(const core::UniqueId& itemId, int32_t quantity);
  void ShowNotice(const engine::LocalizedString& message) const;
  // When it will have money again.
  void ShowLowBalance();

  battle::MessageBoxConfiguration _confirmMessage;  // with {money-count}
  engine::LocalizedString _notEnoughShopBalance;    // with {next-update}
  engine::LocalizedString _sellContainerWithItemsError;
  engine::LocalizedString _incompatibleItemError;

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  meta::LobbyShopManager* _lobbyShopManager = nullptr;  // null in raids
  items::IItemsManager* _itemsManager = nullptr;
  ItemMessageBoxController* _messageBoxController = nullptr;
  UiManager* _uiManager = nullptr;
  const meta::IWallet* _wallet = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::ShopSettingsData* _shopSettings = nullptr;

  items::ItemPtr _shop;                   // null until it is known
  engine::Ref<MessageBox> _confirmation;  // while the player is asked
  std::optional<meta::SellPriceManager> _inventoryPriceManager;
  bool _isWanted = false;
};

}  // namespace ui
