/*
 * Helps the loading and unloading operations find magazines, find room for cartridges, shift
 * cartridges and announce the result. The functions keep no state; they work on the items they are
 * given and on the context. SetQuantityInStack changes just the two counts, so forgetting prices
 * and publishing events is left to its callers.
 */
#include "items/operations/cartridges/MagazineUtils.h"

#include <utility>

#include "core/events/EventBus.h"
#include "items/account/IAccount.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items::MagazineUtils {

const MagazineComponent* FindMagazine(const Item& item) {
  if (const auto* magazine = item.GetComponent<MagazineComponent>()) return magazine;
  const auto* firearm = item.GetComponent<FirearmComponent>();
  const Item* inside = firearm ? firearm->GetItemInSlot(WeaponSlotType::Magazine) : nullptr;
  return inside ? inside->GetComponent<MagazineComponent>() : nullptr;
}

Item& GetFirearmOrMagazine(Item& magazine) {
  // A loose magazine has no firearm among its parents and is returned itself.
  Item* firearm = ItemUtils::GetClosestParent<FirearmComponent>(magazine);
  return firearm ? *firearm : magazine;
}

Item* FindPlaceForCartridges(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, Item& magazine,
                             const Item& cartridges, std::span<const EquipmentSlotType> slotTypes) {
  if (Item* around = ItemUtils::GetClosestContainer(magazine, cartridges)) return around;
  // The account's inventory is tried between raids alone; a battle goes on to the equipment of the
  // magazine's owner.
  if (!context.IsBattleSession()) {
    const IAccount* account = context.GetAccount(player);
    const IItemsContainer* inventory = account ? account->GetInventory() : nullptr;
    if (inventory) {
      if (const auto place = ItemsContainerUtils::AddItemCheckInNestedContainer(*inventory, cartridges))
        return context.FindItem(place->ContainerId);
    }
  }
  const Equipment* equipment = context.FindOwner(magazine.Id());
  if (!equipment) return nullptr;
  // The first slot with room wins, so the order of `slotTypes` is the order of preference. With an
  // empty list the search ends here with null.
  for (const EquipmentSlotType slotType : slotTypes) {
    Item* slotItem = equipment->GetItemFromSlot(slotType);
    // This is just a check. The caller adds the cartridges itself, and by then the room may be
    // gone.
    if (slotItem && slotItem->IsContainer() && slotItem->Container()->AddItemCheck(cartridges)) return slotItem;
  }
  return nullptr;
}

void SetQuantityInStack(MagazineComponent& magazine, Item& cartridges, int32_t quantity) {
  auto& stack = *cartridges.GetComponent<StackableComponent>();
  const int32_t before = stack.Quantity;
  // A stack going from 5 to 3 loads 2 cartridges into the magazine. Load takes them from the stack
  // too.
  if (before > quantity) magazine.Load(cartridges, before - quantity);
  stack.SetQuantity(quantity);
  // Compares with the quantity the stack has after the call, not the one asked for. A stack going
  // from 3 to 5 takes 2 cartridges out of the magazine.
  if (stack.Quantity > before) magazine.SetCartridgesCountLeft(magazine.CartridgesLeft() - (stack.Quantity - before));
}

void ForgetPrices(Item& magazine) {
  magazine.TryRemoveComponent<CommodityComponent>();
  // Climbs while the parent has slots, so a magazine in a firearm clears the firearm's price as
  // well, and stops at the first parent without them.
  if (magazine.HasParent() && GetSlots(*magazine.Parent())) ForgetPrices(*magazine.Parent());
}

void PublishMagazineChanged(ItemsOperationContext& context, const Item& magazine) {
  WeaponMagazineChangedEventArgs eventArgs;
  eventArgs.MagazineId = magazine.Id();
  // Expects the magazine item itself, not the firearm around it, as the component is read without
  // a check.
  eventArgs.CartridgesLeft = magazine.GetComponent<MagazineComponent>()->CartridgesLeft();
  context.EventPublisher().Publish(std::move(eventArgs));
}

void PublishMagazineUnloaded(ItemsOperationContext& context, const Item& magazine) {
  PublishMagazineChanged(context, magazine);
  Utils::PublishItemChanged(context, magazine.Id());
  if (magazine.HasParent()) Utils::PublishItemChanged(context, magazine.Parent()->Id());
}

std::vector<core::UniqueId> GetContainersAround(Item& cartridges) {
  if (!cartridges.HasParent()) return {};
  const Item& root = ItemUtils::GetRoot(cartridges);
  // Returns one id when the stack lies directly in the outermost item, so that container isn't
  // listed twice.
  if (&root == cartridges.Parent()) return {root.Id()};
  return {root.Id(), cartridges.Parent()->Id()};
}

}  // namespace items::MagazineUtils
