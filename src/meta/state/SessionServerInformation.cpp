/*
 * Registers a battle server's address and the platforms that can host it, and formats the address
 * as text.
 */
#include "meta/state/SessionServerInformation.h"

#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

void SessionServerInformationDto::Describe(engine::TypeBuilder<SessionServerInformationDto>& t) {
  t.Field("IpV4Address", &SessionServerInformationDto::IpV4Address);
  t.Field("UpdPortNumber", &SessionServerInformationDto::UpdPortNumber);
}

// A record with default values gives "IpV4Address=;UpdPortNumber=0".
std::string SessionServerInformationDto::ToString() const {
  return engine::Format("IpV4Address={0};UpdPortNumber={1}", IpV4Address, UpdPortNumber);
}

// The enum numbers its values by position, from Unknown as 0 to GameLiftAnywhere as 4. A value
// inserted in between would shift the numbers after it.
void Describe(engine::TypeBuilder<SessionServerPlatform>& t) {
  t.Value("Unknown", SessionServerPlatform::Unknown);
  t.Value("Null", SessionServerPlatform::Null);
  t.Value("PlayFab", SessionServerPlatform::PlayFab);
  t.Value("GameLift", SessionServerPlatform::GameLift);
  t.Value("GameLiftAnywhere", SessionServerPlatform::GameLiftAnywhere);
}

}  // namespace meta
