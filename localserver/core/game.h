#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"
#include "runtime/hash_set.h"

namespace LocalServer {

using Handler = std::function<void(Call&)>;
/// Handles a call that only a logged-in player can make, and receives that player.
using PlayerHandler = std::function<void(Call&, const Player&)>;
using EventHandler = std::function<void(State&, const ValueDictionary& arguments)>;
/// Handles an event that was scheduled with `Player::Schedule`, and receives that player.
using PlayerEventHandler = std::function<void(const Player&, const ValueDictionary& arguments)>;

/// Returns the value that the rules of a prerequisite group compare, such as the level of the requirement with that id.
/// The value is a number or a text.
using PrerequisiteValue = std::function<Value(const Player&, const std::string& id)>;

/// Returns what one kind of possession, such as furniture, adds to an attribute.
using AttributeSource = std::function<float(const Player&, const std::string& attribute)>;

using PlayerNote = std::function<Value(const Player&)>;

enum class Access { LoggedIn, Anyone };

/// A member of a document that clients can see. Its changes are sent to everybody who follows the document.
struct Member {
    std::string key;
    /// Only the changed rows are sent, each with all of its members. The rows need a "row_version".
    bool isSentByRow = false;
    /// Another member that is sent with this one, changed or not.
    std::string bringsAlong;
    /// Whether the "game_state" that a player gets at login contains this member.
    bool isInGameState = true;
    /// Turns the saved value into what clients get. With `isSentByRow`, it may be called with the changed rows only.
    std::function<Value(State&, const Value& saved)> complete = [](State&, const Value& saved) { return saved; };
};

struct SharedKind {
    std::vector<Member> members;
    /// Returns who follows the document with that id.
    std::function<std::vector<Audience>(State&, const std::string& id)> audience;
};

/// Everything that the server can do: its calls, events, rewards and so on. Each feature adds its own; see `Feature`.
/// Adding two calls, members or events of the same name throws.
class Game {
public:
    Game();

