/*
 * Builds server messages as dictionaries and plays the part of the scene that the game drives. A
 * record starts from its key, then gains an owner and a destination, with later members
 * overwriting earlier ones. Packet sorts finished records into the groups of a world state, which
 * Send and SendGameState pass to the client through Receive. The scene's methods answer before
 * they return, so a test can read `steps` right after its call.
 */
#include "tests/game/realm/realm_fixture.h"

#include "runtime/format.h"

namespace Pellory {
namespace {

DictionaryRef With(const DictionaryRef& base, const DictionaryRef& members) {
    // The entries go into `base` itself and not into a copy, and on a shared key the value from
    // `members` wins. Pass a freshly made dictionary, as the functions below do, or its other
    // holders see the change too.
    for (const auto& [key, value] : members)
        base.Set(key, value);
    return base;
}

} // namespace

void RecordingRealmScene::FocusOnRealmObject(const Ref<RealmObject>& target) {
    steps.push_back(Format("focus {0}", target->objectId));
}

void RecordingRealmScene::FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) {
    onName(tile.ToString());
}

void RecordingRealmScene::FetchInteriorTypeAndZone(RealmCoordinate, Completion<void(int, int)> onTypeAndZone) {
    onTypeAndZone(1, 2);
}

void RecordingRealmScene::TransitionToRealm(Completion<> onVisible) {
    // The step is recorded before the callback runs, so a step that the callback causes comes
    // after it in `steps`.
    steps.push_back("realm");
    onVisible();
}

void RecordingRealmScene::GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) {
    steps.push_back(tile.ToString());
    onDidMove();
}

void RecordingRealmScene::EnterMultiSite(int interiorType, const Ref<MultiSite>&, int zone, const Ref<SiteConfig>&,
                                         Callback<>, Completion<> onEnter) {
    steps.push_back(Format("enter {0} {1}", interiorType, zone));
    onEnter();
}

void RecordingRealmScene::TrackMarch(const Ref<March>& march) {
    steps.push_back(Format("track {0}", march->objectId));
}

void RealmTest::SetUp() {
    GameTest::SetUp();
    SendGameState({});
}

DictionaryRef RealmTest::Record(RealmKey key, const DictionaryRef& members) {
    return With({{"object_type", key.objectType}, {"object_id", key.objectId}, {"row_version", 1}}, members);
}

DictionaryRef RealmTest::Owned(int ownerId, RealmKey key, const DictionaryRef& members) {
    // Owner and group are set last and so replace values given in `members`. For `strangerId` the
    // group is 5 + 1 = 6, and other owners get the player's group 5.
    return With(Record(key, members),
                {{"owner_user_id", ownerId}, {"owner_group_id", ownerId == strangerId ? groupId + 1 : groupId}});
}

DictionaryRef RealmTest::MarchTo(RealmKey site, int ownerId, RealmKey key, const std::string& description,
                                 const DictionaryRef& members) {
    return With(Owned(ownerId, key, members), {{"destination_site_object_type", site.objectType},
                                               {"destination_site_object_id", site.objectId},
                                               {"description", description}});
}

DictionaryRef RealmTest::Deletion(RealmKey key, uint64_t version) {
    return Record(key, {{"row_version", version}, {"timestamp", Now()}, {"deleted", true}});
}

DictionaryRef RealmTest::Packet(const std::vector<DictionaryRef>& records) {
    Dictionary<std::string, DictionaryRef> members;
    for (const DictionaryRef& record : records) {
        const int type = record.At("object_type").As<int>();
        const std::string kind = type < 200 ? "sites" : type < 300 ? "marches" : "activities";
        const std::string key = RealmKey(type, record.At("object_id").As<int64_t>()).ToString();
        const bool isDeleted = record.Contains("deleted");
        // A deletion leaves its key in the ordinary group with an empty value, and its record goes
        // into the matching group, such as `last_marches`.
        members[kind].Set(key, isDeleted ? Value() : Value(record));
        if (isDeleted)
            members["last_" + kind].Set(key, record);
    }
    DictionaryRef packet;
    for (const auto& [name, entries] : members)
        packet.Set(name, entries);
    return packet;
}

void RealmTest::Send(const std::vector<DictionaryRef>& records, int segment) {
    const DictionaryRef packet = Packet(records);
    // Segment 0 is a real segment, so `segments` is left out only for negative numbers.
    if (segment >= 0)
        packet.Set("segments", DictionaryRef{{std::to_string(segment), true}});
    Receive(DictionaryRef{{"world_state", packet}});
}

void RealmTest::SendGameState(const std::vector<DictionaryRef>& records) {
    const DictionaryRef gameState{
        {"group_info", DictionaryRef{{"group_id", groupId}, {"role", 3}}},
        {"world", DictionaryRef{{"world_id", 1}, {"width", 100}, {"height", 100}, {"segment_size", 10}}},
        {"user_city", DictionaryRef{{"site_object_id", playerId}}},
        {"world_state", Packet(records)}};
    Receive(DictionaryRef{{"game_state", gameState}});
}

} // namespace Pellory
