#pragma once

#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/tasks/Task.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/ItemTargets.h"
#include "ui/framework/style/HighlightingView.h"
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

// Shows the content of a container as a plain list, with a button to take each item: for loot in raids. In a shop in
// a raid, the buttons buy the items. The list also has the items inside containers that the player can't take, and
// below them the items in opened parts of a body. Items that the player drops anywhere on the list go into the
// container.
class ListItemsContainerController final : public GenericController<ItemsListView>,
                                           public IDropItemHandler,
                                           public IHighlightingHandler {
 public:
  ENGINE_TYPE(ListItemsContainerController)

  void InjectFrom(engine::Scope& scope) override;
  // Sets the equipment that gets the taken items.
  void InitializeFrom(items::Equipment& equipment);
  // Shows the container until Clear. `dissect` is called when the player wants to open closed parts; it may be empty.
  // The provider may be null.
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
  // Whether a guideline points at the item. If the guideline is mandatory, the list stores it.
  bool HasGuideline(const core::UniqueId& itemId);
  void UpdateGuidelines();
  void TryTakePhantomItem(const items::ItemPtr& item);
  bool IsForDropping(const items::Item& item) const;

  engine::Ref<HighlightingView> _dropHighlighting;
  battle::MessageBoxConfiguration _confirmBuyMessage;  // contains {money-count}
  engine::LocalizedString _itemsDroppedMessage;        // tells that items without room fall to the ground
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
  std::shared_ptr<CompositeController<items::ItemPtr, ItemViewData>> _itemsMapper;  // fills the tiles' data

  items::IItemsContainer* _itemsContainer = nullptr;  // null while the list shows no container
  items::Equipment* _equipment = nullptr;
  ItemsListViewData _viewData;
  engine::Subscription _dissect;
};

}  // namespace ui
