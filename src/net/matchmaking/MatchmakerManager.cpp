/*
 * Runs one search for a match at a time as a state machine: measure latencies if none are known,
 * create a ticket, poll it, then fetch the match and its server. FindMatch and CancelMatch return
 * tasks that the states answer through _search and _cancellation. The requests that drive the
 * states can outlast them, so each notes _attempt and gives up after waiting if Reset has raised
 * it. _requestInProcess stops the repeated handlers from sending while an answer is due.
 * _openTicket survives Reset, so that the next search can cancel a leftover ticket.
 */
#include "net/matchmaking/MatchmakerManager.h"

#include <algorithm>
#include <utility>

#include "core/config/ConfigVarManager.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "meta/api/ServiceSenders.h"
#include "net/matchmaking/IQosService.h"

namespace net {

using engine::Task;
using meta::CancelMatchmakingTicketStatus;
using meta::ErrorInfo;
using meta::MatchmakingTicketStatus;

namespace {

const engine::Logger kLog = engine::Logger::Get("MatchmakerManager");

// Null until RegisterConfigVars has run. CreateTicket and WaitForMatch use them unchecked, so the
// registration has to come before the first search.
core::ConfigVar* _ticketPollDelay;
core::ConfigVar* _allowJoinSameSession;

constexpr const char* kQueueName = "RaidMode";

// Only these two codes keep a status of their own; all others end up as Error.
MatchmakingTicketStatus StatusOf(ErrorInfo::Code errorCode) {
  switch (errorCode) {
    case ErrorInfo::Code::NetworkError:
      return MatchmakingTicketStatus::NetworkError;
    case ErrorInfo::Code::ErrorAlreadyProcessed:
      return MatchmakingTicketStatus::ErrorAlreadyProcessed;
    default:
      return MatchmakingTicketStatus::Error;
  }
}

}  // namespace

void Describe(engine::TypeBuilder<MatchmakerManager::State>& t) {
  using State = MatchmakerManager::State;
  t.Value("None", State::None)
      .Value("CreateMatchTicket", State::CreateMatchTicket)
      .Value("WaitForMatch", State::WaitForMatch)
      .Value("RequestMatchInfo", State::RequestMatchInfo)
      .Value("ReEnterCreateMatchTicket", State::ReEnterCreateMatchTicket)
      .Value("CancelWaitForMatch", State::CancelWaitForMatch)
      .Value("GetQos", State::GetQos);
}

// Once a match is found it is too late to cancel. A cancellation that already runs can't be
// started again either, which keeps CancelMatch from replacing a _cancellation that still waits
// for its answer.
bool MatchmakerManager::StateUtils::CanBeCanceled(State state) {
  return state != State::RequestMatchInfo && state != State::CancelWaitForMatch;
}

// In these states the current search hasn't asked for a ticket yet, so there is nothing to tell
// the service.
bool MatchmakerManager::StateUtils::CanBeCanceledImmediately(State state) {
  return state == State::None || state == State::GetQos;
}

void MatchmakerManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_ticketPollDelay, {"matchmaker.ticketpolldelay", "1.0", ""});
  vars.RegisterConfigVar(_allowJoinSameSession, {"matchmaker.allow_join_same_session", "false", ""});
}

MatchmakerManager::MatchmakerManager(meta::IMatchmakingServiceSender& matchmakingServiceSender,
                                     const IQosServiceFactory& clientQosServiceFactory)
    : _matchmakingServiceSender(matchmakingServiceSender), _clientQosServiceFactory(clientQosServiceFactory) {
  _stateMachine.Add(State::None, [this] { Reset(); });
  _stateMachine.Add(State::CreateMatchTicket, [this] { CreateTicket(); });
  // This handler and the one of CancelWaitForMatch go in as the third argument, not the second:
  // they return early while a request runs and count on being called again.
  _stateMachine.Add(State::WaitForMatch, {}, [this] { WaitForMatch(); });
  _stateMachine.Add(State::RequestMatchInfo, [this] { RequestMatch(); });
  _stateMachine.Add(State::ReEnterCreateMatchTicket, [this] { _stateMachine.SwitchTo(State::CreateMatchTicket); });
  _stateMachine.Add(State::CancelWaitForMatch, {}, [this] { CancelWaitForMatch(); });
  _stateMachine.Add(State::GetQos, [this] { MeasureLatencies(); });
  _stateMachine.SwitchTo(State::None);
}

