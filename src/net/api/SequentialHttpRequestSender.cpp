/*
 * Sends requests to the services one at a time, in the order of a queue. Enqueue appends a call;
 * Tick starts the first one, and once it has finished, removes it and runs its callback.
 * SendInternal makes one attempt for each time limit and renews the token at most once. When it
 * gives up, it probes another url to tell a service failure from a lost connection, which decides
 * the error code and whether the login is reset. Without a login, requests to services other than
 * auth are refused or dropped. RegisterConfigVars has to run before a sender is constructed.
 */
#include "net/api/SequentialHttpRequestSender.h"

#include <algorithm>
#include <utility>

#include "core/config/ConfigVarManager.h"
#include "core/events/EventBus.h"
#include "core/events/NetworkProblems.h"
#include "core/serial/JwtPayload.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/serial/JsonTree.h"
#include "engine/tasks/Workers.h"
#include "engine/types/FieldInfo.h"
#include "meta/api/RequestFailedEventArgs.h"

namespace net {

using core::CommonNetworkProblemEventArgs;
using engine::HttpResponse;
using engine::Task;
using engine::ValueKind;
using meta::BaseHttpResponse;
using meta::ErrorInfo;
using meta::HttpCall;
using meta::UrlType;

namespace {

const engine::Logger kLog = engine::Logger::Get("SequentialHttpRequestSender");

constexpr std::string_view kUnknownError = "Fail to execute send internal, unknown error";

// Null until RegisterConfigVars has run; the code below reads through these pointers without a
// check.
core::ConfigVar* _authServiceApiBaseUrl;
core::ConfigVar* _everywhereAvailableUrl;
core::ConfigVar* _everywhereAvailableUrlTimeout;

std::string TypeOf(const HttpCall& call) {
  // typeid gets the request itself and not the pointer to it, so the log shows the request's type.
  const auto& request = *call.Request;
  return engine::ReadableName(typeid(request).name());
}

std::shared_ptr<BaseHttpResponse> CreateReloginResponse(const HttpCall& call) {
  // The same code that ProcessCommunicationStatus returns after it has published the problem.
  return call.CreateErrorResponse("Return error response, wait for relogin", ErrorInfo::Code::ErrorAlreadyProcessed);
}

// Warns about objects that an answer lacks. Zeros, empty values and optional objects may be missing.
void WarnOfMissingObjects(std::string_view url, const engine::TypeInfo& type, const engine::JsonNode& answer) {
  for (const engine::FieldInfo& field : type.Fields()) {
    const bool isOptional = field.kind->form == ValueKind::Form::Optional;
    // An optional is judged by what it holds, so an optional object passes the next check just as
    // a plain one does, while lists, texts and numbers are skipped.
    const ValueKind& kind = isOptional ? *field.kind->element : *field.kind;
    if (kind.form != ValueKind::Form::Record) continue;
    const std::optional<engine::JsonNode> member = answer.Find(field.name);
    if (isOptional && member) WarnOfMissingObjects(url, kind.type(), *member);
    if (!isOptional && !member) kLog.Warn("The answer has no {Member} (url={url})", field.name, url);
  }
}

// Reads the response, or returns null when the body is empty.
std::shared_ptr<BaseHttpResponse> ReadResponse(std::string_view url, const std::string& body,
                                               std::unique_ptr<BaseHttpResponse> (*create)(),
                                               const engine::JsonOptions& options) {
  const std::string_view text = engine::TrimBlanks(body);
  // SendInternal takes the null for a failed attempt, even though the status was a success.
  if (text.empty() || text == "null") return nullptr;
  std::shared_ptr<BaseHttpResponse> response = create();
  engine::MergeJson(text, *response, options);
  // The text is parsed a second time, because the filled object no longer shows which members were
  // missing. An answer that carries an error is spared the check.
  if (!response->ErrorInfo) WarnOfMissingObjects(url, response->GetType(), engine::JsonTree(text).Root());
  return response;
}

// Replaces braces, which the log would take for placeholders.
std::string WithoutBraces(std::string text) {
  std::ranges::replace(text, '{', '(');
  std::ranges::replace(text, '}', ')');
  return text;
}

}  // namespace

void SequentialHttpRequestSender::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_authServiceApiBaseUrl,
                         {"network.auth_service_api_base_url", "http://localhost:5000", "Auth service API base url."});
  vars.RegisterConfigVar(_everywhereAvailableUrl, {"network.sender.everywhere_available_url", "https://example.com",
                                                   "Url reaches everywhere to check internet availability"});
  vars.RegisterConfigVar(_everywhereAvailableUrlTimeout, {"network.sender.request_max_timeout.everywhere_available_url",
                                                          "5", "Max timeout for request to EverywhereAvailableUrl"});
  // RequestTimeouts reads its variables in its constructor, so they have to exist before the first
  // sender does.
  RequestTimeouts::RegisterConfigVars(vars);
}

