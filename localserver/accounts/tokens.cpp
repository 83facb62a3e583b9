/*
 * Turns secrets into lowercase hex text with OpenSSL. Registration salts `DigestOfPassword` with a
 * `NewToken`, and login repeats the digest with the saved salt and passes both digests to
 * `AreSameSecret`.
 */
#include "localserver/accounts/tokens.h"

#include "runtime/error.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <array>
#include <span>

namespace LocalServer {
namespace {

std::string ToHex(std::span<const unsigned char> bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    // The high four bits come first: byte 0x2F becomes "2f".
    for (const unsigned char byte : bytes)
        text += {digits[byte >> 4], digits[byte & 15]};
    return text;
}

} // namespace

std::string NewToken() {
    // Gives 40 hex digits.
    std::array<unsigned char, 20> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1)
        throw Engine::IoError("The system has no random numbers to give");
    return ToHex(bytes);
}

// Unsalted, so equal tokens give equal digests and an account can be found by its digest.
std::string DigestOf(std::string_view secret) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest.data());
    return ToHex(digest);
}

std::string DigestOfPassword(std::string_view password, std::string_view salt) {
    // The count isn't saved with the digest, so changing it makes every existing password fail.
    constexpr int rounds = 100'000;
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    if (PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                          reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()), rounds,
                          EVP_sha256(), digest.size(), digest.data()) != 1)
        throw Engine::IoError("A password could not be digested");
    return ToHex(digest);
}

bool AreSameSecret(std::string_view one, std::string_view other) {
    // The sizes must match first, because `CRYPTO_memcmp` reads the same number of bytes from
    // both.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

} // namespace LocalServer
