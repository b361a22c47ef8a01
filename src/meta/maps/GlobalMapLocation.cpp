/*
 * Gives the statuses of a location their names for the type system.
 */
#include "meta/maps/GlobalMapLocation.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<GlobalMapLocation::Status>& t) {
  using Status = GlobalMapLocation::Status;
  t.Value("Available", Status::Available).Value("Locked", Status::Locked).Value("Unknown", Status::Unknown);
}

}  // namespace meta