const std::string& SequentialHttpRequestSender::AuthServiceApiBaseUrl() {
  return _authServiceApiBaseUrl->Value();
}

const std::string& SequentialHttpRequestSender::EverywhereAvailableUrl() {
  return _everywhereAvailableUrl->Value();
}

SequentialHttpRequestSender::SequentialHttpRequestSender(IHttpApi& httpApi, const core::TypeResolver& typeResolver,
                                                         std::string authServiceBaseUrl, bool isSessionServer,
                                                         core::IEventPublisher& eventPublisher)
    : _httpApi(httpApi),
      _jsonSerializer(typeResolver),
      _isSessionServer(isSessionServer),
      _eventPublisher(eventPublisher),
      _baseUrls{std::move(authServiceBaseUrl)} {}

// --- The queue

void SequentialHttpRequestSender::Enqueue(HttpCall call) {
  if (call.UrlType != UrlType::Auth && !IsLoggedIn()) {
    kLog.Warn("Return error response, wait for relogin (UrlType={UrlType};RequestType={RequestType})", call.UrlType,
              TypeOf(call));
    // The callback runs before Enqueue returns, so the caller must be ready for it at this point.
    call.Callback(*CreateReloginResponse(call));
    return;
  }
  // The call is shared, because the coroutine that sends it holds it as well. The empty task marks
  // the request as not started.
  _requestTaskQueue.push_back({std::make_shared<HttpCall>(std::move(call)), {}});
}

// Only the first request is ever started, so there is at most one in flight. The others wait until
// it has finished and a Tick has removed it.
void SequentialHttpRequestSender::Tick() {
  if (_requestTaskQueue.empty()) return;
  QueuedRequest& head = _requestTaskQueue.front();
  // The player may have logged out since the request was queued.
  if (!head.Sending && head.Call->UrlType != UrlType::Auth && !IsLoggedIn())
    return DropRequestsUntilRelogin(head.Call->UrlType);
  if (!head.Sending) head.Sending = SendInternal(head.Call);
  if (!head.Sending.IsFinished()) return;
  // Taken out of the queue before the callback runs, so that a callback that enqueues something
  // doesn't find the finished request still in front.
  const QueuedRequest done = std::move(head);
  _requestTaskQueue.pop_front();
  RunCallback(done);
  // The request or its callback may have ended the login. The rest of the queue is then cleared in
  // this same Tick.
  if (done.Call->UrlType != UrlType::Auth && !IsLoggedIn()) DropRequestsUntilRelogin(done.Call->UrlType);
}

void SequentialHttpRequestSender::RunCallback(const QueuedRequest& request) {
  if (request.Sending.State() == engine::TaskState::Cancelled) return;  // the process ends
  ResponsePtr response;
  try {
    // Rethrows what ended the coroutine, for example the OutOfRange of RequestTimeouts::For. The
    // callback isn't called then.
    response = request.Sending.Result();
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Error while processing task");
    return;
  }
  try {
    // An exception from the callback stops here, so Tick can still check the login afterwards.
    request.Call->Callback(*response);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Error while processing callback");
  }
}

void SequentialHttpRequestSender::DropRequestsUntilRelogin(UrlType urlType) {
  kLog.Warn(
      "Non Auth request completed with empty token, clear queue and wait relogin "
      "(UrlType={UrlType};QueueSize={QueueSize})",
      urlType, _requestTaskQueue.size());
  // The queue is emptied first, so callbacks can enqueue while the loop goes over the old entries.
  // From a queue of Meta, Auth, Market only Auth stays. Requests that nobody awaits go without a
  // callback. Tick calls this only when nothing is in flight, so no running request is lost.
  for (QueuedRequest& request : std::exchange(_requestTaskQueue, {})) {
    if (request.Call->UrlType == UrlType::Auth) {
      _requestTaskQueue.push_back(std::move(request));  // the request may be the new login
    } else if (request.Call->IsAwaited) {
      request.Call->Callback(*CreateReloginResponse(*request.Call));
    }
  }
}

// --- Sending one request

