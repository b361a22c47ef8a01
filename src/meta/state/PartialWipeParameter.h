#pragma once

#include "core/events/GameEventArgs.h"
#include "core/values/LocalizedReference.h"
#include "items/data/LetterDescription.h"

namespace meta {

// The settings for a partial wipe, by which a quest makes the account start anew.
struct PartialWipeParameter {
  ENGINE_RECORD(PartialWipeParameter)
  core::LocalizedReference MessageBeforeWipe;
  core::LocalizedReference MessageAfterWipe;
  items::LetterDescription RestorePurchasedItemsLetterDescription;  // of the letter with the items that are kept
  bool EquipmentIgnoresPartialWipe = false;                         // the equipment is kept unchanged
};

// Asks the client to show the message and log in again. The wipe happens at that login.
class RequestPartialWipeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestPartialWipeEventArgs)
  core::LocalizedReference MessageBeforeWipe;
  bool EquipmentIgnoresPartialWipe = false;
};

}  // namespace meta
