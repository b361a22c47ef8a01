/*
 * Registers the record of an account's raid and the names of its states with the type system.
 */
#include "meta/state/SessionInformation.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// A state added to the enum needs a line here as well, or it has no registered name.
void Describe(engine::TypeBuilder<SessionState>& t) {
  t.Value("Started", SessionState::Started);
  t.Value("CancelationRequested", SessionState::CancelationRequested);
  t.Value("CancelationCompleted", SessionState::CancelationCompleted);
  t.Value("Finished", SessionState::Finished);
  t.Value("ConnectedAfterStarted", SessionState::ConnectedAfterStarted);
}

void SessionInformation::Describe(engine::TypeBuilder<SessionInformation>& t) {
  // A nested record with a Describe method of its own, so changes to the server's address fields
  // belong there.
  t.Field("SessionServerInformation", &SessionInformation::SessionServerInformation);
  t.Field("SessionDuration", &SessionInformation::SessionDuration);
  t.Field("State", &SessionInformation::State);
  t.Field("MapName", &SessionInformation::MapName);
  t.Field("SessionId", &SessionInformation::SessionId);
  t.Field("ServerPlatform", &SessionInformation::ServerPlatform);
  t.Field("ServerPlatformSessionId", &SessionInformation::ServerPlatformSessionId);
  t.Field("BuildId", &SessionInformation::BuildId);
}

}  // namespace meta
