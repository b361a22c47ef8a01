#pragma once

namespace items {
class Equipment;
class Item;
}  // namespace items

// The disks that an angle grinder wears out.
namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item);
// The disk that is used next: the first in what weapons are reloaded from, or else what is in the grinder's slot. Null
// without one.
items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment);

}  // namespace ui::AngleGrinderUtils
