#include "meta/api/ServiceSenders.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<UrlType>& t) {
  t.Value("Auth", UrlType::Auth);
  t.Value("Matchmaking", UrlType::Matchmaking);
  t.Value("Meta", UrlType::Meta);
  t.Value("Market", UrlType::Market);
}

}  // namespace meta
