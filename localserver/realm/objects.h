#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

enum class SiteType { Home = 100, Rival = 101, Job = 102, Fund = 103, Lobby = 104 };
/// The types of activities. A rally has two activities: the `RallyMeeting`, during which crewmates can join it, and the
/// `Fight`.
enum class ActivityType { Fight = 300, RallyMeeting = 301, Gathering = 304, Dumping = 307 };
constexpr int marchType = 220;
enum class ModelType { Site = 1, March = 2, Activity = 3 };

/// The "components" of an object are additional details, such as a hero or a number.
enum class ComponentType {
    Hero = 2,
    Avatar = 6,
    MaxHelpers = 10,
    HelperCount = 11,
    MaxJoiners = 15,
    JoinerCount = 16,
    Quest = 71
};
/// Whose avatar an `Avatar` component contains: that of the object's owner, or that of the player whose home is the
/// target of a march. This is the "component_id".
enum class AvatarRole { Owner = 1, Target = 2 };

// The city has three kinds of objects. Each object is a document, whose record can be changed in place. The change is
// sent to clients that follow a segment of the map where the object is or was, and to the players of
// `OtherPlayersToNotify`.

constexpr const char* sitesKind = "sites";
constexpr const char* marchesKind = "marches";
constexpr const char* activitiesKind = "activities";

struct ObjectKey {
    template <class Type>
    ObjectKey(Type type, int64_t id) : type(static_cast<int>(type)), id(id) {}
    explicit ObjectKey(const DictionaryRef& record);
    /// Returns the key in the form that answers contain, such as "(100, 7)".
    std::string Text() const;
    bool operator==(const ObjectKey&) const = default;

    int type;
    int64_t id;
};

/// Returns the keys of the objects in this parameter of the call, which is a list. Each object is a pair [type, id].
std::vector<ObjectKey> KeysIn(const Call& call, const char* parameterName);

/// Adds an object and completes its record, which must have a "world_id". The record itself is saved, not a copy.
DictionaryRef AddObject(State& state, const char* kind, ObjectKey key, const DictionaryRef& record);
/// Returns null if there is no such object, or if it has ended.
std::optional<DictionaryRef> FindObject(State& state, const char* kind, ObjectKey key);
/// Ends an object. It is remembered for a while, so that clients that have missed its end can still ask about it.
void EndObject(State& state, const char* kind, const DictionaryRef& record);
/// Moves an object to another world. Players in the old world are told that it has gone, except for its owner, who has
/// moved as well.
void MoveToWorld(State& state, const char* kind, const DictionaryRef& record, int worldId);
std::vector<DictionaryRef> AllObjects(State& state, const char* kind);
std::vector<DictionaryRef> MarchesOf(const Player& player);

Player OwnerOf(State& state, const DictionaryRef& object);
constexpr const char* ownerKeys[] = {"owner_user_id", "owner_username", "owner_group_id", "owner_group_name"};
void CopyOwner(const DictionaryRef& from, const DictionaryRef& to);
/// Sets the "size" of the object's component with this "component_type", and adds the component if it is missing. For
/// example, a home has a component with the number of heroes who help to defend it.
void SetComponent(const DictionaryRef& object, ComponentType type, int64_t size);

/// Where an object is or was, and who owns it. If the object has ended, this is its last owner.
struct Whereabouts {
    Value worldId;
    std::vector<int> segments;
    /// Null if the object belongs to nobody, or has moved from this world to another.
    Value owner;
};
using ObjectFilter = std::function<bool(const Whereabouts& object)>;
/// Returns a "world_state" with the objects that the filter accepts. Objects that have ended are null in it.
DictionaryRef WorldStateOf(State& state, const ObjectFilter& filter);
/// Returns a "world_state" with all objects of the player.
DictionaryRef WorldStateOf(const Player& player);
/// Adds an object to a "world_state". If there is no such object, adds null under its key.
void AddToWorldState(const DictionaryRef& worldState, State& state, const char* kind, ObjectKey key);

} // namespace LocalServer
