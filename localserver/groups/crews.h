#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class CrewRole { Leader = 1, Organiser = 2, Member = 3, Applicant = 4 };

// A crew is a document of the kind "crews", whose "group" is its public card. Who is in it stands in each
// player's "group_info".

/// Nothing for a player without a crew, or one who has only applied.
std::optional<int> CrewIdOf(const Player& player);

/// Everybody in a crew, applicants left out.
std::vector<Player> MembersOf(State& state, int crewId);
/// The others in the player's crew, if there is one.
std::vector<Player> CrewmatesOf(const Player& player);

/// Whatever the crew's rules and size.
void EnterCrew(const Player& player, int crewId, CrewRole role = CrewRole::Member);

} // namespace LocalServer
