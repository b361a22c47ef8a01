#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/damage/DamageData.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/operations/processing/ErrorCodes.h"

namespace battle {

// What a character shows of an operation on items that takes its time. Not replicated: the server has it from what it
// really runs, a client from what its own player does.
struct ContinuousOperationState {
  int32_t OperationId = -1;  // -1 before the first one
  bool CanBeStopped = false;
  uint32_t StartTick = 0;
  float OverallDuration = 0;      // seconds
  uint32_t DeactivationTick = 0;  // 0 while it is shown
  items::InteractionId InteractionId{};
  int32_t InteractionAnimation = 0;
  int32_t InteractionAnimationParam1 = 0;
  core::UniqueId InteractionVisualItemTemplateId;  // of what is in its hands meanwhile; may be empty
  items::ErrorCodes LastInteractionError = items::ErrorCodes::None;
  core::UniqueId MainItemId;
  bool CancelRequested = false;  // by the client
  bool IsFinished = false;       // or aborted; the character may still put its hands back
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool AllowRotation = false;
  float LockedYaw = 0;  // where it looks while it can't turn
  bool IsActive = false;
};

}  // namespace battle