// --- Start and end of a search

void MatchmakerManager::Reset() {
  // Makes every state request that is still waiting stale: it sees the changed number when it
  // resumes and leaves the new state alone. _matchInfo, _qosList and _openTicket are kept.
  ++_attempt;
  _requestInProcess = false;
  _lastPoll.reset();
  _search.reset();
  _cancellation.reset();
}

Task<MatchmakerManager::MatchInfo> MatchmakerManager::FindMatch() {
  // Has to be read before _search is set below, or each call would look like a second one.
  const bool isSearching = _search.has_value();
  // The ticket of a failed search may still be waiting for its cancellation: gives that up.
  if (!isSearching && !_stateMachine.CurrentStateIs(State::None)) _stateMachine.SwitchTo(State::None);
  _search.emplace();
  // Taken before anything can fail, because FailSearch empties _search, and the caller still needs
  // the task to get the failure.
  Task<MatchInfo> match = _search->GetTask();
  if (engine::TrimBlanks(TargetMap).empty()) {
    FailSearch({"Empty map name"});
  } else if (isSearching) {
    FailSearch({"Unknown error at FindMatch"});
  } else {
    // A ticket that an earlier search left open is cancelled on the side; the new search doesn't
    // wait for it.
    if (auto ticketId = std::exchange(_openTicket, std::nullopt)) DropTicket(*std::move(ticketId));
    // Latencies from an earlier search are used again. If none could be measured then, the list is
    // still empty and this search tries once more.
    _stateMachine.SwitchTo(_qosList.IsEmpty() ? State::GetQos : State::CreateMatchTicket);
  }
  return match;
}

// Doesn't look at _attempt, because it changes no state of the search. The id is a value, so it
// lives as long as the coroutine. A failure is only logged.
Task<> MatchmakerManager::DropTicket(std::string ticketId) {
  meta::CancelMatchmakingTicketHttpRequest request;
  request.TicketId = std::move(ticketId);
  const meta::CancelMatchmakingTicketHttpResponse response = co_await _matchmakingServiceSender.Send(request);
  if (response.ErrorInfo) kLog.Warn("An old ticket can't be cancelled ({ErrorInfo})", response.ErrorInfo->ToString());
}

void MatchmakerManager::AnswerSearch(MatchInfo matchInfo) {
  // Takes the source out first, so that a search is answered once and further calls do nothing.
  if (auto search = std::exchange(_search, std::nullopt)) search->TrySet(std::move(matchInfo));
}

void MatchmakerManager::FinishSearch() {
  // The ticket is matched or cancelled by now, so the next search has nothing to drop.
  _openTicket.reset();
  // Has to come before the switch to None, where Reset throws the unanswered source away.
  AnswerSearch(_matchInfo);
  _stateMachine.SwitchTo(State::None);
}

void MatchmakerManager::FailSearch(const ErrorInfo& error) {
  FailSearch(error, StatusOf(error.ErrorCode));
}

// Answers with nothing but the status, without a ticket or match id. Leaves _openTicket set, so
// that the next FindMatch cancels a ticket that may still be waiting at the service.
void MatchmakerManager::FailSearch(const ErrorInfo& error, MatchmakingTicketStatus status) {
  kLog.Error("Got error (CurrentState={CurrentState};Message={Message};ErrorCode={ErrorCode})",
             _stateMachine.CurrentState(), error.Message, error.ErrorCode);
  MatchInfo matchInfo;
  matchInfo.Status = status;
  AnswerSearch(std::move(matchInfo));
  _stateMachine.SwitchTo(State::None);
}

// --- Latencies

