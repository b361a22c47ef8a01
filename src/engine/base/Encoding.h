#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The bytes of a text, for the functions below.
inline std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Returns lower-case hexadecimal digits.
std::string ToHex(std::span<const uint8_t> bytes);

// Base64 in the standard alphabet, with padding. Reading also accepts the URL alphabet, and texts without padding.
std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);

// Calculates the hash of data that arrives in pieces, such as a download.
class Sha256 {
 public:
  using Digest = std::array<uint8_t, 32>;

  static Digest Of(std::span<const uint8_t> bytes);

  Sha256();
  Sha256(Sha256&&) noexcept;
  Sha256& operator=(Sha256&&) noexcept;
  ~Sha256();

  void Add(std::span<const uint8_t> bytes);
  Digest Finish();  // also resets the object

 private:
  struct State;
  std::unique_ptr<State> _state;
};

enum class SignatureAlgorithm : uint8_t { HmacSha256, RsaSha256, EcdsaP256 };

// Whether the signature of the bytes was made with the key: for HMAC the secret itself, otherwise the public key as
// PEM. Signatures have the format of JSON web tokens: for ECDSA two numbers of 32 bytes each. False for an invalid or
// unsuitable key. The time doesn't depend on the wrong part of a signature.
bool VerifySignature(SignatureAlgorithm algorithm, std::string_view key, std::span<const uint8_t> bytes,
                     std::span<const uint8_t> signature);

}  // namespace engine
