#pragma once

namespace items {
class Equipment;
class Item;
}  // namespace items

// The disks that an angle grinder wears out.
namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item);
// The disk that cuts next. Without one, the item in the grinder's slot; null if that is empty, too.
items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment);

}  // namespace ui::AngleGrinderUtils
