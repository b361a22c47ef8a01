#pragma once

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
// is bought comes by letter, which opens right here. Each opening begins at the first category, so close it with the
// market's screen.
class BuyMarketController final : public GenericController<BuyMarketView> {
 public:
  ENGINE_TYPE(BuyMarketController)
  BuyMarketController();
  ~BuyMarketController() override;

  void InjectFrom(engine::Scope& scope) override;
  // Sets who handles taps on offers. An open letter uses the panels of items for itself: `onLetterClosed` has to set up
  // the panels for the market again. It isn't called while the screen closes.
  void SetSelectionController(IItemSelectionController& selection, std::function<void()> onLetterClosed);
  // The stash, which takes what was bought, has to stay valid until Shutdown.
  void InitializeFrom(const core::UniqueId& accountId, items::IItemsContainer& inventory);
  void Shutdown();

  // Closes the letter, or returns to the category above. False at the first category.
  bool Back();

  const BuyMarketViewData& ViewData() const { return *_marketView; }

  void OnUpdate() override;

 private:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  void OnBeforeOpen() override;
  void OnBeforeClose() override;

  void SetCategory(const items::ItemPtr& category);
  engine::Task<> ShowEntries(items::ItemPtr category);
  void RequestItemsPage(int32_t page);
  engine::Task<> ShowLots(core::UniqueId templateId, int32_t page);
  void OnLotsChanged();
  void RefreshPage();
  engine::Task<OperationResult> Buy(items::ItemPtr lot, int32_t count);
  void CloseLetter();

  engine::Ref<ClaimLetterItemsController> _claimItemsController;
  engine::LocalizedString _cantDecreaseBalanceMessage;
  battle::MessageBoxConfiguration _doYouWantToCancelLotMessage;
  battle::MessageBoxConfiguration _confirmMessage;
  core::LocalizedReference _allItemsCategoryLocalizedName;

  Property<IItemSelectionController*> _selectionController;
  // Always null, since offers can't be dragged.
  Property<DraggableItemController*> _dragController;
  Property<ItemsContainerView::IHighlightingDataProvider*> _highlightingDataProvider;
  std::function<void()> _onLetterClosed;
  std::shared_ptr<MarketLotMapper> _marketLotMapper;
  std::unique_ptr<BuyMarketViewData> _marketView;
  engine::Task<> _request;  // for what is shown now; a new request ends the former one
  engine::Subscription _changes[5];

  MarketManager* _market = nullptr;
  UiManager* _uiManager = nullptr;
};

}  // namespace ui
