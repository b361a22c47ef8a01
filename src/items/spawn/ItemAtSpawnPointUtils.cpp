/*
 * Helps generators turn loose parts into finished items. AssembleParts looks for a weapon among
 * the parts, lets CombineParts attach what it can and CombineMagazine load the cartridges, then
 * hands on whatever is left over. Items that are used up or find no place go through Discard,
 * which takes them out of the items manager. ChooseIndex stands apart from this and makes the
 * weighted draws.
 */
#include "items/spawn/ItemAtSpawnPointUtils.h"

#include <algorithm>
#include <numeric>

#include "core/random/RandomUtils.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/IItemsManager.h"

namespace items::ItemAtSpawnPointUtils {

// Adds up the normalised weights until the sum passes the draw. With weights 1, 0 and 3 the bounds
// are 0.25 and 1, so a draw of 0.1 gives index 0 and a draw of 0.5 gives index 2. Empty weights
// also give 0, so callers must rule them out before they use the index.
int32_t ChooseIndex(std::span<const float> weights) {
  const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
  const double draw = core::RandomUtils::NextDouble();
  float bound = 0;
  size_t chosen = 0;
  for (size_t i = 0; i < weights.size() && draw >= bound; ++i) {
    // Also avoids a division by 0 when all weights are 0.
    if (weights[i] <= 0) continue;
    bound += weights[i] / sum;
    // If rounding leaves the last bound just below the draw, the last positive weight wins.
    chosen = i;
  }
  return static_cast<int32_t>(chosen);
}

// Modules can have slots too, so slots alone don't make a part the root.
static ItemPtr FindRoot(std::span<const ItemPtr> parts) {
  const auto root = std::ranges::find_if(parts, [](const ItemPtr& part) {
    return dynamic_cast<SlotItemsContainer*>(part->Container()) && !part->HasComponent<WeaponModuleComponent>();
  });
  return root == parts.end() ? nullptr : *root;
}

// Attaches as many parts as possible to the root and to each other, and removes them from the list.
static void CombineParts(Item& root, std::vector<ItemPtr>& otherParts) {
  std::vector<Item*> tree = {&root};
  for (size_t i = 0; i < otherParts.size();) {
    const ItemPtr part = otherParts[i];
    const bool isAttached = std::ranges::any_of(
        tree, [&](Item* member) { return member->IsContainer() && member->Container()->AddItem(*part); });
    if (!isAttached) {
      ++i;
      continue;
    }
    tree.push_back(part.get());
    otherParts.erase(otherParts.begin() + static_cast<ptrdiff_t>(i));
    // The new member may accept parts that were refused before, so the search starts over. It ends
    // because each restart follows a removal from the list.
    i = 0;
  }
}

static void CombineMagazine(std::span<Item* const> magazines, std::vector<ItemPtr>& cartridges,
                            IItemsManager& itemsManager) {
  for (Item* magazine : magazines)
    std::erase_if(cartridges, [&](const ItemPtr& cartridge) {
      magazine->GetComponent<MagazineComponent>()->Load(*cartridge);
      const auto* stack = cartridge->GetComponent<StackableComponent>();
      // A stack with units left stays in the list for the next magazine.
      if (!stack || stack->Quantity > 0) return false;
      Discard(itemsManager, *cartridge);
      return true;
    });
}

void AssembleParts(IItemsManager& itemsManager, std::span<const ItemPtr> parts, std::vector<ItemPtr>& generatedItems) {
  const ItemPtr root = parts.size() > 1 ? FindRoot(parts) : nullptr;
  std::vector<ItemPtr> cartridges, otherParts;
  std::vector<Item*> magazines;
  for (const ItemPtr& part : parts) {
    if (part == root) continue;
    if (part->HasComponent<MagazineComponent>()) magazines.push_back(part.get());
    (part->HasComponent<CartridgeComponent>() ? cartridges : otherParts).push_back(part);
  }
  if (root) {
    // Must run before CombineParts: afterwards, attached magazines would be found inside the root
    // as well and be listed twice.
    for (Item& inside : root->Container()->GetItems(true))
      if (inside.HasComponent<MagazineComponent>()) magazines.push_back(&inside);
    CombineParts(*root, otherParts);
    CombineMagazine(magazines, cartridges, itemsManager);
    generatedItems.push_back(root);
  }
  generatedItems.insert(generatedItems.end(), otherParts.begin(), otherParts.end());
  generatedItems.insert(generatedItems.end(), cartridges.begin(), cartridges.end());
}

void FillContainer(IItemsManager& itemsManager, Item& container, std::span<const ItemPtr> content) {
  std::vector<Item*> items;
  for (const ItemPtr& item : content) items.push_back(item.get());
  if (container.IsContainer() && container.Container()->AddAllItems(items)) return;
  for (const Item* item : items) Discard(itemsManager, *item);
}

void Discard(IItemsManager& itemsManager, const Item& item) {
  if (itemsManager.Has(item.Id())) itemsManager.Remove(item.Id());
}

}  // namespace items::ItemAtSpawnPointUtils
