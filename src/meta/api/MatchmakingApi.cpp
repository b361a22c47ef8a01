/*
 * Registers the fields and enum names of the matchmaking contracts. Answers feed later requests: a
 * TicketId goes into the request for the status, and the QueueName and MatchId from that answer go
 * into the request for the match. Each string is a name in the JSON, so it has to agree with what
 * the server reads and writes. Classes have a member Describe, while the enums need free
 * functions.
 */
#include "meta/api/MatchmakingApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// A plain record without ErrorInfo, as it travels inside GetQosServersResponse.
void QosBeacon::Describe(engine::TypeBuilder<QosBeacon>& t) {
  t.Field("LocationName", &QosBeacon::LocationName);
  t.Field("Domain", &QosBeacon::Domain);
  t.Field("Port", &QosBeacon::Port);
}

// The latencies are sent with the new ticket, so they have to be measured before it is created.
void CreateMatchmakingTicketHttpRequest::Describe(engine::TypeBuilder<CreateMatchmakingTicketHttpRequest>& t) {
  t.Field("MapName", &CreateMatchmakingTicketHttpRequest::MapName);
  t.Field("RegionToLatency", &CreateMatchmakingTicketHttpRequest::RegionToLatency);
  t.Field("AllowJoinSameSession", &CreateMatchmakingTicketHttpRequest::AllowJoinSameSession);
}

void CreateMatchmakingTicketHttpResponse::Describe(engine::TypeBuilder<CreateMatchmakingTicketHttpResponse>& t) {
  t.Base<BaseHttpResponse>();
  // Without an id there is no ticket to ask about or to cancel.
  t.Field("TicketId", &CreateMatchmakingTicketHttpResponse::TicketId);
}

void GetMatchmakingTicketHttpRequest::Describe(engine::TypeBuilder<GetMatchmakingTicketHttpRequest>& t) {
  // The ticket's id isn't sent alone here: the queue goes with it, unlike in a cancellation.
  t.Field("QueueName", &GetMatchmakingTicketHttpRequest::QueueName);
  t.Field("TicketId", &GetMatchmakingTicketHttpRequest::TicketId);
}

void GetMatchmakingTicketHttpResponse::Describe(engine::TypeBuilder<GetMatchmakingTicketHttpResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("TicketId", &GetMatchmakingTicketHttpResponse::TicketId);
  t.Field("MatchId", &GetMatchmakingTicketHttpResponse::MatchId);
  t.Field("QueueName", &GetMatchmakingTicketHttpResponse::QueueName);
  // An answer without this field reads as WaitingForPlayers, the member's default, and so looks
  // like a ticket that is still waiting.
  t.Field("CurrentStatus", &GetMatchmakingTicketHttpResponse::CurrentStatus);
}

void GetMatchHttpRequest::Describe(engine::TypeBuilder<GetMatchHttpRequest>& t) {
  t.Field("QueueName", &GetMatchHttpRequest::QueueName);
  t.Field("MatchId", &GetMatchHttpRequest::MatchId);
}

void GetMatchHttpResponse::Describe(engine::TypeBuilder<GetMatchHttpResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("MatchId", &GetMatchHttpResponse::MatchId);
  t.Field("ServerDetails", &GetMatchHttpResponse::ServerDetails);
  t.Field("SessionId", &GetMatchHttpResponse::SessionId);
}

void CancelMatchmakingTicketHttpRequest::Describe(engine::TypeBuilder<CancelMatchmakingTicketHttpRequest>& t) {
  t.Field("TicketId", &CancelMatchmakingTicketHttpRequest::TicketId);
}

void CancelMatchmakingTicketHttpResponse::Describe(engine::TypeBuilder<CancelMatchmakingTicketHttpResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Status", &CancelMatchmakingTicketHttpResponse::Status);
}

void GetQosServersResponse::Describe(engine::TypeBuilder<GetQosServersResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("QosPlatform", &GetQosServersResponse::QosPlatform);
  // Optional, so a missing list and an empty one can be told apart.
  t.Field("PingBeacons", &GetQosServersResponse::PingBeacons);
}

// The two statuses that the client sets itself are listed as well, so that each value of the enum
// has a name.
void Describe(engine::TypeBuilder<MatchmakingTicketStatus>& t) {
  t.Value("WaitingForPlayers", MatchmakingTicketStatus::WaitingForPlayers);
  t.Value("WaitingForMatch", MatchmakingTicketStatus::WaitingForMatch);
  t.Value("WaitingForServer", MatchmakingTicketStatus::WaitingForServer);
  t.Value("Canceled", MatchmakingTicketStatus::Canceled);
  t.Value("Matched", MatchmakingTicketStatus::Matched);
  t.Value("Error", MatchmakingTicketStatus::Error);
  t.Value("NetworkError", MatchmakingTicketStatus::NetworkError);
  t.Value("ErrorAlreadyProcessed", MatchmakingTicketStatus::ErrorAlreadyProcessed);
}

void Describe(engine::TypeBuilder<CancelMatchmakingTicketStatus>& t) {
  t.Value("None", CancelMatchmakingTicketStatus::None);
  t.Value("Canceled", CancelMatchmakingTicketStatus::Canceled);
  t.Value("Failed", CancelMatchmakingTicketStatus::Failed);
}

}  // namespace meta
