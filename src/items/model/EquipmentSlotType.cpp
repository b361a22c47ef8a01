/*
 * Registers the names of the equipment slots and of their two lock states with the type system.
 * The numbers come from the enumerators, so the order of the lines here doesn't set them.
 */
#include "items/model/EquipmentSlotType.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<EquipmentSlotType>& t) {
  using enum EquipmentSlotType;
  t.Value("None", None);
  t.Value("PrimaryWeapon", PrimaryWeapon);
  t.Value("SecondaryWeapon", SecondaryWeapon);
  t.Value("Handgun", Handgun);
  t.Value("MeleeWeapon", MeleeWeapon);
  t.Value("Backpack", Backpack);
  t.Value("Helmet", Helmet);
  t.Value("AssaultVest", AssaultVest);
  t.Value("Armor", Armor);
  t.Value("BodyPartTorso", BodyPartTorso);
  t.Value("BodyPartArms", BodyPartArms);
  t.Value("BodyPartLegs", BodyPartLegs);
  t.Value("BodyPartHead", BodyPartHead);
  t.Value("SafeStash", SafeStash);
  t.Value("AuthenticatorChip", AuthenticatorChip);
  t.Value("RepairKitSlot", RepairKitSlot);
  // The left and right limbs are slots of their own, beside BodyPartArms and BodyPartLegs, which
  // stay registered as separate values.
  t.Value("BodyPartLeftArm", BodyPartLeftArm);
  t.Value("BodyPartRightArm", BodyPartRightArm);
  t.Value("BodyPartLeftLeg", BodyPartLeftLeg);
  t.Value("BodyPartRightLeg", BodyPartRightLeg);
  t.Value("AngleGrinder", AngleGrinder);
  t.Value("InvisibleStorage", InvisibleStorage);
  t.Value("PhantomItemsStorage", PhantomItemsStorage);
  t.Value("TrophyHook", TrophyHook);
  // Torso, head and each single limb have a camouflage slot; the joint arms and legs slots have
  // none.
  t.Value("BodyPartTorsoCamouflage", BodyPartTorsoCamouflage);
  t.Value("BodyPartHeadCamouflage", BodyPartHeadCamouflage);
  t.Value("BodyPartLeftArmCamouflage", BodyPartLeftArmCamouflage);
  t.Value("BodyPartRightArmCamouflage", BodyPartRightArmCamouflage);
  t.Value("BodyPartLeftLegCamouflage", BodyPartLeftLegCamouflage);
  t.Value("BodyPartRightLegCamouflage", BodyPartRightLegCamouflage);
}

void Describe(engine::TypeBuilder<EquipmentSlotLockState>& t) {
  // Value returns something that takes the next Value, so both states fit in one statement.
  t.Value("Unlocked", EquipmentSlotLockState::Unlocked).Value("Locked", EquipmentSlotLockState::Locked);
}

}  // namespace items
