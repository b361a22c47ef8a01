/*
 * Runs AccountTokenVerifier over a table of tokens, keys and times and compares its verdict with
 * the expected one. The tokens are put together from the head, payload and signature constants, so
 * a row differs from the good token in few places.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "net/session/AccountTokenVerifier.h"

namespace net {

// All tokens are signed with "sesame": a token that is valid until 2033, the same token without an algorithm, and a
// token that never expires.
constexpr std::string_view kPayload =
    "eyJBY2NvdW50SWQiOiI1YTVhMDAwMC0wMDAwLTQwMDAtODAwMC0wMDAwMDAwMDAwMDEiLCJleHAiOjIwMDAwMDAwMDB9";
constexpr std::string_view kEndless = "eyJBY2NvdW50SWQiOiI1YTVhMDAwMC0wMDAwLTQwMDAtODAwMC0wMDAwMDAwMDAwMDEifQ";
constexpr std::string_view kSignedHead = "eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9";
constexpr std::string_view kPublicKeyHead = "eyJhbGciOiJFUzI1NiIsInR5cCI6IkpXVCJ9";
// The line breaks are written as a backslash and an n, and the verifier has to accept the key in
// this form.
constexpr std::string_view kPublicKeyInOneLine =
    "-----BEGIN PUBLIC KEY-----\\nMFkwEwYHKoZIzj0CAQYIKoZIzj0DAQcDQgAE4OPgT13ldKIhe5u8T4IrvMo8lizm\\n"
    "xcMNfU0q9sX0DaZV2L/J+WfGVHg/2kwmgw0dC04wC3eCFFiKB2XIgY4dvg==\\n-----END PUBLIC KEY-----";
constexpr std::string_view kBareHead = "eyJhbGciOiJub25lIiwidHlwIjoiSldUIn0";

TEST(AccountTokens, OnlyTokensOfTheAuthServiceAreGenuine) {
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer serializer(types);
  const auto token = [](std::string_view head, std::string_view payload, std::string_view signature) {
    return std::string(head) + '.' + std::string(payload) + '.' + std::string(signature);
  };
  const std::string good = token(kSignedHead, kPayload, "j0drnA_1qDmNNsNtzR_Mf0PkBYyzX3brX2TZerCxm34");
  struct Case {
    // Owns its text because tokens are joined at run time, while the keys are views of literals.
    std::string token;
    std::string_view key;
    double now;
    bool isGenuine;
  };
  // The good token passes one second before its end and fails at 2'000'000'000 itself, so the end
  // is exclusive. An empty or different key fails. Most malformed tokens are tried at time 0, so
  // that expiry can't be what refuses them. A token without an expiry is refused even then,
  // although its signature fits.
  for (const Case& c :
       {Case{good, "sesame", 1'999'999'999, true},
        {good, "sesame", 2'000'000'000, false},
        {good, "poppy", 1'999'999'999, false},
        {good, "", 1'999'999'999, false},
        {good, "-----BEGIN PUBLIC KEY-----", 1'999'999'999, false},
        {token(kBareHead, kPayload, "xXM42mb00za-RWf9VStBPXjTKErMAT4S_qB3CoSDL0c"), "sesame", 1'999'999'999, false},
        {token(kSignedHead, kEndless, "YXVeX79O9q6uPXDGdtWx5-bG2U5LKcjq61cxnLtUBX8"), "sesame", 0, false},
        {token(kSignedHead, kPayload, ""), "sesame", 0, false},
        {token(kPublicKeyHead, kPayload,
               "fRdCoY4KymKhSiA53oLzYdM8TNnhyKGstrskm1WOzRzmORjfUsrewh1PZZ1J1WmG1hqfy8S69JJ7AjlbV2nz2g"),
         kPublicKeyInOneLine, 0, true},
        {"OFFLINE_CLIENT." + std::string(kPayload) + ".OFFLINE_CLIENT", "sesame", 0, false},
        {"a.b", "sesame", 0, false},
        {"", "sesame", 0, false}})
    EXPECT_EQ(AccountTokenVerifier::IsGenuine(c.token, c.key, engine::UtcTime::FromUnixSeconds(c.now), serializer),
              c.isGenuine)
        << c.token << " at " << c.now << " with " << c.key;
}

}  // namespace net
