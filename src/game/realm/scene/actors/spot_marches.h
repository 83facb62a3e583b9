#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/ref.h"

namespace Pellory {

struct March;

/// Tells what a march is doing on one tile. If the march has left with a rally, most functions look at the leader's
/// march instead.
class SpotMarches {
public:
    explicit SpotMarches(RealmCoordinate spot) : spot(spot) {}

    bool IsMarchFightingHere(const March& march) const;
    bool IsMarchGatheringHere(const March& march) const;
    /// Whether the march is waiting here for others to join its rally.
    bool IsMarchWaitingHere(const March& march) const;
    bool IsMarchDefendingHere(const March& march) const;
    bool IsMarchMovingHere(const March& march) const;
    bool IsRallyTargetHere(const March& march) const;
    bool IsMarchIdlingHere(const March& march) const;

    /// Whether the march or the leader of its rally is going to this tile, staying there, or waiting there for others
    /// to join.
    bool ShouldDisplayMarch(const March& march) const;
    /// Whether to show `march` in detail rather than `other`. The march with the more important activity is shown, and
    /// a fight is the most important one. If both are equally important, the older march is shown.
    bool IsShownBefore(const March& march, const March& other) const;

private:
    int RankOf(const March& march) const;

    RealmCoordinate spot;
};

} // namespace Pellory
