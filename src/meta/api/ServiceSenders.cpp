/*
 * Names the services for the type system and builds error answers for calls.
 */
#include "meta/api/ServiceSenders.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<UrlType>& t) {
  t.Value("Auth", UrlType::Auth);
  t.Value("Matchmaking", UrlType::Matchmaking);
  t.Value("Meta", UrlType::Meta);
  t.Value("Market", UrlType::Market);
}

// CreateResponse makes the type that belongs to the request; the callbacks cast to it without a
// check.
std::shared_ptr<BaseHttpResponse> HttpCall::CreateErrorResponse(std::string message, ErrorInfo::Code errorCode) const {
  std::shared_ptr<BaseHttpResponse> response = CreateResponse();
  response->ErrorInfo = {std::move(message), errorCode};
  return response;
}

}  // namespace meta
