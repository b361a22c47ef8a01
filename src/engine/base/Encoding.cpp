/*
 * Converts bytes to hexadecimal and Base64 text, hashes them with SHA-256 and checks signatures,
 * leaving the cryptography to OpenSSL. VerifySignature sends HMAC keys straight to VerifyHmac;
 * other keys are read from PEM and have to be of the algorithm's type before VerifyWithPublicKey
 * runs. OpenSSL's objects are held by unique_ptr with a matching Deleter, so early returns free
 * them too.
 */
#include "engine/base/Encoding.h"

#include <openssl/core_names.h>
#include <openssl/crypto.h>
#include <openssl/ecdsa.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/pem.h>

#include "engine/base/Error.h"

namespace engine {

namespace {

template <auto Free>
struct Deleter {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
using HashContext = std::unique_ptr<EVP_MD_CTX, Deleter<EVP_MD_CTX_free>>;
using Key = std::unique_ptr<EVP_PKEY, Deleter<EVP_PKEY_free>>;

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Accepts both alphabets, even mixed in one text: "-" equals "+", and "_" equals "/". Returns -1
// for other characters, including "=".
int Base64Value(char c) {
  if (c >= 'A' && c <= 'Z') return c - 'A';
  if (c >= 'a' && c <= 'z') return c - 'a' + 26;
  if (c >= '0' && c <= '9') return c - '0' + 52;
  if (c == '+' || c == '-') return 62;
  return c == '/' || c == '_' ? 63 : -1;
}

Key ReadPublicKey(std::string_view pem) {
  // The BIO reads the caller's memory without copying it, so pem has to outlive it; here both last
  // for the call.
  const std::unique_ptr<BIO, Deleter<BIO_free_all>> text(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())));
  return Key(PEM_read_bio_PUBKEY(text.get(), nullptr, nullptr, nullptr));
}

// OpenSSL calls the curve P-256 "prime256v1". Keys on other curves are refused, even though they
// are EC keys too.
bool IsP256(const EVP_PKEY* key) {
  char name[32] = "";
  return EVP_PKEY_is_a(key, "EC") && EVP_PKEY_get_group_name(key, name, sizeof name, nullptr) &&
         std::string_view(name) == "prime256v1";
}

// Puts the two numbers of an ECDSA signature into the structure that the library wants.
std::vector<uint8_t> ToStructure(std::span<const uint8_t> signature) {
  // The empty result then fails the verification.
  if (signature.size() != 64) return {};
  const std::unique_ptr<ECDSA_SIG, Deleter<ECDSA_SIG_free>> numbers(ECDSA_SIG_new());
  // ECDSA_SIG_set0 takes ownership of both numbers, so they must not be freed here.
  ECDSA_SIG_set0(numbers.get(), BN_bin2bn(signature.data(), 32, nullptr),
                 BN_bin2bn(signature.data() + 32, 32, nullptr));
  // With a null target, i2d_ECDSA_SIG just returns the length. The second call writes, and moves
  // the pointer it is given, hence the separate variable.
  std::vector<uint8_t> out(static_cast<size_t>(i2d_ECDSA_SIG(numbers.get(), nullptr)));
  uint8_t* end = out.data();
  i2d_ECDSA_SIG(numbers.get(), &end);
  return out;
}

bool VerifyHmac(std::string_view key, std::span<const uint8_t> bytes, std::span<const uint8_t> signature) {
  uint8_t expected[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  // The sizes are compared first because CRYPTO_memcmp reads size bytes from both sides. Unlike
  // memcmp, its time doesn't depend on where they differ.
  return !key.empty() &&
         HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(), expected, &size) &&
         signature.size() == size && CRYPTO_memcmp(expected, signature.data(), size) == 0;
}

bool VerifyWithPublicKey(EVP_PKEY* key, std::span<const uint8_t> bytes, std::span<const uint8_t> signature) {
  const HashContext context(EVP_MD_CTX_new());
  // Compares with 1 because OpenSSL also reports errors by negative numbers, which would count as
  // true.
  return EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha256(), nullptr, key) == 1 &&
         EVP_DigestVerify(context.get(), signature.data(), signature.size(), bytes.data(), bytes.size()) == 1;
}

}  // namespace

