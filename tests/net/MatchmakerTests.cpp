/*
 * Drives a MatchmakerManager through whole searches: beacons, latencies, ticket, polls and match
 * details. The Answer helpers reply to the request that is due and then Step, so that the
 * matchmaker can send the next one. Their order in a test therefore has to follow the order of the
 * search. Cancelling, refused searches and failures are mixed in to check which tickets are given
 * up and which answers are ignored.
 */
#include <gtest/gtest.h>

#include "NearQosService.h"
#include "ScriptedSender.h"
#include "core/config/ConfigVarManager.h"
#include "engine/testing/TestFrames.h"
#include "net/Register.h"
#include "net/matchmaking/MatchmakerManager.h"

namespace net {

namespace {

using meta::CancelMatchmakingTicketStatus;
using meta::ErrorInfo;
using meta::MatchmakingTicketStatus;
using Beacons = meta::GetQosServersRequest;
using Create = meta::CreateMatchmakingTicketHttpRequest;
using Poll = meta::GetMatchmakingTicketHttpRequest;
using GetMatch = meta::GetMatchHttpRequest;
using Cancel = meta::CancelMatchmakingTicketHttpRequest;

class MatchmakerTest : public testing::Test {
 protected:
  MatchmakerTest() {
    RegisterConfigVars(vars);
    matchmaker.TargetMap = "Yard";
  }

  void Step(double seconds = 0.1, int count = 2) {
    for (int i = 0; i < count; ++i) {
      frames.Step(seconds);
      matchmaker.Tick();
    }
  }
  // The default platform is the one NearQosService reports, so latencies can be measured. The
  // beacon itself may be empty, since that service doesn't look at it.
  void AnswerBeacons(meta::SessionServerPlatform platform = meta::SessionServerPlatform::Null) {
    Beacons::Response response;
    response.QosPlatform = platform;
    response.PingBeacons.emplace().emplace_back();
    sender.Answer<Beacons>(response);
    Step();
  }
  // Returns the request that was answered, so that a test can check the map and latencies it
  // carried.
  Create AnswerTicket() {
    Create::Response response;
    response.TicketId = "ticket";
    const Create request = sender.Answer<Create>(response);
    Step();
    return request;
  }
  void AnswerPoll(MatchmakingTicketStatus status) {
    Poll::Response response;
    response.CurrentStatus = status;
    response.MatchId = "match";
    EXPECT_EQ(sender.Answer<Poll>(response).TicketId, "ticket");
    Step();
  }
  void AnswerCancel(CancelMatchmakingTicketStatus status) {
    Cancel::Response response;
    response.Status = status;
    sender.Answer<Cancel>(response);
    Step();
  }

