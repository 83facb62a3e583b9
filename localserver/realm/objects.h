#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

enum class SiteType { Home = 100, Rival = 101, Job = 102, Fund = 103, Lobby = 104 };
/// Marches that join a rally wait at its `Rally` until it leaves. When it arrives, its `Fight` begins.
enum class ActivityType { Fight = 300, Rally = 301, Gathering = 304, Dumping = 307 };
constexpr int marchType = 220;

// The city has three kinds of objects. Each object is a document, whose record can be changed in place. The change is
// sent to everybody who follows a segment of the map that the object touches or has ever touched.

constexpr const char* sitesKind = "sites";
constexpr const char* marchesKind = "marches";
constexpr const char* activitiesKind = "activities";

struct ObjectKey {
    template <class Type>
    ObjectKey(Type type, int64_t id) : type(static_cast<int>(type)), id(id) {}
    explicit ObjectKey(const ValueDictionary& record);
    /// The key as answers have it, such as "(100, 7)".
    std::string Text() const;
    bool operator==(const ObjectKey&) const = default;

    int type;
    int64_t id;
};

/// Reads a list with a [type, id] for each object. In a form, each of these is a JSON text, and a single one is not in
/// a list.
std::vector<ObjectKey> KeysIn(const Call& call, const char* list);

/// Adds an object and completes its record, which must have a "world_id". The record itself is saved, not a copy.
ValueDictionary AddObject(State& state, const char* kind, ObjectKey key, const ValueDictionary& record);
/// Null when there is no such object, or when it has ended.
std::optional<ValueDictionary> FindObject(State& state, const char* kind, ObjectKey key);
/// Ends an object. Clients that have missed this can still ask about the object for a while.
void EndObject(State& state, const char* kind, const ValueDictionary& record);
/// Moves an object to another world. Players in the old world are told that it has gone, except for its owner, who has
/// moved as well.
void MoveToWorld(State& state, const char* kind, const ValueDictionary& record, int worldId);
std::vector<ValueDictionary> AllObjects(State& state, const char* kind);
std::vector<ValueDictionary> MarchesOf(const Player& player);

Player OwnerOf(State& state, const ValueDictionary& object);
constexpr const char* ownerKeys[] = {"owner_user_id", "owner_username", "owner_group_id", "owner_group_name"};
void CopyOwner(const ValueDictionary& from, const ValueDictionary& to);
/// Sets the size of the object's component of that type, which is added when missing.
void SetComponent(const ValueDictionary& object, int type, int64_t size);

/// Where an object is or has been, and whose it is. For an object that has ended, this is the last owner.
struct Whereabouts {
    Value worldId;
    std::vector<int> segments;
    /// Null when the object belongs to nobody.
    Value owner;
};
using ObjectFilter = std::function<bool(const Whereabouts& object)>;
/// A "world_state" with the objects that the filter accepts. Those that have ended are null in it.
ValueDictionary WorldStateOf(State& state, const ObjectFilter& filter);
/// A "world_state" with all objects of that player.
ValueDictionary WorldStateOf(const Player& player);
/// Adds an object to a "world_state", as null when there is no such object.
void AddToWorldState(const ValueDictionary& worldState, State& state, const char* kind, ObjectKey key);

} // namespace LocalServer
