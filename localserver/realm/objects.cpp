#include "localserver/realm/objects.h"

#include "localserver/core/feature.h"
#include "localserver/realm/city.h"
#include "localserver/realm/onlookers.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* objectKinds[] = {sitesKind, marchesKind, activitiesKind};
constexpr const char* worldStateKey = "world_state";
constexpr const char* segmentsKey = "segments";
// A document that records an object's end, or its move to another world, can have the next four members.
constexpr const char* lastWorldKey = "last_world";
constexpr const char* lastOwnerKey = "last_owner";
constexpr const char* lastNotifiedPlayersKey = "last_concerned";
constexpr const char* movedByKey = "moved_by";
constexpr const char* removalEvent = "city_object_forgotten";
constexpr int secondsRemembered = 600;

const Value& RecordIn(const DictionaryRef& document, const char* kind, const std::string& key) {
    return document.Get(worldStateKey).Get(kind).Get(key);
}

/// Puts an object's record into the document, in the form in which clients receive it. A null tells them that the
/// object has gone.
void SetRecord(const DictionaryRef& document, const char* kind, const std::string& key, const Value& record) {
    DictionaryAt(DictionaryAt(document, worldStateKey), kind).Set(key, record);
}

std::vector<int> NumbersIn(const Value& list) {
    std::vector<int> numbers;
    for (const Value& number : list.AsOrDefault<ListRef>())
        numbers.push_back(number.As<int>());
    return numbers;
}

std::vector<int> CurrentSegmentsOf(const Value& record) {
    const auto tile = [&](const char* x, const char* y) {
        return Tile{record.Get(x).As<int>(), record.Get(y).As<int>()};
    };
    const bool isMarch = record.Get("x").IsNull();
    return isMarch ? SegmentsBetween(tile("source_x", "source_y"), tile("destination_x", "destination_y"))
                   : SegmentsBetween(tile("x", "y"), tile("x", "y"));
}

/// Returns the segments that the object has touched since it came to its world. The clients that follow one of them
/// must learn about each change, or they would go on showing the object where it was. `document` has the segments that
/// were saved before. `record` has the object's present place, and is null if the object has gone.
std::vector<int> TouchedSegmentsOf(const DictionaryRef& document, const Value& record) {
    std::vector<int> segments = NumbersIn(document.Get(segmentsKey));
    for (const int segment : record.IsNull() ? std::vector<int>() : CurrentSegmentsOf(record)) {
        if (std::ranges::count(segments, segment) == 0)
            segments.push_back(segment);
    }
    return segments;
}

const Value& WorldOf(const DictionaryRef& document, const Value& record) {
    return record.IsNull() ? document.Get(lastWorldKey) : record.Get("world_id");
}

ListRef ToList(const std::vector<int>& numbers) {
    const ListRef list;
    for (const int number : numbers)
        list.Add(number);
    return list;
}

ListRef SaveTouchedSegments(const DictionaryRef& document, const Value& record) {
    const ListRef segments = ToList(TouchedSegmentsOf(document, record));
    document[segmentsKey] = segments;
    return segments;
}

/// Returns a function that finds out who must be told when an object of this kind has changed.
auto AudienceOf(const char* kind) {
    return [kind](State& state, const std::string& key) {
        const auto document = state.Find(kind, key);
        if (!document)
            return std::vector<Audience>();
        const Value& record = RecordIn(*document, kind, key);
        // Clients receive the change if they follow a segment where the object is or was. Saves these segments for the
        // object's next change.
        const ListRef segments = SaveTouchedSegments(*document, record);
        // `RecordDeparture` sets `movedByKey` to the player who has moved to another world together with the object.
        // This player must not be told that it has gone.
        std::vector audiences{Audience{.channel = "game/subscribe/segment/",
                                       .where = {{"world_id", WorldOf(*document, record)}, {"segment_ids", segments}},
                                       .exceptUserId = document->Get(movedByKey).TryAs<int>()}};
        const std::vector<int> otherPlayers =
            record.IsNull() ? NumbersIn(document->Get(lastNotifiedPlayersKey)) : OtherPlayersToNotify(state, record);
        for (const int userId : otherPlayers)
            audiences.push_back({.userId = userId});
        return audiences;
    };
}

