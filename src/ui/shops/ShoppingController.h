#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "meta/shops/SellPriceManager.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/shops/ShopTabBar.h"

namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class LobbyShopManager;
class ShopComponent;
}  // namespace meta

namespace ui {

class ButtonController;
class CountdownTimerController;
class InAppStoreController;
class ItemActionListController;
class ItemSelectionController;
class QuestGuidelineManager;
class ShoppingBuyController;
class ShoppingNpcController;
class ShoppingSellController;
class UiManager;

// The shops of the shelter's merchants: the player trades with one merchant at a time, and either buys or sells. While
// the screen is open, the player's items show the price that the merchant would pay. If the player leaves a merchant or
// changes between buying and selling with items in the cart, the screen asks for a confirmation.
//
// Merchants with products of the store need the screen of that store: without it, they are hidden.
class ShoppingController final : public GenericController<BaseView>,
                                 public IShelterScreen,
                                 public INotificationChecker {
 public:
  ENGINE_TYPE(ShoppingController)

  enum class State { Buy = 0, Sell = 1, InApp = 2 };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  // Sets the shop for the next opening only. Unknown shops are ignored.
  void SetCurrentShopForOpen(const core::UniqueId& shopId);
  // Sets the shop for the next opening, or opens it at once if the screen is open.
  void SetNextShopForOpen(const core::UniqueId& shopId);

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  void SetVisible(bool value, const std::function<void()>& successCallback) override;
  bool CanBecomeInvisible() const override;
  bool HasNotification() const override;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void InitializeVendorsTabBar(const std::vector<core::UniqueId>& shopIds);
  void SelectShopForOpening();
  void SetUpItemPanels();
  // Decides whether the player may change to another merchant.
  void OnShopSelecting(const std::optional<core::UniqueId>& shopId, const std::function<void()>& accept);
  void OnShopSelected(const std::optional<core::UniqueId>& shopId);
  engine::Task<> OpenShop();
  void ShowShop(items::ItemPtr shopItem);
  void ShowMerchant(const meta::ShopComponent& shop);

  void SetState(State state, bool animate);
  void SwitchShoppingState();
  bool HasItemsInCart() const;
  // If the cart is empty, calls back at once.
  void AskBeforeLeavingCart(std::function<void()> leave);

  void UpdateView();
  void ConfigureInventoryPrices();
  void RemoveInventoryPrices() const;
  void SetBalances();
  void UpdateGuidelines();

  core::UniqueId SelectedShopId() const { return _tabs.SelectedShopId.Value().value_or(core::UniqueId::Empty); }

  engine::Ref<ShopVendorsTabView> _shopVendors;
  engine::Ref<ShoppingBuyController> _buyController;
  engine::Ref<ShoppingSellController> _sellController;
  engine::Ref<InAppStoreController> _iapStoreController;  // may be null
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ShoppingNpcController> _shoppingNpcController;
  engine::Ref<ButtonController> _changeShopStateButton;
  engine::Ref<CountdownTimerController> _inAppMerchantCountdownTimer;  // may be null
  engine::LocalizedString _switchShopMessage;
  engine::LocalizedString _switchToBuyButtonText;
  engine::LocalizedString _switchToSellButtonText;

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  UiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  meta::LobbyShopManager* _lobbyShopManager = nullptr;
  ItemActionListController* _itemActionList = nullptr;
  const items::ShopSettingsData* _shopSettings = nullptr;

  ShopTabBarViewData _tabs;
  engine::Subscription _selection;
  std::vector<core::UniqueId> _shopIds;  // the shops for which the tabs were made, also shops without a tab
  items::ItemPtr _shop;                  // the open shop; its grid stays visible until another shop is open
  std::optional<meta::SellPriceManager> _inventoryPriceManager;  // the prices of the open shop
  State _currentState = State::Buy;
  core::UniqueId _currentShopForOpen;  // empty if not set
  uint32_t _openings = 0;              // counts openings, so that only the latest one has an effect
  bool _isUpdateRequired = false;      // there was a change in this frame

  // The player's stash in the shelter. Null before InitializeFrom.
  items::IItemsContainer* _inventory = nullptr;
  const meta::Account* _account = nullptr;
  std::function<void(bool)> _setRetrievingInformation;
};
void Describe(engine::TypeBuilder<ShoppingController::State>& t);

}  // namespace ui
