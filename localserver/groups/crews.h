#pragma once

#include "localserver/chat/channels.h"
#include "localserver/core/call.h"

namespace LocalServer {

enum class CrewRole { Leader = 1, Organiser = 2, Member = 3, Applicant = 4 };
enum class CrewPower { Disband = 1, ChangeRole = 3, Kick = 4, Admit = 6, EditProfile = 9 };

// A crew is a document of the kind "crews". Its member "group" is what everybody can see of the crew; see `CrewCard`.
// The document doesn't list the members. Instead, the "group_info" of each player says in which crew they are.

/// Returns the id of the player's crew, or null. An applicant has no crew yet.
std::optional<int> CrewIdOf(const Player& player);
/// Returns the role of a member or an applicant in their crew.
CrewRole RoleOf(const Player& player);

/// Returns all members of a crew, without the applicants.
std::vector<Player> MembersOf(State& state, int crewId);
/// Returns the other members of the player's crew. Empty for a player without a crew.
std::vector<Player> CrewmatesOf(const Player& player);
std::vector<Player> ApplicantsOf(State& state, int crewId);
/// Returns the applicants whom the player may admit. Empty if the player's role doesn't allow this.
std::vector<Player> ApplicantsToReviewBy(const Player& player);

/// Returns what everybody can see of a crew, such as its name. Refuses the call if the crew doesn't exist.
DictionaryRef CrewCard(State& state, int crewId);
/// Returns what the list of a crew's members says about this member, such as their role.
DictionaryRef MemberRecord(const Player& member);

/// Returns the id of the crew that the call's "group_id" names. Refuses the call if the player isn't a member of this
/// crew, or if `power` is given and their role doesn't include it.
int RequireOwnCrew(const Call& call, const Player& player, std::optional<CrewPower> power = {});
/// Returns the player whose id is in this parameter of the call. Refuses the call if they aren't a member of the crew.
/// With `isApplicant`, they must be an applicant, and not a member.
Player RequireMember(const Call& call, std::string_view parameter, int crewId, bool isApplicant = false);

void RequireNoCrew(const Player& player);
/// Whether the crew lives in the same world as the player. `card` is the result of `CrewCard`.
bool IsCrewInWorldOf(const Player& player, const DictionaryRef& card);
bool HasFreePlace(State& state, int crewId);
/// Refuses the call if the crew is full, or if the newcomer lives in another world.
void RequireMayJoin(const Player& newcomer, int crewId);

/// Makes the player a member of the crew, or an applicant, without checking the crew's rules and size. The player
/// leaves their previous crew.
void JoinCrewAs(const Player& player, int crewId, CrewRole role);
/// Makes an applicant a member of the crew, and notifies them. Doesn't check the size of the crew.
void Admit(const Player& applicant, int crewId);
/// Removes a member or an applicant from their crew. If a leader leaves, the member with the next highest role becomes
/// the leader. If the last member leaves, the crew is disbanded.
void LeaveCrew(const Player& player, Departure departure = Departure::Left);
void SetRole(const Player& member, CrewRole role);
/// Sends the player's crew the current list of members, because something in it has changed, such as the player's name.
/// Does nothing for a player without a crew.
void ShowToCrew(const Player& player);
void Disband(State& state, int crewId);

/// Sends a player a notice about a crew, which clients show as a toast. In `message`, {0} stands for the crew's name. A
/// client that receives this also asks for the state of the player's crew.
void AlertAboutCrew(const Player& player, const char* message, int crewId);

/// Returns the player's crew membership or application, the crew with its members, and how many invitations or
/// applications wait for the player's answer.
DictionaryRef CrewStateOf(const Player& player);

} // namespace LocalServer
