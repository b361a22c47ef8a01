#pragma once

#include "ui/framework/data/IController.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace battle {
class IUiManager;
}
namespace items {
class Equipment;
}

namespace ui {

class IItemSelectionController;
class IItemsInteractionManager;

// The button that takes an item into the player's loadout, to the place where the item fits best. It also ends the
// selection: the next tap would move what the player has just taken.
class ItemTakeButtonController final : public IController<items::ItemPtr, ItemViewData> {
 public:
  // With a shop, the buttons don't take items.
  ItemTakeButtonController(const IItemsInteractionManager& itemsInteractionManager, battle::IUiManager& uiManager,
                           const Property<IItemSelectionController*>& selection, const Property<bool>& isShop)
      : _itemsInteractionManager(itemsInteractionManager),
        _uiManager(uiManager),
        _selection(selection),
        _isShop(isShop) {}

  void SetEquipment(items::Equipment* equipment) { _equipment = equipment; }
  // Call it after an item has moved, since there may be more or less room now.
  void HandleItemChangedEvent() { _itemChanged.Raise(); }

  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  bool CanTake(items::Item& item) const;
  void Take(items::Item& item) const;

  const IItemsInteractionManager& _itemsInteractionManager;
  battle::IUiManager& _uiManager;
  const Property<IItemSelectionController*>& _selection;
  const Property<bool>& _isShop;
  items::Equipment* _equipment = nullptr;
  engine::Event<> _itemChanged;
  std::unordered_map<ItemViewData*, engine::Subscription> _clicks;
};

}  // namespace ui
