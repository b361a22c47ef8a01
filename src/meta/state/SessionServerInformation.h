#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// The address of a battle server.
struct SessionServerInformationDto {
  ENGINE_RECORD(SessionServerInformationDto)
  std::string IpV4Address;
  int32_t UpdPortNumber = 0;

  std::string ToString() const;
};

// The platform that hosts a battle server.
enum class SessionServerPlatform : int32_t { Unknown, Null, PlayFab, GameLift, GameLiftAnywhere };
void Describe(engine::TypeBuilder<SessionServerPlatform>& t);

}  // namespace meta
