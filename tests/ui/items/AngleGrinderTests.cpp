/*
 * Checks where the next disk for an angle grinder comes from: first the grinder itself, then the
 * slots listed for reloading weapons, in their order. The single test fills the equipment step by
 * step, from the place that doesn't count to the one that comes first, and asks again after each
 * step.
 */
#include <gtest/gtest.h>

#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "tests/items/MakeItem.h"
#include "ui/items/views/interactions/AngleGrinderUtils.h"

namespace ui {

TEST(AngleGrinder, TakesTheNextDiskFromWhereWeaponsAreReloaded) {
  using enum items::EquipmentSlotType;
  items::EquipmentSettingsData settings;
  for (const auto type : {Backpack, Armor, AssaultVest, AngleGrinder})
    settings.ItemSlots.emplace_back(static_cast<int32_t>(type));
  // Helmet comes first but has no slot, so the search has to skip it and go on with the vest, then
  // the armor. The backpack isn't listed, so a disk in it doesn't count.
  settings.WeaponReloadSlotTypeOrder = {Helmet, AssaultVest, Armor};  // this character has no slot for helmets
  items::Equipment equipment(core::UniqueId::New(), settings);
  const auto makeDisk = [] {
    return items::MakeItem({}, items::AngleGrinderDiskComponent(), items::DurabilityComponent({.MaxDurability = 10}));
  };
  const auto makePouch = [] {
    return items::MakeItem({}, items::SupportWeaponReloadComponent(),
                           items::SimpleContainerComponent({.Size = {2, 2}}));
  };
  const auto equip = [&](const items::ItemPtr& item, items::EquipmentSlotType type) {
    EXPECT_TRUE(equipment.EquipItem(*item, equipment.GetSlotTypeIndex(type)));
  };
  const items::ItemPtr backpack = items::MakeBag(2, 2), grinder = items::MakeBag(1, 1);
  const items::ItemPtr vest = makePouch(), armor = makePouch();
  const items::ItemPtr packed = makeDisk(), first = makeDisk(), second = makeDisk(), inGrinder = makeDisk();
  // Has no durability, so the search passes over it even though it lies in the vest.
  const items::ItemPtr worthless = items::MakeItem({}, items::AngleGrinderDiskComponent());
  equip(backpack, Backpack);
  backpack->Container()->AddItem(*packed);
  EXPECT_EQ(AngleGrinderUtils::TryGetNextDiskFromEquipment(equipment), nullptr);

  equip(grinder, AngleGrinder);
  equip(vest, AssaultVest);
  vest->Container()->AddItem(*worthless);
  // With a grinder but no usable disk, the answer is the grinder and not null. A caller has to
  // tell it from a disk.
  EXPECT_EQ(AngleGrinderUtils::TryGetNextDiskFromEquipment(equipment), grinder.get());
  equip(armor, Armor);
  armor->Container()->AddItem(*second);
  // The armor is last in the order, so its disk is chosen just as long as the vest has no usable
  // one.
  EXPECT_EQ(AngleGrinderUtils::TryGetNextDiskFromEquipment(equipment), second.get());
  vest->Container()->AddItem(*first);
  EXPECT_EQ(AngleGrinderUtils::TryGetNextDiskFromEquipment(equipment), first.get());
  grinder->Container()->AddItem(*inGrinder);
  EXPECT_EQ(AngleGrinderUtils::TryGetNextDiskFromEquipment(equipment), inGrinder.get()) << "it is used up first";
}

}  // namespace ui
