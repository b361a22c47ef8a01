#pragma once

#include <string_view>

#include "engine/base/Time.h"

namespace core {
class JsonAbstractionSerializer;
}

namespace net::AccountTokenVerifier {

// Whether the auth service has signed the token with that key, and the token hasn't expired. The key is a PEM text for
// a public key, whose line feeds may be written as "\n", otherwise a shared secret. With an empty key every token is
// invalid.
bool IsGenuine(std::string_view accountToken, std::string_view key, engine::UtcTime now,
               const core::JsonAbstractionSerializer& serializer);

}  // namespace net::AccountTokenVerifier