  engine::TestFrames frames;
  core::ConfigVarManager vars;
  ScriptedSender<meta::IMatchmakingServiceSender> sender;
  // Declared before the factory, which keeps its address.
  NearQosService qosService;
  ClientQosServiceFactory qosServices{{&qosService}};
  MatchmakerManager matchmaker{sender, qosServices};
};

}  // namespace

TEST_F(MatchmakerTest, FindsABattleServerWithOnePollASecond) {
  // Shorter than the second that is the least time between polls, so it must not take effect.
  vars.Get("matchmaker.ticketpolldelay")->SetValue("0.2");
  const auto search = matchmaker.FindMatch();
  AnswerBeacons();
  const Create create = AnswerTicket();
  EXPECT_EQ(create.MapName, "Yard");
  EXPECT_EQ(create.RegionToLatency, (engine::OrderedMap<std::string, int32_t>{{"OFFLINE_REGION", 1}}));
  AnswerPoll(MatchmakingTicketStatus::WaitingForPlayers);
  // AnswerPoll has already stepped 0.2 seconds. These 0.6 make 0.8 without a new poll, and the
  // next 0.3 reach 1.1, by which time it has been sent.
  Step(0.1, 6);
  EXPECT_EQ(sender.Count(), 0u);
  Step(0.1, 3);
  AnswerPoll(MatchmakingTicketStatus::Matched);
  EXPECT_FALSE(matchmaker.CanBeCancelled());
  // Once matched, a cancel is refused at once, without a request to the service.
  EXPECT_EQ(matchmaker.CancelMatch().Result(), CancelMatchmakingTicketStatus::Failed);
  GetMatch::Response match;
  match.SessionId = "session";
  match.ServerDetails = {"1.2.3.4", 7979};
  EXPECT_EQ(sender.Answer<GetMatch>(match).MatchId, "match");
  Step();
  EXPECT_EQ(search.Result().Status, MatchmakingTicketStatus::Matched);
  EXPECT_EQ(search.Result().ServerDetails->UpdPortNumber, 7979);
  EXPECT_EQ(matchmaker.SessionId(), "session");

  matchmaker.FindMatch();
  AnswerTicket();  // the latencies are still known from the first search
}

TEST_F(MatchmakerTest, SearchesWithoutUnmeasurableLatencies) {
  matchmaker.FindMatch();
  // No QoS service is registered for this platform, so the ticket is requested with no latencies
  // at all.
  AnswerBeacons(meta::SessionServerPlatform::GameLift);
  EXPECT_TRUE(AnswerTicket().RegionToLatency.IsEmpty());
}

TEST_F(MatchmakerTest, LateAnswersStartNothing) {
  const auto search = matchmaker.FindMatch();
  // There is no ticket yet, so the cancel succeeds at once and ends the search. The beacons that
  // arrive later must not lead to a ticket request.
  EXPECT_EQ(matchmaker.CancelMatch().Result(), CancelMatchmakingTicketStatus::Canceled);
  EXPECT_EQ(search.State(), engine::TaskState::Cancelled);
  AnswerBeacons();
  EXPECT_EQ(sender.Count(), 0u);

  matchmaker.FindMatch();
  AnswerBeacons();
  EXPECT_EQ(matchmaker.FindMatch().Result().Status, MatchmakingTicketStatus::Error)
      << "a second search is refused while the first runs";
  // The refused call has also ended the search that was running, so this one can start.
  matchmaker.FindMatch();
  AnswerTicket();  // the answer to the abandoned search
  // Both tickets carry the same id, so whether an id is set at all shows which answer was taken.
  // The older request is answered first.
  EXPECT_FALSE(matchmaker.GetMatchInfo().TicketId);
  AnswerTicket();
  EXPECT_TRUE(matchmaker.GetMatchInfo().TicketId);
  EXPECT_EQ(sender.Answer<Cancel>().TicketId, "ticket") << "the ticket of the abandoned search is cancelled";
}

TEST_F(MatchmakerTest, AfterAFailureTheNextSearchWorksAtOnce) {
  matchmaker.FindMatch();
  AnswerBeacons();
  AnswerTicket();
  AnswerPoll(MatchmakingTicketStatus::Error);  // the matchmaker cancels the failed ticket
  auto search = matchmaker.FindMatch();
  // A refused search would be finished at once, so this shows that the new one has started
  // although the failed ticket's cancel is still unanswered.
  EXPECT_FALSE(search.IsFinished());
  AnswerCancel(CancelMatchmakingTicketStatus::Canceled);
  sender.Answer<Cancel>();
  AnswerTicket();
  sender.Fail<Poll>(ErrorInfo::Code::NetworkError);  // after a network error the service still has the ticket
  Step();
  EXPECT_EQ(search.Result().Status, MatchmakingTicketStatus::NetworkError);

  search = matchmaker.FindMatch();
  // The network error left a ticket behind, which the new search gives up before it gets its own.
  // No Step is needed in between.
  EXPECT_EQ(sender.Answer<Cancel>().TicketId, "ticket");
  AnswerTicket();
  EXPECT_FALSE(search.IsFinished());
}

TEST_F(MatchmakerTest, ARefusedCancelLetsTheSearchGoOn) {
  const auto search = matchmaker.FindMatch();
  AnswerBeacons();
  // The ticket's id isn't known yet, so the cancel has to wait for the ticket before its request
  // can be answered.
  auto cancellation = matchmaker.CancelMatch();
  Step();
  EXPECT_TRUE(matchmaker.CancellationInProgress());
  AnswerTicket();
  AnswerCancel(CancelMatchmakingTicketStatus::Failed);
  EXPECT_EQ(cancellation.Result(), CancelMatchmakingTicketStatus::Failed);
  // The service refused, so the ticket is still valid and polling goes on.
  EXPECT_FALSE(search.IsFinished());

  AnswerPoll(MatchmakingTicketStatus::Error);
  EXPECT_EQ(search.Result().Status, MatchmakingTicketStatus::Error);
  AnswerCancel(CancelMatchmakingTicketStatus::Canceled);
  EXPECT_FALSE(matchmaker.CancellationInProgress());
}

TEST_F(MatchmakerTest, FailuresTellWhetherThePlayerKnows) {
  // A blank map name is refused at once, before any request is sent.
  matchmaker.TargetMap = " ";
  EXPECT_EQ(matchmaker.FindMatch().Result().Status, MatchmakingTicketStatus::Error);
  matchmaker.TargetMap = "Yard";
  struct Case {
    ErrorInfo::Code code;
    MatchmakingTicketStatus status;
  };
  for (const Case& c : {Case{ErrorInfo::Code::NetworkError, MatchmakingTicketStatus::NetworkError},
                        {ErrorInfo::Code::ErrorAlreadyProcessed, MatchmakingTicketStatus::ErrorAlreadyProcessed},
                        {ErrorInfo::Code::ServicesUnavailable, MatchmakingTicketStatus::Error}}) {
    auto search = matchmaker.FindMatch();
    if (c.code != ErrorInfo::Code::NetworkError) sender.Answer<Cancel>();  // the ticket that the previous case has left
    // Failing beacons don't end the search: it goes on to ask for a ticket without latencies. The
    // failure of that second request decides the status.
    sender.Fail<Beacons>(c.code);
    Step();
    sender.Fail<Create>(c.code);
    Step();
    EXPECT_EQ(search.Result().Status, c.status);

    // The same error is tried once more at the poll, when a ticket already exists, and has to give
    // the same status.
    search = matchmaker.FindMatch();
    sender.Fail<Beacons>(c.code);
    Step();
    AnswerTicket();
    sender.Fail<Poll>(c.code);
    Step();
    EXPECT_EQ(search.Result().Status, c.status);
  }
}

}  // namespace net
