#pragma once

namespace items {

class Item;

// Tell which operation would start if the player dropped the item `origin` on `target`.
namespace Utils {

bool HasStackItemsOperation(const Item& origin, const Item& target);
// `hasComponents` is set to whether `origin` is ammunition and `target` can be loaded, even with another caliber.
bool HasLoadCartridgesOperation(const Item& origin, const Item& target, bool* hasComponents = nullptr);
bool HasInstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasUninstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasAddToContainerOperation(const Item& origin, const Item& target);
bool HasSlotItemsContainerReverseOperation(const Item& origin, const Item& target);
// Whether an operation would start if `target` were dropped on `origin`.
bool HasReverseOperation(const Item& origin, const Item& target);

}  // namespace Utils
}  // namespace items
