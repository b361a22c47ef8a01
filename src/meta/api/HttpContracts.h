#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/types/TypeInfo.h"

// What the meta services can be asked. A contract is a request with its route and its answer: both are plain data that
// travels as JSON, each field under its own name, without zeros. A new one is entered in three places: its route in
// Routes.h, the two classes in the header of its feature, and their fields in the source beside it.
//
//   struct GetShelterModuleRequest : AbstractHttpRequest<struct GetShelterModuleResponse,
//   Routes::Meta::kGetShelterModule> {
//     ENGINE_TYPE(GetShelterModuleRequest)         // not needed without fields
//     core::UniqueId ShelterModuleFoundationId;
//   };
//   struct GetShelterModuleResponse : AbstractHttpResponse<GetShelterModuleRequest> {
//     ENGINE_TYPE(GetShelterModuleResponse)
//     items::ItemWithContainerDto ShelterModuleDto;
//   };
//
// Without constructors for their fields on purpose: what is made by name first is safe beside a co_await.
namespace meta {

// Why a request failed. Not to be confused with items::ErrorInfo, which is about the rules of items.
struct ErrorInfo {
  ENGINE_RECORD(ErrorInfo)
  enum class Code : int32_t {
    UnknownError,
    NetworkError,           // the service wasn't reached, others may be
    ErrorAlreadyProcessed,  // the player has been told, or a new login is under way: show nothing
    ServicesUnavailable,
    ApplicationError  // a rule of the game refused it: ApplicationErrorCode tells which message to show
  };
  friend void Describe(engine::TypeBuilder<Code>& t);

  std::string Message;  // for logs
  Code ErrorCode = Code::UnknownError;
  int32_t ApplicationErrorCode = 0;

  std::string ToString() const;
};

class IAbstractHttpRequest {
 public:
  ENGINE_TYPE(IAbstractHttpRequest)
  virtual ~IAbstractHttpRequest() = default;

  // Below the address of its service, without "/" in front.
  virtual std::string_view GetRelativeUrl() const = 0;
};

// Every failure arrives in here, never as an exception. Look at it first: beside an error nothing else means anything.
struct BaseHttpResponse {
  ENGINE_TYPE(BaseHttpResponse)
  virtual ~BaseHttpResponse() = default;

  std::optional<meta::ErrorInfo> ErrorInfo;
};

template <class TResponse, const std::string_view& Url>
struct AbstractHttpRequest : IAbstractHttpRequest {
  using Response = TResponse;
  static constexpr const std::string_view& kRelativeUrl = Url;

  std::string_view GetRelativeUrl() const final { return Url; }
};

// Answers with the same fields share them in a base.
template <class TRequest, class TBase = BaseHttpResponse>
struct AbstractHttpResponse : TBase {
  using Request = TRequest;
};

}  // namespace meta
