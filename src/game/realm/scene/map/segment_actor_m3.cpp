/*
 * Places a block at its range of tiles and collects the plots below its node.
 */
#include "game/realm/scene/map/segment_actor_m3.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "runtime/fields.h"

namespace Pellory {

void SegmentActorM3::Setup(const RealmRange& gridRange) {
    realmRange = gridRange;
    // The row of a tile becomes the z coordinate, and y stays 0. A range that begins at (20, 30)
    // puts the node at (20, 0, 30) times `TILE_SIZE`.
    Node().SetPosition(Vector3{static_cast<float>(gridRange.left), 0, static_cast<float>(gridRange.bottom)} *
                       RealmUtility::TILE_SIZE);
}

void SegmentActorM3::Describe(Fields<SegmentActorM3>&) {}

void SegmentActorM3::Wire(SegmentActorM3& actor) {
    actor.realmPositionActors = actor.Node().GetComponentsInChildren<RealmPositionActor>(Inactive::Include);
}

const Registration segmentActorM3([](TypeRegistry& types) { types.Add<SegmentActorM3>().Wire(&SegmentActorM3::Wire); });

} // namespace Pellory
