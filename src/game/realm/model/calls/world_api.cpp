/*
 * Builds the parameters of the calls about the city and hands them to `Call`. Small helpers write
 * the parts that several calls share, such as a march's identity, its target and its optional
 * details. The optional fields that pass through them are left out when they are null. Sending or
 * moving a march, applying a spell and creating a bookmark are marked as `mustTakeEffectOnce`, and
 * the other calls are not. All methods are static and keep no state between calls.
 */
#include "game/realm/model/calls/world_api.h"

#include "game/core/records/other_user.h"
#include "game/realm/records/march.h"
#include "game/realm/records/reward_dumping.h"
#include "game/realm/records/user_city.h"
#include "game/realm/records/world_state_packet.h"

namespace Pellory {
namespace {

// Tests for null and not for zero, so a level of 0 is still sent. A caller that needs an explicit
// null in the form, as for "troops" below, must use `Add` directly.
void AddIfPresent(const DictionaryRef& form, std::string_view key, const Value& value) {
    if (!value.IsNull())
        form.Add(key, value);
}

DictionaryRef MarchForm(MarchType marchType, int64_t marchId) {
    return {{"march_type", marchType}, {"march_id", marchId}};
}

// Writes all five fields even if they still have their default of 0, unlike `AddDetails`, which
// skips what isn't set.
void AddTarget(const DictionaryRef& form, const MarchOrder& order) {
    form.Add("target_type", order.targetType);
    form.Add("target_id", order.targetId);
    form.Add("target_x", order.targetX);
    form.Add("target_y", order.targetY);
    form.Add("target_z", order.targetZ);
}

void AddDetails(const DictionaryRef& form, const MarchOrder& order) {
    AddIfPresent(form, "target_march_id", order.targetMarchId);
    // Tests whether the members are set, not their values, so an id of 0 counts as present. If
    // only one of the two is set, it is dropped without an error.
    if (order.activityModelType && order.activityModelId) {
        form.Add("activity_model_type", order.activityModelType);
        form.Add("activity_model_id", order.activityModelId);
    }
    if (!order.costs.empty())
        form.Add("costs", WorldAPI::ConvertToCostJson(order.costs));
}

} // namespace

void WorldAPI::GetOtherUserInfo(int otherUserId, SuccessWith<OtherUserInfo> success, Failure failure, bool retry) {
    Call("game/user/get_other_user_info/", {{"other_user_id", otherUserId}}, success, failure, {.retry = retry});
}

void WorldAPI::GetUserHeroesAtLocation(const std::vector<int>& userIds, int locationType, int64_t locationId,
                                       SuccessWith<OtherUsersHeroesInfo> success, Failure failure, bool retry) {
    Call("game/user/get_user_heroes_at_location/",
         {{"other_user_ids", userIds}, {"location_type", locationType}, {"location_id", locationId}}, success, failure,
         {.retry = retry});
}

void WorldAPI::GetWorldStateByCoordinates(int x, int y, bool includeFutureObjects, Success success, Failure failure,
                                          bool retry) {
    Call("game/world/get_world_state_by_coordinates",
         {{"x", x}, {"y", y}, {"include_future_objects", includeFutureObjects}}, success, failure, {.retry = retry});
}

void WorldAPI::GetUserCity(SuccessWith<UserCityPacket> success, Failure failure, bool retry) {
    Call("game/world/get_user_city", {}, success, failure, OverSocket(retry));
}

void WorldAPI::SendUserReusableMarch(const std::vector<int64_t>& heroes, const MarchOrder& order,
                                     std::optional<uint64_t> rallyDuration, SuccessWith<UserMarchPacket> success,
                                     Failure failure, bool retry) {
    const DictionaryRef form;
    AddTarget(form, order);
    // Only heroes walk, so this field is always empty.
    form.Add("troops", nullptr);
    // The heroes are sent as JSON text, while lists such as `userIds` above go into the parameters
    // as lists.
    form.Add("heroes", ToJson(heroes));
    form.Add("intent", order.intent);
    // Without a duration, the key is missing from the form.
    AddIfPresent(form, "rally_duration", rallyDuration);
    AddDetails(form, order);
    Call("game/world/send_user_reusable_march", form, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void WorldAPI::MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                     const MarchOrder& order, SuccessWith<UserMarchPacket> success, Failure failure,
                                     bool retry) {
    // Each call of `MarchForm` makes a new dictionary, so the fields added here don't reach the
    // form of another call.
    const DictionaryRef form = MarchForm(marchType, marchId);
    form.Add("source_x", sourceX);
    form.Add("source_y", sourceY);
    form.Add("source_z", sourceZ);
    AddTarget(form, order);
    form.Add("intent", order.intent);
    AddDetails(form, order);
    // The order can contain costs, so a retry must not carry it out a second time.
    Call("game/world/move_user_reusable_march", form, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void WorldAPI::RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry) {
    Call("game/world/recall_user_march", MarchForm(marchType, marchId), success, failure, OverSocket(retry));
}

void WorldAPI::RecallUserMarchMany(const std::vector<Ref<March>>& marches, Success success, Failure failure,
                                   bool retry) {
    // Sends a [type, id] pair for each march, the same two values that `RecallUserMarch` sends as
    // separate fields.
    Call("game/world/recall_user_march_many", {{"march_type_id_list", TypeIdList(marches)}}, success, failure,
         OverSocket(retry));
}

void WorldAPI::CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry) {
    Call("game/world/cancel_user_march", MarchForm(marchType, marchId), success, failure, OverSocket(retry));
}

void WorldAPI::SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure,
                                      bool retry) {
    // The server's name for this call differs from the method's, which matters when searching for
    // either.
    Call("game/world/return_other_user_march", MarchForm(marchType, marchId), success, failure, OverSocket(retry));
}

void WorldAPI::ApplyInstantSpell(int spellId, int targetX, int targetY, const DictionaryRef& clientState,
                                 Success success, Failure failure, bool retry) {
    const DictionaryRef form{{"spell_id", spellId}, {"target_x", targetX}, {"target_y", targetY}};
    // The state is written as JSON text into one field, and an empty state leaves the field out.
    if (!clientState.IsEmpty())
        form.Add("client_state", Json::Write(clientState));
    // Applying the spell uses up an item, so a repeated request must not use a second one.
    Call("game/world/apply_instant_spell", form, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void WorldAPI::GetBookmarks(Success success, Failure failure, bool retry) {
    Call("game/world/get_bookmarks", {}, success, failure, OverSocket(retry));
}

void WorldAPI::CreateBookmark(int x, int y, const std::string& name, Bookmark::Type bookmarkType,
                              SuccessWith<BookmarksPacket> success, Failure failure, bool retry) {
    // A repeated request could otherwise leave two equal bookmarks. Renaming and deleting name an
    // existing bookmark by its id, so repeating them leads to the same result.
    Call("game/world/create_bookmark", {{"x", x}, {"y", y}, {"name", name}, {"bookmark_type", bookmarkType}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void WorldAPI::RenameBookmark(int bookmarkId, const std::string& name, Success success, Failure failure, bool retry) {
    Call("game/world/rename_bookmark", {{"bookmark_id", bookmarkId}, {"name", name}}, success, failure,
         OverSocket(retry));
}

void WorldAPI::DeleteBookmark(int bookmarkId, Success success, Failure failure, bool retry) {
    Call("game/world/delete_bookmark", {{"bookmark_id", bookmarkId}}, success, failure, OverSocket(retry));
}

void WorldAPI::GetResourceGatherings(const std::vector<int64_t>& instanceIds,
                                     SuccessWith<ResourceGatheringsPacket> success, Failure failure, bool retry) {
    Call("game/world/get_resource_gatherings", {{"instance_ids", instanceIds}}, success, failure, OverSocket(retry));
}

void WorldAPI::GetRewardDumpings(const std::vector<int64_t>& instanceIds, SuccessWith<RewardDumpingsPacket> success,
                                 Failure failure, bool retry) {
    Call("game/world/get_reward_dumpings", {{"instance_ids", instanceIds}}, success, failure, OverSocket(retry));
}

// Sends only the conditions that are set. A filter with just a level of 5 gives a form with the
// single entry "level": 5, and a filter without conditions gives an empty form.
void WorldAPI::FindSite(const SiteFilter& filter, SuccessWith<WorldStatePacketWrapper> success, Failure failure,
                        bool retry) {
    const DictionaryRef form;
    AddIfPresent(form, "biome_id", filter.biomeId);
    AddIfPresent(form, "site_object_type", filter.siteObjectType);
    AddIfPresent(form, "level", filter.level);
    AddIfPresent(form, "tech_tree_ids", filter.techTreeIds);
    AddIfPresent(form, "scope", filter.scope);
    AddIfPresent(form, "scope_id", filter.scopeId);
    Call("game/world/find_site", form, success, failure, OverSocket(retry));
}

// Costs of 100 and 50 with type 2 and id 7, and of 5 with type 3 and id 1, give {"2": {"7": 150},
// "3": {"1": 5}}. The elements must not be null.
std::string WorldAPI::ConvertToCostJson(const std::vector<Ref<Cost>>& costs) {
    Dictionary<int, Dictionary<int, int64_t>> amountsByTypeAndId;
    // The first cost of a type and id creates its entry, which starts at 0, so the sum needs no
    // separate case for it.
    for (const Ref<Cost>& cost : costs)
        amountsByTypeAndId[static_cast<int>(cost->costType)][cost->costId] += cost->amount;
    return ToJson(amountsByTypeAndId);
}

// Null stays null, which differs from an empty dictionary: {4: 0, 9: 3} becomes {9: 3}, and {4: 0}
// becomes empty but not null. The return type is trailing because `Troops` is a member of the
// class and can be named without a qualifier only after `WorldAPI::`.
auto WorldAPI::TrimTroops(std::optional<Troops> troops) -> std::optional<Troops> {
    if (troops)
        troops->RemoveWhere([](int64_t, uint64_t count) { return count == 0; });
    return troops;
}

} // namespace Pellory
