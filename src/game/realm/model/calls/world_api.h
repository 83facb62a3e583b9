#pragma once

#include "game/common/records/cost.h"
#include "game/realm/records/activity_type.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/records/scope.h"
#include "game/realm/records/site_type.h"
#include "net/base_api.h"

namespace Pellory {

struct March;
struct OtherUserInfo;
struct OtherUsersHeroesInfo;
struct ResourceGatheringsPacket;
struct RewardDumpingsPacket;
struct UserCityPacket;
struct UserMarchPacket;
struct WorldStatePacketWrapper;

/// Where a march is to go, and what for.
struct MarchOrder {
    int targetType = 0;
    int64_t targetId = 0;
    int targetX = 0;
    int targetY = 0;
    int targetZ = 0;
    Intent intent = Intent::IDLE;
    std::optional<int64_t> targetMarchId = {};
    /// The activity to join. Neither is sent without the other.
    std::optional<ActivityModelType> activityModelType = {};
    std::optional<int64_t> activityModelId = {};
    std::vector<Ref<Cost>> costs = {};
};

/// What a site that is searched for must be; anything, where a member is absent.
struct SiteFilter {
    std::optional<int> biomeId = {};
    std::optional<SiteType> siteObjectType = {};
    std::optional<int> level = {};
    std::optional<std::vector<int>> techTreeIds = {};
    std::optional<Scope> scope = {};
    std::optional<int64_t> scopeId = {};
};

/// Base of the realm's calls classes.
class BaseRealmAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    template <class Packet>
    using SuccessWith = RemoteSuccessCallback<Ref<Packet>>;
    using Failure = RemoteFailureCallback<>;

protected:
    /// [object type, object id] for each.
    template <class T>
    static ValueList TypeIdList(const std::vector<Ref<T>>& objects) {
        const ValueList pairs;
        for (const Ref<T>& object : objects)
            pairs.Add(ValueList{object->objectType, object->objectId});
        return pairs;
    }
};

/// The realm's commands and look-ups. Screens send marches through `WorldService`.
class WorldAPI : public BaseRealmAPI {
public:
    using Troops = Dictionary<int64_t, uint64_t>;

    static void GetOtherUserInfo(int otherUserId, SuccessWith<OtherUserInfo> success, Failure failure, bool retry);
    static void GetUserHeroesAtLocation(const std::vector<int>& userIds, int locationType, int64_t locationId,
                                        SuccessWith<OtherUsersHeroesInfo> success, Failure failure, bool retry);
    static void GetWorldStateByCoordinates(int x, int y, bool includeFutureObjects, Success success, Failure failure,
                                           bool retry);
    static void GetUserCity(SuccessWith<UserCityPacket> success, Failure failure, bool retry);

    /// `heroes` are hero types, and `rallyDuration` is in seconds.
    static void SendUserReusableMarch(const std::vector<int64_t>& heroes, const MarchOrder& order,
                                      std::optional<uint64_t> rallyDuration, SuccessWith<UserMarchPacket> success,
                                      Failure failure, bool retry);
    /// The source is where the march stands now.
    static void MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                      const MarchOrder& order, SuccessWith<UserMarchPacket> success, Failure failure,
                                      bool retry);
    static void RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry);
    static void RecallUserMarchMany(const std::vector<Ref<March>>& marches, Success success, Failure failure,
                                    bool retry);
    static void CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry);
    static void SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure,
                                       bool retry);

    /// Uses a shield or a teleport.
    static void ApplyInstantSpell(int spellId, int targetX, int targetY, const ValueDictionary& clientState,
                                  Success success, Failure failure, bool retry);

    static void GetBookmarks(Success success, Failure failure, bool retry);
    static void CreateBookmark(int x, int y, const std::string& name, Bookmark::Type bookmarkType,
                               SuccessWith<BookmarksPacket> success, Failure failure, bool retry);
    static void RenameBookmark(int bookmarkId, const std::string& name, Success success, Failure failure, bool retry);
    static void DeleteBookmark(int bookmarkId, Success success, Failure failure, bool retry);

    static void GetResourceGatherings(const std::vector<int64_t>& instanceIds,
                                      SuccessWith<ResourceGatheringsPacket> success, Failure failure, bool retry);
    static void GetRewardDumpings(const std::vector<int64_t>& instanceIds, SuccessWith<RewardDumpingsPacket> success,
                                  Failure failure, bool retry);
    static void FindSite(const SiteFilter& filter, SuccessWith<WorldStatePacketWrapper> success, Failure failure,
                         bool retry);

    /// The summed amounts, by type and then by id.
    static std::string ConvertToCostJson(const std::vector<Ref<Cost>>& costs);
    /// Without the empty ones.
    static std::optional<Troops> TrimTroops(std::optional<Troops> troops);
};

} // namespace Pellory
