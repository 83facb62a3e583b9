#pragma once

#include <string>
#include <string_view>

namespace LocalServer {

/// Returns a random text that nobody can guess.
std::string NewToken();

/// Returns the digest that is saved in place of a token.
std::string DigestOf(std::string_view secret);
/// Returns the digest that is saved in place of a password. It is slow on purpose, since a password may be easy to
/// guess.
std::string DigestOfPassword(std::string_view password, std::string_view salt);

/// Compares two secrets. For texts of equal length, this always takes the same time, so that nobody can guess a secret
/// piece by piece.
bool AreSameSecret(std::string_view one, std::string_view other);

} // namespace LocalServer
