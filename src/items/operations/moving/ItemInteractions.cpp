/*
 * Tells from the components and containers of two items which operation fits when one is dropped
 * on the other. Each function is a pure test that changes nothing, and the order of the arguments
 * matters. The reverse tests call the forward ones with the items swapped.
 */
#include "items/operations/moving/ItemInteractions.h"

#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/operations/cartridges/MagazineUtils.h"

namespace items::Utils {

bool HasStackItemsOperation(const Item& origin, const Item& target) {
  return origin.TemplateId() == target.TemplateId() && origin.HasComponent<StackableComponent>() &&
         target.HasComponent<StackableComponent>();
}

bool HasLoadCartridgesOperation(const Item& origin, const Item& target, bool* hasComponents) {
  const auto* cartridge = origin.GetComponent<CartridgeComponent>();
  const MagazineComponent* magazine = MagazineUtils::FindMagazine(target);
  // Set before the calibers are compared, so a caller can tell a wrong caliber from items that
  // don't belong together at all.
  if (hasComponents) *hasComponents = cartridge && magazine;
  return cartridge && magazine && cartridge->CaliberType() == magazine->CaliberType();
}

bool HasInstallBodyPartItemOperation(const Item& origin, const Item& target) {
  // Parents give the direction: a part that is inside something is dropped on one that stands
  // alone. Uninstalling needs an origin without a parent.
  return origin.HasParent() && !target.HasParent() && origin.HasComponent<BodyPartComponent>() &&
         target.HasComponent<BodyPartComponent>();
}

bool HasUninstallBodyPartItemOperation(const Item& origin, const Item& target) {
  return !origin.HasParent() && origin.HasComponent<BodyPartComponent>() && target.IsContainer() && !GetSlots(target);
}

bool HasAddToContainerOperation(const Item& origin, const Item& target) {
  if (!target.IsContainer()) return false;
  // Goes from the container's own filter to its single slots in row 0, and then to the slot
  // containers among its items. For those, only the filter is asked, not whether a slot has room.
  if (target.Container()->AddItemFilterCheck(origin)) return true;
  const SlotItemsContainer* slots = GetSlots(target);
  if (!slots) return false;
  for (int32_t i = 0; i < slots->Width(); ++i)
    if (slots->CanFit(Cell{i, 0}, origin)) return true;
  for (const Item& module : slots->GetItems(true))
    if (const SlotItemsContainer* moduleSlots = GetSlots(module);
        moduleSlots && moduleSlots->AddItemFilterCheck(origin))
      return true;
  return false;
}

bool HasSlotItemsContainerReverseOperation(const Item& origin, const Item& target) {
  // A target that is a container without slots is ruled out, since dropping onto it means putting
  // the origin inside.
  return GetSlots(origin) && (!target.IsContainer() || GetSlots(target)) && HasAddToContainerOperation(target, origin);
}

bool HasReverseOperation(const Item& origin, const Item& target) {
  return HasLoadCartridgesOperation(target, origin) || HasSlotItemsContainerReverseOperation(origin, target);
}

}  // namespace items::Utils
