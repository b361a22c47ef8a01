#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/DamageData.h"
#include "items/operations/processing/ErrorCodes.h"

namespace battle {

// A longer operation on items that a character shows. Not replicated: the server takes it from the operation that
// runs, a client from the operation of its own player.
struct ContinuousOperationState {
  int32_t OperationId = -1;  // -1: none yet
  bool CanBeStopped = false;
  uint32_t StartTick = 0;
  float OverallDuration = 0;      // seconds
  uint32_t DeactivationTick = 0;  // 0 while the operation is shown
  items::InteractionId InteractionId{};
  int32_t InteractionAnimation = 0;
  int32_t InteractionAnimationParam1 = 0;
  core::UniqueId InteractionVisualItemTemplateId;  // of the item in hand meanwhile; may be empty
  items::ErrorCodes LastInteractionError = items::ErrorCodes::None;
  core::UniqueId MainItemId;
  bool CancelRequested = false;  // the player has stopped the work
  bool IsFinished = false;       // ended or aborted; the character may still take its hands back
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool AllowRotation = false;
  float LockedYaw = 0;  // the yaw while the character can't turn
  bool IsActive = false;
};

}  // namespace battle
