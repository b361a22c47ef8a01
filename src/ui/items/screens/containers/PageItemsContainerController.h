#pragma once

#include <functional>

#include "engine/base/Time.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"

namespace ui {

class ItemView;
class ScrollViewAutoScrollTo;

// The container beside a loadout: its grid, the item itself if it can be taken, and a cover while it is being searched.
class PageItemsContainerController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PageItemsContainerController)

  void InjectFrom(engine::Scope& scope) override;
  // Container and selection controller have to stay until Shutdown.
  void InitializeFrom(items::IItemsContainer& originItemsContainer, IItemSelectionController& itemSelectionController,
                      ItemsContainerController::Options options);
  void Shutdown();

  // The one whose grid is shown.
  items::IItemsContainer* ItemsContainer() const;
  // Whether it is the container itself or something in it.
  bool IsCurrentContainer(const core::UniqueId& itemId) const;
  void SortContainer();
  void UpdateGuideline() { _itemsContainerController.Get()->UpdateGuideline(); }

  // While it is covered its item can't be taken.
  void SetInspectionViewVisible(bool visible, bool progressVisible);
  void SetupInspectingProgressController(float duration, engine::UtcTime endDateTime,
                                         std::function<void()> onCancelInspect);

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  void SetupContainerView();

  engine::Ref<ItemsContainerController> _itemsContainerController;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  engine::Ref<BaseView> _inspectionView;
  engine::Ref<InteractionProgressController> _inspectionProgressController;
  engine::Ref<engine::SceneObject> _containerItemViewParent;
  engine::Ref<ItemView> _containerView;  // of the container's own item

  items::IItemsContainer* _originItemsContainer = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;

  core::EventManager* _eventManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  const battle::IInteractionDataRepository* _interactionDataRepository = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