std::string ToHex(std::span<const uint8_t> bytes) {
  std::string out;
  out.reserve(bytes.size() * 2);
  for (uint8_t byte : bytes) {
    out += "0123456789abcdef"[byte >> 4];
    out += "0123456789abcdef"[byte & 15];
  }
  return out;
}

std::string ToBase64(std::span<const uint8_t> bytes) {
  std::string out;
  out.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    const size_t count = std::min<size_t>(bytes.size() - i, 3);
    uint32_t block = 0;
    // Missing bytes count as zero, and count bytes need count + 1 characters. The single byte 0x4D
    // becomes the block 0x4D0000, which gives "TQ" and two "=".
    for (size_t k = 0; k < 3; ++k) block = block << 8 | (k < count ? bytes[i + k] : 0);
    for (size_t k = 0; k < 4; ++k) out += k <= count ? kAlphabet[block >> (18 - 6 * k) & 63] : '=';
  }
  return out;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
  // Padding is removed just from texts of full length, two characters at most. An "=" that remains
  // is rejected below.
  if (text.size() % 4 == 0)
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
  // A single leftover character has 6 bits, too few for a byte.
  if (text.size() % 4 == 1) return std::nullopt;
  std::vector<uint8_t> out;
  out.reserve(text.size() * 3 / 4);
  uint32_t bits = 0;
  int count = 0;
  for (char c : text) {
    const int value = Base64Value(c);
    if (value < 0) return std::nullopt;
    bits = bits << 6 | static_cast<uint32_t>(value);
    count += 6;
    // Takes the oldest 8 of the count pending bits. For "TQ", bits is 19 * 64 + 16 = 1232 with a
    // count of 12; shifted by 4, that is 77, or 0x4D. Older bits stay above and are cut off by the
    // cast.
    if (count >= 8) out.push_back(static_cast<uint8_t>(bits >> (count -= 8)));
  }
  return out;
}

struct Sha256::State {
  HashContext context{EVP_MD_CTX_new()};
};

Sha256::Sha256() : _state(std::make_unique<State>()) {
  EVP_DigestInit_ex(_state->context.get(), EVP_sha256(), nullptr);
}
// A moved-from object has a null state: it may be destroyed or assigned to, but Add and Finish
// would dereference null.
Sha256::Sha256(Sha256&&) noexcept = default;
Sha256& Sha256::operator=(Sha256&&) noexcept = default;
// Defined here, where State is complete, as unique_ptr needs to delete it.
Sha256::~Sha256() = default;

void Sha256::Add(std::span<const uint8_t> bytes) {
  EVP_DigestUpdate(_state->context.get(), bytes.data(), bytes.size());
}

Sha256::Digest Sha256::Finish() {
  Digest digest{};
  EVP_DigestFinal_ex(_state->context.get(), digest.data(), nullptr);
  EVP_DigestInit_ex(_state->context.get(), EVP_sha256(), nullptr);
  return digest;
}

Sha256::Digest Sha256::Of(std::span<const uint8_t> bytes) {
  Sha256 hash;
  hash.Add(bytes);
  return hash.Finish();
}

bool VerifySignature(SignatureAlgorithm algorithm, std::string_view key, std::span<const uint8_t> bytes,
                     std::span<const uint8_t> signature) {
  if (algorithm == SignatureAlgorithm::HmacSha256) return VerifyHmac(key, bytes, signature);
  const Key publicKey = ReadPublicKey(key);
  if (!publicKey) return false;
  // The type is checked because OpenSSL chooses the signature scheme by the key and not by our
  // algorithm.
  if (algorithm == SignatureAlgorithm::RsaSha256)
    return EVP_PKEY_is_a(publicKey.get(), "RSA") && VerifyWithPublicKey(publicKey.get(), bytes, signature);
  return IsP256(publicKey.get()) && VerifyWithPublicKey(publicKey.get(), bytes, ToStructure(signature));
}

}  // namespace engine