    /// Adds a call. Clients can make it over HTTP and over the socket.
    void AddCall(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    void AddCall(std::string_view path, PlayerHandler handler);
    /// Answers a path as long as no feature serves it. `members` is a JSON object with default values. A member that is
    /// saved for the player is answered with its saved value instead.
    void AddFallback(std::string_view path, std::string_view members);
    /// Adds something that happens after a player's call but not after a neighbour's. A neighbour, for example, may
    /// answer with a call of their own; see `cast/deeds.h`.
    void AddReaction(std::string_view path, PlayerHandler reaction);
    /// Adds something that happens after a call, whether a player or a neighbour has made it.
    void AddConsequence(std::string_view path, PlayerHandler consequence);
    /// Adds a call or replaces it, for tests.
    void ReplaceCall(std::string_view path, Handler handler, Access access);
    void AddChannel(std::string_view path);

    /// Lets clients see a member of the player's saved state.
    void AddMember(Member member) { AddMember("players", std::move(member)); }
    /// Lets clients see a member of shared documents, such as crews.
    void AddMember(const std::string& kind, Member member);
    /// Defines who follows the documents of a kind. Every kind with members needs this.
    void AddAudience(const std::string& kind, decltype(SharedKind::audience) audience);

    /// Adds an event. It happens at the time that is passed to `State::Schedule`.
    void AddEvent(std::string_view kind, EventHandler handler);
    void AddEvent(std::string_view kind, PlayerEventHandler handler);
    /// Adds an event that repeats by itself. After the server was closed, the event also happens for the times that it
    /// has missed, but only for those of the last hour.
    void AddRecurringEvent(std::string_view kind, int periodSeconds, std::function<void(State&)> handler);

    /// Defines how `Grant` and `Charge` handle a type of reward.
    void AddReward(RewardType type, RewardRules rules) { rewards.Add(type, std::move(rules)); }
    /// Defines the value that `AreMet` compares for a prerequisite group.
    void AddPrerequisite(std::string_view group, PrerequisiteValue value) { prerequisites.Add(group, value); }

    /// Adds a source of attributes. `Attribute` returns the sum of all sources.
    void AddAttributeSource(AttributeSource source) { attributeSources.push_back(std::move(source)); }

    /// Adds a value to every player's card, by which players are searched and ranked; see `State::Cards`. The value may
    /// only depend on the player's own saved state, since the card is updated when that changes.
    void AddToCard(std::string_view key, PlayerNote note) { cardNotes.Add(key, std::move(note)); }

    /// Runs once, when the server starts with an empty save.
    void OnNewWorld(std::function<void(State&)> step) { worldSteps.push_back(std::move(step)); }
    /// Runs at every start, to update what an earlier version of the server has saved. When a step fails, its changes
    /// are undone and the next step runs.
    void OnStart(std::function<void(State&)> step);
    /// Does the same for each player separately, so that a failure for one player does not affect the others.
    void OnStart(std::function<void(const Player&)> step);
    /// Runs for each player after the server's time has jumped. `seconds` is positive when time passed in which nobody
    /// could play, because the server was closed or the device was asleep. It is negative when the system's clock was
    /// put back: the server had counted these seconds, but they never passed.
    void OnLeap(std::function<void(const Player&, int64_t seconds)> step) { leapSteps.push_back(std::move(step)); }
    /// Runs for each new player, after they have received the members in `data/server/new_player/`.
    void OnNewPlayer(std::function<void(const Player&)> step) { playerSteps.push_back(std::move(step)); }
    /// Runs when a player has their account deleted. Their saved state is kept, since other players may refer to it.
    void OnDeletedPlayer(std::function<void(const Player&)> step) { deletionSteps.push_back(std::move(step)); }
    /// Runs at every login and resume, and can add to the answer.
    void OnLogin(Handler step) { loginSteps.push_back(std::move(step)); }

    // The rest is called by the server itself, not by features.

    /// Runs the handler of a call. Refuses the call when nobody serves its path, or when the caller has to log in
    /// first.
    void Serve(Call& call) const;
    void React(Call& call) const;
    bool HasChannel(const std::string& path) const { return channels.Contains(path); }
    const SharedKind* FindShared(const std::string& kind) const { return shared.Find(kind); }
    /// Null when players have no such member, or clients cannot see it.
    const Member* FindPlayerMember(const std::string& key) const;
    const RewardRules& RulesOf(RewardType type) const;
    const std::vector<AttributeSource>& AttributeSources() const { return attributeSources; }
    const PrerequisiteValue& ValueFor(const std::string& prerequisiteGroup) const;
    /// The values that `AddToCard` defines. Empty for a player whose account was deleted.
    ValueDictionary CardOf(const Player& player) const;

    void RequireEvent(std::string_view kind) const { events.At(kind); }
    void RunEvent(State& state, const std::string& kind, const ValueDictionary& arguments) const;
    /// Schedules the next time of a recurring event. Does nothing for other events.
    void Repeat(State& state, const std::string& kind) const;
    void ScheduleRecurringEvents(State& state) const;

    void CreateWorld(State& state) const;
    void CompletePlayer(const Player& player) const;
    void CleanUpAfter(const Player& player) const;
    void BridgeLeap(const Player& player, int64_t seconds) const;
    void BringUpToDate(State& state) const;
    void FillLoginPacket(Call& call) const;

private:
    struct Route {
        Handler handler;
        Access access;
    };

    struct Event {
        EventHandler handler;
        /// 0 for an event that does not repeat.
        int periodSeconds = 0;
    };

    Dictionary<std::string, Route> calls;
    Dictionary<std::string, Handler> fallbacks;
    Dictionary<std::string, std::vector<PlayerHandler>> reactions;
    Dictionary<std::string, std::vector<PlayerHandler>> consequences;
    HashSet<std::string> channels;
    Dictionary<std::string, SharedKind> shared;
    Dictionary<std::string, Event> events;
    Dictionary<RewardType, RewardRules> rewards;
    Dictionary<std::string, PrerequisiteValue> prerequisites;
    std::vector<AttributeSource> attributeSources;
    Dictionary<std::string, PlayerNote> cardNotes;
    std::vector<std::function<void(State&)>> worldSteps;
    std::vector<std::function<void(State&)>> startSteps;
    std::vector<std::function<void(const Player&)>> playerSteps;
    std::vector<std::function<void(const Player&)>> deletionSteps;
    std::vector<std::function<void(const Player&, int64_t)>> leapSteps;
    std::vector<Handler> loginSteps;
};

} // namespace LocalServer
