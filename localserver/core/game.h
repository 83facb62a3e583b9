#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"
#include "runtime/hash_set.h"

namespace LocalServer {

using Handler = std::function<void(Call&)>;
/// Handles a call that only a logged-in player can make, and receives that player.
using PlayerHandler = std::function<void(Call&, const Player&)>;
using EventHandler = std::function<void(State&, const DictionaryRef& arguments)>;
/// Handles an event that was scheduled with `Player::Schedule`, and receives that player.
using PlayerEventHandler = std::function<void(const Player&, const DictionaryRef& arguments)>;

/// Returns the player's value that a prerequisite group compares. For "hero_levels", for example, this is the level of
/// the hero `id`. The value is a number or a text.
using PrerequisiteFunction = std::function<Value(const Player&, const std::string& id)>;

/// Returns by how much the player's possessions of one kind, such as furniture, increase an attribute.
using AttributeSource = std::function<float(const Player&, const std::string& attribute)>;

using CardFunction = std::function<Value(const Player&)>;

enum class Access { LoggedIn, Anyone };

/// A member of a document that clients receive. Its changes are sent to the audience of the document.
struct Member {
    std::string key;
    /// Whether clients receive only the changed rows of this member, and not all of its rows. Each row needs a
    /// "row_version".
    bool isSentByRow = false;
    /// The key of another member that is sent with each change of this one, even if it hasn't changed itself.
    std::string companionKey;
    /// Whether the "game_state" that a player receives at a login contains this member.
    bool isInGameState = true;
    /// Converts the saved value to the form in which clients receive it. With `isSentByRow`, the value may contain only
    /// the changed rows.
    std::function<Value(State&, const Value& saved)> forClients = [](State&, const Value& saved) { return saved; };
};

/// Says which members of one kind of documents are sent to clients when they change, and to which clients.
struct PublishingRules {
    std::vector<Member> members;
    /// Returns who receives the changes of the document with this id.
    std::function<std::vector<Audience>(State&, const std::string& id)> audience;
};

/// Everything that the server can do: its calls, events, rewards and so on. Each feature adds its own; see `Feature`.
/// The game throws if two calls, members or events have the same name.
class Game {
public:
    Game();

