#include "localserver/events/contests.h"

#include "localserver/cast/deeds.h"
#include "localserver/chat/mail.h"
#include "localserver/common/attributes.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/events/leaderboards.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "localserver/story/quest_run.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <algorithm>
#include <map>

// The contests of the table "competitions" take place again and again. Each time is called a run. The dates of the runs
// aren't saved, since they can be computed.
//
// The member "contests" of a player has the player's records of single runs. In a record, "collected" lists the levels
// whose prizes the player has collected. "is_invited" says whether the player has an invitation. "is_passed_on" says
// whether they have this invitation because they won nothing in an earlier run.
//
// The points of all players in a run are saved in one document, since a ranking needs all of them. This document is
// removed when the prizes of the run have been given.

namespace LocalServer {
namespace {

constexpr const char* contestsKey = "contests";
constexpr const char* pointsKind = "contest_points";
constexpr const char* contestsUnfolding = "COMPETITION_CLIENT";
constexpr const char* submitHomePath = "game/equipment/land/snapshot";
constexpr const char* worldCreatedKey = "contests_since";
constexpr const char* invitationIsFromEarlierRunKey = "is_passed_on";
constexpr const char* collectPrizesPath = "game/competition/collect_rewards/";
constexpr const char* conclusionEvent = "contest_conclusion";
constexpr const char* endEvent = "contest_end";
constexpr const char* submissionsCounter = "guests";

constexpr int64_t secondsBetweenRuns = 900;
constexpr int64_t secondsBeforeStart = 180;
constexpr int64_t secondsRunning = 600;
/// How long players can collect their prizes after a run. Then the server gives them the remaining prizes.
constexpr int64_t secondsToCollect = 300;
constexpr int secondsBetweenPrizeGivings = 30;
/// A new save begins as if contests had been announced earlier: contest 1 `firstHeadStart` seconds before the save was
/// created, contest 2 another `headStartPerContest` seconds before that, and so on. So the four contests begin at
/// different times, which are evenly spread over `secondsBetweenRuns`.
constexpr int64_t firstHeadStart = 120, headStartPerContest = 225;
constexpr int secondsBetweenSubmissions = 60;

/// All players are in the same class and division.
constexpr int singleClassId = 1, singleDivisionId = 1;
constexpr int unlockedState = 0, lockedState = 1;
enum class Threshold { Score = 1, Rank = 2 };

struct Run {
    int id;
    const Value& contest;
    int64_t announced;

    int64_t Start() const { return announced + secondsBeforeStart; }
    int64_t End() const { return Start() + secondsRunning; }
    int64_t Expiry() const { return End() + secondsToCollect; }
    bool IsRunning(int64_t now) const { return now >= Start() && now < End(); }

