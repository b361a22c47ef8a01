/*
 * Registers the event's base type only; the field Request isn't described.
 */
#include "meta/api/RequestFailedEventArgs.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void RequestFailedEventArgs::Describe(engine::TypeBuilder<RequestFailedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
