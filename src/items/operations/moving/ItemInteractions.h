#pragma once

namespace items {

class Item;

// Which operation dropping one item on another would start.
namespace Utils {

bool HasStackItemsOperation(const Item& origin, const Item& target);
// `hasComponents` learns whether it is ammunition and something that takes any, be it of another caliber.
bool HasLoadCartridgesOperation(const Item& origin, const Item& target, bool* hasComponents = nullptr);
bool HasInstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasUninstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasAddToContainerOperation(const Item& origin, const Item& target);
bool HasSlotItemsContainerReverseOperation(const Item& origin, const Item& target);
// Whether it works the other way round.
bool HasReverseOperation(const Item& origin, const Item& target);

}  // namespace Utils
}  // namespace items
