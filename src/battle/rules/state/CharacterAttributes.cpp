/*
 * Copies a character's attributes from the host into a flat struct, so that rules can read plain
 * fields instead of asking the host by id. Three tables pair fields with ids, one for each way to
 * ask: current number, base number and switch. Three loops then write the fields through pointers
 * to members. AttributesChangedTick is left alone, so the caller has to set it.
 */
#include "battle/rules/state/CharacterAttributes.h"

#include "items/attributes/IAttributeHost.h"

namespace battle {

using Id = items::AttributeId;
using State = CharacterAttributesState;

void CharacterAttributesState::UpdateFrom(const items::IReadOnlyAttributeHost& host) {
  // Each float field except the four base speeds has a row here; one without a row would keep its
  // old value. Check both sides when adding a row, as names can differ:
  // LegsStaminaStandRestoreRate is read from the id with Idle, and WalkStaminaBurnRate from
  // LegsStaminaWalkBurnRate.
  constexpr std::pair<float State::*, Id> kNumbers[] = {
      {&State::WeaponChangeDurationMultiplier, Id::WeaponChangeDurationMultiplier},
      {&State::LegsJammingIntensity, Id::LegsJammingIntensity},
      {&State::ArmsShakingIntensity, Id::ArmsShakingIntensity},
      {&State::InteractiveObjectHighlightDistance, Id::InteractiveObjectHighlightDistance},
      {&State::EasyInteractionDistance, Id::EasyInteractionDistance},
      {&State::EasyInteractionSectorAngle, Id::EasyInteractionSectorAngle},
      {&State::CarryingWeightLimit, Id::CarryingWeightLimit},
      {&State::ArmsStaminaMaxAmount, Id::ArmsStaminaMaxAmount},
      {&State::ArmsStaminaLowLevelAmount, Id::ArmsStaminaLowLevelAmount},
      {&State::ArmsStaminaAdsBurnRate, Id::ArmsStaminaAdsBurnRate},
      {&State::ArmsStaminaIdleRestoreRate, Id::ArmsStaminaIdleRestoreRate},
      {&State::EnterAdsDurationMultiplier, Id::EnterAdsDurationMultiplier},
      {&State::LegsStaminaMaxAmount, Id::LegsStaminaMaxAmount},
      {&State::LegsStaminaLowLevelAmount, Id::LegsStaminaLowLevelAmount},
      {&State::LegsStaminaJumpBurnRate, Id::LegsStaminaJumpBurnRate},
      {&State::LegsStaminaStandRestoreRate, Id::LegsStaminaIdleRestoreRate},
      {&State::LegsStaminaWalkRestoreRate, Id::LegsStaminaWalkRestoreRate},
      {&State::LegsStaminaRunRestoreRate, Id::LegsStaminaRunRestoreRate},
      {&State::LegsStaminaSprintRestoreRate, Id::LegsStaminaSprintRestoreRate},
      {&State::LegsStaminaJumpRestoreRate, Id::LegsStaminaJumpRestoreRate},
      {&State::FallingLegsJammingChanceMultiplier, Id::FallingLegsJammingChanceMultiplier},
      {&State::RadiationResistance, Id::RadiationResistance},
      {&State::WalkMoveSpeed, Id::Walk_MoveSpeed},
      {&State::WalkStaminaBurnRate, Id::LegsStaminaWalkBurnRate},
      {&State::RunMoveSpeed, Id::Run_MoveSpeed},
      {&State::RunStaminaBurnRate, Id::LegsStaminaRunBurnRate},
      {&State::SprintMoveSpeed, Id::Sprint_MoveSpeed},
      {&State::SprintStaminaBurnRate, Id::LegsStaminaSprintBurnRate},
      {&State::CrouchMoveSpeed, Id::Crouch_MoveSpeed},
      {&State::JumpHeightMultiplier, Id::JumpHeightMultiplier},
      {&State::MovementSoundVolumeMultiplier, Id::MovementSoundVolumeMultiplier},
      {&State::MovementSoundMaxDistanceMultiplier, Id::MovementSoundMaxDistanceMultiplier}};
  // These four ids are in the table above, too, but here the host is asked for the base value. If
  // it gives 1 as the base and 0.8 as the value of Run_MoveSpeed, RunBaseSpeed becomes 1 and
  // RunMoveSpeed 0.8.
  constexpr std::pair<float State::*, Id> kBaseNumbers[] = {{&State::WalkBaseSpeed, Id::Walk_MoveSpeed},
                                                            {&State::RunBaseSpeed, Id::Run_MoveSpeed},
                                                            {&State::SprintBaseSpeed, Id::Sprint_MoveSpeed},
                                                            {&State::CrouchBaseSpeed, Id::Crouch_MoveSpeed}};
  // A table of its own, because a pointer to a bool member has another type than one to a float
  // member.
  constexpr std::pair<bool State::*, Id> kSwitches[] = {{&State::DissectionAbility, Id::DissectionAbility},
                                                        {&State::AimDownSightAbility, Id::AimDownSightAbility},
                                                        {&State::AttackAbility, Id::AttackAbility},
                                                        {&State::WalkAbility, Id::WalkAbility},
                                                        {&State::RunAbility, Id::RunAbility},
                                                        {&State::SprintAbility, Id::SprintAbility},
                                                        {&State::CrouchAbility, Id::CrouchAbility},
                                                        {&State::JumpAbility, Id::JumpAbility}};
  for (const auto& [field, id] : kNumbers) this->*field = host.TryGetFloatValue(id).value_or(0);
  for (const auto& [field, id] : kBaseNumbers) this->*field = host.TryGetFloatBaseValue(id).value_or(0);
  // An ability that the host doesn't know is refused: without RunAbility in the host, the
  // character can't count as able to run.
  for (const auto& [field, id] : kSwitches) this->*field = host.TryGetBooleanValue(id).value_or(false);
}

}  // namespace battle
