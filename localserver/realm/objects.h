#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

enum class SiteType { Home = 100, Rival = 101, Job = 102, Fund = 103, Lobby = 104 };
/// At a rally's activity its joiners wait.
enum class ActivityType { Fight = 300, Rally = 301, Gathering = 304, Dumping = 307 };
constexpr int marchType = 220;

// What the city holds is of three kinds. Each object is a document, and changing its record in place is all that it
// takes: whoever follows a segment that it touches, or has ever touched, is sent it.

constexpr const char* sitesKind = "sites";
constexpr const char* marchesKind = "marches";
constexpr const char* activitiesKind = "activities";

struct ObjectKey {
    template <class Type>
    ObjectKey(Type type, int64_t id) : type(static_cast<int>(type)), id(id) {}
    explicit ObjectKey(const ValueDictionary& record);
    /// As answers write it.
    std::string Text() const;
    bool operator==(const ObjectKey&) const = default;

    int type;
    int64_t id;
};

/// The keys in a list that has [type, id] for each. A form writes these as JSON texts, and a single one without a list.
std::vector<ObjectKey> KeysIn(const Call& call, const char* list);

/// Completes the record, which must have its "world_id", and is saved as it is.
ValueDictionary AddObject(State& state, const char* kind, ObjectKey key, const ValueDictionary& record);
/// Nothing for one that has ended.
std::optional<ValueDictionary> FindObject(State& state, const char* kind, ObjectKey key);
/// Clients that were not there to see it can still ask about it for a while.
void EndObject(State& state, const char* kind, const ValueDictionary& record);
/// Whoever stays behind hears that it has gone, except its owner, who has moved along.
void MoveToWorld(State& state, const char* kind, const ValueDictionary& record, int worldId);
std::vector<ValueDictionary> AllObjects(State& state, const char* kind);
std::vector<ValueDictionary> MarchesOf(const Player& player);

Player OwnerOf(State& state, const ValueDictionary& object);
constexpr const char* ownerKeys[] = {"owner_user_id", "owner_username", "owner_group_id", "owner_group_name"};
void CopyOwner(const ValueDictionary& from, const ValueDictionary& to);
/// Sets the size of the object's component of that type, which is added when missing.
void SetComponent(const ValueDictionary& object, int type, int64_t size);

/// Where an object is or has been, and whose, or was when it ended.
struct Whereabouts {
    Value worldId;
    std::vector<int> segments;
    /// May be null.
    Value owner;
};
using ObjectFilter = std::function<bool(const Whereabouts& object)>;
/// A "world_state" with what the filter chooses.
ValueDictionary WorldStateOf(State& state, const ObjectFilter& filter);
/// The one with all that is the player's.
ValueDictionary WorldStateOf(const Player& player);
/// Adds an object to a "world_state", or that there is no such object.
void AddToWorldState(const ValueDictionary& worldState, State& state, const char* kind, ObjectKey key);

} // namespace LocalServer
