#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "meta/shops/SellPriceManager.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/TabBarChecker.h"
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

// Trade with the merchants of the shelter: one at a time, to buy or to sell. While it is open, what the merchant would
// pay stands on the player's things; when it closes, none has a price any more. Whoever wants to leave a merchant or a
// side with things in the cart is asked first.
//
// Merchants who sell products of the store come with the screen of that store: without one they aren't shown.
class ShoppingController final : public GenericController<BaseView>,
                                 public IShelterScreen,
                                 public INotificationChecker {
 public:
  ENGINE_TYPE(ShoppingController)

  enum class State { Buy = 0, Sell = 1, InApp = 2 };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  // Whom the player meets at the next opening, once. Unknown shops are passed over.
  void SetCurrentShopForOpen(const core::UniqueId& shopId);
  // The same, or at once when the screen is open.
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
  // Decides whether the player may go to another merchant.
  void OnShopSelecting(const std::optional<core::UniqueId>& shopId, const std::function<void()>& accept);
  void OnShopSelected(const std::optional<core::UniqueId>& shopId);
  engine::Task<> OpenShop();
  void ShowShop(items::ItemPtr shopItem);
  void ShowMerchant(const meta::ShopComponent& shop);

  void SetState(State state, bool animate);
  void SwitchShoppingState();
  bool HasItemsInCart() const;
  // Calls back at once with an empty cart.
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
  engine::Ref<InAppStoreController> _iapStoreController;  // may be none
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ShoppingNpcController> _shoppingNpcController;
  engine::Ref<ButtonController> _changeShopStateButton;
  engine::Ref<CountdownTimerController> _inAppMerchantCountdownTimer;  // may be none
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
  std::vector<core::UniqueId> _shopIds;  // for which the tabs were made, also those without one
  items::ItemPtr _shop;                  // the open one: its grid is shown until there is another
  std::optional<meta::SellPriceManager> _inventoryPriceManager;  // of that shop
  State _currentState = State::Buy;
  core::UniqueId _currentShopForOpen;  // empty for none
  uint32_t _openings = 0;              // only the latest one counts
  bool _isUpdateRequired = false;      // something has changed in this frame

  // From the shelter; null before InitializeFrom.
  items::IItemsContainer* _inventory = nullptr;
  const meta::Account* _account = nullptr;
  std::function<void(bool)> _setRetrievingInformation;
};
void Describe(engine::TypeBuilder<ShoppingController::State>& t);

}  // namespace ui
