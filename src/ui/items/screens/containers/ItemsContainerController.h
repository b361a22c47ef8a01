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

// Shows what is in a container, of whatever kind, and follows its changes. What the player drops on its cells and
// items, or taps there while holding an item, becomes an operation; when that is refused, a message box says why and
// nothing has moved.
class ItemsContainerController final : public GenericController<SplittedItemsContainerView>,
                                       public ItemsContainerView::IEventHandler,
                                       public ItemsContainerView::IHighlightingDataProvider {
 public:
  ENGINE_TYPE(ItemsContainerController)

  // Lets the screen take a drop over. True when it is done, by the default handler or in another way.
  using AdditionalOnDropItemHandler =
      std::function<bool(items::IItemsContainer& itemsContainer, const core::UniqueId& droppedItemId, items::Cell cell,
                         bool rotate, const std::function<void()>& defaultHandler)>;
  struct Options {
    AdditionalOnDropItemHandler AdditionalOnDropHandler;
    std::function<void(ItemView&)> ItemViewModifier;  // for every cell that was filled
    bool SelfDropBanned = false;                      // of items that lie in the same outermost item
    bool EnableInteraction = true;                    // takes drops and taps
    bool ClampContainerGridByItemHeight = false;      // no rows below the lowest item
    ItemsContainerView::IHighlightingDataProvider* OverrideHighlightingDataProvider = nullptr;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The selection controller has to outlive the binding, which ends with Clear.
  void InitializeFrom(items::IItemsContainer& itemsContainer, IItemSelectionController& itemSelectionController,
                      Options options);
  void Clear();

  items::IItemsContainer* ItemsContainer() const { return _itemsContainer; }  // null while unbound
  // Another one, with the same options.
  void SetItemsContainer(items::IItemsContainer& itemsContainer);
  void InitializeSubscriptions();
  void ForceUpdate();
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Marks the items that quests want the player to use next, and brings them into view.
  void UpdateGuideline();
  // Tells the player when there is nothing to sort.
  void SortContainer(const items::SortingData& sortingData);

  void SetLockedStateForEmptyCells() { View().SetLockedStateForEmptyCells(); }
  void ResetLockedStateForCells() { View().ResetLockedStateForCells(); }
  // Before the first container.
  void OverrideItemsContainerViewTemplate(const engine::AssetRef<engine::Template>& itemsContainerView) {
    View().OverrideItemsContainerViewTemplate(itemsContainerView);
  }

  void OnDestroy() override { Clear(); }

  // --- What the grids tell and ask

  void OnDropItemInContainer(engine::PointerEvent& e, items::Item& item) override;
  bool CanDropItemToContainer(const items::Item& item, const ItemsContainerView& view) const override;
  // Puts the item there that the player holds.
  void OnClickInContainer(engine::PointerEvent& e) override;
  // Has the container searched.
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

  // Where an item would go if it was let go of now.
  struct DropTarget {
    bool CanDrop = false;
    bool HasOperation = false;         // there is something to be done there, if not now
    core::UniqueId DestinationItemId;  // onto that item; empty for a cell
    items::Cell Cell = items::Cell::None;
    items::Cell LocalCell = items::Cell::None;  // the same in the grid under the pointer
    items::ItemSize Size;
    bool Rotate = false;
  };
  DropTarget FindDropTarget(const engine::PointerEvent& e, items::Item& item) const;
  // Looks for room around the cell under the pointer, at last with the item turned.
  DropTarget FindPlace(items::Cell cell, ItemsContainerView::CellCorner corner, const items::Item& item) const;
  // The upper left cell of an item that the pointer holds in its middle.
  items::Cell AdjustItemCell(items::Cell cell, items::ItemSize size, ItemsContainerView::CellCorner corner) const;
  items::Cell TryFindCellForDropItem(items::Cell cell, items::ItemSize size, const core::UniqueId& itemId) const;
  HighlightingView::Highlighting HighlightingFor(bool canDrop, const items::Item* destination, bool hasOperation) const;

  void SetupItemsContainerView();
  void ScrollToItemView() const;
  // Whether the guidelines of quests let the player do it; if not, he is told.
  bool IsAllowed(const Operation& operation) const;
  void SetupItemView(ItemView& itemView, items::Item& item) const;
  void OnItemChanged(const core::UniqueId& itemId);
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId);

  void ContinueDropProcessing(items::Item& item, items::Cell cell, bool rotate);
  void BuyItem(items::Item& item);
  void MoveItemInsideContainer(const items::Item& item, items::Cell cell, const items::Item* itemAtCell, bool rotate);
  void Interact(const Operation& operation);

  bool _initializePrices = true;  // as the player would sell what is in here
  items::IItemsContainer* _itemsContainer = nullptr;
  items::ItemPtr _containerOwner;  // keeps the container
  IItemSelectionController* _itemSelectionController = nullptr;
  Options _options;
  bool _waitingForInspection = false;
  engine::Vec2 _dropPosition;  // on the screen, of the last item

  engine::Ref<ItemView> _itemViewForAutoScroll;  // that a guideline marks

  battle::IUiManager* _uiManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  bool _isSubscribed = false;  // pools keep this longer than the events last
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
