/*
 * Registers the settings of a partial wipe, and the event that asks a client for one, with the
 * type system, field by field and by name.
 */
#include "meta/state/PartialWipeParameter.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void PartialWipeParameter::Describe(engine::TypeBuilder<PartialWipeParameter>& t) {
  t.Field("MessageBeforeWipe", &PartialWipeParameter::MessageBeforeWipe);
  t.Field("MessageAfterWipe", &PartialWipeParameter::MessageAfterWipe);
  t.Field("RestorePurchasedItemsLetterDescription", &PartialWipeParameter::RestorePurchasedItemsLetterDescription);
  t.Field("EquipmentIgnoresPartialWipe", &PartialWipeParameter::EquipmentIgnoresPartialWipe);
}

// Carries two of the four settings. MessageAfterWipe and the letter's description stay in
// PartialWipeParameter, so code that handles the event can't take them from here.
void RequestPartialWipeEventArgs::Describe(engine::TypeBuilder<RequestPartialWipeEventArgs>& t) {
  t.Base<core::GameEventArgs>();
  t.Field("MessageBeforeWipe", &RequestPartialWipeEventArgs::MessageBeforeWipe);
  t.Field("EquipmentIgnoresPartialWipe", &RequestPartialWipeEventArgs::EquipmentIgnoresPartialWipe);
}

}  // namespace meta