Task<SequentialHttpRequestSender::ResponsePtr> SequentialHttpRequestSender::SendInternal(CallPtr call) {
  std::string json;
  // Carries the message out of the catch block, because co_await isn't allowed inside a handler.
  std::optional<std::string> failure;
  try {
    json = _jsonSerializer.SerializeObject(*call->Request);
  } catch (const std::exception& exception) {
    PublishRequestFailed(*call);
    kLog.Warn(exception, "Got exception");
    failure = exception.what();
  }
  if (failure) co_return co_await ProcessAsException(call, *failure);

  // Created once, so all attempts of a request carry the same id.
  const std::string requestId = core::JwtPayloadUtils::CreateRequestId();
  const RequestTimeouts::List& timeouts = _timeouts.For(call->UrlType, *call->Request);
  std::string error(kUnknownError);
  std::optional<HttpResponse> http;
  // Allows one renewal for each request; a second 401 counts as an ordinary failed attempt.
  bool mayRenewToken = true;
  for (size_t i = 0; i < timeouts.size(); ++i) {
    const std::string url = GetAbsoluteUrl(call->UrlType, call->Request->GetRelativeUrl());
    try {
      // Built anew for each attempt, because RenewToken may have replaced the token since the last
      // one.
      const auto headers = core::JwtPayloadUtils::CreateHeaders(_lastToken, requestId);
      Answer answer = co_await Post(url, json, headers, timeouts[i], call->CreateResponse);
      // Set only for a success status with a body. A response in which the service reports an
      // error of its own is returned here too, without another attempt.
      if (answer.Response) co_return answer.Response;
      // Kept for the log in ProcessAsError. If a later attempt throws, this still holds the last
      // answer that did arrive.
      http = std::move(answer.Http);
    } catch (const std::exception& exception) {
      error = engine::Format("Fail to post json string, got exception (RetryNumber={0};url={1})", i, url);
      kLog.Warn(exception, error);
      // A timeout or a failed connection uses up this time limit, and the next attempt follows
      // without a pause.
      continue;
    }
    if (http->status == 401 && std::exchange(mayRenewToken, false)) {
      // Noted before the renewal, which may end the login. Only a login lost during the renewal
      // leads to the early return; other renewal errors go through ProcessAsError.
      const bool wasLoggedIn = IsLoggedIn();
      const std::optional<std::string> renewalError = co_await RenewToken();
      if (renewalError && wasLoggedIn && !IsLoggedIn())  // the player has already been told the reason
        co_return call->CreateErrorResponse(*renewalError, ErrorInfo::Code::ErrorAlreadyProcessed);
      error = renewalError.value_or(std::string(kUnknownError));
      if (renewalError) break;
      // With "13;13;13", a 401 on the first attempt leaves two more. A 401 on the third also
      // brings two more, which makes five in all.
      i = 0;  // goes on with the second time limit
      continue;
    }
    error =
        engine::Format("Fail to post json string (RetryNumber={0};url={1};StatusCode={2})", i, url, http->StatusName());
  }
  co_return co_await ProcessAsError(call, error, http);
}

// Makes a single attempt and fails with HttpError when the time is up. The worker's lambda holds
// copies of what it needs and not the sender, because Post returns before the answer is there.
Task<SequentialHttpRequestSender::Answer> SequentialHttpRequestSender::Post(std::string url, std::string json,
                                                                            engine::HttpHeaders headers,
                                                                            engine::Duration timeout,
                                                                            CreateResponse createResponse) const {
  engine::CancelSource timer;
  timer.CancelAfter(timeout.Milliseconds());
  // Started here and not in the lambda, because IHttpApi may only be used on the main thread.
  const Task<HttpResponse> posting = _httpApi.PostJsonString(std::move(json), url, std::move(headers), timer.Token());
  // Reads the answer on a worker thread: on the main thread, large answers would delay the frame, and each wait would
  // take at least one frame.
  return engine::RunOnWorker(
      [posting, url, timer, timeout, createResponse, options = _jsonSerializer.Options()]() -> Task<Answer> {
        Answer answer;
        try {
          answer.Http = co_await posting;
        } catch (const engine::TaskCancelled&) {
          // The cancellation has two possible sources. If the timer fired, it becomes an
          // HttpError, which SendInternal handles like other failed attempts.
          if (!timer.Token().IsCancelled()) throw;  // the process ends
          throw engine::HttpError(engine::Format("{0}: no answer within {1} s", url, timeout.Seconds()));
        }
        // Without createResponse the caller only wants the status, as CheckCommunicationStatus
        // does. The body of an error status isn't parsed either.
        if (createResponse && answer.Http.IsSuccess())
          answer.Response = ReadResponse(url, answer.Http.body, createResponse, options);
        co_return answer;
      });
}

