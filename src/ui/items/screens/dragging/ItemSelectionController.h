#pragma once

#include <functional>
#include <memory>

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"

namespace core {
class IEventPublisher;
}
namespace engine {
class RectTransform;
}
namespace items {
class Equipment;
class IItemsContainer;
class IItemsOperationProcessor;
}  // namespace items

namespace ui {

class IItemHighlightingManager;
class IItemsInteractionManager;
class ItemActionListController;
class ItemActionListManager;

// The selection of a whole screen. A tap on an item marks the item and opens its panel. If click interaction is on, the
// tap also holds the item, and the next tap, on another item, a grid, a slot or a button, moves it there: players can
// tap items from place to place instead of dragging them. Until then, all possible targets are outlined. A tap on an
// item that is being processed cancels that process.
class ItemSelectionController final : public GenericController<BaseView>, public IItemSelectionController {
 public:
  ENGINE_TYPE(ItemSelectionController)

  // The items whose panel opens at full size.
  enum class AutoExpandInfo { Never = 0, ForContainers = 1, ForLootedItems = 2, ForLootedContainers = 3, Always = 4 };

  // Finds the screen's items. Returns null for an item that the screen doesn't have.
  using DataProvider = std::function<items::Item*(const core::UniqueId& itemId)>;
  // Returns true if the item was moved, by the default handler or in another way.
  using AdditionalOnDropItemHandler = std::function<bool(items::Item& droppedItem, items::Item& targetItem,
                                                         const std::function<bool()>& defaultHandler)>;
  using AdditionalOnSelectItemHandler = std::function<void(items::Item& selectedItem, bool enableClickInteraction,
                                                           const std::function<void()>& defaultHandler)>;
  struct Options {
    bool EnableClickInteraction = false;
    bool DoNotUpdateItemPrice = false;  // the panel shows the item's stored price
    AutoExpandInfo AutoExpand = AutoExpandInfo::Never;
    AdditionalOnDropItemHandler AdditionalOnDropHandler;
    AdditionalOnSelectItemHandler AdditionalOnSelectHandler;
  };

  void InjectFrom(engine::Scope& scope) override;
  // `itemActionList`, which opens the panels, may be null.
  void InitializeFrom(DataProvider dataProvider, ItemActionListController* itemActionList, Options options);
  void SetItemActionList(ItemActionListController* itemActionList);

  // Sets where the panel for items of this equipment appears. A victim is a character that is looted. Ignores null.
  void AddEquipment(items::Equipment* equipment, engine::RectTransform* itemInformationPosition, bool isVictim);
  void AddContainer(items::IItemsContainer* targetItemsContainer, engine::RectTransform* itemInformationPosition,
                    bool overrideInfoPositionToRight);
  void ClearEquipments();

  items::Item* InteractionItem() const override { return _interactionItem.lock().get(); }
  void ResetSelection() override;
  void ResetInteractionItem() override;
  void StopInteraction() override;

  // Selects the cell, as a tap does.
  void SetSelected(ItemView& itemView, bool enableInteraction);
  void StartInteraction(items::Item& item, ItemView& itemView, bool enableInteraction);
  bool ShouldAutoExpand(bool isContainer, bool isVictim) const;

  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent& e, ItemView& itemView) override;

 private:
  items::Item* FindItem(const ItemView& itemView) const;
  void ShowItemInformation(items::Item& item, ItemView& itemView);
  void SelectByDefault(ItemView& itemView, bool enableInteraction);
  void ApplyTo(items::Item& target, ItemView& itemView, bool enableInteraction);
  bool SelectsInsteadOfApplying(const items::Item& origin, const items::Item& target) const;
  bool ApplyInReverse(items::Item& origin, items::Item& target) const;
  bool ContinueDropProcessing(items::Item& origin, items::Item& target) const;
  void MarkSelected(ItemView* itemView);

  DataProvider _dataProvider;
  engine::Ref<ItemActionListController> _itemActionList;
  Options _options;
  engine::Ref<ItemView> _selectedItemView;
  std::weak_ptr<items::Item> _interactionItem;

  core::IEventPublisher* _eventPublisher = nullptr;
  IItemHighlightingManager* _itemHighlightingManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
};

}  // namespace ui
