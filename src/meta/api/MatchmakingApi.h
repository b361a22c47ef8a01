/*
 * Defines the contracts for a raid search, from the beacons for measuring latency to the details
 * of the server. The measured times go into a new ticket, whose id is then used to ask for the
 * status. Once that is Matched, the QueueName and MatchId of the same answer select the match, and
 * its ServerDetails and SessionId describe the session. These steps need values from the ones
 * before, so their order can't be changed. A ticket is cancelled by its id alone.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "meta/api/HttpContracts.h"
#include "meta/state/SessionServerInformation.h"

// Requests to find a raid: the client creates a ticket, asks for its status until there is a match, and gets the match.
namespace meta {

namespace Routes::Matchmaking {
inline constexpr std::string_view kCreateMatchmakingTicketRelativeUrl = "matchmaking/create-matchmaking-ticket";
inline constexpr std::string_view kGetMatchmakingTicketRelativeUrl = "matchmaking/get-matchmaking-ticket";
inline constexpr std::string_view kGetMatchRelativeUrl = "matchmaking/get-match";
inline constexpr std::string_view kCancelMatchmakingTicketRelativeUrl = "matchmaking/cancel-matchmaking-ticket";
inline constexpr std::string_view kGetQosServersRelativeUrl = "matchmaking/get-qos-servers";
}  // namespace Routes::Matchmaking

// Counted from 0: the statuses up to Error are 0 to 5, the client's own are 6 and 7. A status
// inserted before the end would shift the numbers after it.
enum class MatchmakingTicketStatus : int32_t {
  WaitingForPlayers,
  WaitingForMatch,
  WaitingForServer,
  Canceled,
  Matched,
  Error,
  // The client itself sets these two, when it gets no answer.
  NetworkError,
  ErrorAlreadyProcessed
};
void Describe(engine::TypeBuilder<MatchmakingTicketStatus>& t);

// None is 0 and the default in the response, so it means that no outcome was reported, not that
// the ticket is cancelled.
enum class CancelMatchmakingTicketStatus : int32_t { None, Canceled, Failed };
void Describe(engine::TypeBuilder<CancelMatchmakingTicketStatus>& t);

// An address that the client pings to measure the latency to a region.
struct QosBeacon {
  ENGINE_RECORD(QosBeacon)
  std::string LocationName;  // the region
  std::string Domain;
  // Can be empty, so code that pings the beacon has to handle an address without a port.
  std::optional<int32_t> Port;
};

struct CreateMatchmakingTicketHttpRequest
    : AbstractHttpRequest<struct CreateMatchmakingTicketHttpResponse,
                          Routes::Matchmaking::kCreateMatchmakingTicketRelativeUrl> {
  ENGINE_TYPE(CreateMatchmakingTicketHttpRequest)
  std::string MapName;
  // Keyed by region: a beacon whose LocationName is "eu" and that answers in 40 ms gives the entry
  // "eu" with 40.
  engine::OrderedMap<std::string, int32_t> RegionToLatency;  // milliseconds
  bool AllowJoinSameSession = false;
};
// TicketId can be empty even without ErrorInfo, so check both before asking for the status.
struct CreateMatchmakingTicketHttpResponse : AbstractHttpResponse<CreateMatchmakingTicketHttpRequest> {
  ENGINE_TYPE(CreateMatchmakingTicketHttpResponse)
  std::optional<std::string> TicketId;
};

struct GetMatchmakingTicketHttpRequest : AbstractHttpRequest<struct GetMatchmakingTicketHttpResponse,
                                                             Routes::Matchmaking::kGetMatchmakingTicketRelativeUrl> {
  ENGINE_TYPE(GetMatchmakingTicketHttpRequest)
  std::string QueueName;
  std::string TicketId;
};
struct GetMatchmakingTicketHttpResponse : AbstractHttpResponse<GetMatchmakingTicketHttpRequest> {
  ENGINE_TYPE(GetMatchmakingTicketHttpResponse)
  std::string TicketId;
  std::string MatchId;
  std::string QueueName;
  // Starts as WaitingForPlayers, so when ErrorInfo is set this value says nothing about the
  // ticket.
  MatchmakingTicketStatus CurrentStatus = MatchmakingTicketStatus::WaitingForPlayers;
};

struct GetMatchHttpRequest
    : AbstractHttpRequest<struct GetMatchHttpResponse, Routes::Matchmaking::kGetMatchRelativeUrl> {
  ENGINE_TYPE(GetMatchHttpRequest)
  std::string QueueName;
  std::string MatchId;
};
struct GetMatchHttpResponse : AbstractHttpResponse<GetMatchHttpRequest> {
  ENGINE_TYPE(GetMatchHttpResponse)
  std::string MatchId;
  SessionServerInformationDto ServerDetails;
  std::string SessionId;
};

struct CancelMatchmakingTicketHttpRequest
    : AbstractHttpRequest<struct CancelMatchmakingTicketHttpResponse,
                          Routes::Matchmaking::kCancelMatchmakingTicketRelativeUrl> {
  ENGINE_TYPE(CancelMatchmakingTicketHttpRequest)
  std::string TicketId;
};
struct CancelMatchmakingTicketHttpResponse : AbstractHttpResponse<CancelMatchmakingTicketHttpRequest> {
  ENGINE_TYPE(CancelMatchmakingTicketHttpResponse)
  CancelMatchmakingTicketStatus Status = CancelMatchmakingTicketStatus::None;
};

struct GetQosServersRequest
    : AbstractHttpRequest<struct GetQosServersResponse, Routes::Matchmaking::kGetQosServersRelativeUrl> {};
struct GetQosServersResponse : AbstractHttpResponse<GetQosServersRequest> {
  ENGINE_TYPE(GetQosServersResponse)
  SessionServerPlatform QosPlatform = SessionServerPlatform::Unknown;
  // An empty optional means that no list was sent, unlike a list without beacons; in both cases
  // there is nothing to ping.
  std::optional<std::vector<QosBeacon>> PingBeacons;
};

}  // namespace meta
