#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/types/TypeInfo.h"

// The requests to the meta services. A contract is a request with its route and its response: both are plain data, sent
// as JSON, each field under its own name, without zeros. To add a contract, write its route and the two classes
// into the header of the feature, and their fields into the source file beside it.
//
//   namespace Routes::Meta {
//   inline constexpr std::string_view kGetShelterModule = "shelter/get-shelter-module";
//   }
//   struct GetShelterModuleRequest : AbstractHttpRequest<struct GetShelterModuleResponse,
//   Routes::Meta::kGetShelterModule> {
//     ENGINE_TYPE(GetShelterModuleRequest)         // not needed without fields
//     core::UniqueId ShelterModuleFoundationId;
//   };
//   struct GetShelterModuleResponse : AbstractHttpResponse<GetShelterModuleRequest> {
//     ENGINE_TYPE(GetShelterModuleResponse)
//     items::ItemWithContainerDto ShelterModuleDto;
//   };
namespace meta {

// Why a request has failed. Rules about items have their own items::ErrorInfo.
struct ErrorInfo {
  ENGINE_RECORD(ErrorInfo)
  enum class Code : int32_t {
    UnknownError,
    NetworkError,           // this service wasn't reached
    ErrorAlreadyProcessed,  // the player was told, or a new login has begun: show nothing
    ServicesUnavailable,
    ApplicationError  // refused by a rule of the game: ApplicationErrorCode selects the message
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

  // Relative to the address of the service, without "/" at the beginning.
  virtual std::string_view GetRelativeUrl() const = 0;
};

// Failures are reported in ErrorInfo, never by exceptions. Check it first: with an error, the other fields are invalid.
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

// Responses with the same fields can share them in a base class.
template <class TRequest, class TBase = BaseHttpResponse>
struct AbstractHttpResponse : TBase {
  using Request = TRequest;
};

}  // namespace meta
