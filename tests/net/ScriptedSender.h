#pragma once

#include <deque>
#include <stdexcept>
#include <string>

#include "meta/api/ServiceSenders.h"

namespace net {

// Keeps requests until the test answers them.
template <class TSender>
class ScriptedSender : public TSender {
 public:
  // Answers the oldest one, which has to be of that type, and gives it.
  template <class TRequest>
  TRequest Answer(typename TRequest::Response response = {}) {
    if (_calls.empty()) throw std::runtime_error("Nothing was sent");
    const meta::HttpCall call = std::move(_calls.front());
    _calls.pop_front();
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

 protected:
  void Enqueue(meta::HttpCall call) override { _calls.push_back(std::move(call)); }

 private:
  std::deque<meta::HttpCall> _calls;
};

}  // namespace net
