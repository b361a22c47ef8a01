/*
 * Searches, measures and changes trees of items: walks go up through Parent() and down through
 * Container(). Sizes and composite statuses are derived from the content but stored in the items,
 * so UpdateSizeFromExtension and UpdateCompositeStatuses have to run after the content has
 * changed, and both work upwards from the place of the change. Weights aren't stored here; they
 * are summed again on each call. Several lookups treat a missing component as a neutral value,
 * such as a quantity of 1.
 */
#include "items/model/ItemUtils.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/components/ConditionComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/IRepairableComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsManager.h"
#include "items/model/StatusesComponent.h"

namespace items::ItemUtils {

static const engine::Logger kLog = engine::Logger::Get("ItemUtils");

// An item without a parent is its own root.
Item& GetRoot(Item& item) {
  Item* root = &item;
  while (root->HasParent()) root = root->Parent();
  return *root;
}

// Starts at the parent, so an item isn't counted among its own parents. Compares ids, not
// addresses.
bool ContainsAmongParents(const Item& item, const core::UniqueId& parentId) {
  for (const Item* parent = item.Parent(); parent; parent = parent->Parent())
    if (parent->Id() == parentId) return true;
  return false;
}

bool IsSameOrInside(const Item* place, const Item& item) {
  return place && (place->Id() == item.Id() || ContainsAmongParents(*place, item.Id()));
}

// A container that refuses the item doesn't end the search; the next parent is tried.
Item* GetClosestContainer(Item& item, const Item& itemToPut) {
  for (Item* at = &item; at; at = at->Parent())
    if (at->IsContainer() && at->Container()->AddItemCheck(itemToPut)) return at;
  return nullptr;
}

Item* FindItemInSlotBySlotType(const SlotItemsContainer& container, int32_t slotType, bool recursively) {
  // A slot of this type ends the search even when it holds nothing: deeper slots of the same type
  // aren't tried then.
  if (const ItemSlot* slot = container.FindSlot(slotType)) return slot->ContainedItem();
  if (!recursively) return nullptr;
  // Goes depth first: the slots inside one contained item are searched completely before the next
  // slot. Items without slots give null and are passed over.
  for (const ItemSlot& slot : container.Slots())
    if (slot.IsContainItem())
      if (Item* found = FindItemInSlotContainerBySlotType(*slot.ContainedItem(), slotType, true)) return found;
  return nullptr;
}

Item* FindItemInSlotContainerBySlotType(const Item& item, int32_t slotType, bool recursively) {
  const SlotItemsContainer* slots = GetSlots(item);
  return slots ? FindItemInSlotBySlotType(*slots, slotType, recursively) : nullptr;
}

Item* GetCompatibleItemFromItem(Item* item, const IItemsFilter* itemsFilter, bool recursively) {
  // A null item is returned as it is, which lets the next line use the pointer without a check.
  if (!item || IsNullOrCompatible(itemsFilter, *item)) return item;
  return recursively && item->IsContainer() ? GetCompatibleItemFromContainer(*item->Container(), itemsFilter) : nullptr;
}

Item* GetCompatibleItemFromContainer(const IItemsContainer& container, const IItemsFilter* itemsFilter) {
  // The walk returns an item before its content, so an accepted outer item wins over one inside
  // it.
  for (Item& item : container.GetItems(true))
    if (IsNullOrCompatible(itemsFilter, item)) return &item;
  return nullptr;
}

Item* GetCompatibleItemFromEquipment(const Equipment* equipment, const IItemsFilter* itemsFilter, bool recursively) {
  if (!equipment) return nullptr;
  // With `recursively`, the whole content of one equipped item is searched before the next
  // equipped item.
  for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
    if (Item* found = GetCompatibleItemFromItem(&item, itemsFilter, recursively)) return found;
  return nullptr;
}

bool CanBeRotated(const Item& item) {
  return item.Size().Width != item.Size().Height;
}

ItemSize CalculateSizeWithExtension(const Item& item, ItemSize sizeExtension) {
  // Calculates with the unrotated size and swaps only at the end, so the extension follows the
  // item's own axes. Size 2x1 with extension 1x0 and maximum 4x2 gives 3x1, or 1x3 when the item
  // is rotated.
  ItemSize size = item.SizeWithoutExtension();
  if (item.IsResizable() && (sizeExtension.Width > 0 || sizeExtension.Height > 0)) {
    // An item whose template has no largest size doesn't grow or shrink.
    const ItemSize maxSize{std::max(item.MaxSize().Width, size.Width), std::max(item.MaxSize().Height, size.Height)};
    size = {std::min(maxSize.Width, size.Width + sizeExtension.Width),
            std::min(maxSize.Height, size.Height + sizeExtension.Height)};
  }
  return item.IsRotated() ? size.Swapped() : size;
}

ItemSize GetSizeExtensionFromChildren(const Item& item) {
  ItemSize extension;
  if (!item.IsResizable() || !item.IsContainer()) return extension;
  // The walk is recursive, so modules attached to other modules count, too.
  for (const Item& child : item.Container()->GetItems(true))
    if (const auto* resize = child.GetComponent<ParentResizeComponent>()) extension = extension + resize->Resize();
  return extension;
}

ItemSize GetSizeExtensionFromChildrenWithItem(const Item& item, const Item& additionalItem) {
  if (!item.IsResizable() || !item.IsContainer()) return ItemSize::Zero;
  const auto* resize = additionalItem.GetComponent<ParentResizeComponent>();
  return GetSizeExtensionFromChildren(item) + (resize ? resize->Resize() : ItemSize::Zero) +
         GetSizeExtensionFromChildren(additionalItem);
}

void UpdateSizeFromExtension(Item& item) {
  // Null when there are only slot containers from the item up to the root. The loop then updates
  // every resizable parent and has no grid to check.
  const Item* enclosing = GetClosestContainerNot<SlotItemsContainer>(item);
  for (Item* at = &item; at; at = at->Parent()) {
    const bool isInGrid = enclosing && at->Parent() == enclosing;
    if (at->IsResizable()) {
      // Calculated afresh from the current modules instead of changing the old size, so that
      // repeated calls give the same result.
      const ItemSize size = CalculateSizeWithExtension(*at, GetSizeExtensionFromChildren(*at));
      // Only the item that lies directly in the grid takes up cells there. The parts below it just
      // get their new size.
      if (isInGrid && size != at->SizeWithRotation()) {
        IItemsContainer& grid = *enclosing->Container();
        // The grid has to agree before SetSize, or the stored size wouldn't match the occupied
        // cells. On a refusal, the parts further down have already got their new sizes.
        const std::optional<Cell> cell = grid.ResizeItemCheck(*at, size);
        if (!cell) {
          kLog.Error("Container {Parent} doesn't have space for Item {Item}", *at->Parent(), *at);
          return;
        }
        grid.UpdateItemAreaOnGrid(*at, size, *cell);
      }
      at->SetSize(size, at->IsRotated());
    }
    // The walk ends at the item in the grid; the owner of the grid keeps its size.
    if (isInGrid) return;
  }
}

int32_t GetQuantity(const Item& item) {
  const auto* stack = item.GetComponent<StackableComponent>();
  return stack ? stack->Quantity : 1;
}

float CalculateItemSelfWeight(const Item& item) {
  // Precondition: the item has a BaseComponent. The quantity multiplies only this mass: 30 units
  // of 0.01 weigh 0.3, and the mass that components report is added once.
  float weight = item.GetComponent<BaseComponent>()->Mass() * static_cast<float>(GetQuantity(item));
  for (const auto& component : item.Components()) weight += component->ContentMass();
  return weight;
}

float CalculateWeight(const Item& item) {
  float weight = CalculateItemSelfWeight(item);
  // Takes only the direct content, because the recursion goes deeper by itself. A recursive walk
  // here would count nested items more than once.
  if (item.IsContainer())
    for (const Item& inside : item.Container()->GetItems(false)) weight += CalculateWeight(inside);
  return weight;
}

int32_t RemoveItem(Item& item, int32_t removeCount, engine::FunctionRef<bool()> takeOut) {
  if (removeCount < 1) return 0;
  auto* stack = item.GetComponent<StackableComponent>();
  // The comparison is strict, so a stack isn't left with 0 units: taking 2 of 5 leaves 3, but
  // taking 5 of 5 goes on to `takeOut`.
  if (stack && removeCount < stack->Quantity) {
    stack->Quantity -= removeCount;
    kLog.Info("Decrease item [Id={ItemId}] quantity to {NewQuantity}", item.Id(), stack->Quantity);
    return removeCount;
  }
  // A request for 9 units of a stack of 5 removes the whole item and returns 5, so callers should
  // count with the result, not with `removeCount`.
  const int32_t quantity = GetQuantity(item);
  if (takeOut()) return quantity;
  kLog.Error("Can't remove item {Item}", item);
  return 0;
}

ItemPtr CloneItemRecursively(const Item& sourceItem, IItemsManager& itemsManager) {
  ItemPtr clone = itemsManager.Create(sourceItem.TemplateId());
  if (!clone) return nullptr;
  if (sourceItem.IsContainer()) {
    clone->Container()->SetInspected(true);
    // Each child is copied with its own content and component state before it is placed, so only
    // the direct content is visited here.
    for (const Item& child : sourceItem.Container()->GetItems(false)) {
      const ItemPtr childClone = CloneItemRecursively(child, itemsManager);
      if (!childClone || !clone->Container()->AddItem(*childClone)) return nullptr;
    }
  }
  // Comes after the children are placed: a broken container accepts no items, so a broken state
  // copied earlier would make AddItem refuse them. Components are paired by type; one that the
  // source lacks keeps what the template gave it.
  for (const auto& component : clone->Components())
    if (const AbstractItemComponent* source = sourceItem.GetComponent(component->GetType()))
      component->CopyContentFrom(*source);
  return clone;
}

bool IsWornOut(const Item& item) {
  const auto* condition = item.GetComponent<ConditionComponent>();
  return condition && condition->IsWornOut();
}

bool IsOutOfOrder(const Item& item) {
  const auto* repairable = item.GetComponent<IRepairableComponent>();
  return repairable && repairable->IsBroken();
}

bool TryRestore(Item& targetItem, float restoreAmount) {
  auto* repairable = targetItem.GetComponent<IRepairableComponent>();
  // When the item itself can't be repaired, its modules aren't touched either. The results for the
  // modules are ignored below.
  if (!repairable || !repairable->CanBeRepaired(restoreAmount)) return false;
  repairable->Repair(restoreAmount);
  // Modules of modules are restored several times: once for each weapon part above them.
  if (GetSlots(targetItem))
    for (Item& module : targetItem.Container()->GetItems(true)) TryRestore(module, restoreAmount);
  return true;
}

void WearOffPerfectCondition(Item& item) {
  auto* condition = item.GetComponent<ConditionComponent>();
  // Only a perfect condition changes; an item that is already worn keeps its value.
  if (condition && condition->HasPerfectCondition()) condition->SetValue(condition->MaxValue());
  // Reached also for items without a condition, since their content may have one.
  if (!item.IsContainer()) return;
  for (Item& inside : item.Container()->GetItems(false)) WearOffPerfectCondition(inside);
}

void WearOffPerfectCondition(const Equipment& equipment) {
  // A non-wearing slot protects its item together with everything inside that item.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (!equipment.IsSlotNonWearing(slotIndex)) WearOffPerfectCondition(item);
}

int32_t GetRarity(const Item& item) {
  const auto* rarity = item.GetComponent<RarityComponent>();
  return rarity ? rarity->RarityId() : 0;
}

ItemStatusId GetSelfStatuses(const Item& item) {
  const auto* component = item.GetComponent<StatusesComponent>();
  return component ? component->SelfStatuses() : ItemStatusId::None;
}

void SetStatusRecursively(Item& item, ItemStatusId statuses, StatusMode mode) {
  auto change = [&](Item& changed) {
    auto* component = changed.GetComponent<StatusesComponent>();
    if (!component) return false;
    // Both sets get the change directly. Nothing here walks up to the parents, whose composite
    // statuses need UpdateCompositeStatuses.
    component->Set(ChangeStatuses(component->SelfStatuses(), statuses, mode),
                   ChangeStatuses(component->CompositeStatuses(), statuses, mode));
    for (const auto& part : changed.Components()) part->ChangeContentStatuses(statuses, mode);
    return true;
  };
  // If the first item has no StatusesComponent, its content stays unchanged, too. Deeper down,
  // such an item is merely passed over.
  if (!change(item) || !item.IsContainer()) return;
  for (Item& inside : item.Container()->GetItems(true)) change(inside);
}

void UpdateCompositeStatuses(Item* parent) {
  for (; parent && parent->IsContainer(); parent = parent->Parent()) {
    auto* component = parent->GetComponent<StatusesComponent>();
    // Still moves on to the parent, so an item without the component doesn't cut off those above
    // it.
    if (!component) continue;
    const ItemStatusId self = component->SelfStatuses();
    const ItemStatusId content = parent->ContentStatuses();
    constexpr ItemStatusId kSpreading = ItemStatusId::Free | ItemStatusId::FromMarket;
    // Free and FromMarket spread from any part, while Mint needs both sides. Self 3 (Mint, Free)
    // and content 5 (Mint, FromMarket) give 6 | 1 = 7; with content 4 instead, Mint is lost and
    // the result is 6.
    const ItemStatusId composite = ((self | content) & kSpreading) | (self & content & ItemStatusId::Mint);
    // An unchanged composite ends the walk, as there is nothing new to pass on to the parents.
    if (composite == component->CompositeStatuses()) return;
    component->SetCompositeStatuses(composite);
  }
}

bool IsInspected(const Item& item, const IItemStatusProvider* itemStatusProvider) {
  // An item that can't be searched counts as inspected. Without a provider, an inspectable item
  // must have a container, which the next line uses unchecked.
  if (!item.IsInspectable()) return true;
  return itemStatusProvider ? itemStatusProvider->IsInspected(item.Id()) : item.Container()->IsInspected();
}

}  // namespace items::ItemUtils
