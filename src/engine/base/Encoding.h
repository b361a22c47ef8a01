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

// A text's bytes, for the functions below.
inline std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Lower-case hexadecimal digits.
std::string ToHex(std::span<const uint8_t> bytes);

// The standard alphabet with padding. Reading also takes the URL alphabet and a text without its padding.
std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);

// The hash of bytes that come in pieces, such as a download.
class Sha256 {
 public:
  using Digest = std::array<uint8_t, 32>;

  static Digest Of(std::span<const uint8_t> bytes);

  Sha256();
  Sha256(Sha256&&) noexcept;
  Sha256& operator=(Sha256&&) noexcept;
  ~Sha256();

  void Add(std::span<const uint8_t> bytes);
  Digest Finish();  // begins anew

 private:
  struct State;
  std::unique_ptr<State> _state;
};

enum class SignatureAlgorithm : uint8_t { HmacSha256, RsaSha256, EcdsaP256 };

// Whether the signature over the bytes was made with the key: for HMAC the secret itself, else the public key as PEM.
// Signatures have the form of JSON web tokens: ECDSA's are its two numbers, 32 bytes each. An unreadable or unfitting
// key verifies nothing. Takes equally long for every wrong signature.
bool VerifySignature(SignatureAlgorithm algorithm, std::string_view key, std::span<const uint8_t> bytes,
                     std::span<const uint8_t> signature);

}  // namespace engine
