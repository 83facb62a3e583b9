/*
 * Works out how long a resource's production still runs from its start time, rate and cap. The
 * other methods go through `GetTimeToFull` and differ in the moment they measure from.
 */
#include "game/inventory/model/user_resource_extension.h"

#include "game/core/stores/time_sync_store.h"
#include "game/inventory/records/resource.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

TimeSpan UserResourceExtension::GetTimeToFull(const UserResource& resource, double fromTime) {
    const double productionCap = resource.productionCap.value_or(0);
    if (resource.rate <= 0 || productionCap <= 0)
        return TimeSpan::Zero();
    const double elapsed = fromTime - resource.productionStartTime;
    // A cap of 100 at a rate of 2 takes 50 seconds. After 30 seconds 20 are left; after 60 the -10
    // becomes 0.
    return TimeSpan::FromSeconds(std::max(productionCap / resource.rate - elapsed, 0.0));
}

TimeSpan UserResourceExtension::GetTimeToFullFromProductionStartTime(const UserResource& resource) {
    return GetTimeToFull(resource, resource.productionStartTime);
}

TimeSpan UserResourceExtension::GetTimeToFullFromNow(const UserResource& resource) {
    return GetTimeToFull(resource, TimeSyncStore::Instance().CurrentServerTimestamp());
}

// Rounds up, so the whole second returned is never before the cap is reached.
int64_t UserResourceExtension::GetTimeWhenFullInSeconds(const UserResource& resource) {
    return SaturatingCast<int64_t>(
        std::ceil(resource.productionStartTime + GetTimeToFullFromProductionStartTime(resource).TotalSeconds()));
}

} // namespace Pellory