Task<> MatchmakerManager::MeasureLatencies() {
  const int64_t attempt = _attempt;
  const meta::GetQosServersResponse servers = co_await _matchmakingServiceSender.Send(meta::GetQosServersRequest());
  // The search was cancelled or replaced during the request. Going on would push the new state
  // forward with old data.
  if (attempt != _attempt) co_return;
  if (!servers.PingBeacons || servers.PingBeacons->empty()) {
    kLog.Error("Can't get QoS servers, skipping QoS");
    // Latencies are optional: without them the ticket is created with an empty list.
    _stateMachine.SwitchTo(State::CreateMatchTicket);
    co_return;
  }

  IQosService::GetQosResult result;
  std::string failure;
  // Create throws when no service fits the platform. That must not end the search, so the text is
  // kept for the log below.
  try {
    const Task<IQosService::GetQosResult> measurement =
        _clientQosServiceFactory.Create(servers.QosPlatform).GetQos(servers.PingBeacons);
    result = co_await measurement;
  } catch (const std::exception& exception) {
    failure = exception.what();
  }
  if (attempt != _attempt) co_return;
  if (result.RegionResults.empty())
    kLog.Error(
        "Can't get QoS information, QoS will be ignored "
        "(ErrorMessage={ErrorMessage};ErrorCode={ErrorCode};Exception={Exception})",
        result.ErrorMessage, result.ErrorCode, failure);
  for (const auto& region : result.RegionResults)
    if (region.ErrorCode == QosError::Success) _qosList.Set(region.Region, region.LatencyMs);
  _stateMachine.SwitchTo(State::CreateMatchTicket);
}

// --- The ticket

Task<> MatchmakerManager::CreateTicket() {
  const int64_t attempt = _attempt;
  // Removes the ticket id of the previous search, which polling and cancelling would otherwise
  // use.
  _matchInfo = {};
  // If CancelMatch is called during this request, CancelWaitForMatch holds back until the answer
  // has brought the ticket id to cancel.
  _requestInProcess = true;
  meta::CreateMatchmakingTicketHttpRequest request;
  request.MapName = TargetMap;
  request.RegionToLatency = _qosList;
  request.AllowJoinSameSession = _allowJoinSameSession->BoolValue();
  const meta::CreateMatchmakingTicketHttpResponse response = co_await _matchmakingServiceSender.Send(request);
  if (attempt != _attempt) {
    // The service created a ticket for a search that is over. Nobody else knows its id, so it is
    // cancelled here.
    if (response.TicketId) DropTicket(*response.TicketId);
    co_return;
  }
  _requestInProcess = false;
  if (!response.TicketId) {
    const ErrorInfo error = response.ErrorInfo.value_or(ErrorInfo());
    if (StatusOf(error.ErrorCode) == MatchmakingTicketStatus::Error) {
      FailSearch({"Nothing to cancel"});
    } else {
      FailSearch(error);
    }
    co_return;
  }
  // One copy is for polling and for the answer to the caller; _openTicket remembers that the
  // service still has the ticket.
  _matchInfo.TicketId = _openTicket = response.TicketId;
  kLog.Trace("Ticket created (TicketId={TicketId})", *response.TicketId);
  // After a CancelMatch during the request, the state is CancelWaitForMatch and has to stay so,
  // for the new ticket to be cancelled.
  if (_stateMachine.CurrentStateIs(State::CreateMatchTicket)) _stateMachine.SwitchTo(State::WaitForMatch);
}

void MatchmakerManager::WaitForMatch() {
  // In seconds, and at least 1 whatever the variable says: 0.2 gives 1, and 3 gives 3.
  const double delay = std::max(_ticketPollDelay->FloatValue(), 1.0f);
  // The first poll goes out at once, because Reset has cleared _lastPoll. Later ones wait for both
  // the previous answer and the delay.
  if (_requestInProcess || (_lastPoll && _lastPoll->Seconds() < delay)) return;
  PollTicket();
}

Task<> MatchmakerManager::PollTicket() {
  const int64_t attempt = _attempt;
  kLog.Trace("Get Ticket Info");
  _requestInProcess = true;
  // Counts from the sending, so a slow answer shortens the pause after it.
  _lastPoll.emplace();
  meta::GetMatchmakingTicketHttpRequest request;
  request.QueueName = kQueueName;
  request.TicketId = *_matchInfo.TicketId;
  const meta::GetMatchmakingTicketHttpResponse response = co_await _matchmakingServiceSender.Send(request);
  if (attempt != _attempt) co_return;
  _requestInProcess = false;
  if (response.ErrorInfo) {
    FailSearch(*response.ErrorInfo);
    co_return;
  }
  kLog.Trace("Matchmaking ticket: {TicketId} state {Status}", *_matchInfo.TicketId, response.CurrentStatus);
  _matchInfo.Status = response.CurrentStatus;
  switch (response.CurrentStatus) {
    case MatchmakingTicketStatus::Canceled:
      FinishSearch();
      break;
    case MatchmakingTicketStatus::Matched:
      _matchInfo.MatchId = response.MatchId;
      _stateMachine.SwitchTo(State::RequestMatchInfo);
      break;
    case MatchmakingTicketStatus::Error:
      // The caller gets the failure right away, while the ticket is still cancelled in the
      // background. A new FindMatch may interrupt that and then drops the ticket itself.
      _stateMachine.SwitchTo(State::CancelWaitForMatch);
      AnswerSearch(_matchInfo);
      break;
    // Other statuses leave the state alone, so what follows is the next poll or, if CancelMatch
    // was called meanwhile, the cancellation.
    default:
      break;
  }
}

