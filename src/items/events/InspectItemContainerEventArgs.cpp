/*
 * Registers the container inspection event with the type system as a core::GameEventArgs.
 */
#include "items/events/InspectItemContainerEventArgs.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void InspectItemContainerEventArgs::Describe(engine::TypeBuilder<InspectItemContainerEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace items
