#pragma once

#include "localserver/game/household.h"

namespace LocalServer {

/// The level that the household holds of a research or another requirement, or 0.
int LevelOf(const Household& household, int requirementId);

/// The sum of what the household's rooms and requirements grant.
float Attribute(const Household& household, std::string_view name);
/// A duration shortened by a speed attribute, in single precision as the client works it out.
int Hastened(const Household& household, const Value& seconds, std::string_view speedAttribute);

/// Knows the forms that the sample world uses: "ge", "all" and "any" over requirements and lands.
bool AreMet(const Household& household, const Value& prerequisites);
void RequireMet(const Household& household, const Value& prerequisites);
/// Refuses the call until the feature with that key has been unlocked.
void RequireUnfolded(const Household& household, std::string_view key);

} // namespace LocalServer
