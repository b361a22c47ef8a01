#include "meta/maps/GlobalMapLocation.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<GlobalMapLocation::Status>& t) {
  using enum GlobalMapLocation::Status;
  t.Value("Available", Available).Value("Locked", Locked).Value("Unknown", Unknown);
}

}  // namespace meta
