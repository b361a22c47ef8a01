#pragma once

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

// The products that one merchant offers: for money, for an advertisement, or for free. What they bring comes by letter,
// which opens right here. A part of the merchants' screen, whose selection it uses while it is open.
class InAppStoreController final : public GenericController<InAppStoreView> {
 public:
  ENGINE_TYPE(InAppStoreController)

  void InjectFrom(engine::Scope& scope) override;
  // All of these have to stay until Shutdown.
  void InitializeFrom(items::IItemsContainer& inventory, ItemSelectionController& itemSelectionController,
                      ItemActionListController& itemActionList);
  void Shutdown();

  // Whose products it shows at the next opening.
  void SetShopId(const core::UniqueId& shopId) { _currentShopId = shopId; }

  // Hiding it closes only the letter while one is open.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

  const InAppStoreViewData& ViewData() const { return _viewData; }

  void OnCreate() override;

 private:
  void OnBeforeOpen() override;
  void OnBeforeClose() override;
  void OnAfterClose() override;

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
  battle::MessageBoxConfiguration _congratulationMessage;  // it was bought already
  battle::MessageBoxConfiguration _contactSupportMessage;
  battle::MessageBoxConfiguration _freeAndAdCollectionMessage;
  battle::MessageBoxConfiguration _purchaseMessage;
  engine::Ref<engine::ScrollView> _inAppItemsScrollRect;  // may be none

  core::UniqueId _currentShopId;
  ItemSelectionController* _itemSelectionController = nullptr;
  ItemActionListController* _itemActionList = nullptr;
  // Nothing is dragged here.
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
