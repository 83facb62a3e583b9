/*
 * Manages crews: applying, joining, leaving, changing roles and disbanding. The membership is
 * stored with each player, and a crew's members are found by searching the players for its id.
 * Applications use the same record and differ only in their role, so most lookups here must
 * separate the two. A change first goes through `SetMembership`, which updates the player's side,
 * and then through `UpdateRoster`, which brings the crew's card up to date and informs the
 * members.
 */
#include "localserver/groups/crews.h"

#include "localserver/chat/notices.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/events/chests.h"
#include "localserver/events/contests.h"
#include "localserver/groups/invitations.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/defence.h"
#include "localserver/research/action_records.h"
#include "localserver/timers/timer_help.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* crewsKind = "crews";
constexpr const char* membershipKey = "group_info";

const Value& MembershipOf(const Player& player) {
    return player.Saved().Get(membershipKey);
}

bool IsApplicant(const Player& player) {
    // False as well for a player who has no membership at all.
    return MembershipOf(player).Get("role") == Value(CrewRole::Applicant);
}

std::vector<Player> MembersAndApplicantsOf(State& state, int crewId) {
    // Finds both kinds, since an application also carries the crew's id. `MembersOf` and
    // `ApplicantsOf` each filter this result.
    return Player::Where(state, "group_info.group_id", crewId);
}

bool IsAllowed(CrewRole role, CrewPower power) {
    const ListRef powers = World::RequireRow("group_roles", static_cast<int>(role)).Get("permission_ids").AsList();
    return std::ranges::count(powers, Value(power)) > 0;
}

DictionaryRef RosterOf(State& state, int crewId) {
    const ListRef members;
    int onlineCount = 0;
    for (const Player& member : MembersOf(state, crewId)) {
        members.Add(MemberRecord(member));
        onlineCount += IsOnline(member);
    }
    // Applicants are only counted here. Their records aren't part of the list.
    return {{"members", members},
            {"online_member_count", onlineCount},
            {"join_request_count", static_cast<int>(ApplicantsOf(state, crewId).size())}};
}

/// Sets the player's membership in a crew, or ends it if `membership` is null. An application is a membership with the
/// role `Applicant`.
void SetMembership(const Player& player, const Value& membership) {
    // Comes first because `IsApplicant` in the loop below must see the new role. With a null
    // membership, the loop clears both keys.
    player[membershipKey] = membership;
    // Copies the crew's id and tag to the player's "user", but not for an applicant. Clients read them there, for
    // example to show the tag before the player's name.
    for (const char* key : {"group_id", "group_tag"})
        player.User()[key] = IsApplicant(player) ? Value() : membership.Get(key);
    // The next four functions update other things that depend on the player's crew.
    UpdateHome(player);
    UpdateLoyalty(player);
    ForgetContestPointsForFormerCrew(player);
    UpdateInvitationAndApplicationCounts(player);
}

/// Ends the player's membership or application.
void EndMembership(const Player& player) {
    RemoveTimerHelpRequests(player); // Looks up the requests in the player's crew, so it comes first.
    SetMembership(player, nullptr);
    EndDefenceOfFormerCrewmates(player);
}

/// Updates the crew's leader and number of members, and how many applications each member may answer. Sends all members
/// the current list of members.
void UpdateRoster(State& state, int crewId) {
    // Searches anew on each call, so the memberships must already be changed when this runs. The
    // count is then right without adding or subtracting.
    const std::vector<Player> members = MembersOf(state, crewId);
    const DictionaryRef card = CrewCard(state, crewId);
    card["member_count"] = static_cast<int>(members.size());
    const DictionaryRef roster = RosterOf(state, crewId);
    for (const Player& member : members) {
        // The card's "owner_id" is derived from the members' roles. `IsCrewInWorldOf` relies on
        // it, so a new leader has to pass through here.
        if (RoleOf(member) == CrewRole::Leader)
            card["owner_id"] = member.Id();
        UpdateInvitationAndApplicationCounts(member);
        // Sends the membership together with the list of members. A client drops its list when it learns that the
        // player is in another crew, so it would lose a list that came earlier.
        state.Push({.userId = member.Id()}, {{membershipKey, MembershipOf(member)}, {"group_member_info", roster}});
    }
}

