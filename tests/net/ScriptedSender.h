/*
 * Stands in for the senders of web requests: requests arrive through `Enqueue` and wait in a
 * queue, and nothing completes until the test calls `Answer` or `Fail`. Both serve the oldest
 * request first, run its callback and return the request, so the test can look at what was sent.
 * The sender for logins adds a login state that the test can set itself.
 */
#pragma once

#include <deque>
#include <stdexcept>
#include <string>

#include "meta/api/IAuthServiceSender.h"

namespace net {

// Keeps requests until the test answers them.
template <class TSender>
class ScriptedSender : public TSender {
 public:
  // Answers the oldest request, which has to be of type `TRequest`, and returns it.
  template <class TRequest>
  TRequest Answer(typename TRequest::Response response = {}) {
    if (_calls.empty()) throw std::runtime_error("Nothing was sent");
    // Taken off the queue before the callback runs, so a request sent from within the callback
    // simply becomes the newest. `call` keeps the request alive for the copy that is returned.
    const meta::HttpCall call = std::move(_calls.front());
    _calls.pop_front();
    // The types are told apart by their URL, which is what makes the static cast below valid.
    if (call.Request->GetRelativeUrl() != TRequest::kRelativeUrl)
      throw std::runtime_error("Sent was " + std::string(call.Request->GetRelativeUrl()));
    call.Callback(response);
    return static_cast<const TRequest&>(*call.Request);
  }
  template <class TRequest>
  TRequest Fail(meta::ErrorInfo::Code errorCode) {
    typename TRequest::Response response;
    response.ErrorInfo = {"failed", errorCode};
    return Answer<TRequest>(std::move(response));
  }
  size_t Count() const { return _calls.size(); }
  // The oldest request; null if it isn't of type `TRequest`.
  template <class TRequest>
  const TRequest* Next() const {
    // The pointer refers to the queued request, so read it before `Answer` removes that request.
    const bool isNext = !_calls.empty() && _calls.front().Request->GetRelativeUrl() == TRequest::kRelativeUrl;
    return isNext ? static_cast<const TRequest*>(_calls.front().Request.get()) : nullptr;
  }

 protected:
  void Enqueue(meta::HttpCall call) override { _calls.push_back(std::move(call)); }

 private:
  std::deque<meta::HttpCall> _calls;
};

class ScriptedAuthSender final : public ScriptedSender<meta::IAuthServiceSender> {
 public:
  // `Login` only queues a request and leaves this flag alone, while `LoginAsSessionServer` sets it
  // at once and sends nothing.
  bool isLoggedIn = false;

  bool IsLoggedIn() const override { return isLoggedIn; }
  void ResetLogin() override { isLoggedIn = false; }
  const std::string& GetLastToken() const override { return _token; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return {}; }
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest loginRequest) override {
    return Send(std::move(loginRequest));
  }
  engine::Task<> LoginAsSessionServer(std::string) override {
    isLoggedIn = true;
    return {};
  }

 private:
  const std::string _token;
};

}  // namespace net
