#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_range.h"

namespace Pellory {

class RealmPositionActor;

/// A block of scenery in its place on the map.
class SegmentActorM3 : public Component {
public:
    /// Moves it to the range's bottom left tile.
    void Setup(const RealmRange& gridRange);

    const RealmRange& GetRealmRange() const { return realmRange; }
    /// In the realm, of a tile counted from the block's own bottom left.
    RealmCoordinate GetRealmCoordinate(int relativeX, int relativeY) const {
        return {realmRange.left + relativeX, realmRange.bottom + relativeY};
    }
    /// The plots beneath its node.
    const std::vector<Handle<RealmPositionActor>>& RealmPositionActors() const { return realmPositionActors; }

    static void Describe(Fields<SegmentActorM3>& fields);
    static void Wire(SegmentActorM3& actor);

private:
    RealmRange realmRange;
    std::vector<Handle<RealmPositionActor>> realmPositionActors;
};

} // namespace Pellory
