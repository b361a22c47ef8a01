#pragma once

#include <functional>
#include <memory>
#include <optional>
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

// The sender of a request, according to the request's headers.
struct OfflineCaller {
  core::UniqueId AccountId;  // empty without a login
  std::string RequestId;     // the same for all attempts of a request; empty without one
};

// The request handlers of the offline meta server, identified by the ends of their addresses.
//
// A refusal by a rule is a normal response with an ErrorInfo. An exception in a handler becomes a failure of the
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

  // `handle(request, caller)` returns the response, or a task with the response.
  template <class TRequest, class F>
  void Add(F handle) {
    Add(std::string(TRequest::kRelativeUrl),
        [this, handle = std::move(handle)](const OfflineCaller& caller, std::string_view json) {
          TRequest request;
          engine::MergeJson(json, request, _serializer.Options());  // requests without fields have no description
          return ToAnswer(handle(request, caller));
        });
  }
  // `handle(context, request, response)` fills in the response for the caller's account. Without an account context,
  // the response is `error`.
  template <class TRequest, class F>
  void AddForAccount(F handle, const char* error = "No context") {
    Add<TRequest>([this, handle = std::move(handle), error](const TRequest& request, const OfflineCaller& caller) {
      return AnswerForAccount(caller.AccountId, request, handle, error);
    });
  }
  // The same for requests with an account id of their own.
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
  // Throws when an address has a handler already.
  void Add(std::string url, decltype(Handler::Handle) handle);

  // The first handler whose address is the end of `url`; null when there is none.
  const Handler* FindHandler(std::string_view url) const;

  static void SetError(meta::BaseHttpResponse& response, std::string message) {
    response.ErrorInfo.emplace().Message = std::move(message);
  }
  // Moves the result of a rule into the response. Without one, the rule has refused: the response is `error`.
  template <class Target, class T>
  static void SetOrRefuse(meta::BaseHttpResponse& response, Target& target, std::optional<T> result,
                          const char* error) {
    if (result) {
      target = std::move(*result);
    } else {
      SetError(response, error);
    }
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

// Adds the handlers for the requests of one feature.
class IOfflineHandler {
 public:
  virtual ~IOfflineHandler() = default;
  virtual void RegisterHandlers(HandlerRegistration& registration) = 0;
};

}  // namespace net
