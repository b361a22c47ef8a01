#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "meta/api/MatchmakingApi.h"
#include "meta/matchmaking/MatchmakingMapSettingsData.h"
#include "net/offline/HandlerRegistration.h"

namespace net {

// Finds one raid at a time, after the waiting time in the map's settings, and always on the battle server in the config
// variables: usually that of this process.
class OfflineMatchmakingServiceHandler final : public IOfflineHandler {
 public:
  OfflineMatchmakingServiceHandler(OfflineMetaServer& metaServer,
                                   const meta::IMatchmakingMapSettingsDataRepository& mapSettings)
      : _metaServer(metaServer), _mapSettings(mapSettings) {}

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  struct Match {
    std::string TicketId;
    std::string MapName;
    engine::UtcTime CreatedAtUtc;
  };

  meta::GetMatchHttpResponse GetMatch(const meta::GetMatchHttpRequest& request, const core::UniqueId& accountId);
  meta::CancelMatchmakingTicketHttpResponse Cancel(const meta::CancelMatchmakingTicketHttpRequest& request);
  bool IsCurrent(const std::string& ticketId) const { return _currentMatch && _currentMatch->TicketId == ticketId; }
  bool WaitEnough(const OfflineAccountContext& context) const;

  OfflineMetaServer& _metaServer;
  const meta::IMatchmakingMapSettingsDataRepository& _mapSettings;
  std::optional<Match> _currentMatch;
};

}  // namespace net
