/*
 * Packs the arguments of each call into parameters under the server's key names and hands them to
 * `Call` with the callbacks unchanged. The polls of the world user state, segments, clan and shard
 * pass plain options, while the ping and the requests for single objects or lists of them use
 * `OverSocket`. The caller decides about retries, except for the ping. Nothing is kept between
 * calls. The paths are literals, some with a final slash and some without, so making them uniform
 * would change what is requested.
 */
#include "game/realm/model/calls/nonessential_api.h"

#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/records/pve_instance.h"
#include "game/realm/records/resource_node.h"
#include "runtime/numeric.h"

namespace Pellory {

void NonessentialAPI::Ping(std::optional<double> serverTimestamp, std::optional<double> clientTimestamp,
                           Success success, Failure failure) {
    // Only the handle is const. The dictionary behind it can still be filled.
    const DictionaryRef form;
    // Each timestamp is left out on its own if it is null. Seconds become milliseconds before the
    // cast to an integer, which keeps the fraction: 12.345 is sent as 12345, where casting first
    // would give 12000.
    if (serverTimestamp)
        form.Add("client_server_timestamp", SaturatingCast<uint64_t>(*serverTimestamp * 1000));
    if (clientTimestamp)
        form.Add("client_device_timestamp", SaturatingCast<uint64_t>(*clientTimestamp * 1000));
    // Without any timestamp, the call has no parameters at all, and not an empty form.
    Call("game/nonessential/ping/", form.IsEmpty() ? RemoteParameters() : form, success, failure,
         OverSocket(/*retry=*/false));
}

void NonessentialAPI::GetCombat(int64_t instanceId, Success success, Failure failure, bool retry) {
    Call("game/nonessential/get_combat", {{"instance_id", instanceId}}, success, failure, OverSocket(retry));
}

void NonessentialAPI::PollWorldUserState(int objectType, int64_t objectId, const Dictionary<int, int>& noticesLastIdMap,
                                         Success success, Failure failure, bool retry) {
    // The map of last ids is nested, so it travels as JSON text in a single field. An empty map is
    // sent too.
    Call("game/nonessential/world_user_state/",
         {{"object_type", objectType}, {"object_id", objectId}, {"notices_last_id_map", ToJson(noticesLastIdMap)}},
         success, failure, {.retry = retry});
}

void NonessentialAPI::PollSegmentsRealmState(const std::vector<int>& segmentIds, bool includeFutureObjects,
                                             bool includeServerDeterminedSegments, Success success, Failure failure,
                                             bool retry) {
    // The list goes out as it is. An empty one doesn't stop the call, so a caller with nothing to
    // poll must check that itself.
    Call("game/nonessential/poll_segments_realm_state",
         {{"segment_ids", segmentIds},
          {"include_future_objects", includeFutureObjects},
          {"include_server_determined_segments", includeServerDeterminedSegments}},
         success, failure, {.retry = retry});
}

void NonessentialAPI::PollClanRealmState(bool includeFutureObjects, Success success, Failure failure, bool retry) {
    Call("game/nonessential/poll_clan_realm_state/", {{"include_future_objects", includeFutureObjects}}, success,
         failure, {.retry = retry});
}

void NonessentialAPI::PollShardRealmState(bool includeSubWonders, Success success, Failure failure, bool retry) {
    Call("game/nonessential/poll_shard_realm_state/", {{"include_sub_wonders", includeSubWonders}}, success, failure,
         {.retry = retry});
}

// A march is identified by its type and id together, here and in the calls for several marches.
void NonessentialAPI::GetUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry) {
    Call("game/nonessential/get_user_march", {{"march_type", marchType}, {"march_id", marchId}}, success, failure,
         OverSocket(retry));
}

void NonessentialAPI::GetUserMarches(const std::vector<Ref<March>>& marches, Success success, Failure failure,
                                     bool retry) {
    // `TypeIdList` keeps the order and any duplicates. Two marches of type 3 with the ids 10 and
    // 11 become [[3, 10], [3, 11]]. It dereferences each element, so the list must not contain
    // null.
    Call("game/nonessential/get_user_marches", {{"march_type_id_list", TypeIdList(marches)}}, success, failure,
         OverSocket(retry));
}

void NonessentialAPI::GetUserActivity(ActivityType activityType, int64_t activityId, Success success, Failure failure,
                                      bool retry) {
    Call("game/nonessential/get_user_activity", {{"activity_type", activityType}, {"activity_id", activityId}}, success,
         failure, OverSocket(retry));
}

void NonessentialAPI::GetUserActivities(const std::vector<Ref<Activity>>& activities, Success success, Failure failure,
                                        bool retry) {
    // Reading the type and id of each activity needs the full definition of `Activity`. The header
    // only declares it, so the include of its record above has to stay.
    Call("game/nonessential/get_user_activities", {{"activity_type_id_list", TypeIdList(activities)}}, success, failure,
         OverSocket(retry));
}

// Here and in the next method, `success` receives the typed packet, while the callbacks of the
// other calls in this class take no argument.
void NonessentialAPI::GetWorldPveInstance(int64_t pveInstanceId, SuccessWith<SmallPvePacket> success, Failure failure,
                                          bool retry) {
    Call("game/nonessential/get_world_pve_instance", {{"pve_instance_id", pveInstanceId}}, success, failure,
         OverSocket(retry));
}

void NonessentialAPI::GetResourceNodeInstance(int64_t resourceNodeInstanceId,
                                              SuccessWith<ResourceNodeInstancePacket> success, Failure failure,
                                              bool retry) {
    Call("game/nonessential/get_resource_node_instance", {{"resource_node_instance_id", resourceNodeInstanceId}},
         success, failure, OverSocket(retry));
}

} // namespace Pellory
