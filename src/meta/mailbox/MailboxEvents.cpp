/*
 * Describes the two mailbox events to the type system by their base alone; neither lists a field
 * of its own.
 */
#include "meta/mailbox/MailboxEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void RequestMailboxRefreshEventArgs::Describe(engine::TypeBuilder<RequestMailboxRefreshEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void UpdateMailboxFromDtoEventArgs::Describe(engine::TypeBuilder<UpdateMailboxFromDtoEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
