#pragma once

#include <functional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"
#include "ui/market/MarketView.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class EventManager;
}
namespace items {
class IItemsManager;
}

namespace ui {

class BuyMarketController;
class ItemActionListController;
class ItemSelectionController;
class MarketManager;
class SellMarketController;
class UiManager;

// The players' market: the player either buys or sells, and always begins with buying. A tap on an item opens its
// panel, without any actions. If the market can't be reached any more, the screen says so and closes.
class MarketController final : public GenericController<MarketView>, public IShelterScreen {
 public:
  ENGINE_TYPE(MarketController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;
  TabBarChecker::Availability CheckAvailability() const override;

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  using MarketMode = MarketViewData::MarketMode;

  void OnBeforeOpen() override;
  void OnAfterOpen() override;
  void OnBeforeClose() override;

  void SetUpItemPanels();
  void Back();
  void ToggleMarketMode();
  void UpdateMarketMode(MarketMode mode);
  void UpdateView();
  engine::Task<> RequestSlots();
  void ShowSlots(int32_t usedSlots, int32_t slotsCount, float rating);
  void ShowRating(float rating);
  void MarketConfigurationChanged();
  void OnLotAlreadyBought();

  engine::Ref<BuyMarketController> _buyMarketController;
  engine::Ref<SellMarketController> _sellMarketController;
  engine::Ref<ItemSelectionController> _itemSelectionController;  // for both
  core::LocalizedReference _switchToSellLocalizedName;
  core::LocalizedReference _switchToBuyLocalizedName;

  MarketViewData _marketView;
  std::vector<engine::Subscription> _commands;
  std::function<void(bool)> _setCloseButtonVisible;
  std::function<void()> _close;

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  MarketManager* _marketManager = nullptr;
  UiManager* _uiManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
};

}  // namespace ui
