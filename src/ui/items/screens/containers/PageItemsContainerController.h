#pragma once

#include <functional>
#include <memory>

#include "engine/base/Time.h"
#include "ui/controllers/tabs/PageBarController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"

namespace items {
class Equipment;
}

namespace ui {

class ItemView;
class ListItemsContainerController;
class ScrollViewAutoScrollTo;

// The container beside a loadout: its grid or list, the container's own item if the player can take it, and a cover
// while the container is being searched. A container with pages, such as the stash, shows one page at a time. Pages are
// the containers inside, counted from 0 in their order; other items don't count. The player moves an item to another
// page by dropping it on the page's tab, or by tapping the tab while holding the item.
class PageItemsContainerController final : public GenericController<BaseView>,
                                           public TabSelectorController::IEventsHandler {
 public:
  ENGINE_TYPE(PageItemsContainerController)

  struct Options {
    ItemsContainerController::Options Grid;  // the drop handler is also called for tabs, without a cell
    bool ShowAsList = false;                 // not possible for containers with several grids
    std::function<void()> Dissect;           // called for closed containers in the list; may be empty
  };

  void InjectFrom(engine::Scope& scope) override;
  // The container and the selection controller have to stay valid until Shutdown.
  void InitializeFrom(items::IItemsContainer& originItemsContainer, IItemSelectionController& itemSelectionController,
                      Options options);
  // Sets the equipment that takes items from the list.
  void InitializeFrom(items::Equipment& equipment);
  // The callback is called whenever another container is shown.
  void SetPageChangeCallback(std::function<void()> callback) { _onPageChangedCallback = std::move(callback); }
  // Shows a tab that adds a page, marked while the check returns true. An empty callback hides the tab.
  void SetAddPageCallback(std::function<void()> addPageCallback, std::function<bool()> addPageCheck);
  void Shutdown();

  // The container whose content is shown: a page, or the container itself.
  items::IItemsContainer* ItemsContainer() const;
  ScrollViewAutoScrollTo& AutoScrollTo() const;
  bool IsPageContainer() const;
  // Whether the id belongs to the shown container or to an item inside.
  bool IsCurrentContainer(const core::UniqueId& itemId) const;
  bool IsCurrentContainerOrPage(const core::UniqueId& itemId) const { return IsCurrentContainer(itemId); }
  void SortContainer();
  void UpdateGuideline() { _itemsContainerController->UpdateGuideline(); }

  // --- The grid

  ItemView* FindItemView(const core::UniqueId& itemId) const;
  engine::RectTransform* FindCellView(items::Cell cell) const;
  ItemsContainerView::IHighlightingDataProvider& GetHighlightingDataProvider() const;
  void ForceUpdate();

  // Covers or uncovers the container. While it is covered, the player can't take the container's own item.
  void SetInspectionViewVisible(bool visible, bool progressVisible);
  void SetupInspectingProgressController(float duration, engine::UtcTime endDateTime,
                                         std::function<void()> onCancelInspect);

  // Opening the controller shows the first page.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  bool CanDropItem(items::Item& item, int32_t index) override;
  void DropItem(items::Item& item, int32_t index) override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

  items::Item* FindPage(int32_t index) const;  // null if there are fewer pages
  void UpdatePageBar();
  void SetupDefaultContainer();
  void OnPageTabClicked(int32_t index);
  void ShowPage(int32_t index);
  void ShowContainer(items::IItemsContainer& container);
  void SetupContainerView();

  engine::Ref<ListItemsContainerController> _listItemsContainerController;
  engine::Ref<ItemsContainerController> _itemsContainerController;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  engine::Ref<PageBarController> _containerPageBarController;
  engine::Ref<BaseView> _inspectionView;
  engine::Ref<InteractionProgressController> _inspectionProgressController;
  engine::Ref<engine::SceneObject> _containerItemViewParent;
  engine::Ref<ItemView> _containerView;                                    // the cell of the container's own item
  engine::AssetRef<engine::Template> _overrideItemsContainerViewTemplate;  // for the grid; may be empty

  items::IItemsContainer* _originItemsContainer = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;
  ItemsContainerController::AdditionalOnDropItemHandler _additionalOnDropHandler;
  std::function<void()> _onPageChangedCallback;
  std::shared_ptr<const PageBarController::Callbacks> _pageBarCallbacks;
  bool _showAsList = false;

  core::EventManager* _eventManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  const battle::IInteractionDataRepository* _interactionDataRepository = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
