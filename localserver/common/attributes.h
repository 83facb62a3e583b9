#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The sum of what everything that the player has grants; see `Game::AddAttributeSource`.
float Attribute(const Player& player, const std::string& name);

/// What the client makes of a group whose attributes are only added up.
int GroupValue(const Player& player, const std::string& group);

/// A duration shortened by a speed attribute, in single precision as the client works it out.
int Hastened(const Player& player, const Value& seconds, const std::string& speedAttribute);

} // namespace LocalServer
