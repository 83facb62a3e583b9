#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The level that the player holds of a research or another requirement, or 0.
int LevelOf(const Player& player, int requirementId);

/// The sum of what the player's rooms and requirements grant.
float Attribute(const Player& player, std::string_view name);
/// A duration shortened by a speed attribute, in single precision as the client works it out.
int Hastened(const Player& player, const Value& seconds, std::string_view speedAttribute);

/// Knows the forms that the sample world uses: "ge", "all" and "any" over requirements and lands.
bool AreMet(const Player& player, const Value& prerequisites);
void RequireMet(const Player& player, const Value& prerequisites);
/// Refuses the call until the feature with that key has been unlocked.
void RequireUnfolded(const Player& player, std::string_view key);

} // namespace LocalServer
