#pragma once

#include "ui/framework/IController.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace battle {
class IUiManager;
}
namespace items {
class Equipment;
}

namespace ui {

class IItemsInteractionManager;

// The button that takes an item into the player's loadout, wherever it fits best.
class ItemTakeButtonController final : public IController<items::ItemPtr, ItemViewData> {
 public:
  // Nothing is taken from a shop.
  ItemTakeButtonController(const IItemsInteractionManager& itemsInteractionManager, battle::IUiManager& uiManager,
                           const Property<bool>& isShop)
      : _itemsInteractionManager(itemsInteractionManager), _uiManager(uiManager), _isShop(isShop) {}

  void SetEquipment(items::Equipment* equipment) { _equipment = equipment; }
  // Something has moved: there may be room now, or none any more.
  void HandleItemChangedEvent() { _itemChanged.Raise(); }

  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  bool CanTake(items::Item& item) const;
  void Take(items::Item& item) const;

  const IItemsInteractionManager& _itemsInteractionManager;
  battle::IUiManager& _uiManager;
  const Property<bool>& _isShop;
  items::Equipment* _equipment = nullptr;
  engine::Event<> _itemChanged;
  std::unordered_map<ItemViewData*, engine::Subscription> _clicks;
};

}  // namespace ui
