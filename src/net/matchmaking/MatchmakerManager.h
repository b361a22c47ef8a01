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

// Finds the player a raid: measures how far the regions are, takes a ticket for the target map, and asks for its state
// until there is a battle server. Main thread only.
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
    // Without asking the service.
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

  // Both outlive it.
  MatchmakerManager(meta::IMatchmakingServiceSender& matchmakingServiceSender,
                    const IQosServiceFactory& clientQosServiceFactory);
  ~MatchmakerManager() override { EndTasks(); }
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  std::string TargetMap;

  // One search at a time: a second one ends the first, and fails itself. The result is the match, or tells by its
  // status why there is none. Cancelled when CancelMatch has ended the search. A ticket that an earlier search has left
  // behind is cancelled first: it would hold a place for nobody.
  engine::Task<MatchInfo> FindMatch();
  // Failed when it is too late; no value when the service can't be asked. What the service refuses to cancel goes on.
  // Cancelled when the search ends by itself meanwhile.
  engine::Task<CancelStatus> CancelMatch();
  bool CanBeCancelled() const { return StateUtils::CanBeCanceled(_stateMachine.CurrentState()); }
  bool CancellationInProgress() const { return _stateMachine.CurrentStateIs(State::CancelWaitForMatch); }

  // Of the last search.
  const MatchInfo& GetMatchInfo() const { return _matchInfo; }
  const std::string& SessionId() const { return _matchInfo.SessionId; }
  // For a server that is known without a search.
  void SetServerDetails(meta::SessionServerInformationDto information) {
    _matchInfo.ServerDetails = std::move(information);
  }

  void Tick() override { _stateMachine.Update(); }

 private:
  void Reset();
  // The steps of a search. Each drops its answer when another search, or none, is running by then.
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
  std::optional<std::string> _openTicket;             // that the service may still serve
  engine::OrderedMap<std::string, int32_t> _qosList;  // milliseconds by region, kept from search to search
  int64_t _attempt = 0;                               // counts the searches that have ended
  bool _requestInProcess = false;                     // about the ticket
  std::optional<engine::Stopwatch> _lastPoll;
  std::optional<engine::TaskSource<MatchInfo>> _search;
  std::optional<engine::TaskSource<CancelStatus>> _cancellation;
};

}  // namespace net
