/*
 * Describes the lobby's button events to the engine's type system, with the common event arguments
 * as their base. Their own data isn't registered as fields.
 */
#include "ui/lobby/LobbyEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ConnectButtonClickedEventArgs::Describe(engine::TypeBuilder<ConnectButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void FindMatchButtonClickedEventArgs::Describe(engine::TypeBuilder<FindMatchButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void ManageShelterButtonClickedEventArgs::Describe(engine::TypeBuilder<ManageShelterButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
