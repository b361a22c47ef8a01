#pragma once

#include <string_view>

#include "engine/base/Time.h"

namespace core {
class JsonAbstractionSerializer;
}

namespace net::AccountTokenVerifier {

// Whether the auth service has signed the token with that key, and it still holds. The key is a PEM text for public
// keys, else the secret that both share; with an empty one no token passes.
bool IsGenuine(std::string_view accountToken, std::string_view key, engine::UtcTime now,
               const core::JsonAbstractionSerializer& serializer);

}  // namespace net::AccountTokenVerifier
