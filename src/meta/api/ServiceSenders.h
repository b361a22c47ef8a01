#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/tasks/Task.h"
#include "meta/api/HttpContracts.h"

// Send requests to the meta services. Main thread only.
//
//   GetShopsResponse shops = co_await _metaServiceSender.Send(GetShopsRequest());
//   if (shops.ErrorInfo) co_return;
//
// Requests are sent one after the other, in their order. After a lasting failure the player has to log in again. Then
// waiting requests get the error ErrorAlreadyProcessed if a task awaits them; those with a callback are dropped, and
// their callbacks aren't called.
namespace meta {

// The meta services. Each has its own address.
enum class UrlType : int32_t { Auth, Matchmaking, Meta, Market };
void Describe(engine::TypeBuilder<UrlType>& t);

// A request that is being sent, of any type.
struct HttpCall {
  meta::UrlType UrlType;
  std::shared_ptr<const IAbstractHttpRequest> Request;
  std::unique_ptr<BaseHttpResponse> (*CreateResponse)();
  std::function<void(BaseHttpResponse&)> Callback;  // gets the response of this request; may move it away
  bool IsAwaited;                                   // a task awaits the response

  std::shared_ptr<BaseHttpResponse> CreateErrorResponse(std::string message, ErrorInfo::Code errorCode) const;
};

class IServiceSender {
 public:
  virtual ~IServiceSender() = default;

  template <class TRequest>
  engine::Task<typename TRequest::Response> Send(TRequest request) {
    using Response = typename TRequest::Response;
    engine::TaskSource<Response> answer;
    engine::Task<Response> task = answer.GetTask();
    Enqueue(std::move(request), true, [answer = std::move(answer)](BaseHttpResponse& response) mutable {
      answer.TrySet(std::move(static_cast<Response&>(response)));
    });
    return task;
  }
  // The callback must not outlive the objects that it uses. Without a login it is called at once.
  template <class TRequest>
  void Send(TRequest request, std::function<void(const typename TRequest::Response&)> callback) {
    using Response = typename TRequest::Response;
    Enqueue(std::move(request), false, [callback = std::move(callback)](const BaseHttpResponse& response) {
      if (callback) callback(static_cast<const Response&>(response));
    });
  }

 protected:
  explicit IServiceSender(UrlType urlType) : _urlType(urlType) {}

  virtual void Enqueue(HttpCall call) = 0;

 private:
  template <class TRequest>
  void Enqueue(TRequest request, bool isAwaited, std::function<void(BaseHttpResponse&)> callback) {
    using Response = typename TRequest::Response;
    static_assert(std::is_same_v<typename Response::Request, TRequest>, "the answer of another request");
    Enqueue(HttpCall{_urlType, std::make_shared<TRequest>(std::move(request)),
                     []() -> std::unique_ptr<BaseHttpResponse> { return std::make_unique<Response>(); },
                     std::move(callback), isAwaited});
  }

  const UrlType _urlType;
};

// For accounts, their items, and all other requests between raids.
class IMetaServiceSender : public IServiceSender {
 protected:
  IMetaServiceSender() : IServiceSender(UrlType::Meta) {}
};

class IMatchmakingServiceSender : public IServiceSender {
 protected:
  IMatchmakingServiceSender() : IServiceSender(UrlType::Matchmaking) {}
};

class IMarketServiceSender : public IServiceSender {
 protected:
  IMarketServiceSender() : IServiceSender(UrlType::Market) {}
};

}  // namespace meta
