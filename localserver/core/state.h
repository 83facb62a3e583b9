#pragma once

#include "localserver/core/database.h"
#include "localserver/core/subscriptions.h"
#include "runtime/clock.h"

#include <set>

namespace LocalServer {

class Game;

/// The dictionary under a key, which is added when missing.
ValueDictionary DictionaryAt(const ValueDictionary& parent, std::string_view key);
/// The list under a key, which is added when missing.
ValueList ListAt(const ValueDictionary& parent, std::string_view key);
/// A copy of the record with further members, or with other values for those that it has.
ValueDictionary With(const ValueDictionary& record, const ValueDictionary& more);

/// The name of a document within its kind: a number, such as a player's, or a text.
struct DocumentId {
    DocumentId(std::integral auto number) : text(std::to_string(number)) {}
    DocumentId(std::string text) : text(std::move(text)) {}
    DocumentId(const char* text) : text(text) {}

    std::string text;
};

/// What a call or an event works on: the saved documents, the time, the queue of events and whoever is
/// connected. All that it does here happens at once when it has ended, or not at all when it throws.
class State {
public:
    State(const std::filesystem::path& file, const Game& game, bool isQuiet = false);

    const Game& game;
    /// For tests: nothing happens that neither a player nor a test asks for.
    const bool isQuiet;

    /// A document, which is added when missing. Changing it in place is all that it takes to save it.
    ValueDictionary Document(std::string_view kind, const DocumentId& id);
    std::optional<ValueDictionary> Find(std::string_view kind, const DocumentId& id);
    void Remove(std::string_view kind, const DocumentId& id);
    std::vector<std::string> Ids(const std::string& kind);
    /// Those whose member at a dotted path has that number or text: `IdsWhere("accounts", "email", email)`.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// What belongs to nobody, such as the client's secret.
    ValueDictionary Global() { return Document("global", "server"); }

    /// For answers about many: what `look` reads is forgotten afterwards, and whatever it changes in that is lost.
    void Look(const std::function<void()>& look);

    /// What `Game::AddToCard` notes about each player, by id, as the last action has left it. With it nobody needs to
    /// read all players to find a few.
    const std::map<int, ValueDictionary>& Cards();

    /// 1, 2, 3 and so on, separately for each kind of thing.
    int NextId(std::string_view kind);

    /// The server's time in Unix seconds. For an event it is the moment for which that was planned.
    int64_t Now() const { return now; }
    /// When the day ends where the server runs, which is with its player.
    int64_t MidnightAfter(int64_t time) const;

    /// Plans an event that some feature has added; see `Game::AddEvent`.
    void Schedule(int64_t due, std::string_view event, const ValueDictionary& arguments = {});

    /// Sends something besides what changes in documents, which reaches those concerned by itself.
    void Push(Audience audience, const ValueDictionary& payload);
    /// Whether the player has a client that can be pushed to.
    bool IsConnected(int userId) const { return ConnectedUsers().contains(userId); }
    std::set<int> ConnectedUsers() const { return connectedUsers ? connectedUsers() : std::set<int>(); }
    /// Those among them who sit in front of it.
    std::set<int> PlayingUsers() const { return playingUsers ? playingUsers() : std::set<int>(); }

    /// When they were tried in the last minute, by the account's salt. Not saved, since a refusal would undo it.
    std::multimap<std::string, int64_t> wrongPasswords;

    // The rest is for whoever runs the calls and events.

    struct PendingPush {
        Audience audience;
        ValueDictionary payload;
    };

    struct Event {
        std::string id;
        int64_t due;
        std::string kind;
        ValueDictionary arguments;
    };

    /// Runs `action` and saves what it did. When it throws, nothing has happened. It takes place now,
    /// unless another moment is given.
    void Transact(const std::function<void()>& action, std::optional<int64_t> moment = {});

    /// Whether the action has changed any document so far.
    bool HasChanges() const;
    /// What the action has changed so far, for each audience that follows it. Raises the rows' versions.
    std::vector<PendingPush> TakeChanges();
    /// What the last action has sent.
    std::vector<PendingPush> TakePushes() { return std::exchange(pushes, {}); }

    std::optional<Event> NextDueEvent();
    void RemoveEvent(const Event& event) { Remove(eventKind, event.id); }

    /// By the clock, outside any action. It never goes back, even where the system's clock is put right.
    int64_t CurrentTime();
    void AdvanceClock(int64_t seconds);
    /// What time has done since this was last asked; see `Game::OnLeap`.
    int64_t TakeLeap() { return std::exchange(leap, 0); }

    /// What a damaged save has cost at this start.
    Database::Loss GetLoss() const { return database.GetLoss(); }

    std::function<std::set<int>()> connectedUsers, playingUsers;

private:
    static constexpr const char* eventKind = "events";

    /// Its kind and its id.
    using DocumentName = std::pair<std::string, std::string>;

    struct Loaded {
        /// Empty when it was not there.
        std::string saved;
        /// Empty when there is none any more.
        ValueDictionary content;
        /// Known to be as it was saved, until somebody asks for it again.
        bool isUnchanged = false;

        bool HasChanged() const;
    };

    Loaded& Load(std::string_view kind, const DocumentId& id);
    /// Corrects what is saved by what the action has done to documents of that kind.
    std::vector<std::string> Correct(std::vector<std::string> ids, std::string_view kind,
                                     const std::function<bool(const ValueDictionary&)>& isMeant) const;
    void OutdateCard(const DocumentName& name);
    void Save();
    Database::Change SavedClock();

    Database database;
    std::map<DocumentName, Loaded> documents;
    /// By the look that is under way.
    std::optional<std::vector<DocumentName>> lookedAt;
    std::map<int, ValueDictionary> cards;
    /// Nothing until a card was first asked for, when all are.
    std::optional<std::set<int>> outdatedCards;
    std::vector<PendingPush> pushes;
    /// How far the server's time is ahead of the system's since that was put back.
    int64_t clockOffset = 0;
    /// How far tests have moved the system's.
    int64_t secondsAdvanced = 0;
    int64_t latestTime = 0;
    /// The moment of `latestTime`, by a clock that stands still while nobody can play.
    TimeSpan latestMoment = Clock::Current().Monotonic();
    int64_t leap = 0;
    int64_t now = 0;
    bool isActing = false;
};

} // namespace LocalServer
