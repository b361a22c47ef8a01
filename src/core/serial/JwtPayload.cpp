/*
 * Builds and reads the tokens that identify an account, and carries them in request headers.
 * CreateTokenWithSuffix and ParseToken are counterparts: both need a serializer with the same JSON
 * form. CreateHeaders and GetTokenFromHeaders likewise share the "Authorization" key and the
 * unchanged token text.
 */
#include "core/serial/JwtPayload.h"

#include <algorithm>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Encoding.h"
#include "engine/base/Text.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void JwtPayload::Describe(engine::TypeBuilder<JwtPayload>& t) {
  t.Field("AccountId", &JwtPayload::AccountId);
  t.Field("LoginId", &JwtPayload::LoginId);
  t.Field("MatchmakingServiceBaseUrl", &JwtPayload::MatchmakingServiceBaseUrl);
  t.Field("MetaServiceBaseUrl", &JwtPayload::MetaServiceBaseUrl);
  t.Field("ClientPlatform", &JwtPayload::ClientPlatform);
  t.Field("ClientVersion", &JwtPayload::ClientVersion);
  t.Field("MarketServiceBaseUrl", &JwtPayload::MarketServiceBaseUrl);
}

JwtPayload JwtPayload::Empty() {
  JwtPayload payload;
  // These three become present but empty texts, which differ from the unset LoginId and
  // MarketServiceBaseUrl.
  payload.MatchmakingServiceBaseUrl = payload.MetaServiceBaseUrl = payload.ClientVersion = "";
  return payload;
}

namespace JwtPayloadUtils {

std::optional<JwtPayload> ParseToken(std::string_view token, const JsonAbstractionSerializer& serializer) {
  const size_t firstDot = token.find('.');
  if (firstDot == std::string_view::npos) return std::nullopt;
  const std::string_view rest = token.substr(firstDot + 1);
  // Without a second dot, find returns npos and substr takes all the rest, so "a.b" and "a.b.c"
  // both decode "b".
  const std::optional<std::vector<uint8_t>> json = engine::FromBase64(rest.substr(0, rest.find('.')));
  if (!json) return std::nullopt;
  try {
    return serializer.DeserializeObject<std::optional<JwtPayload>>(std::string(json->begin(), json->end()));
  } catch (const engine::JsonError&) {
    return std::nullopt;
  }
}

std::string CreateTokenWithSuffix(std::string_view suffix, const UniqueId& accountId,
                                  const JsonAbstractionSerializer& serializer) {
  const std::string name(suffix);
  JwtPayload payload;
  payload.AccountId = accountId;
  payload.LoginId = "";
  payload.MatchmakingServiceBaseUrl = name + "_MATCHMAKING";
  payload.MetaServiceBaseUrl = name + "_META";
  payload.MarketServiceBaseUrl = name + "_MARKET";
  const std::string json = serializer.SerializeObject(payload);
  // The suffix also serves as header and signature: "X" gives "X.<payload>.X", with "X_META" as
  // the meta service. It must not contain a dot, because ParseToken looks for the payload after
  // the first one.
  return name + "." + engine::ToBase64(engine::BytesOf(json)) + "." + name;
}

Headers CreateHeaders(std::string_view token, std::string_view requestId) {
  Headers headers{{"REQ-ID", std::string(requestId)}};
  // Trimming is only for the test; the token is sent with its blanks.
  if (!engine::TrimBlanks(token).empty()) headers.emplace_back("Authorization", token);
  return headers;
}

std::string GetTokenFromHeaders(const Headers& headers) {
  // Compares the name exactly, including upper and lower case, and takes the first match.
  auto found = std::ranges::find(headers, "Authorization", &Headers::value_type::first);
  return found == headers.end() ? std::string() : found->second;
}

std::string CreateRequestId() {
  return UniqueId::New().ToString();
}

}  // namespace JwtPayloadUtils

}  // namespace core
