#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/views/containers/SplittedItemsContainerView.h"

namespace battle {
class IInteractionDataRepository;
class IPhotoStudio;
class IUiManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace items {
class IItemsContainer;
class IItemsManager;
struct SortingData;
}  // namespace items
namespace meta {
class IPriceManager;
}

namespace ui {

class DraggableItemController;
class DropItemViewAnimation;
class IItemSelectionController;
class IItemsInteractionManager;
class QuestGuidelineManager;

// Shows the content of any container, and follows its changes. An item that the player drops on a cell or on another
// item, or holds while tapping there, starts an operation. If the rules refuse the operation, a message box tells the
// reason, and nothing has moved.
class ItemsContainerController final : public GenericController<SplittedItemsContainerView>,
                                       public ItemsContainerView::IEventHandler,
                                       public ItemsContainerView::IHighlightingDataProvider {
 public:
  ENGINE_TYPE(ItemsContainerController)

  // Lets the screen handle a drop. Returns true if it was handled, by the default handler or in another way.
  using AdditionalOnDropItemHandler =
      std::function<bool(items::IItemsContainer& itemsContainer, const core::UniqueId& droppedItemId, items::Cell cell,
                         bool rotate, const std::function<void()>& defaultHandler)>;
  struct Options {
    AdditionalOnDropItemHandler AdditionalOnDropHandler;
    std::function<void(ItemView&)> ItemViewModifier;  // called for each cell that was filled
    bool SelfDropBanned = false;                      // refuses items from the same outermost item
    bool EnableInteraction = true;                    // accepts drops and taps
    bool ClampContainerGridByItemHeight = false;      // hides the rows below the lowest item
    ItemsContainerView::IHighlightingDataProvider* OverrideHighlightingDataProvider = nullptr;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The selection controller has to outlive the binding, which ends with Clear.
  void InitializeFrom(items::IItemsContainer& itemsContainer, IItemSelectionController& itemSelectionController,
                      Options options);
  void Clear();

  items::IItemsContainer* ItemsContainer() const { return _itemsContainer; }  // null while the controller is unbound
  // Shows another container, with the same options.
  void SetItemsContainer(items::IItemsContainer& itemsContainer);
  void InitializeSubscriptions();
  void ForceUpdate();
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Marks the items that the player should use next for a quest, and scrolls to them.
  void UpdateGuideline();
  // If there is nothing to sort, tells the player so.
  void SortContainer(const items::SortingData& sortingData);

  void SetLockedStateForEmptyCells() { View().SetLockedStateForEmptyCells(); }
  void ResetLockedStateForCells() { View().ResetLockedStateForCells(); }
  // Call it before the first container is shown.
  void OverrideItemsContainerViewTemplate(const engine::AssetRef<engine::Template>& itemsContainerView) {
    View().OverrideItemsContainerViewTemplate(itemsContainerView);
  }

  void OnDestroy() override { Clear(); }

  // --- Events and questions of the grids

  void OnDropItemInContainer(engine::PointerEvent& e, items::Item& item) override;
  bool CanDropItemToContainer(const items::Item& item, const ItemsContainerView& view) const override;
  // Moves the item that the player holds to this place.
  void OnClickInContainer(engine::PointerEvent& e) override;
  // Starts the search of the container.
  void OnInspect(SplittedItemsContainerView& view) override;

  HighlightingView::Highlighting GetHighlighting(const engine::PointerEvent& e, items::Item& item,
                                                 items::Cell& position, items::ItemSize& size,
                                                 core::UniqueId& itemAtCellId) override;
  HighlightingView::Highlighting GetOutlineHighlightingForItem(items::Item& item,
                                                               const core::UniqueId& destinationItemId,
                                                               bool& isInvalidOperation, bool& showLinkMark,
                                                               bool& showLockedView) override;
  HighlightingView::Highlighting GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                               const ItemsContainerView& view, items::ItemSize& size,
                                                               items::Cell& position) override;

 private:
  using Operation = std::shared_ptr<items::AbstractItemOperation>;
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  // The place where the dragged item would go if the player dropped it now.
  struct DropTarget {
    bool CanDrop = false;
    bool HasOperation = false;         // there is an operation for this drop, even if it isn't possible now
    core::UniqueId DestinationItemId;  // the item that would take the dropped item; empty for a cell
    items::Cell Cell = items::Cell::None;
    items::Cell LocalCell = items::Cell::None;  // the same cell in the grid under the pointer
    items::ItemSize Size;
    bool Rotate = false;
  };
  DropTarget FindDropTarget(const engine::PointerEvent& e, items::Item& item) const;
  // Searches for free cells around the cell under the pointer, and finally with the item turned.
  DropTarget FindPlace(items::Cell cell, ItemsContainerView::CellCorner corner, const items::Item& item) const;
  // The upper left cell of an item whose middle is under the pointer.
  items::Cell AdjustItemCell(items::Cell cell, items::ItemSize size, ItemsContainerView::CellCorner corner) const;
  items::Cell TryFindCellForDropItem(items::Cell cell, items::ItemSize size, const core::UniqueId& itemId) const;
  HighlightingView::Highlighting HighlightingFor(bool canDrop, const items::Item* destination, bool hasOperation) const;

  void SetupItemsContainerView();
  void ScrollToItemView() const;
  // Whether the guidelines of quests allow the operation. If not, tells the player.
  bool IsAllowed(const Operation& operation) const;
  void SetupItemView(ItemView& itemView, items::Item& item) const;
  void OnItemChanged(const core::UniqueId& itemId);
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId);

  void ContinueDropProcessing(items::Item& item, items::Cell cell, bool rotate);
  void BuyItem(items::Item& item);
  void MoveItemInsideContainer(const items::Item& item, items::Cell cell, const items::Item* itemAtCell, bool rotate);
  void Interact(const Operation& operation);

  bool _initializePrices = true;  // shows the prices at which the player could sell the items
  items::IItemsContainer* _itemsContainer = nullptr;
  items::ItemPtr _containerOwner;  // keeps the container alive
  IItemSelectionController* _itemSelectionController = nullptr;
  Options _options;
  bool _waitingForInspection = false;
  engine::Vec2 _dropPosition;  // the place on the screen where the last item was dropped

  engine::Ref<ItemView> _itemViewForAutoScroll;  // the cell that a guideline marks

  battle::IUiManager* _uiManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  bool _isSubscribed = false;  // pools keep this object longer than its subscriptions
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  DropItemViewAnimation* _dropItemViewAnimation = nullptr;
  const battle::IInteractionDataRepository* _interactionDataRepository = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  meta::IPriceManager* _priceManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
