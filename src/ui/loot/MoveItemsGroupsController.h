#pragma once

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "items/model/IItemsFilter.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/items/screens/containers/FreeCells.h"
#include "ui/loot/MoveItemsGroupView.h"

namespace battle {
class IPhotoStudio;
}
namespace core {
class EventManager;
}
namespace engine {
class ScrollView;
}
namespace items {
class IItemsContainer;
class IItemsManager;
class IItemsOperationProcessor;
class Item;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class DraggableItemController;
class IItemsInteractionManager;
class ItemActionListController;
class ItemSelectionController;
class PageItemsContainerController;
class QuestGuidelineManager;
class UiManager;

// Groups of items beside the stash. The player moves items one by one to a place in the stash, or a whole group at
// once. Groups follow the changes of their items, but keep the places of the remaining ones.
class MoveItemsGroupsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(MoveItemsGroupsController)

  struct ItemsGroupsSettings {
    ENGINE_RECORD(ItemsGroupsSettings)
    engine::LocalizedString GroupNameText;
    engine::LocalizedString TransferButtonNameText;
    int32_t TransferButtonElementId = 0;
    bool DisplayTransferButton = true;
    items::ItemsFilterPtr ItemsFilter;  // the items that belong to the group; null for all
  };

  // The stash, and the services that move items there. Has to stay valid until Shutdown.
  struct Destination {
    items::IItemsContainer& Container;
    std::function<items::ItemOperationPtr(std::vector<core::UniqueId> itemIds)> OnMoveAllItems;
    std::function<void()> ReturnToPreviousView;
    std::function<void()> ShowMessageTookNotEverything;
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(Destination destination);
  void Shutdown();

  // Sets the items that can be moved. Call it before the screen opens.
  void BeforeOpen(std::span<items::Item* const> sourceItems);
  bool IsEmptySource() const { return _itemToParent.IsEmpty(); }

  void OnCreate() override;

 private:
  struct ItemsGroupData {
    engine::Ref<MoveItemsGroupView> View;
    std::vector<core::UniqueId> ItemIds;  // the items that haven't been moved yet
    bool CanTakeItems = false;            // the stash has room for all items
  };

  void OnAfterOpen() override;
  void OnBeforeClose() override;
  std::span<Widget> Widgets() override { return {&_inventoryWidget, 1}; }

  MoveItemsGroupView& ViewOf(const ItemsGroupsSettings& settings, ItemsGroupData& group);
  std::vector<items::Item*> Find(std::span<const core::UniqueId> itemIds) const;
  std::vector<items::Item*> SourceItems() const;
  void UpdateStates();
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnPageChanged();
  void UpdateGuidelines();

  bool DropItem(const items::IItemsContainer& container, const core::UniqueId& itemId, items::Cell cell, bool rotate,
                const std::function<void()>& defaultHandler);
  ItemView* FindItemView(const core::UniqueId& itemId) const;
  engine::Task<> TakeAll(size_t groupIndex);
  void ReturnOnceMoved();

  Widget _inventoryWidget;
  engine::Ref<engine::SceneObject> _sourceItemsContainerRoot;
  GrowOnlyBehaviourPool _groupsPool;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ButtonController> _closeButton;
  int32_t _visualContainerWidth = 7;
  engine::Ref<engine::ScrollView> _containerViewScrollRect;
  engine::Vec2 _autoScrollPadding = {0, 350};
  float _autoScrollDelayBySeconds = 0.2f;
  battle::MessageBoxConfiguration _claimedAllItemsMessage;
  std::vector<ItemsGroupsSettings> _itemsGroupsSettings;

  std::optional<Destination> _destination;
  int _runningMoves = 0;                        // of whole groups
  bool _isReturning = false;                    // the player has finished, but things are still on their way
  std::vector<ItemsGroupData> _itemGroupsData;  // in the order of the groups' settings
  engine::OrderedMap<core::UniqueId, core::UniqueId> _itemToParent;  // the container of each item; empty for slots
  engine::Ref<PageItemsContainerController> _stash;                  // null while the screen is closed
  FreeCells _freeCells;                                              // the free cells of the stash

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  UiManager* _uiManager = nullptr;
};

}  // namespace ui
