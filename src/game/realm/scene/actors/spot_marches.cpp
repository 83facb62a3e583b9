/*
 * Answers what a march is doing on one tile, and which of two marches the tile shows in detail.
 * Several tests first swap a march that has left with a rally for its leader's march, because that
 * one says where the rally goes. `RankOf` runs the tests in order of importance, and
 * `IsShownBefore` compares the resulting ranks. Nothing is stored between calls except `spot`.
 */
#include "game/realm/scene/actors/spot_marches.h"

#include "game/realm/model/marches/march_extension.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns the leader's march if `march` has left with a rally, and otherwise `march` itself. Returns null if the
/// leader's march isn't in the store.
Ref<const March> LeadingMarchOf(const March& march) {
    Ref<const March> leading = &march;
    // The lookup can yield null, which ends the loop, so callers must check the result before
    // using it.
    while (leading && leading->IsInLeadersMarch())
        leading = MarchExtension::GetInitiatorMarch(*leading);
    return leading;
}

bool IsBoundFor(RealmCoordinate spot, const March& march) {
    return MarchExtension::GetDestinationCoordinate(march) == spot;
}

bool WaitsForOthersAt(RealmCoordinate spot, const March& march) {
    return !march.StartedMarching() && MarchExtension::GetSourceCoordinate(march) == spot && march.IsRallyInitiator();
}

} // namespace

bool SpotMarches::IsMarchFightingHere(const March& march) const {
    const Ref<const March> leading = LeadingMarchOf(march);
    return leading && leading->IsStationing() && leading->IsOffensive() && IsBoundFor(spot, *leading);
}

bool SpotMarches::IsMarchGatheringHere(const March& march) const {
    return march.IsStationing() && march.IsGathering() && IsBoundFor(spot, march);
}

bool SpotMarches::IsMarchWaitingHere(const March& march) const {
    const Ref<const March> leading = LeadingMarchOf(march);
    return leading && WaitsForOthersAt(spot, *leading);
}

bool SpotMarches::IsMarchDefendingHere(const March& march) const {
    return march.IsStationing() && march.IsDefensiveReinforce() && IsBoundFor(spot, march);
}

bool SpotMarches::IsMarchMovingHere(const March& march) const {
    const Ref<const March> leading = LeadingMarchOf(march);
    if (!leading || !IsBoundFor(spot, *leading) || leading->AtDestinationXY())
        return false;
    // A rally counts as moving only once it has set off. Until then, `IsRallyTargetHere` covers
    // its target tile. A march outside a rally counts even if `StartedMarching` is still false.
    const bool isRally = leading->IsRallyInitiator() || leading->JoinsRally();
    return leading->StartedMarching() || !isRally;
}

bool SpotMarches::IsRallyTargetHere(const March& march) const {
    const Ref<const March> leading = LeadingMarchOf(march);
    return leading && IsBoundFor(spot, *leading) && leading->IsRallyInitiator();
}

bool SpotMarches::IsMarchIdlingHere(const March& march) const {
    return IsBoundFor(spot, march) && MarchExtension::IsIdling(march);
}

bool SpotMarches::ShouldDisplayMarch(const March& march) const {
    // Checks the march itself and, if it has left with a rally, the march of the rally's leader (initiator).
    for (Ref<const March> current = &march; current; current = MarchExtension::GetInitiatorMarch(*current)) {
        // Must come before the destination check: a rally still gathering at `spot` may be bound
        // for another tile, and would otherwise not be displayed here.
        if (WaitsForOthersAt(spot, *current))
            return true;
        // Once a rally has left, its leader's march says where it goes.
        if (!current->IsInLeadersMarch())
            return IsBoundFor(spot, *current);
    }
    return false;
}

int SpotMarches::RankOf(const March& march) const {
    constexpr std::array statesByImportance{&SpotMarches::IsMarchFightingHere, &SpotMarches::IsMarchGatheringHere,
                                            &SpotMarches::IsMarchWaitingHere,  &SpotMarches::IsMarchDefendingHere,
                                            &SpotMarches::IsMarchMovingHere,   &SpotMarches::IsRallyTargetHere,
                                            &SpotMarches::IsMarchIdlingHere};
    // The index of the first test that passes is the rank, so a lower one is more important:
    // fighting gives 0, idling 6, and no match 7.
    const auto firstState =
        std::ranges::find_if(statesByImportance, [&](auto isInState) { return (this->*isInState)(march); });
    return static_cast<int>(firstState - statesByImportance.begin());
}

bool SpotMarches::IsShownBefore(const March& march, const March& other) const {
    // Ids only break ties between ranks: (1, 900) comes before (4, 20), and (4, 20) before (4,
    // 900).
    return std::pair(RankOf(march), march.objectId) < std::pair(RankOf(other), other.objectId);
}

} // namespace Pellory
