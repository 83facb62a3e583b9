#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"
#include "runtime/hash_set.h"

namespace LocalServer {

using Handler = std::function<void(Call&)>;
/// For what only a player can do, who is handed over with the call.
using PlayerHandler = std::function<void(Call&, const Player&)>;
using EventHandler = std::function<void(State&, const ValueDictionary& arguments)>;
/// For an event that was planned with `Player::Schedule`.
using PlayerEventHandler = std::function<void(const Player&, const ValueDictionary& arguments)>;

/// What the rules of a prerequisite group compare, a number or a text, for the thing with that id.
using PrerequisiteValue = std::function<Value(const Player&, const std::string& id)>;

/// What a kind of possession adds to an attribute.
using AttributeSource = std::function<float(const Player&, const std::string& attribute)>;

using PlayerNote = std::function<Value(const Player&)>;

enum class Access { LoggedIn, Anyone };

/// A member of a document that clients see. Whoever follows the document is sent what changes in it.
struct Member {
    std::string key;
    /// Only the changed rows are sent, each with all of its members; they need a "row_version".
    bool isSentByRow = false;
    /// Another member that is sent with this one, changed or not.
    std::string bringsAlong;
    /// Whether a player's "game_state" at login has it.
    bool isInGameState = true;
    /// What clients see of the saved member, or of the rows that have changed in it.
    std::function<Value(State&, const Value& saved)> complete = [](State&, const Value& saved) { return saved; };
};

struct SharedKind {
    std::vector<Member> members;
    /// Who follows the document with that id.
    std::function<std::vector<Audience>(State&, const std::string& id)> audience;
};

/// What the server can do. Each feature adds its own share; see `Feature`. Adding the same thing twice
/// is an error.
class Game {
public:
    Game();

    /// A call, over HTTP and over the socket alike.
    void AddCall(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    void AddCall(std::string_view path, PlayerHandler handler);
    /// Serves the path for as long as no feature does, with the members of a JSON object. Each may be saved
    /// about the player under the same key, and is given as it stands here for one who has none.
    void AddFallback(std::string_view path, std::string_view members);
    /// What neighbours do about a call that a player has made: plan deeds, see `cast/deeds.h`. Their own calls
    /// cause no reactions.
    void AddReaction(std::string_view path, PlayerHandler reaction);
    /// What else follows from a call, whoever has made it.
    void AddConsequence(std::string_view path, PlayerHandler consequence);
    /// For tests.
    void ReplaceCall(std::string_view path, Handler handler, Access access);
    void AddChannel(std::string_view path);

    /// A member of the player's state.
    void AddMember(Member member) { AddMember("players", std::move(member)); }
    /// A member of shared documents, such as crews.
    void AddMember(const std::string& kind, Member member);
    /// Says who follows the documents of a kind.
    void AddAudience(const std::string& kind, decltype(SharedKind::audience) audience);

    /// What happens at a time that `State::Schedule` names.
    void AddEvent(std::string_view kind, EventHandler handler);
    void AddEvent(std::string_view kind, PlayerEventHandler handler);
    /// What happens again and again. After a long absence only the last hour is made up for.
    void AddRecurringEvent(std::string_view kind, int periodSeconds, std::function<void(State&)> handler);

    /// A row of the one table of reward types, which `Grant` and `Charge` follow.
    void AddReward(RewardType type, RewardRules rules) { rewards.Add(type, std::move(rules)); }
    /// A row of the one table of prerequisite groups, which `AreMet` follows.
    void AddPrerequisite(std::string_view group, PrerequisiteValue value) { prerequisites.Add(group, value); }

    /// One of the things whose sum is the player's `Attribute`.
    void AddAttributeSource(AttributeSource source) { attributeSources.push_back(std::move(source)); }

    /// Notes something about every player by which they are searched or ranked; see `State::Cards`. It must follow from
    /// what is saved of the player.
    void AddToCard(std::string_view key, PlayerNote note) { cardNotes.Add(key, std::move(note)); }

    /// Runs once, when the server starts with an empty save.
    void OnNewWorld(std::function<void(State&)> step) { worldSteps.push_back(std::move(step)); }
    /// Runs at every start, to carry over what an earlier server has kept in another way. A step that fails is undone
    /// and passed over.
    void OnStart(std::function<void(State&)> step);
    /// The same for each player by themselves, so that no single home keeps the game from opening.
    void OnStart(std::function<void(const Player&)> step);
    /// Runs for each player when time has leapt. That is by so many seconds, while the game was closed or the device
    /// asleep; or by negative ones, which had never passed, when the system's clock was put back.
    void OnLeap(std::function<void(const Player&, int64_t seconds)> step) { leapSteps.push_back(std::move(step)); }
    /// Completes a new player, who has what is in `data/server/new_player/`.
    void OnNewPlayer(std::function<void(const Player&)> step) { playerSteps.push_back(std::move(step)); }
    /// Cleans up after a player who has their game deleted. The player stays, since others have dealt with them.
    void OnDeletedPlayer(std::function<void(const Player&)> step) { deletionSteps.push_back(std::move(step)); }
    /// Adds to the answer of a login or a resume.
    void OnLogin(Handler step) { loginSteps.push_back(std::move(step)); }

    // The rest is for the server itself.

    /// Refuses a path that is not served, and a caller who may not use it.
    void Serve(Call& call) const;
    void React(Call& call) const;
    bool HasChannel(const std::string& path) const { return channels.Contains(path); }
    const SharedKind* FindShared(const std::string& kind) const { return shared.Find(kind); }
    /// Null for what is no member of a player.
    const Member* FindPlayerMember(const std::string& key) const;
    const RewardRules& RulesOf(RewardType type) const;
    const std::vector<AttributeSource>& AttributeSources() const { return attributeSources; }
    const PrerequisiteValue& ValueFor(const std::string& prerequisiteGroup) const;
    /// Empty for one who has left for good.
    ValueDictionary CardOf(const Player& player) const;

    void RequireEvent(std::string_view kind) const { events.At(kind); }
    void RunEvent(State& state, const std::string& kind, const ValueDictionary& arguments) const;
    /// Plans a recurring event's next time, counted from now.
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
        /// 0 for one that happens once.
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
