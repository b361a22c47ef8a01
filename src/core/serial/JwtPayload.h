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

// The data of an access token about its owner.
struct JwtPayload {
  ENGINE_RECORD(JwtPayload)
  UniqueId AccountId;
  std::optional<std::string> LoginId;
  std::optional<std::string> MatchmakingServiceBaseUrl;
  std::optional<std::string> MetaServiceBaseUrl;
  core::ClientPlatform ClientPlatform = core::ClientPlatform::Unknown;
  std::optional<std::string> ClientVersion;
  std::optional<std::string> MarketServiceBaseUrl;

  // A payload without an account, whose texts are set where requests need them.
  static JwtPayload Empty();
};

// A token consists of three texts joined by dots: a header, the payload as JSON in Base64, and a signature.
namespace JwtPayloadUtils {

using Headers = std::vector<std::pair<std::string, std::string>>;

// Doesn't check the signature: verify untrusted tokens first. Nothing for an unreadable token.
std::optional<JwtPayload> ParseToken(std::string_view token, const JsonAbstractionSerializer& serializer);
// Makes a token without signature for offline play. The suffix tells the services apart.
std::string CreateTokenWithSuffix(std::string_view suffix, const UniqueId& accountId,
                                  const JsonAbstractionSerializer& serializer);

// The headers "REQ-ID", and "Authorization" unless the token is blank.
Headers CreateHeaders(std::string_view token, std::string_view requestId);
// Empty when the headers have no token.
std::string GetTokenFromHeaders(const Headers& headers);
std::string CreateRequestId();

}  // namespace JwtPayloadUtils

}  // namespace core
