#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the player's value of an attribute. It is the sum of what furniture, research and other sources add; see
/// `Game::AddAttributeSource`.
float Attribute(const Player& player, const std::string& name);

/// Returns the sum of all attributes in a group, rounded down. Don't use it for groups that clients compute in another
/// way.
int AttributeGroupValue(const Player& player, const std::string& group);

/// Returns a duration in seconds that is shortened by a speed attribute. It is computed in single precision, as in the
/// client.
int ShortenedDuration(const Player& player, const Value& seconds, const std::string& speedAttribute);

} // namespace LocalServer