void RemoveLater(State& state, const char* kind, const std::string& key) {
    state.Schedule(state.Now() + secondsRemembered, removalEvent, {{"kind", kind}, {"key", key}});
}

std::string DepartureId(const DictionaryRef& record, const Value& worldId) {
    return Format("{0} in {1}", ObjectKey(record).Text(), worldId);
}

/// Adds a document that tells clients in the object's world that the object has gone. The object's own document can't
/// do this, since it moves to another world with the object.
void RecordDeparture(State& state, const char* kind, const DictionaryRef& record) {
    const std::string key = ObjectKey(record).Text(), departureId = DepartureId(record, record.At("world_id"));
    const DictionaryRef departure = state.Document(kind, departureId);
    departure[segmentsKey] = ToList(TouchedSegmentsOf(state.Document(kind, key), record));
    departure[lastWorldKey] = record.At("world_id");
    // The owner moves as well, and must not be told that the object has gone.
    departure[movedByKey] = record.At("owner_user_id");
    SetRecord(departure, kind, key, /*record=*/Value()); // Clients receive this null, and remove the object.
    RemoveLater(state, kind, departureId);
}

const Feature feature([](Game& game) {
    for (const char* kind : objectKinds) {
        game.AddMember(kind, {.key = worldStateKey, .isSentByRow = true});
        game.AddAudience(kind, AudienceOf(kind));
    }
    game.AddEvent(removalEvent, [](State& state, const DictionaryRef& arguments) {
        state.Remove(arguments.At("kind").AsText(), arguments.At("key").AsText());
    });
});

} // namespace

ObjectKey::ObjectKey(const DictionaryRef& record)
    : type(record.At("object_type").As<int>()), id(record.At("object_id").As<int64_t>()) {}

std::string ObjectKey::Text() const {
    return Format("({0}, {1})", type, id);
}

std::vector<ObjectKey> KeysIn(const Call& call, const char* parameterName) {
    const Value& parameter = call.Parameter(parameterName);
    std::vector<ObjectKey> keys;
    // Each item is a pair of an object's type and id. Over HTTP, a pair is a text such as "[100,7]", and a single pair
    // isn't in a list.
    for (const Value& item : parameter.IsList() ? parameter.AsList() : ListRef{parameter}) {
        const Value parsed = item.IsText() ? Json::TryParse(item.AsText()).value_or(Value()) : item;
        const auto pair = parsed.TryAs<std::vector<int64_t>>();
        if (!pair || pair->size() != 2)
            throw Refusal(
                "Something went wrong in the game. Please restart it and try again. (Error: invalid object ID)");
        keys.emplace_back((*pair)[0], (*pair)[1]);
    }
    return keys;
}

DictionaryRef AddObject(State& state, const char* kind, ObjectKey key, const DictionaryRef& record) {
    record["object_type"] = key.type;
    record["object_id"] = key.id;
    record["timestamp"] = state.Now();
    record["row_version"] = 0;
    // In the document, the record is again under its kind and key, because clients receive it in this form.
    SetRecord(state.Document(kind, key.Text()), kind, key.Text(), record);
    return record;
}

std::optional<DictionaryRef> FindObject(State& state, const char* kind, ObjectKey key) {
    const auto document = state.Find(kind, key.Text());
    const Value record = document ? RecordIn(*document, kind, key.Text()) : Value();
    return record.IsNull() ? std::nullopt : std::optional(record.AsDictionary());
}

