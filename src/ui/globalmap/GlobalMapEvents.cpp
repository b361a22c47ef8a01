/*
 * Registers the events for opening and closing the global map with the engine, both based on
 * GameEventArgs.
 */
#include "ui/globalmap/GlobalMapEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void GlobalMapOpenedEventArgs::Describe(engine::TypeBuilder<GlobalMapOpenedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void GlobalMapClosedEventArgs::Describe(engine::TypeBuilder<GlobalMapClosedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
