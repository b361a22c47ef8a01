#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/utils/StateMachine.h"
#include "engine/base/Clock.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/MatchmakingApi.h"

namespace core {
class ConfigVarManager;
}
namespace meta {
class IMatchmakingServiceSender;
}

namespace net {

class IQosServiceFactory;

// Finds a raid for the player: measures the latency of the regions, requests a ticket for the target map, and polls the
// ticket until a battle server is found. Main thread only.
//
//   _matchmaker.TargetMap = mapName;
//   const MatchmakerManager::MatchInfo match = co_await _matchmaker.FindMatch();
//   if (match.Status == meta::MatchmakingTicketStatus::Matched) Connect(*match.ServerDetails, match.SessionId);
class MatchmakerManager final : public engine::TaskOwner, public engine::ITickable {
 public:
  enum class State : int32_t {
    None,
    CreateMatchTicket,
    WaitForMatch,
    RequestMatchInfo,
    ReEnterCreateMatchTicket,
    CancelWaitForMatch,
    GetQos
  };
  friend void Describe(engine::TypeBuilder<State>& t);

  struct StateUtils {
    static bool CanBeCanceled(State state);
    // Whether the search can be cancelled without a request to the service.
    static bool CanBeCanceledImmediately(State state);
  };

  struct MatchInfo {
    std::optional<std::string> TicketId;
    std::string MatchId;
    std::string SessionId;
    std::optional<meta::SessionServerInformationDto> ServerDetails;
    meta::MatchmakingTicketStatus Status = meta::MatchmakingTicketStatus::WaitingForPlayers;
  };
  using CancelStatus = std::optional<meta::CancelMatchmakingTicketStatus>;

  // Both arguments have to outlive the manager.
  MatchmakerManager(meta::IMatchmakingServiceSender& matchmakingServiceSender,
                    const IQosServiceFactory& clientQosServiceFactory);
  ~MatchmakerManager() override { EndTasks(); }
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  std::string TargetMap;

  // Searches a match. There is one search at a time: a second call ends the first search and fails. The result is the
  // match, or has a status with the reason for a failure. CancelMatch cancels the task. First cancels a ticket that an
  // earlier search has left, because that would reserve a place in a raid.
  engine::Task<MatchInfo> FindMatch();
  // Returns Failed when it is too late; no value when the service doesn't respond. If the service refuses, the search
  // continues. The task is cancelled when the search ends by itself meanwhile.
  engine::Task<CancelStatus> CancelMatch();
  bool CanBeCancelled() const { return StateUtils::CanBeCanceled(_stateMachine.CurrentState()); }
  bool CancellationInProgress() const { return _stateMachine.CurrentStateIs(State::CancelWaitForMatch); }

  // The result of the last search.
  const MatchInfo& GetMatchInfo() const { return _matchInfo; }
  const std::string& SessionId() const { return _matchInfo.SessionId; }
  // For connecting to a known server without a search.
  void SetServerDetails(meta::SessionServerInformationDto information) {
    _matchInfo.ServerDetails = std::move(information);
  }

  void Tick() override { _stateMachine.Update(); }

 private:
  void Reset();
  // The steps of a search. Each drops its response when its search has ended meanwhile.
  engine::Task<> MeasureLatencies();
  engine::Task<> CreateTicket();
  engine::Task<> PollTicket();
  engine::Task<> RequestMatch();
  engine::Task<> CancelTicket();
  engine::Task<> DropTicket(std::string ticketId);

  void WaitForMatch();
  void CancelWaitForMatch();

  void AnswerSearch(MatchInfo matchInfo);
  void FinishSearch();
  void FailSearch(const meta::ErrorInfo& error);
  void FailSearch(const meta::ErrorInfo& error, meta::MatchmakingTicketStatus status);

  meta::IMatchmakingServiceSender& _matchmakingServiceSender;
  const IQosServiceFactory& _clientQosServiceFactory;
  core::StateMachine<State> _stateMachine{"MatchmakerManager"};
  MatchInfo _matchInfo;
  std::optional<std::string> _openTicket;             // a ticket that the service may still process
  engine::OrderedMap<std::string, int32_t> _qosList;  // latency in milliseconds by region; kept for the next search
  int64_t _attempt = 0;                               // the number of finished searches
  bool _requestInProcess = false;                     // a request about the ticket is running
  std::optional<engine::Stopwatch> _lastPoll;
  std::optional<engine::TaskSource<MatchInfo>> _search;
  std::optional<engine::TaskSource<CancelStatus>> _cancellation;
};

}  // namespace net
