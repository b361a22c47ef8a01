/*
 * Registers both shelter events with the type system as kinds of GameEventArgs; no fields of
 * theirs are registered.
 */
#include "ui/shelter/ShelterEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void EnterShelterModuleEventArgs::Describe(engine::TypeBuilder<EnterShelterModuleEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ExitShelterModuleEventArgs::Describe(engine::TypeBuilder<ExitShelterModuleEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
