/*
 * Checks a JSON Web Token, which has three Base64 parts separated by dots: head, content and
 * signature. The head names the algorithm, which must fit the kind of key; then the signature is
 * verified over the first two parts, and only after that is the expiry time read. Each failure on
 * the way gives false, without telling which one it was.
 */
#include "net/session/AccountTokenVerifier.h"

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Encoding.h"
#include "engine/types/TypeBuilder.h"

namespace net::AccountTokenVerifier {

using engine::SignatureAlgorithm;

namespace {

struct TokenHead {
  ENGINE_RECORD(TokenHead)
  std::string alg;
};
void TokenHead::Describe(engine::TypeBuilder<TokenHead>& t) {
  t.Field("alg", &TokenHead::alg);
}

struct TokenTimes {
  ENGINE_RECORD(TokenTimes)
  double exp = 0;  // Unix seconds
};
void TokenTimes::Describe(engine::TypeBuilder<TokenTimes>& t) {
  t.Field("exp", &TokenTimes::exp);
}

// Text that is no Base64 and content that is no fitting JSON both give nothing, so a malformed
// token doesn't throw a JsonError.
template <class T>
std::optional<T> Read(std::string_view base64, const core::JsonAbstractionSerializer& serializer) {
  const std::optional<std::vector<uint8_t>> json = engine::FromBase64(base64);
  if (!json) return std::nullopt;
  try {
    return serializer.DeserializeObject<T>(std::string(json->begin(), json->end()));
  } catch (const engine::JsonError&) {
    return std::nullopt;
  }
}

bool IsPublicKey(std::string_view key) {
  return key.starts_with("-----BEGIN");
}

// Replaces each written "\n" by a line feed, because config files have only one line for each variable.
std::string WithLineFeeds(std::string_view key) {
  std::string lines;
  // In A\nB, written with a backslash, `at` is 1: A and a line feed are appended, and at + 2 skips
  // both written characters. The rest, B, is appended after the loop.
  for (size_t at; (at = key.find("\\n")) != std::string_view::npos; key.remove_prefix(at + 2))
    lines.append(key.substr(0, at)) += '\n';
  return lines.append(key);
}

// Returns the algorithm, or nothing when it doesn't fit the kind of key. Otherwise a forged token could use the public
// key as a shared secret.
std::optional<SignatureAlgorithm> AlgorithmFor(std::string_view key, std::string_view name) {
  const bool isPublicKey = IsPublicKey(key);
  if (!isPublicKey && name == "HS256") return SignatureAlgorithm::HmacSha256;
  if (isPublicKey && name == "RS256") return SignatureAlgorithm::RsaSha256;
  if (isPublicKey && name == "ES256") return SignatureAlgorithm::EcdsaP256;
  return std::nullopt;
}

}  // namespace

bool IsGenuine(std::string_view accountToken, std::string_view key, engine::UtcTime now,
               const core::JsonAbstractionSerializer& serializer) {
  const size_t firstDot = accountToken.find('.');
  const size_t lastDot = accountToken.rfind('.');
  // Both positions are equal with one dot, and also with none, when both are npos. So at least two
  // dots are needed.
  if (key.empty() || firstDot == lastDot) return false;
  const std::optional<TokenHead> head = Read<TokenHead>(accountToken.substr(0, firstDot), serializer);
  const std::optional<SignatureAlgorithm> algorithm = head ? AlgorithmFor(key, head->alg) : std::nullopt;
  const std::optional<std::vector<uint8_t>> signature = engine::FromBase64(accountToken.substr(lastDot + 1));
  if (!algorithm || !signature) return false;
  const std::string text = IsPublicKey(key) ? WithLineFeeds(key) : std::string(key);
  // The signature covers the encoded text, not the decoded one. In aa.bbb.cc the dots are at 2 and
  // 6: aa.bbb is verified, and the content is the 3 characters from index 3.
  if (!engine::VerifySignature(*algorithm, text, engine::BytesOf(accountToken.substr(0, lastDot)), *signature))
    return false;
  const std::optional<TokenTimes> times =
      Read<TokenTimes>(accountToken.substr(firstDot + 1, lastDot - firstDot - 1), serializer);
  // A token is already invalid in the second of exp itself.
  return times && now.UnixSeconds() < times->exp;
}

}  // namespace net::AccountTokenVerifier
