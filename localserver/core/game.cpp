/*
 * Keeps what the features register, in tables by path or kind and in lists of steps, and runs it
 * on request. The constructor fills the tables through `Feature::AddAll` and then checks that they
 * fit together, so a mistake in a feature shows up when the game is constructed. The functions
 * that run things are const and work on the `State`, `Player` or `Call` they are given. Paths lose
 * their leading slash when they are registered, and lookups use this form.
 */
#include "localserver/core/game.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/players/profiles.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* userIdKey = "user_id";
constexpr int64_t maxSecondsMadeUpFor = 3600;

/// Returns when a recurring event that was due at `due` happens next. Skips the times that the server has missed by
/// more than an hour.
int64_t NextTime(int64_t due, int64_t period, int64_t now) {
    // The event at `due` has just run, so the result is at least one period later. With a due time
    // of 0, a period of 600 and a current time of 10000, 6400 / 600 gives 10 skipped periods, and
    // the next time is 6600, the first one after 6400. If `due` is less than an hour ago, nothing
    // is skipped. The period must not be 0.
    const int64_t skippedPeriods = std::max<int64_t>((now - maxSecondsMadeUpFor - due) / period, 0);
    return due + (skippedPeriods + 1) * period;
}

// Adapts a handler that wants the player to the general form, so that both kinds can be kept in
// one table.
Handler ForCaller(PlayerHandler handler) {
    return [handler = std::move(handler)](Call& call) { handler(call, call.Caller()); };
}

// Each step gets a transaction of its own, so that a failure costs only this step and the start
// goes on.
void TryToUpdate(State& state, const std::string& subject, const std::function<void()>& step) {
    try {
        state.Transact(step);
    } catch (const std::exception& error) {
        Console::LogWarning(Format("{0} could not be brought up to date, and stays as it was: {1}", subject, error));
    }
}

/// Adds the members that new players have and this player lacks, because the save is older than these members.
void AddMembersMissingInOldSaves(const Player& player) {
    // Compares only the outermost keys. A key that is missing inside a member that the player
    // already has isn't added. The clone keeps players from sharing nested values with the
    // setting.
    for (const auto& [key, value] : World::Setting("new_player").AsDictionary()) {
        if (!player.Saved().Contains(key))
            player[key] = value.DeepClone();
    }
}

void AnswerWithSavedMembers(Call& call, const Value& defaults) {
    const Player player = call.Caller();
    // The check with `Contains` comes first because `player[key]` would add a missing member to
    // the save. Saved members that the defaults don't name stay out of the answer.
    for (const auto& [key, defaultValue] : defaults.AsDictionary())
        call.answer[key] = player.Saved().Contains(key) ? player[key] : defaultValue;
}

} // namespace

// The order matters. The step for old saves is registered before the features add theirs, so their
// start steps find the new members in place. The checks come last because features register in no
// particular order: a reaction may be added before its call, and a member before the audience of
// its kind.
Game::Game() {
    AddAudience("players",
                [](State&, const std::string& id) { return std::vector{Audience{.userId = std::stoi(id)}}; });
    OnStart(AddMembersMissingInOldSaves);
    Feature::AddAll(*this);
    for (const auto& [kind, rules] : publishingRules) {
        if (!rules.audience)
            throw InvalidOperationError(Format("Nobody has said who follows the documents of the kind {0}", kind));
    }
    // Finds misspelled paths in `AddReaction` and `AddConsequence`.
    for (const auto* addedHandlers : {&reactions, &consequences}) {
        for (const auto& [path, handlers] : *addedHandlers) {
            if (!calls.Contains(path) && !defaultAnswers.Contains(path))
                throw InvalidOperationError(Format("Something follows from {0}, which nobody serves", path));
        }
    }
}

void Game::AddCall(std::string_view path, Handler handler, Access access) {
    calls.Add(WithoutLeadingSlash(path), {std::move(handler), access});
}

void Game::AddCall(std::string_view path, PlayerHandler handler) {
    AddCall(path, ForCaller(std::move(handler)));
}

