#include "meta/shelter/ShelterEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ShelterModuleChangedEventArgs::Describe(engine::TypeBuilder<ShelterModuleChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
