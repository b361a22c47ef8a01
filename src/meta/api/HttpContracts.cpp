/*
 * Registers the names of the error codes and the fields of the shared bases, through which
 * responses get their ErrorInfo.
 */
#include "meta/api/HttpContracts.h"

#include "engine/base/TextFormat.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

// An enum can't have member functions, so this is a free function. ErrorInfo declares it as a
// friend and it is found through its argument, so it has to stay in namespace meta.
void Describe(engine::TypeBuilder<ErrorInfo::Code>& t) {
  t.Value("UnknownError", ErrorInfo::Code::UnknownError);
  t.Value("NetworkError", ErrorInfo::Code::NetworkError);
  t.Value("ErrorAlreadyProcessed", ErrorInfo::Code::ErrorAlreadyProcessed);
  t.Value("ServicesUnavailable", ErrorInfo::Code::ServicesUnavailable);
  t.Value("ApplicationError", ErrorInfo::Code::ApplicationError);
}

void ErrorInfo::Describe(engine::TypeBuilder<ErrorInfo>& t) {
  t.Field("Message", &ErrorInfo::Message);
  t.Field("ErrorCode", &ErrorInfo::ErrorCode);
  t.Field("ApplicationErrorCode", &ErrorInfo::ApplicationErrorCode);
}

// ApplicationErrorCode isn't part of the text, so refusals by different rules can be told apart
// only by Message.
std::string ErrorInfo::ToString() const {
  return engine::Format("Message={0};ErrorCode={1}", Message, engine::EnumText(ErrorCode));
}

// Empty because the route comes from GetRelativeUrl and isn't a field. Requests therefore needn't
// call Base in their own descriptions.
void IAbstractHttpRequest::Describe(engine::TypeBuilder<IAbstractHttpRequest>&) {}

void BaseHttpResponse::Describe(engine::TypeBuilder<BaseHttpResponse>& t) {
  t.Field("ErrorInfo", &BaseHttpResponse::ErrorInfo);
}

}  // namespace meta
