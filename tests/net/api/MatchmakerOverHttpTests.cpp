/*
 * Plays one matchmaking run over HTTP, in which prepared answers lead the manager from the beacons
 * through a ticket to a match and its server address. The answers and the login must be in place
 * before FindMatch.
 */
#include "SenderFixture.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "tests/net/NearQosService.h"

namespace net {

TEST_F(SenderFixture, AMatchmakerFindsItsRaidOnAWebServer) {
  const std::string service = "/matchmaking-service/matchmaking/";
  Answer(service + "get-qos-servers", {{200, R"({"QosPlatform":1,"PingBeacons":[{"LocationName":"here"}]})"}});
  Answer(service + "create-matchmaking-ticket", {{200, R"({"TicketId":"ticket"})"}});
  Answer(service + "get-matchmaking-ticket", {{200, R"({"CurrentStatus":4,"MatchId":"match"})"}});
  Answer(service + "get-match", {{200, R"({"SessionId":"session","ServerDetails":{"IpV4Address":"1.2.3.4"}})"}});
  LogIn();

  NearQosService qosService;
  const ClientQosServiceFactory qosServices({&qosService});
  MatchmakerManager matchmaker(*matchmaking, qosServices);
  // Declared after the matchmaker and therefore destroyed before it, so the captured reference
  // doesn't outlive its target.
  const engine::Subscription ticks =
      frames.Host().Attach(engine::FrameStep::Tick, "matchmaker", [&] { matchmaker.Tick(); });
  matchmaker.TargetMap = "Yard";
  const MatchmakerManager::MatchInfo match = engine::Await(matchmaker.FindMatch());
  EXPECT_EQ(match.Status, meta::MatchmakingTicketStatus::Matched);
  EXPECT_EQ(match.SessionId, "session");
  EXPECT_EQ(match.ServerDetails.value().IpV4Address, "1.2.3.4");
  // Index 0 is the question for the beacons; the ticket request follows it and carries the map and
  // the latency.
  EXPECT_EQ(Posts().at(1).Body, R"({"MapName":"Yard","RegionToLatency":{"OFFLINE_REGION":1}})");
}

}  // namespace net