void Game::AddDefaultAnswer(std::string_view path, std::string_view members) {
    // The text is parsed anew for each call, so answers don't share default values.
    defaultAnswers.Add(WithoutLeadingSlash(path), [members = std::string(members)](Call& call) {
        AnswerWithSavedMembers(call, Json::Parse(members));
    });
}

void Game::AddReaction(std::string_view path, PlayerHandler reaction) {
    // A path can have several reactions, which run in the order in which they were added. Whether
    // the path is served is checked only at the end of the constructor.
    reactions[WithoutLeadingSlash(path)].push_back(std::move(reaction));
}

void Game::AddConsequence(std::string_view path, PlayerHandler consequence) {
    consequences[WithoutLeadingSlash(path)].push_back(std::move(consequence));
}

void Game::ReplaceCall(std::string_view path, Handler handler, Access access) {
    // `Set` accepts a path that is already taken, unlike the `Add` in `AddCall`.
    calls.Set(WithoutLeadingSlash(path), {std::move(handler), access});
}

void Game::AddChannel(std::string_view path) {
    channels.Add(WithoutLeadingSlash(path));
}

void Game::AddMember(const std::string& kind, Member member) {
    // Creates the rules of the kind if this is its first member. They have no audience until
    // `AddAudience` is called.
    std::vector<Member>& members = publishingRules[kind].members;
    if (std::ranges::count(members, member.key, &Member::key) > 0)
        throw ArgumentError(Format("The member {0} of {1} is added twice", member.key, kind));
    members.push_back(std::move(member));
}

void Game::AddAudience(const std::string& kind, decltype(PublishingRules::audience) audience) {
    if (publishingRules[kind].audience)
        throw ArgumentError(Format("The audience of {0} is added twice", kind));
    publishingRules[kind].audience = std::move(audience);
}

void Game::AddEvent(std::string_view kind, EventHandler handler) {
    events.Add(kind, {std::move(handler)});
}

void Game::AddEvent(std::string_view kind, PlayerEventHandler handler) {
    AddEvent(kind, [handler = std::move(handler)](State& state, const DictionaryRef& arguments) {
        // The arguments must contain the player's id, which `Player::Schedule` puts there.
        handler(Player(state, arguments.At(userIdKey).As<int>()), arguments);
    });
}

void Game::AddRecurringEvent(std::string_view kind, int periodSeconds, std::function<void(State&)> handler) {
    events.Add(kind,
               {[handler = std::move(handler)](State& state, const DictionaryRef&) { handler(state); }, periodSeconds});
}

const Member* Game::FindPlayerMember(const std::string& key) const {
    // The constructor adds the audience of "players", so these rules exist even if no feature adds
    // a member. The returned pointer points into the vector, so it is valid only until another
    // member of players is added.
    const std::vector<Member>& members = publishingRules.At("players").members;
    const auto found = std::ranges::find(members, key, &Member::key);
    return found == members.end() ? nullptr : &*found;
}

const RewardRules& Game::RulesOf(RewardType type) const {
    const RewardRules* rules = rewards.Find(type);
    if (!rules)
        throw Error(Format("The local server has no rules for rewards of type {0}", static_cast<int>(type)));
    return *rules;
}

const PrerequisiteFunction& Game::ValueFunctionFor(const std::string& group) const {
    const PrerequisiteFunction* value = prerequisites.Find(group);
    if (!value)
        throw Error(Format("The local server does not know the prerequisite group {0}", group));
    return *value;
}

DictionaryRef Game::MakeCard(const Player& player) const {
    const DictionaryRef card;
    if (HasDeletedAccount(player))
        return card;
    for (const auto& [key, valueOf] : cardFunctions)
        card[key] = valueOf(player);
    return card;
}

