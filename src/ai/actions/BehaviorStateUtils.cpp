#include "ai/actions/BehaviorStateUtils.h"

namespace ai {

bool BehaviorStateUtils::EquipWeaponSlot(AIAgent& agent, items::EquipmentSlotType slotType) {
  switch (slotType) {
    case items::EquipmentSlotType::PrimaryWeapon:
    case items::EquipmentSlotType::SecondaryWeapon:
    case items::EquipmentSlotType::Handgun:
    case items::EquipmentSlotType::MeleeWeapon:
      agent.PressButton(battle::Buttons::SelectEquipSlot, static_cast<int32_t>(slotType));
      return true;
    default:
      return false;
  }
}

}  // namespace ai
