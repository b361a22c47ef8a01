#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "meta/api/HttpContracts.h"
#include "net/offline/OfflineMetaServer.h"

namespace net {

// Who asks, as far as the headers of the request tell.
struct OfflineCaller {
  core::UniqueId AccountId;  // empty without a login
  std::string RequestId;     // the same in each attempt; empty without one
};

// The requests that the offline meta server answers, by the ends of their addresses.
//
// A refusal by a rule is an answer like any other, with its ErrorInfo. What a handler throws becomes a failure of the
// request.
class HandlerRegistration {
 public:
  using ResponsePtr = std::shared_ptr<meta::BaseHttpResponse>;

  struct Handler {
    std::string Url;
    std::function<engine::Task<ResponsePtr>(const OfflineCaller& caller, std::string_view json)> Handle;
  };

  HandlerRegistration(OfflineMetaServer& metaServer, const core::JsonAbstractionSerializer& serializer)
      : _metaServer(metaServer), _serializer(serializer) {}

  // `handle(request, caller)` gives the response, or a task of it.
  template <class TRequest, class F>
  void Add(F handle) {
    Add(std::string(TRequest::kRelativeUrl),
        [this, handle = std::move(handle)](const OfflineCaller& caller, std::string_view json) {
          TRequest request;
          engine::MergeJson(json, request, _serializer.Options());  // those without fields have no description to read
          return ToAnswer(handle(request, caller));
        });
  }
  // `handle(context, request, response)` fills the response for the account that asks. Without a context it is an
  // error.
  template <class TRequest, class F>
  void AddForAccount(F handle, const char* error = "No context") {
    Add<TRequest>([this, handle = std::move(handle), error](const TRequest& request, const OfflineCaller& caller) {
      return AnswerForAccount(caller.AccountId, request, handle, error);
    });
  }
  // The same for requests that name the account themselves.
  template <class TRequest, class F>
  auto AnswerForAccount(const core::UniqueId& accountId, const TRequest& request, const F& handle,
                        const char* error = "No context") const {
    typename TRequest::Response response;
    if (const auto context = _metaServer.GetAccountContext(accountId)) {
      handle(*context, request, response);
    } else {
      SetError(response, error);
    }
    return response;
  }
  // Throws when there is a handler for such an address already.
  void Add(std::string url, decltype(Handler::Handle) handle);

  // The first whose address the other one ends with; null when there is none.
  const Handler* FindHandler(std::string_view url) const;

  static void SetError(meta::BaseHttpResponse& response, std::string message) {
    response.ErrorInfo.emplace().Message = std::move(message);
  }

  template <class TResponse>
  static engine::Task<ResponsePtr> ToAnswer(TResponse response) {
    engine::TaskSource<ResponsePtr> answer;
    answer.Set(std::make_shared<TResponse>(std::move(response)));
    return answer.GetTask();
  }
  template <class TResponse>
  static engine::Task<ResponsePtr> ToAnswer(engine::Task<TResponse> task) {
    TResponse response = co_await task;
    co_return std::make_shared<TResponse>(std::move(response));
  }

 private:
  OfflineMetaServer& _metaServer;
  const core::JsonAbstractionSerializer& _serializer;
  std::vector<Handler> _handlers;
};

// Answers the requests of one feature.
class IOfflineHandler {
 public:
  virtual ~IOfflineHandler() = default;
  virtual void RegisterHandlers(HandlerRegistration& registration) = 0;
};

}  // namespace net
