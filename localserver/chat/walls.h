#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Sets the player's motto, which others see on the player's profile.
void SetMotto(const Player& player, const std::string& message);

/// Writes a comment on the wall of the owner's profile, and returns its saved record. If the wall is full, the oldest
/// comment is removed.
DictionaryRef WriteOnWall(const Player& writer, const Player& owner, const std::string& text);

} // namespace LocalServer
