#pragma once

namespace items {
class Equipment;
class Item;
}  // namespace items

// The disks that an angle grinder wears out.
namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item);
// The disk that is used next: the first disk in the containers from which weapons are reloaded, otherwise the disk in
// the grinder's slot. Null if there is none.
items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment);

}  // namespace ui::AngleGrinderUtils
