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

/// The id of a document, unique within its kind: a number, such as a player's, or a text.
struct DocumentId {
    DocumentId(std::integral auto number) : text(std::to_string(number)) {}
    DocumentId(std::string text) : text(std::move(text)) {}
    DocumentId(const char* text) : text(text) {}

    std::string text;
};

/// What calls and events work on: the saved documents, the time, the scheduled events and the connected players. All
/// changes of a call or an event are saved together when it ends. When it throws, nothing is saved.
class State {
public:
    State(const std::filesystem::path& file, const Game& game, bool isQuiet = false);

    const Game& game;
    /// For tests: nothing happens unless a player or the test causes it. Neighbours, for example, do nothing.
    const bool isQuiet;

    /// Returns a document, which is added when missing. Changes that are made to it in place are saved automatically.
    ValueDictionary Document(std::string_view kind, const DocumentId& id);
    std::optional<ValueDictionary> Find(std::string_view kind, const DocumentId& id);
    void Remove(std::string_view kind, const DocumentId& id);
    std::vector<std::string> Ids(const std::string& kind);
    /// The ids of the documents whose member at a dotted path has that number or text: `IdsWhere("accounts", "email",
    /// email)`.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// The document for what belongs to no player, such as the secret by which clients are recognised.
    ValueDictionary Global() { return Document("global", "server"); }

    /// For reading many documents: those that `look` loads are released afterwards. Changes to them are lost.
    void Look(const std::function<void()>& look);

    /// The values of `Game::AddToCard` for each player, by the player's id. They make it possible to search all players
    /// without loading them. Changes by the current call or event may be missing.
    const std::map<int, ValueDictionary>& Cards();

    /// 1, 2, 3 and so on, separately for each kind of thing.
    int NextId(std::string_view kind);

    /// The server's time in Unix seconds. During an event, it is the time for which the event was scheduled.
    int64_t Now() const { return now; }
    /// The next midnight in this machine's time zone, which is also the player's.
    int64_t MidnightAfter(int64_t time) const;

    /// Schedules an event that a feature has added; see `Game::AddEvent`.
    void Schedule(int64_t due, std::string_view event, const ValueDictionary& arguments = {});

    /// Sends a payload to an audience. Changes to documents need no such call, because they are sent automatically.
    void Push(Audience audience, const ValueDictionary& payload);
    /// Whether the player has a client that can be pushed to.
    bool IsConnected(int userId) const { return ConnectedUsers().contains(userId); }
    std::set<int> ConnectedUsers() const { return connectedUsers ? connectedUsers() : std::set<int>(); }
    /// The connected players who have done something recently.
    std::set<int> PlayingUsers() const { return playingUsers ? playingUsers() : std::set<int>(); }

    /// The times of wrong passwords in the last minute, by the account's salt. They are kept in memory because the
    /// refusal that follows would undo a saved change.
    std::multimap<std::string, int64_t> wrongPasswords;

    // The rest is for the dispatcher, which runs the calls and events.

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

    /// Runs `action` and saves its changes, or discards them when it throws. Meanwhile `Now` is `moment`, or the
    /// current time if there is none.
    void Transact(const std::function<void()>& action, std::optional<int64_t> moment = {});

    /// Whether the action has changed any document so far.
    bool HasChanges() const;
    /// The changes that the action has made so far, for each audience that follows them. Increments the versions of the
    /// changed rows.
    std::vector<PendingPush> TakeChanges();
    /// The payloads that the last action has sent with `Push`.
    std::vector<PendingPush> TakePushes() { return std::exchange(pushes, {}); }

    std::optional<Event> NextDueEvent();
    void RemoveEvent(const Event& event) { Remove(eventKind, event.id); }

    /// The actual time, even during an event that was due earlier. It never goes back, even when the system's clock
    /// does.
    int64_t CurrentTime();
    void AdvanceClock(int64_t seconds);
    /// By how many seconds time has jumped since the last call of this function, or 0; see `Game::OnLeap`.
    int64_t TakeLeap() { return std::exchange(leap, 0); }

    /// How much saved data was lost at this start because the file could not be read.
    Database::Loss GetLoss() const { return database.GetLoss(); }

    std::function<std::set<int>()> connectedUsers, playingUsers;

private:
    static constexpr const char* eventKind = "events";

    /// The document's kind and id.
    using DocumentName = std::pair<std::string, std::string>;

    struct Loaded {
        /// The document's text in the database. Empty when it was not there.
        std::string saved;
        /// Empty when the document does not exist or was removed.
        ValueDictionary content;
        /// Whether `content` is known to match `saved`. `Load` resets this, since its caller may change the document.
        bool isUnchanged = false;

        bool HasChanged() const;
    };

    Loaded& Load(std::string_view kind, const DocumentId& id);
    /// Adapts the result of a database query to the documents that the current action has added, changed or removed.
    std::vector<std::string> Correct(std::vector<std::string> ids, std::string_view kind,
                                     const std::function<bool(const ValueDictionary&)>& isMeant) const;
    void OutdateCard(const DocumentName& name);
    void Save();
    Database::Change SavedClock();

    Database database;
    std::map<DocumentName, Loaded> documents;
    /// The documents that the current `Look` has loaded. Null outside `Look`.
    std::optional<std::vector<DocumentName>> lookedAt;
    std::map<int, ValueDictionary> cards;
    /// The players whose cards must be made again. Null until `Cards` is first called, which makes all of them.
    std::optional<std::set<int>> outdatedCards;
    std::vector<PendingPush> pushes;
    /// By how many seconds the server's time is ahead of the system's clock, because that was put back.
    int64_t clockOffset = 0;
    /// By how many seconds tests have advanced the clock.
    int64_t secondsAdvanced = 0;
    int64_t latestTime = 0;
    /// When `latestTime` was read, by the monotonic clock, which stops while the device is asleep.
    TimeSpan latestMoment = Clock::Current().Monotonic();
    int64_t leap = 0;
    int64_t now = 0;
    bool isActing = false;
};

} // namespace LocalServer