    /// Adds a call. Clients can make it over HTTP and over the socket.
    void AddCall(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    void AddCall(std::string_view path, PlayerHandler handler);
    /// Adds an answer for a path that no feature serves yet. `members` is a JSON object with the members of the answer
    /// and their default values. If a member is saved for the player, the answer has the saved value instead.
    void AddDefaultAnswer(std::string_view path, std::string_view members);
    /// Adds a function that runs after a player's call, but not after a neighbour's. For example, a neighbour may react
    /// with a call of their own; see `cast/deeds.h`.
    void AddReaction(std::string_view path, PlayerHandler reaction);
    /// Adds a function that runs after a call, whether a player or a neighbour has made it.
    void AddConsequence(std::string_view path, PlayerHandler consequence);
    /// Adds a call or replaces it, for tests.
    void ReplaceCall(std::string_view path, Handler handler, Access access);
    void AddChannel(std::string_view path);

    /// Makes the server send this member of a player's saved state to the player's client whenever it changes.
    void AddMember(Member member) { AddMember("players", std::move(member)); }
    /// Makes the server send this member of shared documents, such as crews, to clients whenever it changes.
    /// `AddAudience` defines which clients receive it.
    void AddMember(const std::string& kind, Member member);
    /// Defines which clients receive the changes of documents of this kind, such as "crews". Every kind for which
    /// `AddMember` is called needs this.
    void AddAudience(const std::string& kind, decltype(PublishingRules::audience) audience);

    /// Defines the function that runs when an event of this kind is due. `State::Schedule` schedules the event.
    void AddEvent(std::string_view kind, EventHandler handler);
    void AddEvent(std::string_view kind, PlayerEventHandler handler);
    /// Adds an event that repeats every `periodSeconds`. If events were missed because the server was closed, the first
    /// of them and those of the last hour run at the next start. The others are skipped.
    void AddRecurringEvent(std::string_view kind, int periodSeconds, std::function<void(State&)> handler);

    /// Defines how `Grant` and `Charge` handle one type of reward.
    void AddReward(RewardType type, RewardRules rules) { rewards.Add(type, std::move(rules)); }
    /// Defines the value that `AreMet` compares for a prerequisite group.
    void AddPrerequisite(std::string_view group, PrerequisiteFunction value) { prerequisites.Add(group, value); }

    /// Adds a source of attributes. `Attribute` returns the sum of all sources.
    void AddAttributeSource(AttributeSource source) { attributeSources.push_back(std::move(source)); }

    /// Adds a value to the players' cards, by which players can be searched or ranked; see `State::Cards`. The value
    /// may only depend on the player's own saved state, since the card is updated only when this state changes.
    void AddToCard(std::string_view key, CardFunction value) { cardFunctions.Add(key, std::move(value)); }

    /// The step runs once, when the server starts with an empty save.
    void OnNewWorld(std::function<void(State&)> step) { newWorldSteps.push_back(std::move(step)); }
    /// The step runs at every start, to update what an earlier version of the server has saved. If a step fails, its
    /// changes are undone, and the next step runs.
    void OnStart(std::function<void(State&)> step);
    /// The step runs at every start for each player separately, so that a failure for one player doesn't affect the
    /// others.
    void OnStart(std::function<void(const Player&)> step);
    /// The step runs for each player after the server's time has jumped. `seconds` is positive if the time has jumped
    /// forward, for example because the server was closed or the device was asleep. It is negative if the system's
    /// clock was put back.
    void OnTimeJump(std::function<void(const Player&, int64_t seconds)> step) {
        timeJumpSteps.push_back(std::move(step));
    }
    /// The step runs for each new player, after they have received the members in `data/server/new_player/`.
    void OnNewPlayer(std::function<void(const Player&)> step) { newPlayerSteps.push_back(std::move(step)); }
    /// The step runs when a player deletes their account. Their saved state is kept, since other players may refer to
    /// it.
    void OnDeletedPlayer(std::function<void(const Player&)> step) { deletionSteps.push_back(std::move(step)); }
    /// The step runs when a client logs in or resumes its session. It can add members to the answer.
    void OnLogin(Handler step) { loginSteps.push_back(std::move(step)); }

    // The functions below run or look up what the features have added.

    /// Runs the handler of a call, and then the functions of `AddConsequence`. Refuses the call if nobody serves its
    /// path, or if the caller has to log in first.
    void Serve(Call& call) const;
    void RunReactions(Call& call) const;
    bool HasChannel(const std::string& path) const { return channels.Contains(path); }
    /// Returns null if clients aren't sent the changes of this kind of documents.
    const PublishingRules* FindPublishingRules(const std::string& kind) const { return publishingRules.Find(kind); }
    /// Returns null if this member of players wasn't added with `AddMember`.
    const Member* FindPlayerMember(const std::string& key) const;
    const RewardRules& RulesOf(RewardType type) const;
    const std::vector<AttributeSource>& AttributeSources() const { return attributeSources; }
    const PrerequisiteFunction& ValueFunctionFor(const std::string& prerequisiteGroup) const;
    /// Returns the player's card, a summary with the values that features have added with `AddToCard`. Empty for a
    /// player whose account was deleted.
    DictionaryRef MakeCard(const Player& player) const;

    void RequireEvent(std::string_view kind) const { events.At(kind); }
    void RunEvent(State& state, const std::string& kind, const DictionaryRef& arguments) const;
    /// Schedules the next time of a recurring event. Does nothing for any other event.
    void ScheduleRepetition(State& state, const std::string& kind) const;
    void ScheduleRecurringEvents(State& state) const;

    void CreateWorld(State& state) const;
    void SetUpNewPlayer(const Player& player) const;
    void CleanUpAfter(const Player& player) const;
    void RunTimeJumpSteps(const Player& player, int64_t seconds) const;
    void RunStartSteps(State& state) const;
    void FillLoginPacket(Call& call) const;

private:
    struct Route {
        Handler handler;
        Access access;
    };

    struct Event {
        EventHandler handler;
        /// 0 for an event that doesn't repeat.
        int periodSeconds = 0;
    };

    Dictionary<std::string, Route> calls;
    Dictionary<std::string, Handler> defaultAnswers;
    Dictionary<std::string, std::vector<PlayerHandler>> reactions;
    Dictionary<std::string, std::vector<PlayerHandler>> consequences;
    HashSet<std::string> channels;
    Dictionary<std::string, PublishingRules> publishingRules;
    Dictionary<std::string, Event> events;
    Dictionary<RewardType, RewardRules> rewards;
    Dictionary<std::string, PrerequisiteFunction> prerequisites;
    std::vector<AttributeSource> attributeSources;
    Dictionary<std::string, CardFunction> cardFunctions;
    std::vector<std::function<void(State&)>> newWorldSteps;
    std::vector<std::function<void(State&)>> startSteps;
    std::vector<std::function<void(const Player&)>> newPlayerSteps;
    std::vector<std::function<void(const Player&)>> deletionSteps;
    std::vector<std::function<void(const Player&, int64_t)>> timeJumpSteps;
    std::vector<Handler> loginSteps;
};

} // namespace LocalServer
