/*
 * Places a map segment in the scene and tints it by its position. `Setup` does both from the tile
 * range it receives, and reads the size of the world and of its segments from the current world.
 */
#include "game/realm/scene/actors/segment_actor.h"

#include "engine/data/type_registry.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/map/map_properties.h"
#include "runtime/fields.h"

namespace Pellory {

void SegmentActor::Setup(const RealmRange& range) {
    realmRange = range;
    const Vector3 corner{static_cast<float>(range.left), 0, static_cast<float>(range.bottom)};
    Node().SetPosition(corner * RealmUtility::TILE_SIZE);
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    // Avoids dividing by zero below. The segment has already been moved, but keeps its previous
    // colour.
    if (!world || world->width <= 0 || world->height <= 0)
        return;
    // The colours make the segments distinguishable: they form a chessboard of lighter and darker fields, red increases
    // to the right, and blue upwards.
    const auto toSegment = [&](int tile) { return MapPropertiesExtensions::DivideOrZero(tile, world->segmentSize); };
    // With a segment size of 10, left 30 and bottom 20 give 3 + 2 = 5, an odd field, so green is
    // 0.6 instead of 0.55.
    const auto chessboardField = static_cast<float>((toSegment(range.left) + toSegment(range.bottom)) % 2);
    const float red = corner.x / static_cast<float>(world->width) * 0.6f + 0.4f;
    const float green = chessboardField * 0.05f + 0.55f;
    const float blue = corner.z / static_cast<float>(world->height) * 0.6f + 0.4f;
    segmentRenderer->OwnMaterial()->SetColor("_BaseColor", {red, green, blue, 1});
}

void SegmentActor::Describe(Fields<SegmentActor>& fields) {
    fields.Add("renderer", &SegmentActor::segmentRenderer).Add("mapGroupIndex", &SegmentActor::mapGroupIndex);
}

const Registration segmentActor([](TypeRegistry& types) { types.Add<SegmentActor>(); });

} // namespace Pellory
