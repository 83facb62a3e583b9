#pragma once

#include "localserver/chat/channels.h"
#include "localserver/core/call.h"

namespace LocalServer {

enum class CrewRole { Leader = 1, Organiser = 2, Member = 3, Applicant = 4 };
enum class CrewPower { Disband = 1, ChangeRole = 3, Kick = 4, AcceptJoin = 6, EditNotice = 9 };

// A crew is a document of the kind "crews", whose "group" is its public card. Who is in it stands in each
// player's "group_info".

/// Nothing for a player without a crew, or one who has only applied.
std::optional<int> CrewIdOf(const Player& player);
/// Of a member or an applicant.
CrewRole RoleOf(const Player& player);

/// Everybody in a crew, applicants left out.
std::vector<Player> MembersOf(State& state, int crewId);
/// The others in the player's crew, if there is one.
std::vector<Player> CrewmatesOf(const Player& player);
std::vector<Player> ApplicantsOf(State& state, int crewId);
/// Those whom the player may let in.
std::vector<Player> ApplicantsFor(const Player& player);

/// Refuses the call when there is no such crew.
ValueDictionary CrewCard(State& state, int crewId);
/// A member in lists of members.
ValueDictionary MemberRecord(const Player& member);

/// The caller's crew, which the call's "group_id" must name. Refuses the call of one who only applied, and of
/// one whose rank lacks the power.
int OwnCrew(const Call& call, const Player& player, std::optional<CrewPower> power = {});
/// The player whom the call names, who must be in that crew, or wait to be.
Player NamedMember(const Call& call, std::string_view parameter, int crewId, bool isApplicant = false);

void RequireNoCrew(const Player& player);
/// Whether the crew of that card lives in the player's city.
bool IsOfWorldOf(const Player& player, const ValueDictionary& card);
bool HasRoom(State& state, int crewId);
/// Refuses the call when the crew is full, or lives in another city than the newcomer.
void RequireRoomFor(const Player& newcomer, int crewId);

/// Whatever the crew's rules and size. Leaves the crew that the player was in.
void EnterCrew(const Player& player, int crewId, CrewRole role = CrewRole::Member);
/// The same with one who has applied, who is told.
void Admit(const Player& applicant, int crewId);
/// A leader's place goes to the next in rank, and with the last member the crew ends.
void LeaveCrew(const Player& player, Departure departure = Departure::Left);
void SetRole(const Player& member, CrewRole role);
/// Shows the player's crew, if there is one, who they are by now.
void ShowToCrew(const Player& player);
void Disband(State& state, int crewId);

/// Tells a player with a toast what is new with the crew, whose name takes the place of {0}. On it a client without a
/// socket asks how it stands with the crew.
void Alert(const Player& player, const char* message, int crewId);

/// The player's membership, with the card of the crew and who is in it.
ValueDictionary CrewStatusOf(const Player& player);

} // namespace LocalServer
