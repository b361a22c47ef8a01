#pragma once

#include <functional>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/client/payments/IInAppPurchaseManager.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"
#include "ui/shops/InAppStoreView.h"

namespace core {
class EventManager;
}
namespace engine {
class ScrollView;
}
namespace items {
class IItemsContainer;
}
namespace meta {
class LobbyShopManager;
class PurchaseChainFilterService;
}  // namespace meta

namespace ui {

class ButtonController;
class ClaimLetterItemsController;
class DraggableItemController;
class IUiItemsManager;
class ItemActionListController;
class ItemSelectionController;
class UiManager;

// The products of one merchant: for money, for an advertisement, or for free. Bought items come by letter, which opens
// right on this screen. A part of the merchants' screen, and uses that screen's selection while it is open.
class InAppStoreController final : public GenericController<InAppStoreView> {
 public:
  ENGINE_TYPE(InAppStoreController)

  void InjectFrom(engine::Scope& scope) override;
  // All arguments have to stay valid until Shutdown. Calls back when a letter closes: it leaves the list of actions set
  // up for itself.
  void InitializeFrom(items::IItemsContainer& inventory, ItemSelectionController& itemSelectionController,
                      ItemActionListController& itemActionList, std::function<void()> onLetterClosed);
  void Shutdown();

  // Sets the merchant whose products are shown at the next opening.
  void SetShopId(const core::UniqueId& shopId) { _currentShopId = shopId; }

  // While a letter is open, hiding the controller only closes the letter.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

  const InAppStoreViewData& ViewData() const { return _viewData; }

  void OnCreate() override;

 private:
  void OnBeforeOpen() override;
  void OnBeforeClose() override;
  void OnAfterClose() override;

  void CloseLetter();
  void RefreshProducts();
  void ShowProducts(battle::InitializationResult result, const std::vector<items::ItemPtr>& products);
  void PurchaseItem(const items::ItemPtr& product);
  engine::Task<> Purchase(items::ItemPtr product);
  void AskToConnect() const;
  void ShowMessage(const battle::MessageBoxConfiguration& message) const;

  engine::Ref<ClaimLetterItemsController> _claimItemsController;
  engine::Ref<ButtonController> _claimItemsCloseButton;
  battle::MessageBoxConfiguration _connectFacebookMessage;
  battle::MessageBoxConfiguration _notInitializedStoreMessage;
  battle::MessageBoxConfiguration _congratulationMessage;  // for products that the player has already bought
  battle::MessageBoxConfiguration _contactSupportMessage;
  battle::MessageBoxConfiguration _freeAndAdCollectionMessage;
  battle::MessageBoxConfiguration _purchaseMessage;
  engine::Ref<engine::ScrollView> _inAppItemsScrollRect;  // may be null

  core::UniqueId _currentShopId;
  ItemSelectionController* _itemSelectionController = nullptr;
  ItemActionListController* _itemActionList = nullptr;
  std::function<void()> _onLetterClosed;
  // Always null, since the player can't drag the products' items.
  Property<DraggableItemController*> _dragController;
  Property<ItemsContainerView::IHighlightingDataProvider*> _highlightingDataProvider;
  InAppStoreViewData _viewData;

  battle::IInAppPurchaseManager* _inAppPurchaseManager = nullptr;
  meta::PurchaseChainFilterService* _purchaseChainFilterService = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const meta::LobbyShopManager* _lobbyShopManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