// If a path has both a call and a default answer, the call wins. Consequences run after the
// handler and can use its answer, but they don't run if the handler throws.
void Game::Serve(Call& call) const {
    const Request& request = call.request;
    const Route* route = calls.Find(request.path);
    const Handler* defaultAnswer = defaultAnswers.Find(request.path);
    if ((!route && !defaultAnswer) || request.method != "POST") {
        const std::string message = Format("The local server does not serve {0} {1}", request.method, request.path);
        Console::LogError(message);
        throw Refusal(message, 404);
    }
    // A default answer can contain saved members of the caller, so it needs a login.
    if (!route || route->access == Access::LoggedIn)
        call.RequireLogin();
    (route ? route->handler : *defaultAnswer)(call);
    // Consequences also follow the calls of neighbours. `RunReactions` runs what only follows the calls of players.
    for (const PlayerHandler& consequence : consequences.Get(request.path))
        consequence(call, call.Caller());
}

void Game::RunReactions(Call& call) const {
    for (const PlayerHandler& reaction : reactions.Get(call.request.path))
        reaction(call, call.Caller());
}

void Game::RunEvent(State& state, const std::string& kind, const DictionaryRef& arguments) const {
    // Throws for an unknown kind, whereas `ScheduleRepetition` ignores it.
    events.At(kind).handler(state, arguments);
}

void Game::ScheduleRepetition(State& state, const std::string& kind) const {
    const Event* event = events.Find(kind);
    const bool isRecurring = event && event->periodSeconds > 0;
    // Counts on `state.Now()` being the time for which the event was due, while `ReadClock` tells
    // how far behind the server is. Counting from the due time keeps the rhythm even if the event
    // runs late.
    if (isRecurring)
        state.Schedule(NextTime(state.Now(), event->periodSeconds, state.ReadClock()), kind);
}

void Game::ScheduleRecurringEvents(State& state) const {
    for (const auto& [kind, event] : events) {
        const bool isRecurring = event.periodSeconds > 0;
        // Schedules only kinds that have no pending event. Otherwise each further call would start
        // a second chain of repetitions.
        if (isRecurring && state.IdsWhere("events", "event", kind).empty())
            state.Schedule(state.Now() + event.periodSeconds, kind);
    }
}

void Game::CreateWorld(State& state) const {
    for (const auto& step : newWorldSteps)
        step(state);
}

void Game::SetUpNewPlayer(const Player& player) const {
    player.Patch(World::Setting("new_player").AsDictionary());
    for (const auto& step : newPlayerSteps)
        step(player);
}

void Game::CleanUpAfter(const Player& player) const {
    for (const auto& step : deletionSteps)
        step(player);
}

void Game::RunTimeJumpSteps(const Player& player, int64_t seconds) const {
    for (const auto& step : timeJumpSteps)
        step(player, seconds);
}

void Game::OnStart(std::function<void(State&)> step) {
    startSteps.push_back(
        [step = std::move(step)](State& state) { TryToUpdate(state, "The world", [&] { step(state); }); });
}

void Game::OnStart(std::function<void(const Player&)> step) {
    startSteps.push_back([step = std::move(step)](State& state) {
        // The player is constructed inside the step, so a failure to load one player is caught
        // too, and the loop continues with the next.
        for (const std::string& id : state.Ids("players"))
            TryToUpdate(state, Format("Player {0}", id), [&] { step({state, std::stoi(id)}); });
    });
}

void Game::RunStartSteps(State& state) const {
    for (const auto& step : startSteps)
        step(state);
}

void Game::FillLoginPacket(Call& call) const {
    // The login steps run first, so the packet includes what they change in the player's saved
    // state. If a step has put a member with the same key into "game_state", the saved value
    // replaces it.
    for (const Handler& step : loginSteps)
        step(call);
    const DictionaryRef gameState = DictionaryAt(call.answer, "game_state"), saved = call.Caller().Saved();
    for (const Member& member : publishingRules.At("players").members) {
        // Members that the player lacks are left out. `forClients` receives the whole saved value
        // here, even for members that are otherwise sent by row.
        if (member.isInGameState && saved.Contains(member.key))
            gameState.Set(member.key, member.forClients(call.state, saved.At(member.key)));
    }
}

} // namespace LocalServer
