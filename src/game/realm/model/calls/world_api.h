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

/// Where a march goes, and what it does there.
struct MarchOrder {
    int targetType = 0;
    int64_t targetId = 0;
    int targetX = 0;
    int targetY = 0;
    int targetZ = 0;
    Intent intent = Intent::IDLE;
    std::optional<int64_t> targetMarchId = {};
    /// This and the next member identify the activity that the march joins. The call contains them only if both are
    /// set.
    std::optional<ActivityModelType> activityModelType = {};
    std::optional<int64_t> activityModelId = {};
    std::vector<Ref<Cost>> costs = {};
};

/// The conditions that a searched site must meet. A member that is null accepts every site.
struct SiteFilter {
    std::optional<int> biomeId = {};
    std::optional<SiteType> siteObjectType = {};
    std::optional<int> level = {};
    std::optional<std::vector<int>> techTreeIds = {};
    std::optional<Scope> scope = {};
    std::optional<int64_t> scopeId = {};
};

/// Base of the classes for calls about the city.
class BaseRealmAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    template <class Packet>
    using SuccessWith = RemoteSuccessCallback<Ref<Packet>>;
    using Failure = RemoteFailureCallback<>;

protected:
    /// Returns the pair [object type, object id] for each object.
    template <class T>
    static ListRef TypeIdList(const std::vector<Ref<T>>& objects) {
        const ListRef pairs;
        for (const Ref<T>& object : objects)
            pairs.Add(ListRef{object->objectType, object->objectId});
        return pairs;
    }
};

/// The calls with which the player acts in the city, and those that request its objects. Screens send marches through
/// `WorldService`.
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
    /// `sourceX`, `sourceY` and `sourceZ` are the tile and the floor where the march is now.
    static void MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                      const MarchOrder& order, SuccessWith<UserMarchPacket> success, Failure failure,
                                      bool retry);
    static void RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry);
    static void RecallUserMarchMany(const std::vector<Ref<March>>& marches, Success success, Failure failure,
                                    bool retry);
    static void CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry);
    static void SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure,
                                       bool retry);

    /// Uses an item that raises a shield over the player's home, or that moves the home. `spellId` is the item's id.
    static void ApplyInstantSpell(int spellId, int targetX, int targetY, const DictionaryRef& clientState,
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

    /// Converts costs to JSON that maps each cost type to a dictionary from ids to amounts. The amounts of costs with
    /// the same type and id are added up.
    static std::string ConvertToCostJson(const std::vector<Ref<Cost>>& costs);
    /// Removes the troops whose count is 0.
    static std::optional<Troops> TrimTroops(std::optional<Troops> troops);
};

} // namespace Pellory
