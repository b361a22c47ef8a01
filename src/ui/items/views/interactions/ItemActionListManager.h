#pragma once

#include <functional>
#include <optional>
#include <vector>

namespace engine {
class RectTransform;
}
namespace items {
class Equipment;
class IItemsContainer;
class Item;
class ItemsOperationContext;
}  // namespace items

namespace ui {

// The actions for a selected item besides dragging it: turn it, unload it, split it, take it off. Screens add the
// loadouts and containers that they show. Items may be null: then there are no actions.
class ItemActionListManager {
 public:
  // Has either a loadout or a container.
  struct EquipmentInfo {
    items::Equipment* Equipment = nullptr;
    items::IItemsContainer* Container = nullptr;
    engine::RectTransform* TargetPosition = nullptr;  // the place of the panel for its items
    bool IsVictim = false;                            // it belongs to a character that the player loots
    bool OverrideInfoPositionToRight = false;
  };

  explicit ItemActionListManager(const items::ItemsOperationContext& context) : _context(context) {}

  // The arguments have to stay valid until ClearEquipments.
  void AddEquipment(items::Equipment& equipment, engine::RectTransform* itemInformationPosition, bool isVictim,
                    bool overrideInfoPositionToRight);
  void AddContainer(items::IItemsContainer& container, engine::RectTransform* itemInformationPosition, bool isVictim,
                    bool overrideInfoPositionToRight);
  void ClearEquipments() { _equipmentInfos.clear(); }

  // Limits the items that the player can take off while a screen is open.
  void SetActionsFilter(std::function<bool(const items::Item&)> filter) {
    _allowRemoveActionFilter = std::move(filter);
  }
  void ClearActionsFilter() { _allowRemoveActionFilter = nullptr; }

  // Returns the first added place that has the item: in a slot, inside a slot's item, or directly in a container.
  std::optional<EquipmentInfo> IsEquippedItemOrInEquipment(const items::Item* item) const;
  // Whether the item is in a slot, or directly in a container.
  bool IsEquippedItem(const items::Item* item) const;

  bool CheckCanRotate(const items::Item* item) const;
  bool CheckCanUnloadCartridges(const items::Item* item) const;
  bool CheckCanBeSplitted(const items::Item* item) const;
  bool CheckCanBeRemoved(const items::Item* item) const;
  static bool IsPickableItem(const items::Item& item, const EquipmentInfo& info);

 private:
  const items::ItemsOperationContext& _context;
  std::vector<EquipmentInfo> _equipmentInfos;
  std::function<bool(const items::Item&)> _allowRemoveActionFilter;
};

}  // namespace ui
