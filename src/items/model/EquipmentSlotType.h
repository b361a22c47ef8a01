/*
 * Names the slots that hold equipment and the lock state that an equipped item gives to slots of a
 * type. Both enumerations have fixed int32_t values and a Describe function for the engine's type
 * descriptions.
 */
#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace items {

// The types of equipment slots.
enum class EquipmentSlotType : int32_t {
  None = 0,
  PrimaryWeapon = 1,
  SecondaryWeapon = 2,
  Handgun = 3,
  MeleeWeapon = 4,
  Backpack = 5,
  Helmet = 6,
  AssaultVest = 7,
  Armor = 8,
  BodyPartTorso = 9,
  BodyPartArms = 10,
  BodyPartLegs = 11,
  BodyPartHead = 12,
  SafeStash = 13,
  AuthenticatorChip = 14,
  RepairKitSlot = 15,
  BodyPartLeftArm = 16,
  BodyPartRightArm = 17,
  BodyPartLeftLeg = 18,
  BodyPartRightLeg = 19,
  AngleGrinder = 20,
  InvisibleStorage = 21,
  PhantomItemsStorage = 22,
  TrophyHook = 23,
  // The camouflage values have no common distance to their body parts: the limbs are 10 apart (16
  // and 26), but the torso is 15 apart (9 and 24) and the head 13 (12 and 25).
  BodyPartTorsoCamouflage = 24,
  BodyPartHeadCamouflage = 25,
  BodyPartLeftArmCamouflage = 26,
  BodyPartRightArmCamouflage = 27,
  BodyPartLeftLegCamouflage = 28,
  BodyPartRightLegCamouflage = 29
};
void Describe(engine::TypeBuilder<EquipmentSlotType>& t);

// The effect of an equipped item on all slots of a type.
enum class EquipmentSlotLockState : int32_t { Unlocked = 0, Locked = 1 };
void Describe(engine::TypeBuilder<EquipmentSlotLockState>& t);

}  // namespace items