void AlertMembersWhoMayAdmit(State& state, int crewId) {
    for (const Player& member : MembersOf(state, crewId)) {
        if (IsAllowed(RoleOf(member), CrewPower::Admit))
            AlertAboutCrew(member, "Somebody would like to join your Crew.", crewId);
    }
}

void AlertCrewmatesOfNewMember(const Player& newMember) {
    const std::string message = Format("{0} has joined your Crew!", newMember["user"].Get("username"));
    for (const Player& crewmate : CrewmatesOf(newMember))
        Notify(crewmate, NoticeType::CrewAlert, {{"message", message}});
}

const Feature feature([](Game& game) {
    game.AddMember({.key = membershipKey});
    game.AddMember(crewsKind, {.key = "group"});
    // Translates a crew's id into the users who receive what is sent to the crew. Applicants
    // aren't among them.
    game.AddAudience(crewsKind, [](State& state, const std::string& crewId) {
        std::vector<Audience> members;
        for (const Player& member : MembersOf(state, std::stoi(crewId)))
            members.push_back({.userId = member.Id()});
        return members;
    });
    // Leaving in the usual way makes sure that a deleted leader is succeeded by a crewmate, or
    // that the crew is disbanded if nobody else is in it.
    game.OnDeletedPlayer([](const Player& player) { LeaveCrew(player); });
    // Sends the crew at each login, since the player may have missed changes while they were away.
    game.OnLogin([](Call& call) {
        const DictionaryRef crewState = CrewStateOf(call.Caller());
        // Both keys are missing for a player without a membership, so the login answer then stays
        // without them.
        for (const char* key : {"group", "group_member_info"}) {
            if (crewState.Contains(key))
                call.answer[key] = crewState.At(key);
        }
    });
    game.AddCall("game/group/get_user_group_status_v2/",
                 [](Call& call, const Player& player) { call.answer = CrewStateOf(player); });
});

} // namespace

// Empty for applicants too, so checks built on this treat them as players without a crew.
std::optional<int> CrewIdOf(const Player& player) {
    return IsApplicant(player) ? std::nullopt : MembershipOf(player).Get("group_id").TryAs<int>();
}

CrewRole RoleOf(const Player& player) {
    // Expects a membership or an application. The callers in this file make sure of one before
    // they ask.
    return MembershipOf(player).Get("role").As<CrewRole>();
}

std::vector<Player> MembersOf(State& state, int crewId) {
    std::vector<Player> members = MembersAndApplicantsOf(state, crewId);
    std::erase_if(members, IsApplicant);
    return members;
}

std::vector<Player> CrewmatesOf(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    if (!crewId)
        return {};
    std::vector<Player> members = MembersOf(player.state, *crewId);
    std::erase_if(members, [&](const Player& member) { return member.Id() == player.Id(); });
    return members;
}

std::vector<Player> ApplicantsOf(State& state, int crewId) {
    std::vector<Player> applicants = MembersAndApplicantsOf(state, crewId);
    std::erase_if(applicants, std::not_fn(IsApplicant));
    return applicants;
}

std::vector<Player> ApplicantsToReviewBy(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    // The crew is tested first, so the role isn't read for a player who has none.
    const bool mayAdmit = crewId && IsAllowed(RoleOf(player), CrewPower::Admit);
    return mayAdmit ? ApplicantsOf(player.state, *crewId) : std::vector<Player>();
}

DictionaryRef CrewCard(State& state, int crewId) {
    const auto crew = state.Find(crewsKind, crewId);
    if (!crew)
        throw Refusal("This Crew no longer exists.", 404);
    // The dictionary is shared with the saved crew, so what `UpdateRoster` writes to it is kept.
    return crew->At("group").AsDictionary();
}

