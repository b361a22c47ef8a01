/*
 * Defines rows of attribute changes that don't depend on an item, names for some of their ids, and
 * the repository that holds them. A row is found by its int32_t Id, so an AttributeModificationId
 * has to be cast for a lookup. The row's source can then be added to an attribute host, which
 * applies it along with the others.
 */
#pragma once

#include <cstdint>

#include "core/data/MultiObjectDataRepository.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/model/IItemsFilter.h"

namespace items {

// The rows of attribute modifications that have names. The code uses those of load, limbs and weapons; the others only
// apply through their requirements.
enum class AttributeModificationId : int32_t {
  // Each number has to equal the Id of its row in the data. Renumbering an entry would silently
  // select another row.
  LightOverweight = 1,
  HeavyOverweight = 2,
  FatalOverweight = 3,
  LeftArm_Disabled = 4,
  RightArm_Disabled = 5,
  LeftLeg_Disabled = 6,
  RightLeg_Disabled = 7,
  AllLegs_Disabled = 8,
  AllArms_Disabled = 9,
  // For single limbs, the jammed id is the disabled one plus 6 (4 and 10), but for pairs it is
  // plus 7 (8 and 15). Don't calculate one from the other.
  LeftArm_Jammed = 10,
  RightArm_Jammed = 11,
  LeftLeg_Jammed = 12,
  RightLeg_Jammed = 13,
  WeaponErgonomics = 14,
  AllLegs_Jammed = 15,
  AllArms_Jammed = 16,
  // This series has the ids 17, 18 and 20 to 29. A loop from 17 to 29 would also take in 19, a
  // quest row.
  AutoRepair_price_level_1_2 = 17,
  AutoRepair_price_level_3_4 = 18,
  Quest_AModifier_Instant_HP_Regeneration_Tutorials = 19,
  AutoRepair_price_level_5_6 = 20,
  AutoRepair_price_level_7_9 = 21,
  AutoRepair_price_level_10_14 = 22,
  AutoRepair_price_level_15_20 = 23,
  AutoRepair_price_level_21_25 = 24,
  AutoRepair_price_level_26_30 = 25,
  AutoRepair_price_level_31_35 = 26,
  AutoRepair_price_level_36_40 = 27,
  AutoRepair_price_level_41_45 = 28,
  AutoRepair_price_level_46_50 = 29,
  // The prefix is only part of the name: nothing in this enum keeps such a row from being applied.
  // The level ranges, too, are mere names here, while a row's condition is in its
  // UnlockRequirement.
  Disabled_Insurance_price_level_6_10 = 30,
  Disabled_Insurance_price_level_11_14 = 31,
  Disabled_Insurance_price_level_15_20 = 32,
  Disabled_Insurance_price_level_21_25 = 33,
  Disabled_Insurance_price_level_26_30 = 34,
  Disabled_Insurance_price_level_31_35 = 35,
  Disabled_Insurance_price_level_36_40 = 36,
  Disabled_Insurance_price_level_41_45 = 37,
  Disabled_Insurance_price_level_46_50 = 38,
  Disabled_Insurance_duration_level_6_10 = 39,
  Quest_AModifier_Medkit_Usage_Speed_SessionTutor = 40,
  Disabled_Quest_AModifier_Medkit_Usage_Speed2 = 41,
  Disabled_Quest_AModifier_Medkit_Usage_Speed3 = 42,
  Disabled_Quest_AModifier_Medkit_Usage_Speed4 = 43,
  Disabled_Quest_AModifier_Reload_Cartridge_Speed_SessionTutor = 44,
  Disabled_Quest_AModifier_Reload_Cartridge_Speed2 = 45,
  Disabled_Quest_AModifier_Reload_Cartridge_Speed3 = 46,
  Disabled_Quest_AModifier_Reload_Cartridge_Speed4 = 47,
  Disabled_Quest_AModifier_Reload_Magazine_Speed1 = 48,
  Disabled_Quest_AModifier_Reload_Magazine_Speed2 = 49,
  Disabled_Quest_AModifier_Reload_Magazine_Speed3 = 50,
  Disabled_Quest_AModifier_Reload_Magazine_Speed4 = 51,
  Disabled_Quest_AModifier_Angle_Grinder_Usage_Speed1 = 52,
  Disabled_Quest_AModifier_Angle_Grinder_Usage_Speed2 = 53,
  Disabled_Quest_AModifier_Angle_Grinder_Usage_Speed3 = 54,
  Disabled_Quest_AModifier_Angle_Grinder_Usage_Speed4 = 55,
  Quest_AModifier_Container_Inspect_Speed_SessionTutor = 56,
  Disabled_Quest_AModifier_Container_Inspect_Speed2 = 57,
  Disabled_Quest_AModifier_Container_Inspect_Speed3 = 58,
  Disabled_Quest_AModifier_Container_Inspect_Speed4 = 59,
  Disabled_AngleGrinder_GrindingTime_2ndSession = 60,
  Insurance_price_level_1_max = 61,
  // A new entry needs a number of its own, since C++ accepts two enumerators with the same value
  // without an error.
  Weapon_Broken = 62
};

// Changes to attributes that come from no item.
struct AttributeModificationsData {
  ENGINE_RECORD(AttributeModificationsData)
  int32_t Id = 0;
  bool IsGlobal = false;             // for every account that meets the requirement
  ItemsFilterPtr UnlockRequirement;  // for any of the account's items; null for no requirement
  // Copies of a row share this source. It is null until set, and AttributeHost calls its sources
  // without a null check, so a row without one must not be added there.
  AttributeModificationSourcePtr ModificationSource;

  int32_t GetId() const { return Id; }
};

using IAttributeModificationsDataRepository = core::IMultiObjectDataRepository<AttributeModificationsData, int32_t>;

class AttributeModificationsDataRepository final
    : public core::MultiObjectDataRepository<AttributeModificationsData, int32_t> {
 public:
  // The view points to a string literal, so it stays valid for the whole run.
  std::string_view FilePath() const override { return "attributes_modifications.json"; }
};

}  // namespace items
