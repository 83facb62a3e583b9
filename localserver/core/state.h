#pragma once

#include "localserver/core/database.h"
#include "localserver/core/subscriptions.h"
#include "runtime/clock.h"

#include <set>

namespace LocalServer {

class Game;

/// Returns the dictionary at this key of `parent`. Adds it if it is missing.
DictionaryRef DictionaryAt(const DictionaryRef& parent, std::string_view key);
/// Returns the list at this key of `parent`. Adds it if it is missing.
ListRef ListAt(const DictionaryRef& parent, std::string_view key);
/// Returns a copy of `record` with the members of `more`. These replace members with the same keys.
DictionaryRef With(const DictionaryRef& record, const DictionaryRef& more);

/// The id of a document, unique within its kind: a number, such as a player's, or a text.
struct DocumentId {
    DocumentId(std::integral auto number) : text(std::to_string(number)) {}
    DocumentId(std::string text) : text(std::move(text)) {}
    DocumentId(const char* text) : text(text) {}

    std::string text;
};

/// The state that calls and events read and change: the saved documents, the time, the scheduled events and the
/// connected players. All changes of a call or an event are saved together at its end. If it throws, nothing is saved.
class State {
public:
    State(const std::filesystem::path& file, const Game& game, bool isQuiet = false);

    const Game& game;
    /// Whether nothing happens unless a player or a test causes it. Neighbours, for example, do nothing then.
    const bool isQuiet;

    /// Returns a document. Adds it if it is missing. The caller can change it in place, and the changes are saved
    /// automatically.
    DictionaryRef Document(std::string_view kind, const DocumentId& id);
    std::optional<DictionaryRef> Find(std::string_view kind, const DocumentId& id);
    /// Adds a document with this content, or replaces the document that has this id. Returns the content.
    DictionaryRef Add(std::string_view kind, const DocumentId& id, const DictionaryRef& content);
    void Remove(std::string_view kind, const DocumentId& id);
    std::vector<std::string> Ids(const std::string& kind);
    /// Returns the ids of the documents whose member at a dotted path has this number or text: `IdsWhere("accounts",
    /// "email", email)`.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// Returns the document with data that belongs to no player, such as the secret that clients must send to log in.
    DictionaryRef Global() { return Document("global", "server"); }

    /// Runs `reading`, which can read many documents. The documents that it loads are unloaded afterwards, to save
    /// memory. Changes to them are lost.
    void UnloadDocumentsAfter(const std::function<void()>& reading);

    /// Returns the cards of all players, by which players can be searched without loading them. The keys are the
    /// players' ids. Changes by the current call or event may be missing.
    const std::map<int, DictionaryRef>& Cards();

    /// Returns 1, 2, 3 and so on, for example for new ids or for things that take turns. Each kind of thing has its own
    /// numbers.
    int NextNumber(std::string_view kind);

    /// The server's time in Unix seconds. While an event runs that was scheduled with `Schedule`, this is the time for
    /// which it was scheduled, even if it runs late.
    int64_t Now() const { return now; }
    /// Returns the first midnight after `time`, in the time zone of this machine. The player has the same time zone.
    int64_t MidnightAfter(int64_t time) const;

    /// Schedules an event that a feature has added; see `Game::AddEvent`.
    void Schedule(int64_t due, std::string_view event, const DictionaryRef& arguments = {});

    /// Sends a payload to an audience. Changes to documents need no such call, because they are sent automatically.
    void Push(Audience audience, const DictionaryRef& payload);
    /// Whether the player has an open socket, so that the server can send them pushes.
    bool IsConnected(int userId) const { return ConnectedUsers().contains(userId); }
    std::set<int> ConnectedUsers() const { return connectedUsers ? connectedUsers() : std::set<int>(); }
    /// The connected players who have done something recently.
    std::set<int> PlayingUsers() const { return playingUsers ? playingUsers() : std::set<int>(); }

    /// When wrong passwords were sent in the last minute. The keys are the salts of the accounts. These times can't be
    /// saved in a document, because a call with a wrong password is refused, and a refused call changes no documents.
    std::multimap<std::string, int64_t> wrongPasswords;