DictionaryRef MemberRecord(const Player& member) {
    const DictionaryRef record = ProfileOf(member);
    const Value& membership = MembershipOf(member);
    for (const char* key : {"role", "group_id", "group_name"})
        record[key] = membership.Get(key);
    record["online"] = IsOnline(member);
    record["last_logged_in"] = LastSeen(member);
    // A player without a home site gets a record without coordinates.
    if (const auto home = FindObject(member.state, sitesKind, {SiteType::Home, member.Id()})) {
        record["x"] = home->At("x");
        record["y"] = home->At("y");
    }
    return record;
}

DictionaryRef CrewStateOf(const Player& player) {
    const Value& membership = MembershipOf(player);
    const DictionaryRef crewState{{membershipKey, membership}};
    for (const char* key : {"group_invite_count", "group_invite_unread_count"})
        crewState[key] = player.Saved().Get(key).AsOr(0);
    // Reads the id from the membership and not through `CrewIdOf`, so applicants also receive the
    // card and the list of members of the crew they applied to.
    if (const auto crewId = membership.Get("group_id").TryAs<int>()) {
        crewState["group"] = CrewCard(player.state, *crewId);
        crewState["group_member_info"] = RosterOf(player.state, *crewId);
    }
    return crewState;
}

int RequireOwnCrew(const Call& call, const Player& player, std::optional<CrewPower> power) {
    const int crewId = call.Int("group_id");
    // An applicant is refused here even with the right id, because `CrewIdOf` is empty for them.
    if (CrewIdOf(player) != crewId)
        throw Refusal("You aren't in this Crew.");
    if (power && !IsAllowed(RoleOf(player), *power))
        throw Refusal("Your rank in the Crew is too low to do this.");
    return crewId;
}

Player RequireMember(const Call& call, std::string_view parameter, int crewId, bool isApplicant) {
    const Player member(call.state, call.Int(parameter));
    // Both the crew and the standing must match. Somebody who has been admitted in the meantime is
    // refused where an applicant is expected, and an applicant is refused where a member is
    // expected.
    if (MembershipOf(member).Get("group_id") != Value(crewId) || IsApplicant(member) != isApplicant)
        throw Refusal(isApplicant ? "This player is no longer waiting to join your Crew."
                                  : "This player isn't in your Crew.");
    return member;
}

void RequireNoCrew(const Player& player) {
    // Applicants pass this check. `JoinCrewAs` ends their earlier application if they turn to
    // another crew.
    if (CrewIdOf(player))
        throw Refusal("You're already in a Crew. Leave it first.");
}

bool HasFreePlace(State& state, int crewId) {
    // With a limit of 30, the 30th member still fits in and the 31st doesn't. Applicants take up
    // no place, and a card without a limit admits practically any number.
    return std::ssize(MembersOf(state, crewId)) < CrewCard(state, crewId).Get("member_limit").AsOr(INT_MAX);
}

bool IsCrewInWorldOf(const Player& player, const DictionaryRef& card) {
    // A crew lives in the world of its leader. A leader can't move to another world.
    return WorldIdOf(player) == WorldIdOf({player.state, card.At("owner_id").As<int>()});
}

// `JoinCrewAs` tests neither of these conditions itself, so this check belongs before it.
void RequireMayJoin(const Player& newcomer, int crewId) {
    if (!IsCrewInWorldOf(newcomer, CrewCard(newcomer.state, crewId)))
        throw Refusal("Only players who live in the same city as this Crew can join it.");
    if (!HasFreePlace(newcomer.state, crewId))
        throw Refusal("This Crew is full, so nobody else can join right now.");
}

void JoinCrewAs(const Player& player, int crewId, CrewRole role) {
    // Fetched before anything changes: if the crew no longer exists, the refusal comes while the
    // player still has their former membership.
    const DictionaryRef card = CrewCard(player.state, crewId);
    // An applicant who is admitted already has this "group_id".
    const bool isNewToCrew = MembershipOf(player).Get("group_id") != Value(crewId);
    const bool isOnlyApplying = role == CrewRole::Applicant;
    // An applicant who is being admitted skips this. `LeaveCrew` would end the application and
    // tell the members about a roster that is about to change again.
    if (isNewToCrew) {
        // A player has only one membership, and an application is one, too. So applicants also leave their former crew.
        LeaveCrew(player);
        if (isOnlyApplying)
            AlertMembersWhoMayAdmit(player.state, crewId);
    }
    // Replaces the whole record, so nothing from a former crew remains in it.
    SetMembership(player, DictionaryRef{{"group_id", crewId},
                                        {"group_name", card.At("name")},
                                        {"group_tag", card.At("tag")},
                                        {"group_avatar_id", card.At("group_avatar_id")},
                                        {"role", role}});
    // Needed for applications as well, since the roster carries the number of open requests.
    UpdateRoster(player.state, crewId);
    // What follows is for real members. An applicant keeps their invitations and isn't announced.
    if (isOnlyApplying)
        return;
    CountAction(player, "join_crew");
    WithdrawInvitationsTo(player);
    AnnounceJoin(player);
    AlertCrewmatesOfNewMember(player);
}