Task<> MatchmakerManager::RequestMatch() {
  const int64_t attempt = _attempt;
  kLog.Debug("Getting match info (MatchId={MatchId})", _matchInfo.MatchId);
  meta::GetMatchHttpRequest request;
  request.QueueName = kQueueName;
  request.MatchId = _matchInfo.MatchId;
  const meta::GetMatchHttpResponse response = co_await _matchmakingServiceSender.Send(request);
  // _matchInfo may already belong to another search here, so nothing may be written to it before
  // this check.
  if (attempt != _attempt) co_return;
  if (response.ErrorInfo) {
    FailSearch(*response.ErrorInfo);
    co_return;
  }
  // Only logged: the search still finishes, and the caller gets the details as they came.
  if (response.ServerDetails.IpV4Address.empty()) kLog.Error("The match has no ServerDetails.IpV4Address");
  _matchInfo.ServerDetails = response.ServerDetails;
  _matchInfo.SessionId = response.SessionId;
  kLog.Debug("Got match info (MatchId={MatchId};SessionId={SessionId};ServerDetails={ServerDetails}",
             _matchInfo.MatchId, _matchInfo.SessionId, response.ServerDetails.ToString());
  FinishSearch();
}

// --- Cancelling

Task<MatchmakerManager::CancelStatus> MatchmakerManager::CancelMatch() {
  engine::TaskSource<CancelStatus> cancellation;
  const State state = _stateMachine.CurrentState();
  if (StateUtils::CanBeCanceledImmediately(state)) {
    if (state != State::None) _stateMachine.SwitchTo(State::None);
    cancellation.Set(CancelMatchmakingTicketStatus::Canceled);
  } else if (StateUtils::CanBeCanceled(state)) {
    // Set before the switch, so that the state finds the source to answer. The local copy still
    // provides the task below.
    _cancellation = cancellation;
    _stateMachine.SwitchTo(State::CancelWaitForMatch);
  } else {
    cancellation.Set(CancelMatchmakingTicketStatus::Failed);
  }
  return cancellation.GetTask();
}

void MatchmakerManager::CancelWaitForMatch() {
  // Waits for a running create or poll request, whose answer may bring the ticket id or change the
  // state.
  if (_requestInProcess) return;
  if (_matchInfo.TicketId) {
    CancelTicket();
    return;
  }
  // Taken out before the switch, because Reset clears _cancellation and the caller would get no
  // answer.
  auto cancellation = std::exchange(_cancellation, std::nullopt);
  _stateMachine.SwitchTo(State::None);
  if (cancellation) cancellation->TrySet(CancelMatchmakingTicketStatus::Canceled);
}

Task<> MatchmakerManager::CancelTicket() {
  const int64_t attempt = _attempt;
  // Keeps the repeated handler from sending the cancellation again before the answer arrives.
  _requestInProcess = true;
  meta::CancelMatchmakingTicketHttpRequest request;
  request.TicketId = *_matchInfo.TicketId;
  const meta::CancelMatchmakingTicketHttpResponse response = co_await _matchmakingServiceSender.Send(request);
  if (attempt != _attempt) co_return;
  auto cancellation = std::exchange(_cancellation, std::nullopt);
  _requestInProcess = false;
  CancelStatus status;
  if (response.ErrorInfo) {
    FailSearch(*response.ErrorInfo);
  } else {
    status = response.Status;
    if (status == CancelMatchmakingTicketStatus::Canceled) _openTicket.reset();
    // If the service didn't cancel the ticket, polling goes on to learn what became of it, for
    // example a match made in the meantime.
    _stateMachine.SwitchTo(status == CancelMatchmakingTicketStatus::Canceled ? State::None : State::WaitForMatch);
  }
  // Comes after the switch, so that whoever waits for the cancellation finds the new state.
  if (cancellation) cancellation->TrySet(status);
}

}  // namespace net
