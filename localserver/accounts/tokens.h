#pragma once

#include <string>
#include <string_view>

namespace LocalServer {

/// A text that cannot be guessed.
std::string NewToken();

/// What is saved in place of a token.
std::string DigestOf(std::string_view secret);
/// The same for a password, which may be guessable; slow on purpose.
std::string DigestOfPassword(std::string_view password, std::string_view salt);

/// Takes as long whatever the two have in common, so that nobody can guess a secret bit by bit.
bool AreSameSecret(std::string_view one, std::string_view other);

} // namespace LocalServer
