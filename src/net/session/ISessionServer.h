#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"
#include "meta/state/SessionServerInformation.h"

namespace net {

// The map and the mode of a session.
struct SessionInfo {
  ENGINE_RECORD(SessionInfo)
  // The id of all sessions while the services are offline.
  static constexpr std::string_view NullSessionId = "fb35dda6-b3d4-4136-9920-cec2c963fef6";
  // Returns the id for a session that no platform has started. Online, each gets its own: by it, the services recognise
  // a report that comes twice.
  static std::string MakeSessionId();

  std::string MapName;
  int32_t PlayerLevel = 0;
  int32_t PlayersCount = 0;

  std::string ToString() const;
};

using meta::SessionServerInformationDto;
using meta::SessionServerPlatform;

// A battle server's link to the platform that hosts its sessions: reports the state of the server and its players, and
// receives the session to play. Main thread only.
class ISessionServer {
 public:
  // The platform's data for a session: texts by name.
  using Settings = engine::OrderedMap<std::string, std::string>;
  using OnActive = std::function<void(const Settings& configSettings, SessionServerPlatform serverPlatform)>;

  // The parsed settings.
  struct Configuration {
    std::string SessionId;
    std::string ServerPlatformSessionId;
    std::string BuildId;
    net::SessionInfo SessionInfo;
    net::SessionServerInformationDto SessionServerInformationDto;
    SessionServerPlatform ServerPlatform = SessionServerPlatform::Unknown;

    std::string ToString() const;
  };

  virtual ~ISessionServer() = default;

  [[nodiscard]] virtual engine::Subscription OnActiveCallback(OnActive callback) = 0;
  // Called when the platform asks the process to end.
  [[nodiscard]] virtual engine::Subscription OnShutdownCallback(std::function<void()> callback) = 0;

  virtual void Start(bool debug) = 0;
  // Each call requests one session.
  virtual void ReadyForPlayers() = 0;
  virtual void Shutdown() = 0;

  // Players are identified by their account ids at the platform.
  virtual void OnPlayerAdded(std::string_view sessionServerAccountId) = 0;
  virtual void OnPlayerRemoved(std::string_view sessionServerAccountId) = 0;
  virtual void OnPlayerCompletedSession(std::string_view sessionServerAccountId) = 0;
};

}  // namespace net
