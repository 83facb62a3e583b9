#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The line that the player shows on their profile.
void SetStatus(const Player& player, const std::string& message);

/// Returns the comment as it is saved. The oldest make room for new ones.
ValueDictionary WriteOnWall(const Player& writer, const Player& owner, const std::string& text);

} // namespace LocalServer
