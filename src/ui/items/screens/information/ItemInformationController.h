#pragma once

#include <optional>
#include <vector>

#include "engine/math/Types.h"
#include "items/model/Item.h"
#include "items/model/ItemStatusId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace engine {
class LayoutElement;
class LayoutGroup;
class RectTransform;
}  // namespace engine

namespace ui {

class ButtonController;
class DraggableViewController;
class InteractionProgressController;
class ItemActionListManager;
class ItemAttributesInformationController;
class ItemInformationView;
class ItemSelectionController;
class ItemView;
class ScrollViewAutoScrollTo;
class SlotItemsContainerInformationController;

// The panel that shows an item in detail next to its cell, with buttons for the possible actions. If the player opens
// an item inside a shown container, the panel shows that item, and a button leads back. The panel changes nothing
// itself: its handler executes the actions. An item that is dropped on the panel stays in its place, instead of falling
// on the targets below the panel.
class ItemInformationController final : public GenericController<BaseView>,
                                        public DraggableItemController::IDropItemHandler,
                                        public IHighlightingHandler {
 public:
  ENGINE_TYPE(ItemInformationController)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;

    virtual bool ShowDescriptionFirst(const items::Item& item) const = 0;
    virtual bool IsNeedShowContainerView(const ItemInformationController& panel, const items::Item& item) const = 0;

    virtual void SetItem(ItemInformationController& panel, items::Item& item) = 0;  // called before the item is shown
    virtual void Close(ItemInformationController& panel) = 0;
    virtual void Back(ItemInformationController& panel) = 0;

    // The actions that the player has chosen.
    virtual void SplitItem(ItemInformationController& panel, items::Item& item) = 0;
    virtual void UnloadCartridges(ItemInformationController& panel, items::Item& item) = 0;
    virtual void RotateItem(ItemInformationController& panel, items::Item& item) = 0;
    virtual void InspectItem(ItemInformationController& panel, items::Item& item) = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The handler and the selection controller have to outlive the panel. The drop handler is for the content's grid.
  void InitializeFrom(IEventsHandler& eventsHandler, ItemSelectionController& itemSelectionController,
                      ItemsContainerController::AdditionalOnDropItemHandler additionalOnDropItemHandler);
  void Shutdown();

  // With `infoOnly`, the panel has no actions for the item.
  void ShowInfo(items::Item& item, std::optional<items::ItemStatusId> additionalStatuses, bool infoOnly,
                bool doNotUpdateItemPrice, const engine::RectTransform& target);
  items::Item* CurrentItem() const { return _item.get(); }  // null while the panel shows nothing
  // Whether the item lay in a loadout or container on the screen, and has gone from there: another player has taken it.
  bool HasLostItem() const;
  // Goes one step back, also from a description.
  void OnBackClick();

  // Moves the panel to its position, or as near to it as the screen allows. Call it when the screen's size has changed.
  void Place() const;
  // The side of the cell on which the panel appears if there is enough room.
  void SetPreferableAlignmentRight(bool right) { _preferLeftAlignment = !right; }

  void OnDropItem(engine::PointerEvent&, items::Item&) override {}
  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item&) override {}
  void DisableOverlayHighlighters() override {}
  void UpdateOutlineHighlighters(items::Item&) override {}
  void DisableOutlineHighlighters() override {}

  void OnCreate() override;
  void OnRectChanged() override { Place(); }
  void OnDestroy() override { Shutdown(); }

 protected:
  void OnAfterOpen() override;
  void OnAfterClose() override;

 private:
  struct HistoryState {
    items::ItemPtr Item;
    items::ItemStatusId Statuses = items::ItemStatusId::None;
    bool OnlyInfo = false;
  };

  void SetState(HistoryState state);
  void FillViews(const HistoryState& state);
  void FillActionButtons(bool onlyInfo) const;
  void FillContainer(bool onlyInfo) const;
  void ShowInspectionProgress() const;
  void UpdateContainerSize() const;
  void SetDescriptionState(bool descriptionState);
  void OnItemChanged(const core::UniqueId& itemId);

  engine::Vec2 PlaceBeside(const engine::RectTransform& target, bool isEquipped) const;
  engine::Vec2 MiddleOf(const engine::RectTransform& rect) const;
  float MaxX() const;

  engine::Ref<engine::SceneObject> _mainInformationRoot;
  engine::Ref<engine::SceneObject> _descriptionRoot;
  engine::Ref<engine::SceneObject> _actionButtonsRoot;
  engine::Ref<engine::SceneObject> _inspectionRoot;
  engine::Ref<ItemInformationView> _itemInformationView;
  engine::Ref<ItemView> _descriptionItemView;
  engine::Ref<ItemAttributesInformationController> _attributesController;
  engine::Ref<SlotItemsContainerInformationController> _modulesController;
  engine::Ref<BaseView> _containerInformationView;
  engine::Ref<ItemsContainerController> _itemsContainerController;
  engine::Ref<ScrollViewAutoScrollTo> _containerScroll;
  engine::Ref<engine::LayoutElement> _containerScrollElement;
  engine::Ref<engine::LayoutGroup> _containerContentGroup;
  items::ItemSize _maxContainerViewSize{8, 6};  // larger content is scrolled
  engine::Ref<InteractionProgressController> _inspectionProgress;
  engine::Ref<DraggableViewController> _dragHandle;

  std::vector<engine::Ref<engine::LayoutGroup>> _alignedGroups;  // their children are aligned to the side of the cell

  engine::Ref<ButtonController> _infoButton;
  engine::Ref<ButtonController> _rotateButton;
  engine::Ref<ButtonController> _unloadCartridgesButton;
  engine::Ref<ButtonController> _splitButton;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<ButtonController> _backButton;

  // The distance between the cell and the panel, and from the panel to the edges of the screen; canvas units.
  float _offsetPosition = 50;
  float _spacingTop = 0;
  float _spacingBottom = 30;
  float _spacingLeft = 0;
  float _spacingRight = 120;

  items::ItemPtr _item;
  std::vector<HistoryState> _history;  // the last entry is shown
  bool _isFromScreen = false;          // the item lay in a loadout or container on the screen
  bool _preferLeftAlignment = true;
  bool _isDescriptionState = false;
  engine::Vec2 _position;  // the panel's position before it is kept within the screen

  IEventsHandler* _eventsHandler = nullptr;
  ItemSelectionController* _itemSelectionController = nullptr;
  ItemsContainerController::AdditionalOnDropItemHandler _additionalOnDropItemHandler;
  core::EventManager* _eventManager = nullptr;
  bool _isSubscribed = false;  // pools keep this object longer than its subscriptions
  ItemActionListManager* _itemActionListManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  meta::IPriceManager* _priceManager = nullptr;
  const battle::IInteractionDataRepository* _interactionDataRepository = nullptr;
};

}  // namespace ui
