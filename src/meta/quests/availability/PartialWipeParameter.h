#pragma once

#include "core/events/GameEventArgs.h"
#include "core/values/LocalizedReference.h"
#include "items/data/LetterDescription.h"

namespace meta {

// How an account begins anew when a quest asks for it.
struct PartialWipeParameter {
  ENGINE_RECORD(PartialWipeParameter)
  core::LocalizedReference MessageBeforeWipe;
  core::LocalizedReference MessageAfterWipe;
  items::LetterDescription RestorePurchasedItemsLetterDescription;  // of the letter with what survived
  bool EquipmentIgnoresPartialWipe = false;                         // it survives as it is
};

// The client shows the message and logs in again, upon which the wipe happens.
class RequestPartialWipeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestPartialWipeEventArgs)
  core::LocalizedReference MessageBeforeWipe;
  bool EquipmentIgnoresPartialWipe = false;
};

}  // namespace meta
