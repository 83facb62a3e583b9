#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/ref.h"

namespace Pellory {

struct March;

/// What marches have to do with one tile. Of a rally, the leader counts.
class SpotMarches {
public:
    explicit SpotMarches(RealmCoordinate spot) : spot(spot) {}

    bool IsMarchFightingHere(const March& march) const;
    bool IsMarchGatheringHere(const March& march) const;
    /// For others to join its rally.
    bool IsMarchWaitingHere(const March& march) const;
    bool IsMarchDefendingHere(const March& march) const;
    bool IsMarchMovingHere(const March& march) const;
    bool IsRallyTargetHere(const March& march) const;
    bool IsMarchIdlingHere(const March& march) const;

    /// Whether it, or one whose rally it has joined, is bound for the tile or waits on it.
    bool ShouldDisplayMarch(const March& march) const;
    /// Orders marches by what they do here, as in the list above, and then by age.
    bool IsShownBefore(const March& march, const March& other) const;

private:
    int RankOf(const March& march) const;

    RealmCoordinate spot;
};

} // namespace Pellory
