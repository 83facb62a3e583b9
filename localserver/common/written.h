#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// The functions below read the parameter `name`, whose text a player has written for others. They remove most invisible
// characters, which could spoil the text around it.

/// Returns the call's parameter `name`, with spaces in place of line breaks. Refuses the call if the text is longer
/// than `maxLength`, or if it has no visible characters.
std::string WrittenText(const Call& call, std::string_view name, int maxLength);
/// Returns the call's parameter `name` as a text of up to ten lines, which may be empty. Refuses the call if the text
/// is longer than `maxLength`.
std::string OptionalText(const Call& call, std::string_view name, int maxLength);
/// Like `WrittenText`, but for names. Also removes the invisible characters that `WrittenText` keeps, because two names
/// must not differ only in these.
std::string NameWithoutInvisibleCharacters(const Call& call, std::string_view name, int maxLength);

} // namespace LocalServer
