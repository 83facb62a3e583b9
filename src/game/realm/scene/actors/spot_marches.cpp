#include "game/realm/scene/actors/spot_marches.h"

#include "game/realm/model/marches/march_extension.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns the leader's march if `march` has left with a rally, and otherwise `march` itself. Returns null if the
/// leader's march isn't in the store.
Ref<const March> RootOf(const March& march) {
    Ref<const March> root = &march;
    while (root && root->InMarch())
        root = MarchExtension::GetInitiatorMarch(*root);
    return root;
}

bool IsBoundFor(RealmCoordinate spot, const March& march) {
    return MarchExtension::GetDestinationCoordinate(march) == spot;
}

bool WaitsForOthersAt(RealmCoordinate spot, const March& march) {
    return !march.StartedMarching() && MarchExtension::GetSourceCoordinate(march) == spot && march.IsRallyInitiator();
}

} // namespace

bool SpotMarches::IsMarchFightingHere(const March& march) const {
    const Ref<const March> root = RootOf(march);
    return root && root->IsStationing() && root->IsOffensive() && IsBoundFor(spot, *root);
}

bool SpotMarches::IsMarchGatheringHere(const March& march) const {
    return march.IsStationing() && march.IsGathering() && IsBoundFor(spot, march);
}

bool SpotMarches::IsMarchWaitingHere(const March& march) const {
    const Ref<const March> root = RootOf(march);
    return root && WaitsForOthersAt(spot, *root);
}

bool SpotMarches::IsMarchDefendingHere(const March& march) const {
    return march.IsStationing() && march.IsDefensiveReinforce() && IsBoundFor(spot, march);
}

bool SpotMarches::IsMarchMovingHere(const March& march) const {
    const Ref<const March> root = RootOf(march);
    return root && IsBoundFor(spot, *root) && !root->AtDestinationXY() &&
           (root->StartedMarching() || !(root->IsRallyInitiator() || root->IsOffensiveReinforce()));
}

bool SpotMarches::IsRallyTargetHere(const March& march) const {
    const Ref<const March> root = RootOf(march);
    return root && IsBoundFor(spot, *root) && root->IsRallyInitiator();
}

bool SpotMarches::IsMarchIdlingHere(const March& march) const {
    return IsBoundFor(spot, march) && MarchExtension::IsIdling(march);
}

bool SpotMarches::ShouldDisplayMarch(const March& march) const {
    for (Ref<const March> shown = &march; shown; shown = MarchExtension::GetInitiatorMarch(*shown)) {
        if ((IsBoundFor(spot, *shown) && !shown->InMarch()) || WaitsForOthersAt(spot, *shown))
            return true;
        if (!shown->InMarch())
            return false;
    }
    return false;
}

int SpotMarches::RankOf(const March& march) const {
    constexpr std::array predicates{&SpotMarches::IsMarchFightingHere, &SpotMarches::IsMarchGatheringHere,
                                    &SpotMarches::IsMarchWaitingHere,  &SpotMarches::IsMarchDefendingHere,
                                    &SpotMarches::IsMarchMovingHere,   &SpotMarches::IsRallyTargetHere,
                                    &SpotMarches::IsMarchIdlingHere};
    return static_cast<int>(std::ranges::find_if(predicates, [&](auto holds) { return (this->*holds)(march); }) -
                            predicates.begin());
}

bool SpotMarches::IsShownBefore(const March& march, const March& other) const {
    return std::pair(RankOf(march), march.objectId) < std::pair(RankOf(other), other.objectId);
}

} // namespace Pellory
