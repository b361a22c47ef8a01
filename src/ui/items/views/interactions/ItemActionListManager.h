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

// What can be done with a selected item besides dragging it: turn it, unload it, split it, take it off. Screens say
// here which loadouts and containers they show. Items may be null: then nothing can be done.
class ItemActionListManager {
 public:
  // Either a loadout or a container.
  struct EquipmentInfo {
    items::Equipment* Equipment = nullptr;
    items::IItemsContainer* Container = nullptr;
    engine::RectTransform* TargetPosition = nullptr;  // where the information about its items appears
    bool IsVictim = false;                            // somebody else's
    bool OverrideInfoPositionToRight = false;
  };

  explicit ItemActionListManager(const items::ItemsOperationContext& context) : _context(context) {}

  // They have to stay until ClearEquipments.
  void AddEquipment(items::Equipment& equipment, engine::RectTransform* itemInformationPosition, bool isVictim,
                    bool overrideInfoPositionToRight);
  void AddContainer(items::IItemsContainer& container, engine::RectTransform* itemInformationPosition, bool isVictim,
                    bool overrideInfoPositionToRight);
  void ClearEquipments() { _equipmentInfos.clear(); }

  // Narrows what can be taken off while a screen is open.
  void SetActionsFilter(std::function<bool(const items::Item&)> filter) {
    _allowRemoveActionFilter = std::move(filter);
  }
  void ClearActionsFilter() { _allowRemoveActionFilter = nullptr; }

  // The first place, as they were added, that has the item: in a slot, anywhere inside one, or directly in a container.
  std::optional<EquipmentInfo> IsEquippedItemOrInEquipment(const items::Item* item) const;
  // Only in a slot, or directly in a container.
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