    const Value& Property(const char* name) const { return contest.Get("properties").Get(name); }
    bool IsForCrews() const { return Property("participant_fn") == Value("group"); }
    bool ComparesHomes() const { return Property("ui_type") == Value("land_equipment"); }
};

/// The id of a run is the number of the run, times `idStepBetweenRuns`, plus the id of the contest.
constexpr int idStepBetweenRuns = 100;

/// Finds a run by its id. Returns null if the tables no longer have the contest.
std::optional<Run> FindRun(State& state, int id) {
    const int contestId = id % idStepBetweenRuns, runNumber = id / idStepBetweenRuns;
    const Value& contest = World::Table("competitions").Get(ToText(contestId));
    // The first run counts as announced before the world was created. How long before depends on the contest, so that
    // the contests don't all begin at the same time.
    const int64_t headStart = firstHeadStart + (contestId - 1) * headStartPerContest;
    const int64_t firstAnnouncement = state.Global().Get(worldCreatedKey).AsOrDefault<int64_t>() - headStart;
    if (contest.IsNull())
        return std::nullopt;
    return Run{id, contest, firstAnnouncement + runNumber * secondsBetweenRuns};
}

/// Returns the announced runs of a contest that have not expired at `time`, and then the next run, which is still to be
/// announced. Clients receive it early, but don't show it before it is announced.
std::vector<Run> UnexpiredRuns(State& state, int contestId, int64_t time) {
    // The id of the first run, which has the number 0, equals the id of the contest.
    const Run firstRun = FindRun(state, contestId).value();
    const int64_t latestAnnouncedNumber = (time - firstRun.announced) / secondsBetweenRuns;
    std::vector<Run> runs;
    // At most two announced runs are unexpired at the same time: the latest one, and the one before it.
    for (int64_t number = std::max<int64_t>(latestAnnouncedNumber - 1, 0); number <= latestAnnouncedNumber + 1;
         ++number) {
        const Run run = FindRun(state, static_cast<int>(number * idStepBetweenRuns + contestId)).value();
        if (time < run.Expiry())
            runs.push_back(run);
    }
    return runs;
}

std::vector<Run> CurrentRuns(State& state) {
    std::vector<Run> runs;
    for (const auto& [id, contest] : World::Table("competitions").AsDictionary())
        std::ranges::move(UnexpiredRuns(state, std::stoi(id), state.Now()), std::back_inserter(runs));
    return runs;
}

Run RequireCurrentRun(State& state, int id) {
    for (const Run& run : CurrentRuns(state)) {
        if (run.id == id)
            return run;
    }
    throw Refusal("This contest is over.");
}

Run RequireRunInCall(const Call& call) {
    return RequireCurrentRun(call.state, call.Int("competition_instance_id"));
}

/// Returns the player's record for a run of a contest. Adds it if it is missing.
DictionaryRef RecordOfRun(const Player& player, const Run& run) {
    return DictionaryAt(player.Rows(contestsKey), ToText(run.id));
}

bool IsInvited(const Player& player, const Run& run) {
    return player.Row(contestsKey, run.id).Get("is_invited").AsOr(false);
}

/// Returns the id under which the player takes part. In a contest between crews, this is the id of their crew, or null
/// for a player without a crew.
std::optional<int> ParticipantIdOf(const Player& player, const Run& run) {
    return run.IsForCrews() ? CrewIdOf(player) : player.Id();
}

/// Returns the points in a run of a contest. The keys are the ids of the participants, which are players or crews. Each
/// value maps the ids of players to the points that they have earned for this participant.
DictionaryRef PointsInRun(State& state, const Run& run) {
    return state.Document(pointsKind, run.id);
}

int64_t PointsOfPlayer(const Player& player, const Run& run) {
    const Value points = PointsInRun(player.state, run).Get(Value(ParticipantIdOf(player, run)).ToString());
    return points.Get(ToText(player.Id())).AsOrDefault<int64_t>();
}

void SetPoints(const Player& player, const Run& run, int64_t points) {
    const std::string participantId = ToText(ParticipantIdOf(player, run).value());
    DictionaryAt(PointsInRun(player.state, run), participantId)[ToText(player.Id())] = points;
}

/// Ranks the participants of a run. A crew's score is the sum of its members' points.
std::vector<Place> Ranking(State& state, const Run& run) {
    std::map<int, int64_t> scores;
    for (const auto& [participantId, pointsByPlayer] : PointsInRun(state, run)) {
        for (const auto& [userId, points] : pointsByPlayer.AsDictionary())
            scores[std::stoi(participantId)] += points.As<int64_t>();
    }
    return Rank(scores);
}

/// Whether a score or a rank is enough for a prize. A rank only counts when the run has ended.
bool HasReached(const Value& prize, int64_t score, std::optional<int> rank, bool hasEnded) {
    const int threshold = prize.Get("threshold_min").As<int>();
    if (prize.Get("threshold_type") == Value(Threshold::Score))
        return score >= threshold;
    return hasEnded && rank >= threshold && rank <= prize.Get("threshold_max").AsOr(threshold);
}

DictionaryRef StandingInRun(const Player& player, const Run& run) {
    const std::optional<int> participantId = ParticipantIdOf(player, run);
    const std::vector<Place> ranking = Ranking(player.state, run);
    // Finds no place if nobody has earned points for this participant, or if the player lacks the crew to take part.
    const auto ownPlace = std::ranges::find(ranking, participantId, &Place::id);
    const bool isRanked = ownPlace != ranking.end();
    const int64_t score = isRanked ? ownPlace->score : 0;
    const std::optional<int> rank = isRanked ? std::optional(ownPlace->rank) : std::nullopt;

    const Value& record = player.Row(contestsKey, run.id);
    const auto collected = record.Get("collected").AsOrDefault<ListRef>();
    const bool hasEnded = player.Now() >= run.End();
    const ListRef uncollected;
    for (const Value& prize : run.contest.Get("rewards").Get(ToText(singleClassId)).AsList()) {
        const Value& level = prize.Get("level");
        if (std::ranges::count(collected, level) == 0 && HasReached(prize, score, rank, hasEnded))
            uncollected.Add(level);
    }
    // In some contests, players need an invitation to collect their prizes. Such a contest has a product that brings an
    // invitation. When it has ended, clients must not offer this product to players who have won nothing.
    const bool needsInvitation = !run.Property("unlock_product_id").IsNull() && !(hasEnded && uncollected.IsEmpty());
    const bool isUnlocked = !needsInvitation || IsInvited(player, run);
    return {{"competition_instance_id", run.id},
            {"class_id", singleClassId},
            {"division_id", singleDivisionId},
            {"participant_id", participantId},
            {"state", isUnlocked ? unlockedState : lockedState},
            {"levels_collected", collected},
            {"uncollected_levels", isUnlocked ? uncollected : ListRef()},
            {"global_collect_unlocked", isUnlocked},
            {"last_updated_date", player.Now()},
            {"progress", DictionaryRef{{"score", score}, {"rank", rank}, {"last_updated_date", player.Now()}}}};
}

/// Adds all current contests to the answer, with the player's score and rank. Contests that have not changed are
/// included, because some prerequisites depend on running contests, and clients check these prerequisites when they
/// receive contests.
void AddContests(const DictionaryRef& answer, const Player& player) {
    const DictionaryRef instances = DictionaryAt(answer, "competition_instances");
    const DictionaryRef standings = DictionaryAt(answer, "competition_progresses");
    for (const Run& run : CurrentRuns(player.state)) {
        instances.Set(ToText(run.id), DictionaryRef{{"instance_id", run.id},
                                                    {"competition_id", run.contest.Get("id")},
                                                    {"visible_start_date", run.announced},
                                                    {"visible_end_date", run.Expiry()},
                                                    {"progression_start_date", run.Start()},
                                                    {"progression_end_date", run.End()},
                                                    {"reward_start_date", run.End()},
                                                    {"reward_end_date", run.Expiry()},
                                                    {"last_updated_date", run.announced}});
        standings.Set(ToText(run.id), StandingInRun(player, run));
    }
}

/// Tells the client to remove a run of a contest.
void RemoveFromClient(const DictionaryRef& answer, int64_t runId) {
    DictionaryAt(answer, "competition_instances").Set(ToText(runId), nullptr);
}

void PollContests(Call& call, const Player& player) {
    // `AddContests` then adds the ones that still exist.
    for (const int64_t id : call.Longs("existing_competition_instance_ids"))
        RemoveFromClient(call.answer, id);
    AddContests(call.answer, player);
}

/// Returns how many points the contest gives for an action. `deedType` is the "action_hook_type" of the action.
int64_t PointsForDeed(const Run& run, int deedType) {
    int64_t points = 0;
    // The basic points are in "score_views". The "points" of an action are a factor for them.
    for (const Value& action : run.Property("actions_description").AsList()) {
        if (action.Get("action_hook_type") != Value(deedType))
            continue;
        const auto basePoints = run.contest.Get("score_views").Get(ToText(deedType)).Get("points").As<int64_t>();
        const int64_t factor = std::stoll(action.Get("points").AsText());
        points += basePoints * factor;
    }
    return points;
}

/// Adds the points for a deed to the player's score in all running contests. Returns true if the player's client must
/// receive the new score.
bool AddPointsForDeed(const Player& player, int deedType) {
    // A player whose account was deleted earns no points, although one of their marches may still come home with
    // something.
    if (HasDeletedAccount(player) || !IsUnfolded(player, contestsUnfolding))
        return false;
    bool hasScored = false;
    for (const Run& run : CurrentRuns(player.state)) {
        const int64_t points =
            run.IsRunning(player.Now()) && ParticipantIdOf(player, run) ? PointsForDeed(run, deedType) : 0;
        if (points == 0)
            continue;
        SetPoints(player, run, PointsOfPlayer(player, run) + points);
        hasScored = true;
    }
    return hasScored && !IsNeighbour(player);
}

/// Gives the player all prizes that they have won in a run but not collected. If `onlyLevel` is a level, gives only
/// the prizes of this level.
ListRef GrantPrizes(const Player& player, const Run& run, std::optional<int> onlyLevel = {}) {
    const ListRef prizes;
    const ListRef collected = ListAt(RecordOfRun(player, run), "collected");
    const ListRef uncollected = StandingInRun(player, run).At("uncollected_levels").AsList();
    for (const Value& prize : run.contest.Get("rewards").Get(ToText(singleClassId)).AsList()) {
        const Value& level = prize.Get("level");
        if (std::ranges::count(uncollected, level) == 0 || (onlyLevel && level != Value(onlyLevel)))
            continue;
        collected.Add(level);
        for (const Value& reward : GrantAll(player, prize.Get("rewards")))
            prizes.Add(reward);
    }
    return prizes;
}

void CollectPrizes(Call& call, const Player& player) {
    const Run run = RequireRunInCall(call);
    if (ParticipantIdOf(player, run) != call.Int("participant_id"))
        throw Refusal("You aren't taking part in this contest, so you can't collect its prizes.");
    // Without a level, the call collects the player's remaining prizes in this run. This is no error if there are none.
    const std::optional<int> prizeLevel = call.Has("level") ? std::optional(call.Int("level")) : std::nullopt;
    const ListRef prizes = GrantPrizes(player, run, prizeLevel);
    const ListRef collectedLevels = ListAt(RecordOfRun(player, run), "collected");
    // The player may have collected the prize by an earlier call whose answer was lost. This is no error.
    const bool isCollected = std::ranges::count(collectedLevels, Value(prizeLevel)) > 0;
    if (prizeLevel && !isCollected)
        throw Refusal("You can't collect this prize yet. First you have to win it. For the Garden Ball, you also need "
                      "a Ball Invitation.");
    call.answer["collected_rewards"] = prizes;
    AddContests(call.answer, player);
}

void InviteToRun(const Player& player, const Run& run) {
    RecordOfRun(player, run)["is_invited"] = true;
    // Saves the player's points for this run, even if they are 0. Otherwise, `ConcludeRun` would not run for a player
    // who earns none.
    SetPoints(player, run, PointsOfPlayer(player, run));
}

/// Invites a player who has won nothing in the run `lostRun` to another run of the same contest. This is the first run
/// that has not ended and to which the player is not invited yet.
void InviteToNextRun(const Player& player, const Run& lostRun) {
    // Doesn't use `Now`, which is the time for which the current event was scheduled. This may be long ago if the
    // server was closed at that time.
    const int64_t now = player.state.ReadClock();
    // The next run of the same contest has an id that is higher by `idStepBetweenRuns`. It always exists, because runs
    // are computed from their ids.
    for (int id = lostRun.id;; id += idStepBetweenRuns) {
        const Run next = FindRun(player.state, id).value();
        if (now >= next.End() || IsInvited(player, next))
            continue;
        InviteToRun(player, next);
        RecordOfRun(player, next)[invitationIsFromEarlierRunKey] = true;
        return;
    }
}

/// Ends a run of a contest for a player. Gives them the prizes that they have not collected. If they were invited to
/// this run but have won nothing, invites them to another run. They get only one letter about this for each invitation
/// that they have bought.
void ConcludeRun(const Player& player, const Run& run) {
    const std::string title = run.contest.Get("title").AsText();
    if (const ListRef prizes = GrantPrizes(player, run); !prizes.IsEmpty()) {
        // A player gets the prizes of their crew even if they have no points themselves. In this case they get no
        // letter, because there could be one after each run, and no quest counts the prizes.
        if (PointsOfPlayer(player, run) > 0) {
            CountForQuests(player, collectPrizesPath); // As if the player had collected them.
            SendRewardMail(player, title, "The contest is over, and we did well!", prizes);
        }
    } else if (IsInvited(player, run) && ListAt(RecordOfRun(player, run), "collected").IsEmpty()) {
        InviteToNextRun(player, run);
        const bool hadInvitationFromEarlierRun = RecordOfRun(player, run).Contains(invitationIsFromEarlierRunKey);
        if (!hadInvitationFromEarlierRun)
            SendMail(player, "Mabel", title,
                     "We haven't won a prize this time. But your invitation is also valid for the next ball!");
    }
    player.Rows(contestsKey).Remove(ToText(run.id));
    const DictionaryRef update;
    AddContests(update, player);
    RemoveFromClient(update, run.id);
    player.state.Push({.userId = player.Id()}, update);
}

/// Removes a player from the contests that have not ended, because their account is deleted. The points that they have
/// earned for their crew are removed when they leave it; see `ForgetContestPointsForFormerCrew`.
void RemoveFromContests(const Player& player) {
    for (const Run& run : CurrentRuns(player.state)) {
        // After the end of a run, removing the player could change the ranks of other players, and so their prizes. So
        // the player stays in the ranking.
        if (!run.IsForCrews() && player.Now() < run.End())
            PointsInRun(player.state, run).Remove(ToText(player.Id()));
    }
}

/// Returns the ids of the players who may have won prizes in a run. If crews compete in this contest, these are all
/// members of the crews.
std::vector<int> PossibleWinnersOf(State& state, const Run& run) {
    std::vector<int> ids;
    for (const std::string& participantId : PointsInRun(state, run).Keys()) {
        if (!run.IsForCrews()) {
            ids.push_back(std::stoi(participantId));
            continue;
        }
        for (const Player& member : MembersOf(state, std::stoi(participantId)))
            ids.push_back(member.Id());
    }
    return ids;
}

/// Ends the contest runs that have expired. Each player gets their remaining prizes in a scheduled event of their own,
/// so that an error for one player doesn't affect the others. A last event deletes the points of the run.
void ConcludeFormerRuns(State& state) {
    for (const std::string& id : state.Ids(pointsKind)) {
        const std::optional<Run> run = FindRun(state, std::stoi(id)); // Null if an update has removed the contest.
        if (run && state.Now() < run->Expiry())
            continue;
        for (const int userId : run ? PossibleWinnersOf(state, *run) : std::vector<int>())
            state.Schedule(state.Now(), conclusionEvent, {{"user_id", userId}, {"run_id", run->id}});
        state.Schedule(state.Now(), endEvent, {{"run_id", id}});
    }
}

DictionaryRef RowWithProfile(const Player& player) {
    const DictionaryRef profile = ProfileOf(player);
    return {{"group_id", profile.Get("group_id")},
            {"group_tag", profile.Get("group_tag")},
            {"avatar_type", profile.Get("avatar_type")},
            {"avatar_id", profile.Get("avatar_id")}};
}

void GetLeaderboard(Call& call, const Player& player) {
    const Run run = RequireRunInCall(call);
    call.Expect("class_id", singleClassId);
    call.Expect("division_id", singleDivisionId);
    call.Int("leaderboard_type"); // Only refuses the call if this isn't a number: there is a single leaderboard.
    const ListRef rows;
    for (const Place& place : Ranking(call.state, run)) {
        const bool wasDisbanded = run.IsForCrews() && MembersOf(call.state, place.id).empty();
        if (wasDisbanded)
            continue;
        const DictionaryRef row = run.IsForCrews() ? DictionaryRef() : RowWithProfile({call.state, place.id});
        row["participant_id"] = place.id;
        row["score"] = place.score;
        row["rank"] = place.rank;
        row["is_own_participant"] = place.id == ParticipantIdOf(player, run);
        if (run.IsForCrews()) {
            const DictionaryRef card = CrewCard(call.state, place.id);
            row["participant_name"] = card.Get("name");
            row["group_tag"] = card.Get("tag");
        } else {
            row["participant_name"] = Player(call.state, place.id)["user"].Get("username");
        }
        rows.Add(row);
    }
    call.answer["response"] = DictionaryRef{{"class_id", singleClassId},
                                            {"division_id", singleDivisionId},
                                            {"leaderboard", rows},
                                            {"total_num_participants", rows.Count()}};
    // Sends the player's own rank again, because the scores of other players may have changed it.
    AddContests(call.answer, player);
}

void GetContributions(Call& call, const Player& player) {
    const Run run = RequireRunInCall(call);
    if (ParticipantIdOf(player, run) != call.Int("participant_id"))
        throw Refusal("You can only see what your own Crew has contributed.");
    std::map<int, int64_t> points;
    for (const Player& member : run.IsForCrews() ? MembersOf(call.state, *CrewIdOf(player)) : std::vector{player})
        points[member.Id()] = PointsOfPlayer(member, run);
    const ListRef rows;
    for (const Place& place : Rank(points)) {
        const Player member(call.state, place.id);
        const DictionaryRef row = RowWithProfile(member);
        row["contribution_id"] = place.id;
        row["amount"] = place.score;
        row["rank"] = place.rank;
        row["name"] = member["user"].Get("username");
        row["is_own_contribution"] = member.Id() == player.Id();
        rows.Add(row);
    }
    call.answer["competition_instance_id"] = run.id;
    call.answer["participant_id"] = call.Int("participant_id");
    call.answer["contribution_scope"] = call.Int("contribution_scope");
    call.answer["leaderboard"] = rows;
    call.answer["total_num_contributions"] = rows.Count();
}

/// Submits the player's home to the running contests in which homes are compared. The latest score counts, even if an
/// earlier one was higher.
void SubmitHome(Call& call, const Player& player) {
    const auto expectedValues = call.Parsed<DictionaryRef>("expected_attribute_group_map");
    bool hasSubmitted = false;
    for (const Run& run : CurrentRuns(call.state)) {
        if (!run.ComparesHomes() || !run.IsRunning(player.Now()))
            continue;
        int64_t score = 0;
        for (const Value& action : run.Property("actions_description").AsList()) {
            const std::string group = action.Get("action_target_id").AsText();
            const int value = AttributeGroupValue(player, group);
            if (expectedValues.Get(group) != Value(value))
                throw Refusal(
                    "Your home has changed, so its score has changed, too. Check the new score, and submit it again.");
            const int64_t pointsPerUnit = PointsForDeed(run, action.Get("action_hook_type").As<int>());
            score += value * pointsPerUnit;
        }
        SetPoints(player, run, score);
        hasSubmitted = true;
    }
    if (!hasSubmitted)
        throw Refusal("You can't submit a score right now, because the contest isn't running.");
    AddContests(call.answer, player);
}

/// Makes a neighbour submit their home, if a contest that compares homes is running. The neighbours take turns.
void SubmitHomeOfNextNeighbour(State& state) {
    if (state.isQuiet)
        return;
    const Player neighbour = NextNeighbour(state, submissionsCounter); // Turns also pass while no contest is open.
    const auto isOpen = [&](const Run& run) { return run.ComparesHomes() && run.IsRunning(state.Now()); };
    // The call must contain the current values that the contest compares. This is only the status.
    if (std::ranges::any_of(CurrentRuns(state), isOpen))
        Perform(neighbour, submitHomePath,
                {{"expected_attribute_group_map",
                  Json::Write(DictionaryRef{{"status", AttributeGroupValue(neighbour, "status")}})}});
}

/// If the player has bought an invitation to a contest, invites them to one of its `CurrentRuns`. This is the first run
/// to which they are not invited yet, except runs that have ended and in which they have won nothing. Refuses the
/// purchase if there is no such run. Players know these contests as balls.
void UseBoughtInvitation(Call& call, const Player& player) {
    bool isInvitation = false;
    for (const Run& run : CurrentRuns(call.state)) {
        if (run.Property("unlock_product_id") != Value(call.Text("product_id")))
            continue;
        isInvitation = true;
        // Points also count without an invitation, so a run that has ended can still bring prizes.
        if (StandingInRun(player, run).At("state") == Value(unlockedState))
            continue;
        InviteToRun(player, run);
        return AddContests(call.answer, player);
    }
    if (isInvitation)
        throw Refusal(
            "You already have invitations to all planned balls. You can buy another invitation after the next ball.");
}

const Feature feature([](Game& game) {
    game.OnNewWorld([](State& state) { state.Global()[worldCreatedKey] = state.Now(); });
    game.OnLogin([](Call& call) { AddContests(DictionaryAt(call.answer, "game_state"), call.Caller()); });
    game.OnDeletedPlayer(RemoveFromContests);
    game.AddCall("game/poll/competitions/", PollContests);
    game.AddCall(collectPrizesPath, CollectPrizes);
    game.AddCall("game/competition/get_leaderboard/", GetLeaderboard);
    game.AddCall("game/competition/get_participant_contributions/", GetContributions);
    game.AddCall(submitHomePath, SubmitHome);
    game.AddConsequence("game/purchase/buy_local_store_product/", UseBoughtInvitation);
    for (const auto& [path, deedType] : World::Setting("contest_deeds").AsDictionary()) {
        if (World::Table("action_records").Get(path).IsNull())
            game.AddConsequence(path, [deedType = deedType.As<int>()](Call& call, const Player& player) {
                if (AddPointsForDeed(player, deedType))
                    AddContests(call.answer, player);
            });
    }
    game.AddRecurringEvent("neighbours_show_their_homes", secondsBetweenSubmissions, SubmitHomeOfNextNeighbour);
    game.AddRecurringEvent("prize_givings", secondsBetweenPrizeGivings, ConcludeFormerRuns);
    game.AddEvent(conclusionEvent, [](const Player& player, const DictionaryRef& arguments) {
        if (!IsNeighbour(player) && IsUnfolded(player, contestsUnfolding))
            ConcludeRun(player, FindRun(player.state, arguments.At("run_id").As<int>()).value());
    });
    game.AddEvent(endEvent, [](State& state, const DictionaryRef& arguments) {
        state.Remove(pointsKind, arguments.At("run_id").AsText());
    });
});

} // namespace

void CountForContests(const Player& player, const std::string& action) {
    const Value& deedType = World::Setting("contest_deeds").Get(action);
    if (deedType.IsNull() || !AddPointsForDeed(player, deedType.As<int>()))
        return;
    const DictionaryRef update;
    AddContests(update, player);
    player.state.Push({.userId = player.Id()}, update);
}

void ForgetContestPointsForFormerCrew(const Player& player) {
    for (const Run& run : CurrentRuns(player.state)) {
        // After the end of a run, the points stay, because the prizes of the former crew depend on them.
        if (!run.IsForCrews() || player.Now() >= run.End())
            continue;
        // The player has no points for a new crew yet, so this can remove their points from every crew.
        for (const auto& [crewId, pointsByPlayer] : PointsInRun(player.state, run))
            pointsByPlayer.AsDictionary().Remove(ToText(player.Id()));
    }
}

int64_t PointsInContest(const Player& player, int runId) {
    return PointsOfPlayer(player, RequireCurrentRun(player.state, runId));
}

void SetPointsInContest(const Player& player, int runId, int64_t points) {
    SetPoints(player, RequireCurrentRun(player.state, runId), points);
}

} // namespace LocalServer
