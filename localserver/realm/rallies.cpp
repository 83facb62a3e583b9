/*
 * Runs a rally from its start, through the time in which crewmates join, to its end. `StartRally`
 * creates the fight and the meeting and schedules the departure. `JoinRally` ties a crewmate's
 * march to them, `WaitForRally` stations it on arrival, and the departure event takes along who
 * has arrived. No list of joiners is stored: they are found by searching the marches for the
 * leader's activity id, so this detail must stay unchanged while the rally lasts.
 */
#include "localserver/realm/rallies.h"

#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/activities.h"
#include "localserver/realm/attacks.h"
#include "localserver/research/action_records.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* departureEvent = "rally_leaves";
// The leader isn't counted, so a full rally has five marches.
constexpr int maxJoiners = 4;
constexpr int joinableState = 1;

void RequireMayRally(const Player& player) {
    if (!MayRally(player))
        throw Refusal("You can't take part in rallies (group attacks) yet. Open “Research” and tap “Street Smarts”. "
                      "Then research “Group Drama”.");
}

// The fight and the meeting share the id in the march, so `type` decides which one is found. The
// result is null once that activity has ended, even if the other one goes on.
std::optional<DictionaryRef> ActivityOf(State& state, const DictionaryRef& march, ActivityType type) {
    const auto id = DetailOf(march, Detail::ActivityId);
    return id ? FindObject(state, activitiesKind, {type, *id}) : std::nullopt;
}

// The intent keeps out the leader's own march, which has the same activity id. A march on its way
// home no longer counts, so sending it home is enough to take it out of the rally. Two missing ids
// would be equal here, so the leader's march must have its id already.
bool HasJoined(const DictionaryRef& march, const DictionaryRef& leadersMarch) {
    const Intent intent = IntentOf(march);
    return (intent == Intent::JoinPveRally || intent == Intent::JoinPvpRally) && !IsReturning(march) &&
           DetailOf(march, Detail::ActivityId) == DetailOf(leadersMarch, Detail::ActivityId);
}

// Includes marches that are still on the way; `ArrivedJoinersOf` leaves them out.
std::vector<DictionaryRef> AllJoinersOf(State& state, const DictionaryRef& leadersMarch) {
    std::vector<DictionaryRef> marches = AllObjects(state, marchesKind);
    std::erase_if(marches, [&](const DictionaryRef& march) { return !HasJoined(march, leadersMarch); });
    return marches;
}

void UpdateJoinerCount(State& state, const DictionaryRef& leadersMarch) {
    SetComponent(leadersMarch, ComponentType::JoinerCount, static_cast<int>(AllJoinersOf(state, leadersMarch).size()));
}

/// Ends the time in which crewmates can join a rally, because the leader leaves now. Marches that have not arrived yet
/// are sent home.
void EndRallyMeeting(const Player& owner, const DictionaryRef& arguments) {
    // The event stays scheduled if the rally ends early. It then finds no march or no meeting, and
    // does nothing.
    const auto leadersMarch = FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    const auto meeting =
        leadersMarch ? ActivityOf(owner.state, *leadersMarch, ActivityType::RallyMeeting) : std::nullopt;
    if (!meeting)
        return;
    // Works on a list made beforehand, so marches can drop out of the rally during the loop.
    // Arrived marches are stationed with the leader before the meeting in which they waited ends.
    for (const DictionaryRef& march : AllJoinersOf(owner.state, *leadersMarch)) {
        const bool hasArrived = IsStationed(march);
        if (hasArrived)
            StationIn(march, ModelType::March, *leadersMarch); // For clients, it now goes with the leader.
        else
            GoHome(OwnerOf(owner.state, march), march);
    }
    EndObject(owner.state, activitiesKind, *meeting);
    // Must follow the loop, because marches sent home no longer count. If four had joined and one
    // was late, both numbers become 3.
    UpdateJoinerCount(owner.state, *leadersMarch);
    // Nobody else can join now, so the rally's capacity becomes its current size, without the marches sent home.
    SetComponent(*leadersMarch, ComponentType::MaxJoiners,
                 static_cast<int>(AllJoinersOf(owner.state, *leadersMarch).size()));
}

/// Returns the leader's march of the rally that the call names. Refuses the call if the player can't join this rally.
DictionaryRef RequireRallyToJoin(const Call& call, const Player& player) {
    RequireMayRally(player);
    const auto leadersMarch = FindObject(player.state, marchesKind, {marchType, call.Long("target_march_id")});
    // The meeting's existence shows that the rally is still open. The fight can't show this, since
    // it remains after the departure.
    if (!leadersMarch || !IsRally(*leadersMarch) ||
        !ActivityOf(player.state, *leadersMarch, ActivityType::RallyMeeting))
        throw Refusal("This rally has already left, or it was cancelled.");
    const auto crewId = CrewIdOf(player);
    const Player leader = OwnerOf(player.state, *leadersMarch);
    // Without the check for a missing crew, two players who both have none would pass as
    // crewmates.
    if (leader.Id() == player.Id() || !crewId || crewId != CrewIdOf(leader))
        throw Refusal("You can only join rallies (group attacks) that your Crewmates start.");
    const std::vector<DictionaryRef> joiners = AllJoinersOf(player.state, *leadersMarch);
    if (std::ranges::any_of(joiners,
                            [&](const auto& march) { return OwnerOf(player.state, march).Id() == player.Id(); }))
        throw Refusal("One of your Razezes has already joined this rally.");
    // Marches on the way take up a place too. The player's march doesn't have the rally's id yet,
    // so three joiners leave room for it and four don't.
    if (joiners.size() >= maxJoiners)
        throw Refusal("This rally is full, so your Razeze can't join it.");
    return *leadersMarch;
}

