#pragma once

#include <functional>
#include <memory>

#include "engine/base/Time.h"
#include "ui/controllers/PageBarController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"

namespace items {
class Equipment;
}

namespace ui {

class ItemView;
class ListItemsContainerController;
class ScrollViewAutoScrollTo;

// The container beside a loadout: its grid or its list, the item itself if it can be taken, and a cover while it is
// being searched. A container with pages, such as the stash, shows one of them at a time: these are the containers in
// it, counted from 0 in their order. Other things between them count for nothing. An item goes to another page when it
// is dropped on the page's tab, or when the player holds it and taps that tab.
class PageItemsContainerController final : public GenericController<BaseView>,
                                           public TabSelectorController::IEventsHandler {
 public:
  ENGINE_TYPE(PageItemsContainerController)

  struct Options {
    ItemsContainerController::Options Grid;  // the drop handler is also asked about tabs, with no cell
    bool ShowAsList = false;                 // not for containers of several grids
    std::function<void()> Dissect;           // what is closed in the list; may be empty
  };

  void InjectFrom(engine::Scope& scope) override;
  // Container and selection controller have to stay until Shutdown.
  void InitializeFrom(items::IItemsContainer& originItemsContainer, IItemSelectionController& itemSelectionController,
                      Options options);
  // Where items of the list are taken to.
  void InitializeFrom(items::Equipment& equipment);
  // Called whenever another container is shown.
  void SetPageChangeCallback(std::function<void()> callback) { _onPageChangedCallback = std::move(callback); }
  // Shows a tab that adds a page, marked while the check says so. Without a callback there is none.
  void SetAddPageCallback(std::function<void()> addPageCallback, std::function<bool()> addPageCheck);
  void Shutdown();

  // The one whose content is shown: a page, or the container itself.
  items::IItemsContainer* ItemsContainer() const;
  ScrollViewAutoScrollTo& AutoScrollTo() const;
  bool IsPageContainer() const;
  // Whether it is the container itself or something in it.
  bool IsCurrentContainer(const core::UniqueId& itemId) const;
  bool IsCurrentContainerOrPage(const core::UniqueId& itemId) const { return IsCurrentContainer(itemId); }
  void SortContainer();
  void UpdateGuideline() { _itemsContainerController.Get()->UpdateGuideline(); }

  // --- The grid

  ItemView* FindItemView(const core::UniqueId& itemId) const;
  engine::RectTransform* FindCellView(items::Cell cell) const;
  ItemsContainerView::IHighlightingDataProvider& GetHighlightingDataProvider() const;
  void ForceUpdate();

  // While it is covered its item can't be taken.
  void SetInspectionViewVisible(bool visible, bool progressVisible);
  void SetupInspectingProgressController(float duration, engine::UtcTime endDateTime,
                                         std::function<void()> onCancelInspect);

  // Opened, it shows the first page.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  bool CanDropItem(items::Item& item, int32_t index) override;
  void DropItem(items::Item& item, int32_t index) override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

  items::Item* FindPage(int32_t index) const;  // null when there are fewer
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
  engine::Ref<ItemView> _containerView;                                    // of the container's own item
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