void Admit(const Player& applicant, int crewId) {
    JoinCrewAs(applicant, crewId, CrewRole::Member);
    AlertAboutCrew(applicant, "You're now a member of the Crew {0}!", crewId);
}

void LeaveCrew(const Player& player, Departure departure) {
    // Applicants have a "group_id", too. For them, this ends the application.
    const auto crewId = MembershipOf(player).Get("group_id").TryAs<int>();
    if (!crewId)
        return;
    // Empty for applicants, who have no crewmates.
    const std::vector<Player> others = CrewmatesOf(player);
    const bool isLeader = RoleOf(player) == CrewRole::Leader;
    // A leader who is alone takes the crew with them. `Disband` also ends the leader's own
    // membership and any open applications, so nothing is left to do here.
    if (isLeader && others.empty())
        return Disband(player.state, *crewId);
    // The others can't be empty here, so there is always a successor. If several share the highest
    // rank, the first one found is chosen.
    if (isLeader) {
        // A higher role has a lower number.
        const Player successor = *std::ranges::min_element(others, {}, RoleOf);
        // The crew briefly has two leaders. The `UpdateRoster` below, after the old leader's
        // membership has ended, finds only the successor and settles "owner_id".
        SetRole(successor, CrewRole::Leader);
    }
    // Has to be read before `EndMembership`, which clears the role: afterwards a former applicant
    // would look like a member and their departure would be announced.
    const bool wasMember = !IsApplicant(player);
    EndMembership(player);
    UpdateRoster(player.state, *crewId);
    if (wasMember)
        AnnounceDeparture(player, *crewId, departure);
}

// Expects a player who is in a crew. It changes this one role only, so when leadership is handed
// over, the former leader's role has to be changed separately.
void SetRole(const Player& member, CrewRole role) {
    member.Rows(membershipKey)["role"] = role;
    UpdateRoster(member.state, *CrewIdOf(member));
}

void ShowToCrew(const Player& player) {
    // Does nothing for applicants, who don't appear in the list of members.
    if (const std::optional<int> crewId = CrewIdOf(player))
        UpdateRoster(player.state, *crewId);
}

void Disband(State& state, int crewId) {
    // Collected once at the start, because the search by crew id finds nobody after the
    // memberships have ended.
    const std::vector<Player> membersAndApplicants = MembersAndApplicantsOf(state, crewId);
    for (const Player& member : membersAndApplicants) {
        if (RoleOf(member) != CrewRole::Leader)
            AlertAboutCrew(member, "The Crew {0} has been disbanded.", crewId);
    }
    // Calls `EndMembership` directly. `LeaveCrew` would appoint a successor, update the roster for
    // each departure and finally come back to `Disband`.
    std::ranges::for_each(membersAndApplicants, EndMembership);
    WithdrawInvitations(state, crewId);
    ForgetCrewChat(state, crewId);
    // Comes last because `AlertAboutCrew` above still needs the crew's card for its name.
    state.Remove(crewsKind, crewId);
}

// "{0}" in the message stands for the crew's name. The crew must still exist, even for a message
// without it, since `CrewCard` refuses the call otherwise.
void AlertAboutCrew(const Player& player, const char* message, int crewId) {
    Notify(player, NoticeType::CrewAlert, {{"message", Format(message, CrewCard(player.state, crewId).At("name"))}});
}

} // namespace LocalServer