void EndObject(State& state, const char* kind, const DictionaryRef& record) {
    const std::string key = ObjectKey(record).Text();
    const DictionaryRef document = state.Document(kind, key);
    // Saves who must still learn that the object has ended.
    SaveTouchedSegments(document, record);
    document[lastWorldKey] = record.At("world_id");
    document[lastOwnerKey] = record.Get("owner_user_id");
    document[lastNotifiedPlayersKey] = ToList(OtherPlayersToNotify(state, record));
    SetRecord(document, kind, key, /*record=*/Value()); // Clients receive this null, and remove the object.
    RemoveLater(state, kind, key);
}

void MoveToWorld(State& state, const char* kind, const DictionaryRef& record, int worldId) {
    if (record.At("world_id") == Value(worldId))
        return;
    RecordDeparture(state, kind, record);
    // Removes the document that says that the object has left the new world, if there is one.
    state.Remove(kind, DepartureId(record, worldId));
    // The object's own document still has the segments that the object has touched in the old world.
    state.Document(kind, ObjectKey(record).Text()).Remove(segmentsKey);
    record["world_id"] = worldId;
}

std::vector<DictionaryRef> AllObjects(State& state, const char* kind) {
    std::vector<DictionaryRef> records;
    for (const std::string& key : state.Ids(kind)) {
        // The document of an object that has ended stays for a while, with a null as the record.
        if (const Value& record = RecordIn(state.Document(kind, key), kind, key); !record.IsNull())
            records.push_back(record.AsDictionary());
    }
    return records;
}

std::vector<DictionaryRef> MarchesOf(const Player& player) {
    std::vector<DictionaryRef> marches = AllObjects(player.state, marchesKind);
    std::erase_if(marches,
                  [&](const DictionaryRef& march) { return march.Get("owner_user_id") != Value(player.Id()); });
    return marches;
}

Player OwnerOf(State& state, const DictionaryRef& object) {
    return {state, object.At("owner_user_id").As<int>()};
}

void CopyOwner(const DictionaryRef& from, const DictionaryRef& to) {
    for (const char* key : ownerKeys)
        to[key] = from.Get(key);
}

void SetComponent(const DictionaryRef& object, ComponentType type, int64_t size) {
    const ListRef components = object.At("components").AsList();
    for (const Value& component : components) {
        if (component.Get("component_type") == Value(type))
            return component.AsDictionary().Set("size", size);
    }
    // Clients don't use the "model_type" of a component. So it is `Site` here, even if the object is a march.
    components.Add(
        DictionaryRef{{"model_type", ModelType::Site}, {"component_type", type}, {"component_id", 0}, {"size", size}});
}

DictionaryRef WorldStateOf(State& state, const ObjectFilter& filter) {
    const DictionaryRef worldState;
    const auto addMatching = [&](const char* kind, const DictionaryRef& document) {
        // Each document contains a single object, as {"world_state": {kind: {key: record}}}, so this loop runs once. It
        // finds the object's key, which isn't always the document's id; see `DepartureId`.
        for (const auto& [key, record] : document.Get(worldStateKey).Get(kind).AsDictionary()) {
            // The record of an object that has ended is null, which tells clients to remove it.
            const Value& owner = record.IsNull() ? document.Get(lastOwnerKey) : record.Get("owner_user_id");
            if (filter({WorldOf(document, record), TouchedSegmentsOf(document, record), owner}))
                DictionaryAt(worldState, kind).Set(key, record);
        }
    };
    state.UnloadDocumentsAfter([&] {
        for (const char* kind : objectKinds) {
            worldState[kind] = DictionaryRef();
            for (const std::string& id : state.Ids(kind))
                addMatching(kind, state.Document(kind, id));
        }
    });
    return worldState;
}

DictionaryRef WorldStateOf(const Player& player) {
    return WorldStateOf(player.state, [&](const Whereabouts& object) { return object.owner == Value(player.Id()); });
}

void AddToWorldState(const DictionaryRef& worldState, State& state, const char* kind, ObjectKey key) {
    const auto record = FindObject(state, kind, key);
    DictionaryAt(worldState, kind).Set(key.Text(), record ? Value(*record) : Value());
}

} // namespace LocalServer