std::string SequentialHttpRequestSender::GetAbsoluteUrl(UrlType urlType, std::string_view relativeUrl) const {
  // The number of the url type is the index; at() throws if there is no such entry.
  std::string_view baseUrl = _baseUrls.at(static_cast<size_t>(urlType));
  if (engine::TrimBlanks(baseUrl).empty())
    kLog.Error("No base url (requestRelativeUrl={requestRelativeUrl})", relativeUrl);
  while (baseUrl.ends_with('/')) baseUrl.remove_suffix(1);
  // "host//" and "a/b" give "host/a/b". Slashes are removed only from the base, so the relative
  // url has to come without a leading one.
  return std::string(baseUrl).append("/").append(relativeUrl);
}

// --- Errors

Task<SequentialHttpRequestSender::ResponsePtr> SequentialHttpRequestSender::ProcessAsError(
    CallPtr call, std::string error, std::optional<HttpResponse> http) {
  // The probe comes on top of the attempts. With the defaults, a market request that gets no
  // answer takes up to 3 x 10 s, and then up to 5 s here, before its callback runs.
  const CommunicationStatus status = co_await CheckCommunicationStatus(call->UrlType);
  // May reset the login, so RequestFailedEventArgs is published after that.
  const ErrorInfo::Code code = ProcessCommunicationStatus(status);
  PublishRequestFailed(*call);
  kLog.Warn(error);
  // Answers of the auth service may have tokens in them.
  if (http && call->UrlType != UrlType::Auth)
    kLog.Warn("Failed response string={responseString}", WithoutBraces(http->body));
  kLog.Error(
      "Failed to process request (RequestType={RequestType};HttpStatusCode={httpResponseMessage.StatusCode};"
      "RequestUri={RequestUri}) ~#0",
      TypeOf(*call), http ? http->StatusName() : "null",
      http ? http->requestUrl : GetAbsoluteUrl(call->UrlType, call->Request->GetRelativeUrl()));
  co_return call->CreateErrorResponse(error, code);
}

// For a request that couldn't be serialized and so was never sent. SendInternal has already
// published RequestFailedEventArgs, which is why this doesn't.
Task<SequentialHttpRequestSender::ResponsePtr> SequentialHttpRequestSender::ProcessAsException(CallPtr call,
                                                                                               std::string message) {
  const CommunicationStatus status = co_await CheckCommunicationStatus(call->UrlType);
  kLog.Error("Can't process request, got exception (RequestType={RequestType};ErrorMessage={ErrorMessage}) ~#0",
             TypeOf(*call), message);
  co_return call->CreateErrorResponse(message, ProcessCommunicationStatus(status));
}

Task<SequentialHttpRequestSender::CommunicationStatus> SequentialHttpRequestSender::CheckCommunicationStatus(
    UrlType urlType) {
  try {
    const auto timeout = engine::Duration::FromSeconds(_everywhereAvailableUrlTimeout->FloatValue());
    // The headers are empty, so the login token doesn't go to this url.
    const Answer answer = co_await Post(EverywhereAvailableUrl(), "", engine::HttpHeaders(), timeout, nullptr);
    if (answer.Http.IsSuccess())
      co_return urlType == UrlType::Matchmaking || urlType == UrlType::Market
          ? CommunicationStatus::GamePartiallyAvailable
          : CommunicationStatus::ServiceUnavailable;
    kLog.Warn("Can't reach everywhere-available-url (StatusCode={StatusCode})", answer.Http.StatusName());
  } catch (const std::exception& exception) {
    kLog.Warn(exception, "Got exception while check Internet");
  }
  // Reached after an exception, a timeout or a status other than success: each of them counts as
  // no internet.
  co_return CommunicationStatus::NoInternet;
}

// Turns the probe's outcome into the error code for the callback. NetworkError leaves the login
// alone and the handling to the caller. In the other cases the login is reset and an event
// published, and ErrorAlreadyProcessed tells the caller that this has been done. A session server
// always gets NetworkError, so its login isn't reset here.
ErrorInfo::Code SequentialHttpRequestSender::ProcessCommunicationStatus(CommunicationStatus status) {
  if (status == CommunicationStatus::GamePartiallyAvailable || _isSessionServer) return ErrorInfo::Code::NetworkError;
  ResetLogin();
  using Types = CommonNetworkProblemEventArgs::Types;
  _eventPublisher.Publish(CommonNetworkProblemEventArgs(
      status == CommunicationStatus::ServiceUnavailable ? Types::ServicesUnavailable : Types::NeedRelogin));
  return ErrorInfo::Code::ErrorAlreadyProcessed;
}

// Called once for a failed request, not for each attempt. A request that ends because the renewal
// lost the login doesn't get here.
void SequentialHttpRequestSender::PublishRequestFailed(const HttpCall& call) {
  meta::RequestFailedEventArgs eventArgs;
  eventArgs.Request = call.Request;
  _eventPublisher.Publish(std::move(eventArgs));
}

}  // namespace net