const Feature feature([](Game& game) { game.AddEvent(departureEvent, EndRallyMeeting); });

} // namespace

bool MayRally(const Player& player) {
    return Attribute(player, "rally_unlock") >= 1;
}

bool IsRally(const DictionaryRef& march) {
    return march.At("level") == Value(rallyLevel);
}

int RallyDuration(const Call& call, const Player& player) {
    RequireMayRally(player);
    // The setting maps each waiting time to the level that it needs. A time that isn't in it gives
    // null and is refused. If a time needs level 2, a player whose attribute is 1 can't choose it.
    const Value& level = World::Setting("config").Get("rally_duration_levels").Get(ToText(call.Int("rally_duration")));
    if (level.IsNull() || level.As<float>() > Attribute(player, "rally_duration_level"))
        throw Refusal("You can't choose this waiting time for a rally. Choose another waiting time.");
    return call.Int("rally_duration");
}

// The march must already have its times, with the wait included in "source_time". If it is 1000
// now and "source_time" is 1300, crewmates can join from 1000 to 1300, and the event comes at
// 1300. The fight is scheduled for the arrival at the site.
void StartRally(const Player& leader, const DictionaryRef& march, const DictionaryRef& site) {
    const auto departure = march.At("source_time").As<int64_t>();
    CountAction(leader, "go_with_crew");
    SetComponent(march, ComponentType::MaxJoiners, maxJoiners);
    SetComponent(march, ComponentType::JoinerCount, 0);
    const DictionaryRef fight = AddActivity(leader, march, site, ActivityType::Fight);
    fight["scheduled_time"] = march.At("arrival_time");
    const int64_t fightId = fight.At("object_id").As<int64_t>();
    // The meeting has the same id as the fight, so that clients find the one by the other.
    const DictionaryRef meeting = AddActivity(leader, march, HomeOf(leader), ActivityType::RallyMeeting, fightId);
    meeting["state"] = joinableState;
    meeting["start_time"] = leader.Now();
    meeting["end_time"] = departure;
    SetDetail(march, Detail::ActivityId, fightId);
    SetDetail(march, Detail::ActivityOwnerId, leader.Id());
    SetDetail(march, Detail::ActivityType, ActivityType::Fight);
    leader.Schedule(departure, departureEvent, {{"march_id", march.At("object_id")}});
}

// Makes all its checks before it changes the march's details, so a refused march is never counted
// as a joiner.
void JoinRally(const Call& call, const Player& player, const DictionaryRef& march) {
    const DictionaryRef leadersMarch = RequireRallyToJoin(call, player);
    const Intent expectedIntent =
        IntentOf(leadersMarch) == Intent::RallyPvp ? Intent::JoinPvpRally : Intent::JoinPveRally;
    if (IntentOf(march) != expectedIntent ||
        DestinationOf(march) != ObjectKey(HomeOf(OwnerOf(player.state, leadersMarch))))
        throw Refusal("To join this rally, send your Razeze to the home of the player who started it.");
    const auto departureOfRally = leadersMarch.At("source_time").As<int64_t>();
    // Arriving at the very second of the departure is still accepted.
    if (march.At("arrival_time").As<int64_t>() > departureOfRally)
        throw Refusal("Your Razeze is too far away to join this rally in time.");
    // A player who joins an attack on a home must be allowed to make it, too.
    if (const auto targetUserId = DetailOf(leadersMarch, Detail::TargetUserId);
        targetUserId && expectedIntent == Intent::JoinPvpRally) {
        const Player target(player.state, static_cast<int>(*targetUserId));
        // Checked as `RallyPvp`, the leader's intent, rather than as the intent to join. It comes
        // last, so a call refused above doesn't reach it.
        CheckAttackAndDropShield(call, player, HomeOf(target), Intent::RallyPvp);
    }
    // The id can't be missing, because `RequireRallyToJoin` has found the meeting by it.
    const int64_t meetingId = *DetailOf(leadersMarch, Detail::ActivityId); // The leader's fight has the same id.
    SetDetail(march, Detail::ActivityId, meetingId);
    SetDetail(march, Detail::ActivityOwnerId, leadersMarch.At("owner_user_id"));
    SetDetail(march, Detail::ActivityType, ActivityType::RallyMeeting);
    CountAction(player, "go_with_crew");
    // Must come after the activity id is set, since the count recognizes the new joiner by it.
    UpdateJoinerCount(player.state, leadersMarch);
}

// Returns false if the meeting has ended or the march has no activity, and then leaves the march
// as it is. Being stationed is what later marks the march as arrived.
bool WaitForRally(State& state, const DictionaryRef& march) {
    const auto meeting = ActivityOf(state, march, ActivityType::RallyMeeting);
    if (meeting)
        StationIn(march, ModelType::Activity, *meeting);
    return meeting.has_value();
}

// For a march that isn't a rally, the list is empty.
std::vector<DictionaryRef> ArrivedJoinersOf(State& state, const DictionaryRef& leadersMarch) {
    std::vector<DictionaryRef> joiners =
        IsRally(leadersMarch) ? AllJoinersOf(state, leadersMarch) : std::vector<DictionaryRef>();
    std::erase_if(joiners, std::not_fn(IsStationed));
    return joiners;
}

// Works before and after the departure: activities that have already ended are skipped. The
// leader's march itself isn't sent home here.
void EndRally(State& state, const DictionaryRef& leadersMarch) {
    for (const DictionaryRef& march : AllJoinersOf(state, leadersMarch))
        GoHome(OwnerOf(state, march), march);
    for (const ActivityType type : {ActivityType::Fight, ActivityType::RallyMeeting}) {
        if (const auto activity = ActivityOf(state, leadersMarch, type))
            EndObject(state, activitiesKind, *activity);
    }
}

} // namespace LocalServer
