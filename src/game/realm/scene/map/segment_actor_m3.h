#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_range.h"

namespace Pellory {

class RealmPositionActor;

/// A block of scenery, or a picture of the minimap, that has been placed on the map.
class SegmentActorM3 : public Component {
public:
    /// Moves the block to the bottom left tile of the range.
    void Setup(const RealmRange& gridRange);

    const RealmRange& GetRealmRange() const { return realmRange; }
    /// Converts a tile that is relative to the bottom left of this block into a tile of the city.
    RealmCoordinate GetRealmCoordinate(int relativeX, int relativeY) const {
        return {realmRange.left + relativeX, realmRange.bottom + relativeY};
    }
    /// The plots in this block.
    const std::vector<Handle<RealmPositionActor>>& RealmPositionActors() const { return realmPositionActors; }

    static void Describe(Fields<SegmentActorM3>& fields);
    static void Wire(SegmentActorM3& actor);

private:
    RealmRange realmRange;
    std::vector<Handle<RealmPositionActor>> realmPositionActors;
};

} // namespace Pellory
