#pragma once

#include <functional>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/views/SplittedItemsContainerView.h"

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
                         bool rotate, const std::function<bool()>& defaultHandler)>;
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
  // Tells the player when there is nothing to sort.
  void SortContainer(const items::SortingData& sortingData);

  void SetLockedStateForEmptyCells() { View().SetLockedStateForEmptyCells(); }
  void ResetLockedStateForCells() { View().ResetLockedStateForCells(); }
  // Before the first container.
  void OverrideItemsContainerViewTemplate(const engine::Template* itemsContainerView) {
    View().OverrideItemsContainerViewTemplate(itemsContainerView);
  }
};

}  // namespace ui
