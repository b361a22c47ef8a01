/*
 * Compares Base64, SHA-256 and signature checks with results written out as constants, so that an
 * encoder and its decoder can't pass by sharing a mistake. The signature test relies on the
 * reading of Base64: its signatures are stored in the URL alphabet without padding and go through
 * FromBase64 before VerifySignature sees them.
 */
#include <gtest/gtest.h>

#include "engine/base/Encoding.h"

namespace engine {

TEST(Encoding, Base64ReadsAllCommonVariants) {
  // The lengths 0 to 3 cover each kind of padding. The last text has the bits 001111 110011 111000
  // 111111, so it ends in the value 63, which is written as '/' here and as '_' in the URL
  // alphabet.
  for (auto [text, coded] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"?>?", "Pz4/"}}) {
    EXPECT_EQ(ToBase64(BytesOf(text)), coded);
    const auto bytes = FromBase64(coded).value();
    EXPECT_EQ(std::string(bytes.begin(), bytes.end()), text);
  }
  EXPECT_EQ(FromBase64("Pz4_").value(), FromBase64("Pz4/").value());
  EXPECT_EQ(FromBase64("Zm8").value(), FromBase64("Zm8=").value());
  // A single letter left over after full groups of four holds 6 bits, too few for a byte. Padding
  // must be complete or absent and stand at the end, and blanks and line ends are not skipped.
  for (const char* broken : {"Z", "Zm9vZ", "Zm=v", "Zg=", "Z===", "Zm 9", "Zm9v\n"})
    EXPECT_FALSE(FromBase64(broken)) << broken;
}

TEST(Encoding, HashesInPieces) {
  const auto whole = Sha256::Of(BytesOf("abc"));
  EXPECT_EQ(ToHex(whole), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  Sha256 hash;
  // The second round uses the same object again: Finish must leave it as if new, or the old bytes
  // would change the second hash.
  for (int round = 0; round < 2; ++round) {
    hash.Add(BytesOf("a"));
    hash.Add(BytesOf("bc"));
    EXPECT_EQ(hash.Finish(), whole);
  }
}

TEST(Encoding, VerifiesOnlyTheSignedBytesWithTheFittingKey) {
  struct Case {
    SignatureAlgorithm algorithm;
    const char* key;
    const char* signature;
  };
  // Signatures made with the openssl program over "header.payload".
  const Case cases[] = {
      {SignatureAlgorithm::HmacSha256, "secret", "Z6t3F7LX8pCNlz7qPDsbPQ22XULNgTxKz0joUH8qO9u"},
      {SignatureAlgorithm::RsaSha256,
       "-----BEGIN PUBLIC KEY-----\n"
       "MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAr94OyFmwuVt8/3PG/IBh\n"
       "uXuf5QyvsJxuLgwycXzICmz5qpy9bRocyAFYT12Mkw8JWGRrCLL6bFyg3F6qnkTS\n"
       "F61sIjf8HTsouAI86dbzm/uig7h9RmnkYhRcKQqlkTE9Yp2gATSzhYKzAt3uJvNw\n"
       "+aYppebDS2XtVdX0rHRQV6fwbRH/Wxo9nuJxMnaW3CxLFDyBAx3x9UA1WJUzKNMg\n"
       "/hh8mJvHBQJnN0z515HSBxrKpaoz/19V0/JGJQl9gumyE2cwvYkm8qzw6RobNwou\n"
       "mX5TaPY5ZBHkKZjPvTBBxrPUbGYwFyrlI02tOX1hIVclz7hQ38EC6/q/isZ1igGt\n"
       "bwIDAQAB\n"
       "-----END PUBLIC KEY-----\n",
       "Bu4PVgfJXfM90VhlHzo6y02Xyvo35pxActJGIeETmlF962SQZItw3n-AfJlIGStmg0rnTwuNVjtg2jwIoKeEbvPSx8GjTeMU"
       "2PqqEy18lrbdsmEnsOjtYCnXOf_a8aZ805h-2rB6W41-7tHhzf2Atmtak5ff9bL8nLkZNGJRMnEBHN39z3HSOwzSck-gDJDu"
       "Lu4o-9293KpkGnkuiFlrVr0VfEG0P3T9qm5przRNSgUzQtMp7qZ_vtup2i5NfnTRVzOCvkL9U1K4UIASI4SIutAInETmDfT-"
       "sqMj3P9T65xm7nh4pXT_Ze_HfOUVf_VBoCOpMNjUxRiJtyGqmwctLg"},
      {SignatureAlgorithm::EcdsaP256,
       "-----BEGIN PUBLIC KEY-----\n"
       "MFkwEwYHKoZIzj0CAQYIKoZIzj0DAQcDQgAEFFmGK8O7WbWxqVqwN3DQ6xv3O+jp\n"
       "koc2sN3jKuk5frLZvjikgTFT2CJ6V5DH+NNGAuTXy/K6SGZmlRSZnX76nQ==\n"
       "-----END PUBLIC KEY-----\n",
       "EJI_yf_rRlgWwc5S5DQTixq8QSIIUP_GAdoNQdUNhKm1kbclFqoS-HqbDWRESKakw465660Gx_4ytVoQ94MzuA"},
  };
  for (const Case& c : cases) {
    auto signature = FromBase64(c.signature).value();
    EXPECT_TRUE(VerifySignature(c.algorithm, c.key, BytesOf("header.payload"), signature));
    EXPECT_FALSE(VerifySignature(c.algorithm, c.key, BytesOf("header.payloaD"), signature));
    EXPECT_FALSE(VerifySignature(c.algorithm, "", BytesOf("header.payload"), signature));
    for (const Case& other : cases) {
      // A key must not work for another algorithm: the text of a PEM key, for example, is also
      // tried as an HMAC secret.
      if (other.algorithm == c.algorithm) continue;
      EXPECT_FALSE(VerifySignature(other.algorithm, c.key, BytesOf("header.payload"), signature));
    }
    // Shortened last, because the checks above need the whole signature. Comparing just the bytes
    // that are given would accept this one and the empty one.
    signature.pop_back();
    EXPECT_FALSE(VerifySignature(c.algorithm, c.key, BytesOf("header.payload"), signature));
    EXPECT_FALSE(VerifySignature(c.algorithm, c.key, BytesOf("header.payload"), {}));
  }
}

}  // namespace engine
