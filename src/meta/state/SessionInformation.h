/*
 * Defines the stored record of a raid: where its server is, how long it lasts and which state it
 * is in.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"
#include "meta/state/SessionServerInformation.h"

namespace meta {

// The numbers are fixed because records are stored. ConnectedAfterStarted is numbered after
// Finished, so don't take a larger number for a later stage.
enum class SessionState : int32_t {
  Started = 0,
  CancelationRequested = 1,
  CancelationCompleted = 2,
  Finished = 3,
  ConnectedAfterStarted = 4
};
void Describe(engine::TypeBuilder<SessionState>& t);

// An account's raid, as the meta services store it.
struct SessionInformation {
  ENGINE_RECORD(SessionInformation)
  meta::SessionServerInformationDto SessionServerInformation;
  float SessionDuration = 0;  // seconds
  SessionState State = SessionState::Started;
  std::string MapName;
  std::string SessionId;
  SessionServerPlatform ServerPlatform = SessionServerPlatform::Unknown;
  std::string ServerPlatformSessionId;
  std::string BuildId;
};

}  // namespace meta
