#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/values/ClientPlatform.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace core {

class JsonAbstractionSerializer;

// What an access token says about its holder.
struct JwtPayload {
  ENGINE_RECORD(JwtPayload)
  UniqueId AccountId;
  std::optional<std::string> LoginId;
  std::optional<std::string> MatchmakingServiceBaseUrl;
  std::optional<std::string> MetaServiceBaseUrl;
  core::ClientPlatform ClientPlatform = core::ClientPlatform::Unknown;
  std::optional<std::string> ClientVersion;
  std::optional<std::string> MarketServiceBaseUrl;

  // Without an account, but with texts where requests need them.
  static JwtPayload Empty();
};

// A token is three texts joined by dots: a head, the payload as Base64 of its JSON, and a signature.
namespace JwtPayloadUtils {

using Headers = std::vector<std::pair<std::string, std::string>>;

// Doesn't look at the signature: who relies on the token verifies it first. Nothing when it can't be read.
std::optional<JwtPayload> ParseToken(std::string_view token, const JsonAbstractionSerializer& serializer);
// A token without signature for play on this device; the suffix tells the services apart.
std::string CreateTokenWithSuffix(std::string_view suffix, const UniqueId& accountId,
                                  const JsonAbstractionSerializer& serializer);

// "REQ-ID", and "Authorization" unless the token is blank.
Headers CreateHeaders(std::string_view token, std::string_view requestId);
// Empty when there is none.
std::string GetTokenFromHeaders(const Headers& headers);
std::string CreateRequestId();

}  // namespace JwtPayloadUtils

}  // namespace core
