/*
 * Turns the module slots of design data into real slot containers, and finds the way back from a
 * placed item to the design slot that it occupies. Both directions rely on the slot type, which is
 * cast to an integer for the container and cast back for the search. Firearms and modules share
 * these helpers, so modules can carry further modules. The rest registers the enums, records and
 * components by name.
 */
#include "items/components/WeaponModuleComponents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/SlotItemsContainer.h"

namespace items {

// Copies only the type and the filter, so a Sight slot becomes an item slot of type 2. Access
// falls back to the ItemSlot default, ForEveryone. IsRequiredToEquip and DefaultItemTemplateId
// have no counterpart there and must be read from the design slots.
std::vector<ItemSlot> WeaponModuleSlot::GetModificationsAsItemSlots(
    const std::vector<WeaponModuleSlot>& modificationSlots) {
  std::vector<ItemSlot> slots;
  slots.reserve(modificationSlots.size());
  for (const WeaponModuleSlot& slot : modificationSlots)
    slots.emplace_back(static_cast<int32_t>(slot.Type), slot.ItemsFilter);
  return slots;
}

// Asks for the firearm component first, so its slots win if an item has both. The pointer leads
// into the component's data and isn't owned by the caller. A module without slots gives an empty
// list, not null.
const std::vector<WeaponModuleSlot>* WeaponModuleSlot::GetModificationSlots(const Item& item) {
  if (const auto* firearm = item.GetComponent<FirearmComponent>()) return &firearm->ModificationSlots();
  const auto* module = item.GetComponent<WeaponModuleComponent>();
  return module ? &module->ModificationSlots() : nullptr;
}

// Goes from the item to its parent's design slots, then to the parent's container and the slot
// that holds the item. Each step runs only if the one before gave something, so an item without a
// parent, or in a parent without module slots, gives false.
bool WeaponModuleSlot::IsRequiredWhereItIs(const Item& item) {
  const auto* slots = item.HasParent() ? GetModificationSlots(*item.Parent()) : nullptr;
  const SlotItemsContainer* container = slots ? GetSlots(*item.Parent()) : nullptr;
  const ItemSlot* place = container ? container->FindSlotWithItemId(item.Id()) : nullptr;
  if (!place) return false;
  // The container's slot doesn't know whether it is required, so its type leads back to the design
  // data. For a magazine, type 1 finds the first Magazine slot, and that one's flag decides.
  const auto slot = std::ranges::find(*slots, static_cast<WeaponSlotType>(place->Type()), &WeaponModuleSlot::Type);
  return slot != slots->end() && slot->IsRequiredToEquip;
}

std::unique_ptr<IItemsContainer> WeaponModuleSlot::CreateContainer(
    Item& owner, const std::vector<WeaponModuleSlot>& modificationSlots) {
  auto container = std::make_unique<SlotItemsContainer>(&owner, GetModificationsAsItemSlots(modificationSlots));
  // Modules count as searched from the start, so nobody has to inspect a weapon to see them.
  container->SetInspected(true);
  return container;
}

std::unique_ptr<IItemsContainer> WeaponModuleComponent::InitializeContainer(Item& owner) {
  return WeaponModuleSlot::CreateContainer(owner, ModificationSlots());
}

// The values run from 1 to 9. A slot record whose Type was never set holds 0, which matches none
// of these names.
void Describe(engine::TypeBuilder<WeaponSlotType>& t) {
  using enum WeaponSlotType;
  t.Value("Magazine", Magazine);
  t.Value("Sight", Sight);
  t.Value("Suppressor", Suppressor);
  t.Value("Grip", Grip);
  t.Value("Barrel", Barrel);
  t.Value("Butt", Butt);
  t.Value("TacticalHandle", TacticalHandle);
  t.Value("Mount", Mount);
  t.Value("Receiver", Receiver);
}

void Describe(engine::TypeBuilder<AimDownSightMode>& t) {
  using enum AimDownSightMode;
  t.Value("ThirdPerson", ThirdPerson);
  t.Value("FirstPerson", FirstPerson);
}

void WeaponModuleSlot::Describe(engine::TypeBuilder<WeaponModuleSlot>& t) {
  t.Field("Type", &WeaponModuleSlot::Type);
  t.Field("IsRequiredToEquip", &WeaponModuleSlot::IsRequiredToEquip);
  t.Field("DefaultItemTemplateId", &WeaponModuleSlot::DefaultItemTemplateId);
  t.Field("ItemsFilter", &WeaponModuleSlot::ItemsFilter);
}

void WeaponModuleComponentData::Describe(engine::TypeBuilder<WeaponModuleComponentData>& t) {
  t.Field("ModificationSlots", &WeaponModuleComponentData::ModificationSlots);
}

void WeaponModuleComponent::Describe(engine::TypeBuilder<WeaponModuleComponent>& t) {
  t.TypeId("WeaponModuleComponent").Base<AbstractItemComponent>().Implements<IContainerProvider>();
  t.Field("_data", &WeaponModuleComponent::_data);
}

void SightComponentData::Describe(engine::TypeBuilder<SightComponentData>& t) {
  t.Field("NormalCrosshairType", &SightComponentData::NormalCrosshairType);
  t.Field("AimedCrosshairType", &SightComponentData::AimedCrosshairType);
  // Decides more than the view: SightComponent hides the magnification unless this is FirstPerson,
  // and the default is ThirdPerson.
  t.Field("AimDownSightMode", &SightComponentData::AimDownSightMode);
  t.Field("Magnification", &SightComponentData::Magnification);
}

void SightComponent::Describe(engine::TypeBuilder<SightComponent>& t) {
  t.TypeId("SightComponent").Base<AbstractItemComponent>();
  t.Field("_data", &SightComponent::_data);
}

// Has no `_data` to register, since the presence of the component is all that it tells.
void SilencerComponent::Describe(engine::TypeBuilder<SilencerComponent>& t) {
  t.TypeId("SilencerComponent").Base<AbstractItemComponent>();
}

void FirearmTacticalHandleComponentData::Describe(engine::TypeBuilder<FirearmTacticalHandleComponentData>& t) {
  t.Field("TacticalHandleAnimationType", &FirearmTacticalHandleComponentData::TacticalHandleAnimationType);
}

void FirearmTacticalHandleComponent::Describe(engine::TypeBuilder<FirearmTacticalHandleComponent>& t) {
  t.TypeId("FirearmTacticalHandleComponent").Base<AbstractItemComponent>();
  t.Field("_data", &FirearmTacticalHandleComponent::_data);
}

}  // namespace items
