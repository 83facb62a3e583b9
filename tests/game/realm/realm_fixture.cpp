#include "tests/game/realm/realm_fixture.h"

#include "runtime/format.h"

namespace Pellory {
namespace {

ValueDictionary With(const ValueDictionary& base, const ValueDictionary& members) {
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

ValueDictionary RealmTest::Record(RealmKey key, const ValueDictionary& members) {
    return With({{"object_type", key.objectType}, {"object_id", key.objectId}, {"row_version", 1}}, members);
}

ValueDictionary RealmTest::Owned(int ownerId, RealmKey key, const ValueDictionary& members) {
    return With(Record(key, members),
                {{"owner_user_id", ownerId}, {"owner_group_id", ownerId == strangerId ? groupId + 1 : groupId}});
}

ValueDictionary RealmTest::MarchTo(RealmKey site, int ownerId, RealmKey key, const std::string& description,
                                   const ValueDictionary& members) {
    return With(Owned(ownerId, key, members), {{"destination_site_object_type", site.objectType},
                                               {"destination_site_object_id", site.objectId},
                                               {"description", description}});
}

ValueDictionary RealmTest::Deletion(RealmKey key, uint64_t version) {
    return Record(key, {{"row_version", version}, {"timestamp", Now()}, {"deleted", true}});
}

ValueDictionary RealmTest::Packet(const std::vector<ValueDictionary>& records) {
    Dictionary<std::string, ValueDictionary> members;
    for (const ValueDictionary& record : records) {
        const int type = record.At("object_type").As<int>();
        const std::string kind = type < 200 ? "sites" : type < 300 ? "marches" : "activities";
        const std::string key = RealmKey(type, record.At("object_id").As<int64_t>()).ToString();
        const bool isDeleted = record.Contains("deleted");
        members[kind].Set(key, isDeleted ? Value() : Value(record));
        if (isDeleted)
            members["last_" + kind].Set(key, record);
    }
    ValueDictionary packet;
    for (const auto& [name, entries] : members)
        packet.Set(name, entries);
    return packet;
}

void RealmTest::Send(const std::vector<ValueDictionary>& records, int segment) {
    const ValueDictionary packet = Packet(records);
    if (segment >= 0)
        packet.Set("segments", ValueDictionary{{std::to_string(segment), true}});
    Receive(ValueDictionary{{"world_state", packet}});
}

void RealmTest::SendGameState(const std::vector<ValueDictionary>& records) {
    const ValueDictionary gameState{
        {"group_info", ValueDictionary{{"group_id", groupId}, {"role", 3}}},
        {"world", ValueDictionary{{"world_id", 1}, {"width", 100}, {"height", 100}, {"segment_size", 10}}},
        {"user_city", ValueDictionary{{"site_object_id", playerId}}},
        {"world_state", Packet(records)}};
    Receive(ValueDictionary{{"game_state", gameState}});
}

} // namespace Pellory
