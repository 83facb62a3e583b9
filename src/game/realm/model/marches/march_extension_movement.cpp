/*
 * Works out where a march is on the straight way from its source to its destination, and which
 * phase of its trip it is in. Functions that take a `time` use that moment, while the
 * `GetCurrent...` functions pass them the server's present time through `Now`. Tiles and scene
 * positions are both measured back from the destination, as direction times speed times the
 * seconds left. The walk lies between the source and destination times; the delay functions deal
 * with the waits around it, which depend on the departure and arrival times.
 */
#include "engine/frame/frame_time.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

DateTime Now() {
    return TimeSyncStore::Instance().CurrentServerTime();
}

// Zero or negative once the destination time has come, so callers first handle a march that isn't
// walking.
float SecondsToDestination(const March& march, DateTime time) {
    return static_cast<float>((march.DestinationDateTime() - time).TotalSeconds());
}

/// Returns the march's position before or after its walk, and null during the walk.
std::optional<Vector3> RestingPosition(const March& march, DateTime time) {
    if (time <= march.SourceDateTime())
        return march.SourcePosition();
    if (time >= march.DestinationDateTime())
        return march.DestinationPosition();
    return std::nullopt;
}

} // namespace

RealmCoordinate MarchExtension::GetCoordinate(const March& march, DateTime time) {
    if (time >= march.DestinationDateTime())
        return GetDestinationCoordinate(march);
    if (time <= march.SourceDateTime())
        return GetSourceCoordinate(march);
    // The vector is in tiles, but has the axes of the scene, where the map's y axis is called z. Wrapping only matters
    // if the server sends absurd values.
    const Vector3 remainingWay = march.Direction() * march.speed * SecondsToDestination(march, time);
    // Rounds the remaining way, not the final tile. With `destinationX` 100, direction 1 along x,
    // speed 0.5 and 10 seconds left, 5 tiles remain and x is 95.
    return {WrappingSubtract(march.destinationX, RoundToInt(remainingWay.x)),
            WrappingSubtract(march.destinationY, RoundToInt(remainingWay.z))};
}

Vector3 MarchExtension::GetPosition(const March& march, DateTime time) {
    if (const std::optional<Vector3> resting = RestingPosition(march, time))
        return *resting;
    const Vector3 remainingWay =
        march.Direction() * march.speed * SecondsToDestination(march, time) * RealmUtility::TILE_SIZE;
    return march.DestinationPosition() - remainingWay;
}

double MarchExtension::GetProgress(const March& march, DateTime time) {
    const DateTime start = march.SourceDateTime();
    const DateTime end = march.DestinationDateTime();
    if (time <= start)
        return 0;
    // The division is reached only if `start` < `time` < `end`, so the divisor can't be zero. 10
    // seconds into a walk of 40 seconds, the result is 0.25.
    return time >= end ? 1 : (time - start).TotalSeconds() / (end - start).TotalSeconds();
}

RealmCoordinate MarchExtension::GetCurrentCoordinate(const March& march) {
    return GetCoordinate(march, Now());
}

Vector3 MarchExtension::GetCurrentPosition(const March& march) {
    return GetPosition(march, Now());
}

double MarchExtension::GetCurrentProgress(const March& march) {
    return GetProgress(march, Now());
}

Vector3 MarchExtension::GetSmoothPosition(const March& march, DateTime time, Vector3 shownPosition) {
    if (const std::optional<Vector3> resting = RestingPosition(march, time))
        return *resting;
    // In this frame, the march covers the part of the remaining way that corresponds to the frame's share of the
    // remaining time.
    const float shareOfRemainingWay = Time::DeltaTime() / SecondsToDestination(march, time);
    // With a frame of 0.1 seconds and 2 seconds left, the march covers 0.05 of the way from
    // `shownPosition`. A gap between the shown and the calculated position thus shrinks gradually
    // instead of causing a jump. The divisor is positive, because `RestingPosition` has handled
    // the end of the walk.
    return Vector3::Lerp(shownPosition, march.DestinationPosition(), shareOfRemainingWay);
}

// Measured in a straight line from the rounded current tile, so the value changes in steps during
// the walk.
float MarchExtension::GetDistanceToDestination(const March& march) {
    const RealmCoordinate tile = GetCurrentCoordinate(march);
    const double dx = static_cast<double>(tile.x) - march.destinationX;
    const double dy = static_cast<double>(tile.y) - march.destinationY;
    return std::sqrt(static_cast<float>(dx * dx + dy * dy));
}

// During the walk, this is still the source site.
std::optional<RealmKey> MarchExtension::GetSiteKey(const March& march, DateTime time) {
    return time >= march.DestinationDateTime() ? march.DestinationSiteKey() : march.SourceSiteKey();
}

bool MarchExtension::IsInRange(const March& march, const RealmRange& range) {
    return GetCurrentCoordinate(march).IsInRange(range);
}

// Before the walk, this equals `PathInRange`, as the current tile is the source. After it, only
// the destination tile counts.
bool MarchExtension::WillPassRange(const March& march, const RealmRange& range) {
    return RealmMath::Intersect(GetCurrentCoordinate(march), GetDestinationCoordinate(march), range);
}

bool MarchExtension::PathInRange(const March& march, const RealmRange& range) {
    return RealmMath::Intersect(GetSourceCoordinate(march), GetDestinationCoordinate(march), range);
}

bool MarchExtension::HasArrivedAtDestination(const March& march) {
    return Now() >= march.ArrivalDateTime();
}

bool MarchExtension::IsInDepartureDelay(const March& march) {
    return Now() >= march.DepartureDateTime() && !march.StartedMarching();
}

bool MarchExtension::IsInInitialDepartureDelay(const March& march) {
    return IsInDepartureDelay(march) && !march.Returning();
}

bool MarchExtension::IsInArrivalDelay(const March& march) {
    return march.AtDestinationXY() && !HasArrivedAtDestination(march);
}

// If source and destination are the same tile, there is no way to walk outside, so the march
// counts as inside for the whole trip.
bool MarchExtension::IsWithinBuilding(const March& march) {
    return march.InSite() || march.InActivity() || march.AtDestinationXY() ||
           GetSourceCoordinate(march) == GetDestinationCoordinate(march);
}

// A tile that the march merely crosses doesn't count.
bool MarchExtension::IsCurrentlyInsideMultiSite(const March& march, RealmCoordinate tile) {
    return (GetSourceCoordinate(march) == tile && !march.StartedMarching()) ||
           (GetDestinationCoordinate(march) == tile && march.AtDestinationXY());
}

} // namespace Pellory
