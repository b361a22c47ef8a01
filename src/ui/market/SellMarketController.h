#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "items/data/PriceDto.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/items/screens/dragging/MultiSelectionController.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/market/MarketManager.h"
#include "ui/market/SellMarketView.h"

namespace items {
class IItemsContainer;
}

namespace ui {

class ItemSelectionController;
class MarketLotMapper;
class PageItemsContainerController;
class UiManager;

// The player's own offers on the market, and a button for each further one. A new offer consists of equal items from
// the player's stash, which the player taps, and a price for each unit. The market takes a fee for the offer at once.
class SellMarketController final : public GenericController<SellMarketView>, public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(SellMarketController)

  using SlotsCallback = std::function<void(const MarketManager::Slots& slots)>;

  void InjectFrom(engine::Scope& scope) override;
  // Sets the selection that opens the panels of offered items.
  void SetSelectionController(ItemSelectionController& selection);
  // The callback gets each list of the player's offers that the market sends.
  void InitializeFrom(const core::UniqueId& accountId, items::IItemsContainer& inventory, SlotsCallback onSlots);
  void Shutdown();

  // Leaves the new offer. Returns false if there is none.
  bool Back();

  void OnUpdate() override;
  // Tells why the item can't be in the offer.
  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent&, ItemView&) override {}

 private:
  void OnBeforeOpen() override;
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  std::span<Widget> Widgets() override { return {&_containerWidget, 1}; }

  engine::Task<> UpdateSlots();
  // For the time when goods have gone back to the player.
  void ScheduleUpdate(const MarketManager::Items& lots);
  void CreateSlot();
  void UpdateSlotCreationVisibility(bool creatingNewSlot);
  void UpdateItemDimOverlay(ItemView& itemView);
  void InitializeItems(const items::ItemPtr& item);
  void CalculateStartingPrice(const items::Item& item);
  void EnterPrice(const std::string& text);
  void UpdateCommission();
  engine::Task<> Confirm();

  Widget _containerWidget;                        // the stash
  engine::Ref<engine::SceneObject> _offlineHint;  // tells that nobody buys
  battle::MessageBoxConfiguration _doYouWantToCancelLotMessage;
  battle::MessageBoxConfiguration _priceCanNotBeEmpty;
  battle::MessageBoxConfiguration _notEnoughCreditsForCommission;

  SellMarketViewData _viewData;
  Property<IItemSelectionController*> _selectionController;
  Property<DraggableItemController*> _dragController;  // stays null: offers can't be dragged
  Property<ItemsContainerView::IHighlightingDataProvider*> _highlightingDataProvider;
  std::shared_ptr<MarketLotMapper> _marketLotMapper;
  std::optional<MultiSelectionController> _itemsSelectionController;  // of the new offer
  std::vector<engine::Subscription> _changes;
  engine::Ref<PageItemsContainerController> _itemContainerController;  // null while the screen is closed
  items::IItemsContainer* _targetItemsContainer = nullptr;
  SlotsCallback _onSlots;
  items::PriceDto _price;       // for each unit
  uint32_t _slotsRequests = 0;  // only the answer to the last one counts
  std::optional<engine::UtcTime> _slotsOutdatedAt;
  bool _isGridOutdated = false;  // other items can be chosen than before

  MarketManager* _market = nullptr;
  UiManager* _uiManager = nullptr;
  battle::IPhotoStudio* _photoStudio = nullptr;
};

}  // namespace ui
