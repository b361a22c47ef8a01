#pragma once

#include <array>
#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/market/BuyMarketView.h"

namespace items {
class IItemsContainer;
}

namespace ui {

class ClaimLetterItemsController;
class DraggableItemController;
class MarketLotMapper;
class MarketManager;
class UiManager;

// The half of the market where players buy: leads through the categories to the offers of one thing, page by page. What
// is bought comes by letter, which opens right here. Each opening begins at the first category, so close this screen
// together with the market's.
class BuyMarketController final : public GenericController<BuyMarketView> {
 public:
  ENGINE_TYPE(BuyMarketController)

  void InjectFrom(engine::Scope& scope) override;
  // Sets who handles taps on offers. An open letter uses the panels of items for itself, also while this screen closes:
  // `onLetterClosed` has to set up the panels for the market again.
  void SetSelectionController(IItemSelectionController& selection, std::function<void()> onLetterClosed);
  // The stash, which takes what was bought, has to stay valid until Shutdown.
  void InitializeFrom(const core::UniqueId& accountId, items::IItemsContainer& inventory);
  void Shutdown();

  // Closes the letter, or returns to the category above. False at the first category.
  bool Back();

  const BuyMarketViewData& ViewData() const { return _marketView; }

  void OnUpdate() override;

 private:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  void OnBeforeOpen() override;
  void OnBeforeClose() override;

  void SetCategory(const items::ItemPtr& category);
  void SetRequest(engine::Task<> request);
  void SelectCategory(std::optional<int32_t> index);
  engine::Task<> UpdateAvailableCategories(items::ItemPtr category);
  void RequestItemsPage(int32_t page);
  engine::Task<> UpdateLots(core::UniqueId templateId, int32_t page);
  void OnListChanged();
  void RefreshPage();

  engine::Task<OperationResult> Buy(items::ItemPtr lot, int32_t count);
  void OnLotBought(const items::ItemPtr& lot);
  void CloseLetter();

  engine::Ref<ClaimLetterItemsController> _claimItemsController;
  engine::LocalizedString _cantDecreaseBalanceMessage;
  battle::MessageBoxConfiguration _doYouWantToCancelLotMessage;  // may contain {returnTime}
  battle::MessageBoxConfiguration _confirmMessage;               // contains {money-count}
  core::LocalizedReference _allItemsCategoryLocalizedName;

  MarketManager* _market = nullptr;
  UiManager* _uiManager = nullptr;
  std::function<void()> _onLetterClosed;
  Property<IItemSelectionController*> _selectionController;
  // Always null, since offers can't be dragged.
  Property<DraggableItemController*> _dragController;
  Property<ItemsContainerView::IHighlightingDataProvider*> _highlightingDataProvider;
  Property<bool> _canBuy;
  std::shared_ptr<MarketLotMapper> _marketLotMapper;
  BuyMarketViewData _marketView;
  std::array<engine::Subscription, 4> _changes;
  engine::Task<> _request;  // for the list that is shown now: the next request ends it
};

}  // namespace ui
