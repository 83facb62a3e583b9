#pragma once

#include <string>
#include <string_view>

namespace LocalServer {

/// A text that cannot be guessed.
std::string NewToken();

/// What is saved in place of a token or a password.
std::string DigestOf(std::string_view secret);

} // namespace LocalServer
