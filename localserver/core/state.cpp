#include "localserver/core/state.h"

#include "localserver/core/changes.h"
#include "localserver/core/game.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <algorithm>

namespace LocalServer {
namespace {

template <class Container>
Container ContainerAt(const DictionaryRef& parent, std::string_view key) {
    if (parent.Get(key).IsNull())
        parent.Set(key, Container());
    return parent.Get(key).As<Container>();
}

constexpr const char* clockKind = "clock";
constexpr const char* playersKind = "players";
/// If the system's clock advances by up to this many seconds more than the monotonic clock, this doesn't count as a
/// jump. Such small differences come from rounding to whole seconds.
constexpr double clockTolerance = 2;

std::string JsonTextOf(const DictionaryRef& content) {
    return content.IsEmpty() ? std::string() : Json::Write(content);
}

} // namespace

bool State::LoadedDocument::HasChanged() const {
    return !isKnownToBeUnchanged && JsonTextOf(content) != saved;
}

DictionaryRef DictionaryAt(const DictionaryRef& parent, std::string_view key) {
    return ContainerAt<DictionaryRef>(parent, key);
}

ListRef ListAt(const DictionaryRef& parent, std::string_view key) {
    return ContainerAt<ListRef>(parent, key);
}

DictionaryRef With(const DictionaryRef& record, const DictionaryRef& more) {
    const DictionaryRef result = record.Clone();
    for (const auto& [key, value] : more)
        result[key] = value;
    return result;
}

State::State(const std::filesystem::path& file, const Game& game, bool isQuiet)
    : game(game), isQuiet(isQuiet), database(file) {
    const Value clock = Json::TryParse(database.Read(clockKind, clockKind)).value_or(Value());
    clockOffset = clock.Get("offset").AsOrDefault<int64_t>();
    latestTime = clock.Get("time").AsOrDefault<int64_t>();
}

State::LoadedDocument& State::Load(std::string_view kind, const DocumentId& id) {
    if (!isInTransaction)
        throw InvalidOperationError("The state is only there for a call, an event or Server::WithState");
    const auto [entry, isNew] = loadedDocuments.try_emplace({std::string(kind), id.text});
    LoadedDocument& document = entry->second;
    // The caller may change the document.
    document.isKnownToBeUnchanged = false;
    if (isNew) {
        document.saved = database.Read(kind, id.text);
        if (!document.saved.empty())
            document.content = Json::Parse(document.saved, /*sourceName=*/kind).AsDictionary();
        const bool isUnloadedSoon = documentsToUnload.has_value(); // `UnloadDocumentsAfter` is running.
        if (isUnloadedSoon)
            documentsToUnload->push_back(entry->first);
    }
    return document;
}

DictionaryRef State::Document(std::string_view kind, const DocumentId& id) {
    return Load(kind, id).content;
}

std::optional<DictionaryRef> State::Find(std::string_view kind, const DocumentId& id) {
    const LoadedDocument& document = Load(kind, id);
    // The content is empty if there is no such document.
    return document.content.IsEmpty() ? std::nullopt : std::optional(document.content);
}

DictionaryRef State::Add(std::string_view kind, const DocumentId& id, const DictionaryRef& content) {
    return Load(kind, id).content = content;
}

void State::Remove(std::string_view kind, const DocumentId& id) {
    Load(kind, id).content = DictionaryRef();
}

std::vector<std::string> State::Ids(const std::string& kind) {
    return CorrectIds(database.Ids(kind), kind, [](const DictionaryRef&) { return true; });
}

std::vector<std::string> State::IdsWhere(const std::string& kind, const std::string& path, const Value& value) {
    return CorrectIds(database.IdsWhere(kind, path, value), kind, [&](const DictionaryRef& content) {
        const Value* found = Json::Select(content, path);
        return found && *found == value;
    });
}

std::vector<std::string> State::CorrectIds(std::vector<std::string> ids, std::string_view kind,
                                           const std::function<bool(const DictionaryRef&)>& matches) const {
    // The database doesn't know yet what the current action has added, changed or removed.
    for (const auto& [name, document] : loadedDocuments) {
        const auto& [documentKind, id] = name;
        if (documentKind != kind)
            continue;
        const auto position = std::ranges::find(ids, id);
        const bool isFound = position != ids.end();
        const bool belongs = !document.content.IsEmpty() && matches(document.content);
        if (isFound && !belongs)
            ids.erase(position);
        else if (!isFound && belongs)
            ids.push_back(id);
    }
    return ids;
}

void State::UnloadDocumentsAfter(const std::function<void()>& reading) {
    const bool isNested = documentsToUnload.has_value();
    if (isNested)
        return reading();
    documentsToUnload = std::vector<DocumentName>(); // `Load` adds the documents that weren't loaded yet.
    const auto unloadDocuments = [this] {
        for (const DocumentName& name : *documentsToUnload)
            loadedDocuments.erase(name);
        documentsToUnload.reset();
    };
    try {
        reading();
    } catch (...) {
        unloadDocuments();
        throw;
    }
    unloadDocuments();
}

const std::map<int, DictionaryRef>& State::Cards() {
    const bool hasNoCardsYet = !outdatedCards;
    if (hasNoCardsYet) {
        outdatedCards.emplace();
        for (const std::string& id : Ids(playersKind))
            outdatedCards->insert(std::stoi(id));
    }
    UnloadDocumentsAfter([&] {
        while (!outdatedCards->empty()) {
            const int id = *outdatedCards->begin();
            cards.erase(id);
            try {
                // Skips ids that belong to no player. `outdatedCards` contains such an id after a call has asked for an
                // unknown player and was refused.
                if (Find(playersKind, id))
                    cards[id] = game.MakeCard({*this, id});
            } catch (const std::exception& error) {
                Console::LogWarning(Format("Player {0} can neither be found nor ranked: {1}", id, error));
            }
            outdatedCards->erase(id);
        }
    });
    return cards;
}

int State::NextNumber(std::string_view kind) {
    Value& lastId = Document("last_ids", std::string(kind))["id"];
    lastId = lastId.AsOr(0) + 1;
    return lastId.As<int>();
}

void State::Schedule(int64_t due, std::string_view event, const DictionaryRef& arguments) {
    game.RequireEvent(event);
    // The id begins with the time when the event is due, because `NextDueEvent` takes the first id in alphabetical
    // order.
    const std::string id = Format("{0:D12}-{1:D9}", due, NextNumber(eventKind));
    const DictionaryRef saved = Document(eventKind, id);
    saved["due"] = due;
    saved["event"] = event;
    saved["arguments"] = arguments;
}

void State::Push(Audience audience, const DictionaryRef& payload) {
    // Sends a copy, because the payload may still change before the action ends.
    pushes.push_back({std::move(audience), Value(payload).DeepClone().AsDictionary()});
}

std::optional<State::Event> State::NextDueEvent() {
    // The ids begin with the time when the event is due, so the first one is the earliest.
    const std::string id = database.FirstId(eventKind);
    if (id.empty())
        return std::nullopt;
    const Value saved = Json::Parse(database.Read(eventKind, id), id);
    const auto due = saved.Get("due").As<int64_t>();
    const bool isDue = due <= ReadClock();
    // If time has just jumped, the event may have to be postponed first.
    const bool mayBePostponed = timeJump != 0;
    if (!isDue || mayBePostponed)
        return std::nullopt;
    return Event{id, due, saved.Get("event").AsText(), saved.Get("arguments").AsDictionary()};
}

int64_t State::ReadClock() {
    const int64_t systemTime = static_cast<int64_t>(DateTime::UtcNow().ToUnixSeconds()) + secondsAddedByTests;
    const TimeSpan monotonic = Clock::Current().Monotonic();
    const double secondsPassed = (monotonic - monotonicAtLatestTime).TotalSeconds();
    monotonicAtLatestTime = monotonic;
    UpdateClockOffset(systemTime); // If the system's clock was put back, the offset makes up for it.
    const int64_t advance = systemTime + clockOffset - latestTime;
    const bool hasJumpedAhead = latestTime > 0 && static_cast<double>(advance) > secondsPassed + clockTolerance;
    if (hasJumpedAhead)
        timeJump = advance - static_cast<int64_t>(secondsPassed);
    latestTime += advance;
    return latestTime;
}

void State::UpdateClockOffset(int64_t systemTime) {
    // `neededOffset` keeps the server's time from going back. It is 60 if `latestTime` is 100 and the system's clock
    // was put back to 40. Then `clockOffset` becomes 60, too. A second later, `neededOffset` is only 59. It only
    // exceeds `clockOffset` if the clock was just put back.
    const int64_t neededOffset = std::max<int64_t>(latestTime - systemTime, 0);
    const int64_t secondsJustPutBack = neededOffset - clockOffset;
    if (secondsJustPutBack > 0)
        timeJump = -secondsJustPutBack;
    // Keeps the whole offset until the system's clock reaches `latestTime`, so that the server's time goes on at the
    // usual speed.
    const bool isClockAhead = neededOffset == 0;
    clockOffset = isClockAhead ? 0 : std::max(clockOffset, neededOffset);
}

int64_t State::MidnightAfter(int64_t time) const {
    // Midnight depends on the system's clock. The server's time may be ahead of this clock by `clockOffset`, so the
    // offset is subtracted first, and added to the result.
    const DateTime today = DateTime::FromUnixSeconds(static_cast<double>(time - clockOffset)).ToLocalTime().Date();
    return static_cast<int64_t>((today + TimeSpan::FromDays(1)).ToUnixSeconds()) + clockOffset;
}

void State::AdvanceClock(int64_t seconds) {
    secondsAddedByTests += seconds;
    // Makes it look as if the monotonic clock had advanced by the same time, so that this doesn't count as a jump.
    monotonicAtLatestTime -= TimeSpan::FromSeconds(static_cast<double>(seconds));
    database.Save({ChangeThatSavesClock()});
}

Database::Change State::ChangeThatSavesClock() {
    // `ReadClock` may change the offset, so it is called first.
    const int64_t time = ReadClock();
    return {clockKind, clockKind,
            Json::Write(DictionaryRef{{"offset", clockOffset + secondsAddedByTests}, {"time", time}})};
}

void State::Transact(const std::function<void()>& action, std::optional<int64_t> scheduledTime) {
    if (isInTransaction)
        throw InvalidOperationError("An action cannot begin within another");
    now = scheduledTime.value_or(ReadClock());
    // Drops the pushes from the server's start, when no client was connected. The dispatcher takes out all later ones.
    pushes.clear();
    isInTransaction = true;
    const auto endTransaction = [this] {
        loadedDocuments.clear();
        isInTransaction = false;
    };
    try {
        action();
        Save();
        endTransaction();
    } catch (...) {
        pushes.clear();
        // The cards may have been made from changes that are now discarded.
        for (const auto& [name, document] : loadedDocuments)
            MarkCardAsOutdated(name);
        endTransaction();
        throw;
    }
}

void State::MarkCardAsOutdated(const DocumentName& name) {
    if (outdatedCards && name.first == playersKind)
        outdatedCards->insert(std::stoi(name.second));
}

void State::Save() {
    std::vector<Database::Change> changes;
    for (const auto& [name, document] : loadedDocuments) {
        if (document.isKnownToBeUnchanged)
            continue;
        const auto& [kind, id] = name;
        if (std::string text = JsonTextOf(document.content); text != document.saved) {
            changes.push_back({kind, id, std::move(text)});
            MarkCardAsOutdated(name);
        }
    }
    // Saves the time, too, so that it isn't earlier than these changes after a restart of the server.
    if (!changes.empty())
        changes.push_back(ChangeThatSavesClock());
    database.Save(changes);
}

bool State::HasUnsavedChanges() const {
    return std::ranges::any_of(loadedDocuments, [](const auto& entry) { return entry.second.HasChanged(); });
}

std::vector<State::PendingPush> State::PrepareChangesForClients() {
    std::vector<PendingPush> changes;
    for (auto& [name, document] : loadedDocuments) {
        const auto& [kind, id] = name;
        const PublishingRules* rules = game.FindPublishingRules(kind);
        document.isKnownToBeUnchanged = !document.HasChanged(); // `Save` skips such documents.
        const bool isForClients = rules != nullptr;
        if (!isForClients || document.isKnownToBeUnchanged)
            continue;
        const Value savedContent = document.saved.empty() ? Value(DictionaryRef()) : Json::Parse(document.saved);
        UpdateVersionsAndDates(document.content, savedContent, now);
        if (const DictionaryRef members = ChangedMembers(*this, *rules, document.content, savedContent);
            !members.IsEmpty()) {
            for (Audience& audience : rules->audience(*this, id))
                changes.push_back({std::move(audience), members});
        }
    }
    return changes;
}

} // namespace LocalServer
