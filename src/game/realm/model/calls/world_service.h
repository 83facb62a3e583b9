#pragma once

#include "game/realm/model/calls/world_api.h"
#include "game/realm/records/realm_coordinate.h"
#include "net/exponential_backoff.h"
#include "observation/observable_object.h"

namespace Pellory {

struct RealmObject;

/// Makes calls about the city, for example to send or recall a hero, and decides which of them are retried.
class WorldService {
public:
    using Success = WorldAPI::Success;
    using MarchSuccess = WorldAPI::SuccessWith<UserMarchPacket>;
    using Failure = WorldAPI::Failure;
    /// `SiteFoundCallback` and `SearchFailedCallback` are weak callbacks: a search doesn't keep the owner of its
    /// callbacks alive.
    using SiteFoundCallback = Callback<void(const Ref<WorldStatePacketWrapper>&)>;
    using SearchFailedCallback = Callback<void(const Value& data, const std::string& message)>;

    static void SendUserReusableMarch(const std::vector<int64_t>& heroTypes, const MarchOrder& order,
                                      std::optional<uint64_t> rallyDuration, MarchSuccess success, Failure failure);
    static void MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                      const MarchOrder& order, MarchSuccess success, Failure failure);
    static void RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);
    static void CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);
    static void SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure);

    /// If the store doesn't have the target (`target` is null), fetches the tile's objects from the server. Sets
    /// `isAnswered` to false when the call begins, and to true when it has succeeded or failed.
    static void RefreshWorldState(const Ref<ObservableObject<bool>>& isAnswered, const Ref<RealmObject>& target, int x,
                                  int y);

    /// Asks the server for a site again and again, until an answer contains one or the owner of `success` is destroyed.
    /// `failure` runs after each failed call. A new search replaces the previous one, whose callbacks then don't run.
    static void FindSiteWithBackOff(const SiteFilter& filter, SiteFoundCallback success,
                                    SearchFailedCallback failure = {}, const ExponentialBackoff& backOff = {0, 2, 60});

    /// Whether a shield can be raised on the tile. All tiles allow it.
    static constexpr bool CanShield(RealmCoordinate) { return true; }
    static bool CanUserShield();
    /// Uses an item that raises a shield over the player's home. If the home already has a shield, the player is asked
    /// first. If they decline, neither callback runs.
    static void UseShield(int shieldCounterUnitId, Success onSuccess, Failure onFailure);
};

} // namespace Pellory
