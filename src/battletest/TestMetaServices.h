#pragma once

#include <deque>
#include <string>

#include "meta/api/GameSessionApi.h"
#include "meta/api/IAuthServiceSender.h"

namespace battle {

// The requests of a battle server to the meta services.
using Started = meta::AccountStartedSessionApi::Request;
using Connected = meta::AccountConnectedToSessionApi::Request;
using Finished = meta::AccountFinishedSessionApi::Request;
using CheckCanceled = meta::CheckAccountCanceledSessionApi::Request;
using SessionOver = meta::SessionFinishedApi::Request;

// Meta services that answer a request when the test says so.
class TestMetaServices final : public meta::IAuthServiceSender {
 public:
  size_t RequestCount() const { return _calls.size(); }
  template <class T>
  bool IsNext() const {
    return !_calls.empty() && dynamic_cast<const T*>(_calls.front().Request.get());
  }
  // The oldest request, which must be a T.
  template <class T>
  const T& Request() const {
    return dynamic_cast<const T&>(*_calls.at(0).Request);
  }
  // Answers the oldest request, which must be a T.
  template <class T>
  void Answer(typename T::Response response) {
    Request<T>();
    const meta::HttpCall call = std::move(_calls.front());
    _calls.pop_front();
    call.Callback(response);
  }

  bool IsLoggedIn() const override { return true; }
  void ResetLogin() override {}
  const std::string& GetLastToken() const override { return _token; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return {}; }
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest) override { co_return {}; }
  engine::Task<> LoginAsSessionServer(std::string) override { co_return; }

 protected:
  void Enqueue(meta::HttpCall call) override { _calls.push_back(std::move(call)); }

 private:
  const std::string _token;
  std::deque<meta::HttpCall> _calls;
};

}  // namespace battle