    // The members below are mostly for the dispatcher, which runs the calls and events.

    struct PendingPush {
        Audience audience;
        DictionaryRef payload;
    };

    struct Event {
        std::string id;
        int64_t due;
        std::string kind;
        DictionaryRef arguments;
    };

    /// Runs `action` and saves its changes to documents. If it throws, they are discarded. During `action`, `Now`
    /// returns `scheduledTime`, or the time at which `action` began if that is null.
    void Transact(const std::function<void()>& action, std::optional<int64_t> scheduledTime = {});

    /// Whether the current action has changed any document so far.
    bool HasUnsavedChanges() const;
    /// Returns what the current action has changed so far, and which clients must receive it. Also increments the
    /// versions of the changed rows.
    std::vector<PendingPush> PrepareChangesForClients();
    /// Returns the payloads that the last action has sent with `Push`, and forgets them.
    std::vector<PendingPush> TakePushes() { return std::exchange(pushes, {}); }

    std::optional<Event> NextDueEvent();
    void RemoveEvent(const Event& event) { Remove(eventKind, event.id); }

    /// Returns the actual time, and notices if it has jumped; see `TakeTimeJump`. `Now` differs from the actual time
    /// during an event that runs later than scheduled. While the server runs, the actual time never goes back, even if
    /// the system's clock does.
    int64_t ReadClock();
    void AdvanceClock(int64_t seconds);
    /// Returns by how many seconds the time last jumped, for example while the device was asleep. A negative number
    /// means that the system's clock was put back, and 0 that no jump was noticed since the last call of this function.
    int64_t TakeTimeJump() { return std::exchange(timeJump, 0); }

    /// How much saved data was lost at this start because the file could not be read.
    Database::Loss GetLoss() const { return database.GetLoss(); }

    std::function<std::set<int>()> connectedUsers, playingUsers;

private:
    static constexpr const char* eventKind = "events";

    /// The document's kind and id.
    using DocumentName = std::pair<std::string, std::string>;

    struct LoadedDocument {
        /// The document's text in the database. Empty if the document isn't in the database.
        std::string saved;
        /// Empty if the document doesn't exist or was removed.
        DictionaryRef content;
        /// Whether `content` is known to match `saved`. `Load` resets this, since its caller may change the document.
        bool isKnownToBeUnchanged = false;

        bool HasChanged() const;
    };

    LoadedDocument& Load(std::string_view kind, const DocumentId& id);
    /// Corrects the result of a database query. The database doesn't yet know the documents that the current action has
    /// added, changed or removed.
    std::vector<std::string> CorrectIds(std::vector<std::string> ids, std::string_view kind,
                                        const std::function<bool(const DictionaryRef&)>& matches) const;
    void MarkCardAsOutdated(const DocumentName& name);
    void Save();
    /// Sets `clockOffset` so that the server's time doesn't go back. Also sets `timeJump` if it notices that the
    /// system's clock was put back.
    void UpdateClockOffset(int64_t systemTime);
    Database::Change ChangeThatSavesClock();

    Database database;
    /// The documents that are loaded for the current action.
    std::map<DocumentName, LoadedDocument> loadedDocuments;
    /// The documents that `UnloadDocumentsAfter` has loaded so far. Null while it isn't running.
    std::optional<std::vector<DocumentName>> documentsToUnload;
    std::map<int, DictionaryRef> cards;
    /// The ids for which `Cards` must make new cards, unless they belong to no player. Null until the first call of
    /// `Cards`.
    std::optional<std::set<int>> outdatedCards;
    std::vector<PendingPush> pushes;
    /// By how many seconds the server's time is ahead of the system's clock, because the system's clock was put back.
    int64_t clockOffset = 0;
    /// By how many seconds tests have advanced the clock.
    int64_t secondsAddedByTests = 0;
    int64_t latestTime = 0;
    /// When `latestTime` was read, by the monotonic clock, which stops while the device is asleep.
    TimeSpan monotonicAtLatestTime = Clock::Current().Monotonic();
    int64_t timeJump = 0;
    int64_t now = 0;
    bool isInTransaction = false;
};

} // namespace LocalServer
