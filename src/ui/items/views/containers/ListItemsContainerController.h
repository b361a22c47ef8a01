#pragma once

#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/tasks/Task.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/HighlightingView.h"
#include "ui/framework/ItemTargets.h"
#include "ui/items/views/containers/ItemsListView.h"

namespace core {
class EventManager;
}
namespace items {
class Equipment;
class IItemsContainer;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
class IPriceManager;
}  // namespace meta

namespace ui {

class BuyCommodityController;
class DropItemViewAnimation;
class IItemsInteractionManager;
class ItemTakeButtonController;
class QuestGuidelineManager;
class UiManager;

// Shows what is in a container as a plain list, with a button to take each item: what players find in raids. In a shop
// there the buttons buy it. What lies
// in containers that can't be taken themselves stands in the same list; what is in opened parts of a body, below it.
// Items that are dropped anywhere on the list go into the container.
class ListItemsContainerController final : public GenericController<ItemsListView>,
                                           public IDropItemHandler,
                                           public IHighlightingHandler {
 public:
  ENGINE_TYPE(ListItemsContainerController)

  void InjectFrom(engine::Scope& scope) override;
  // Where taken items go.
  void InitializeFrom(items::Equipment& equipment);
  // Until Clear. `dissect` is called when the player wants to open what is closed; it may be empty, and the provider
  // null.
  void InitializeFrom(items::IItemsContainer& container, IItemSelectionController& selection,
                      ItemsContainerView::IHighlightingDataProvider* highlightingDataProvider,
                      std::function<void()> dissect);
  void Clear();

  void OnDestroy() override { Clear(); }

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;
  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item&) override {}
  void DisableOverlayHighlighters() override {}

 protected:
  void OnAfterClose() override { Clear(); }

 private:
  std::shared_ptr<BuyCommodityController> MakePurchaseDialog(engine::Scope& scope);
  engine::Task<items::IItemsOperationProcessor::OperationResult> Buy(items::ItemPtr item, int32_t count);
  void UpdateItemsInContainer();
  void AddItemsFromContainer(const items::IItemsContainer& container, ItemsListViewData::List& list);
  void RemoveMissing(ItemsListViewData::List& list) const;
  void UpdateFlags();

  void OnItemChanged(const core::UniqueId& itemId);
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId);
  void AddGuidelineMappers();
  // Whether a quest points at the item; if it has to be followed, the list remembers it.
  bool HasGuideline(const core::UniqueId& itemId);
  void UpdateGuidelines();
  void TryTakePhantomItem(const items::ItemPtr& item);
  bool IsForDropping(const items::Item& item) const;

  engine::Ref<HighlightingView> _dropHighlighting;
  battle::MessageBoxConfiguration _confirmBuyMessage;  // with {money-count}
  engine::LocalizedString _itemsDroppedMessage;        // what has no room falls to the ground
  engine::LocalizedString _purchaseSuccessfulMessage;
  engine::LocalizedString _cantDecreaseBalanceMessage;

  core::EventManager* _eventManager = nullptr;
  meta::IPriceManager* _priceManager = nullptr;
  UiManager* _uiManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  DropItemViewAnimation* _dropItemViewAnimation = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  std::shared_ptr<ItemTakeButtonController> _itemTakeButtonController;
  std::shared_ptr<CompositeController<items::ItemPtr, ItemViewData>> _itemsMapper;  // fills the tiles

  items::IItemsContainer* _itemsContainer = nullptr;  // null while it shows nothing
  items::Equipment* _equipment = nullptr;
  ItemsListViewData _viewData;
  engine::Subscription _dissect;
};

}  // namespace ui
