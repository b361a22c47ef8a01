#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "engine/base/Time.h"

// Operations on items that take time: searching, loading a magazine, repairing. Durations are in seconds.
namespace items {

enum class ErrorCodes : int32_t;

// The character's animation during the operation.
enum class InteractionId : int32_t {
  Default = 1,
  LoadCartridges = 2,
  Repair = 3,
  Reloading = 4,
  ReloadingMagazine = 5,
  UnloadCartridges = 6,
  DissectBody = 7,
  ClimbLadder = 8,
  InspectDroppedItem = 9,
  InspectBody = 10,
  InspectContainer = 11,
  DissectItem = 12,
  RepairJammed = 13,
  RepairLeaking = 14,
  RepairItem = 15
};
void Describe(engine::TypeBuilder<InteractionId>& t);

class ContinuousOperationStartedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ContinuousOperationStartedEventArgs)
  core::ConnectionIdPtr ConnectionId;
  int32_t OperationId = 0;
  bool CanBeStopped = false;
  items::InteractionId InteractionId = items::InteractionId::Default;
  int32_t InteractionAnimationParam1 = 0;
  core::UniqueId ItemId;
  core::UniqueId DestinationItemId;
  core::UniqueId MainItemId;
  float ActionDuration = 0;
  int32_t ActionsCount = 0;
  float OperationDuration = 0;
  engine::UtcTime StartDateTime;

  engine::UtcTime GetEndDateTime() const { return StartDateTime + OperationDuration; }
};

// The duration of a running operation has changed.
class ContinuousOperationChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ContinuousOperationChangedEventArgs)
  core::ConnectionIdPtr ConnectionId;
  int32_t OperationId = 0;
  float OverallDuration = 0;
  int32_t InteractionAnimationParam1 = 0;
  core::UniqueId MainItemId;
};

// The operation has ended: done, confirmed or reverted.
class ContinuousOperationFinishedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ContinuousOperationFinishedEventArgs)
  core::ConnectionIdPtr ConnectionId;
  int32_t OperationId = 0;
  ErrorCodes ErrorCode{};  // why it ended early, if the player has to know; else None
};

}  // namespace items
