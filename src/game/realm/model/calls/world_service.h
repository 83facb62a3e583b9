#pragma once

#include "game/realm/model/calls/world_api.h"
#include "game/realm/records/realm_coordinate.h"
#include "net/exponential_backoff.h"
#include "observation/observable_object.h"

namespace Pellory {

struct RealmObject;

/// The commands that the realm's screens give. It decides which calls are retried.
class WorldService {
public:
    using Success = WorldAPI::Success;
    using MarchSuccess = WorldAPI::SuccessWith<UserMarchPacket>;
    using Failure = WorldAPI::Failure;
    /// Both are weak, so that a search does not keep its owner.
    using SiteFound = Callback<void(const Ref<WorldStatePacketWrapper>&)>;
    using SearchFailed = Callback<void(const Value& data, const std::string& message)>;

    static void SendUserReusableMarch(const std::vector<int64_t>& heroTypes, const MarchOrder& order,
                                      std::optional<uint64_t> rallyDuration, MarchSuccess success, Failure failure);
    static void MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                      const MarchOrder& order, MarchSuccess success, Failure failure);
    static void RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);
    static void CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);
    static void SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);

    /// Unless `target` is known already, fetches a tile. The flag is false until that has succeeded or failed.
    static void RefreshWorldState(const Ref<ObservableObject<bool>>& worldStateRequest, const Ref<RealmObject>& target,
                                  int x, int y);

    /// Asks again and again, ever more slowly, until an answer holds a site; `failure` hears of each failed request.
    /// The next search, the end of the owner of `success` or a restart ends it unheard.
    static void FindSiteWithBackOff(const SiteFilter& filter, SiteFound success, SearchFailed failure = {},
                                    const ExponentialBackoff& backOff = {0, 2, 60});

    /// A shield may be raised on any tile.
    static constexpr bool CanShield(RealmCoordinate) { return true; }
    static bool CanUserShield();
    /// Asks before it replaces a shield; when the player declines, neither callback runs. Fails unless `CanUserShield`.
    static void UseShield(int shieldCounterUnitId, Success onSuccess, Failure onFailure);
};

} // namespace Pellory
