#pragma once

#include "game/realm/model/march_type.h"
#include "game/realm/model/realm_coordinate.h"
#include "game/realm/model/site_type.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// The realm's scale, and the sets by which marches are classified.
class RealmUtility {
public:
    /// The edge of a tile in world units. Realm x runs along world x, and realm y along world z.
    static constexpr float TILE_SIZE = 10;

    static const HashSet<SiteType> wonderSiteTypes;
    static const HashSet<MarchType> userMarchTypes;
    static const HashSet<MarchType> pveMarchTypes;
    static const HashSet<Intent> staticEncounterIntents;
    static const HashSet<Intent> gatheringIntents;
    static const HashSet<Intent> rallyIntents;
    static const HashSet<Intent> offensiveReinforceIntents;
    static const HashSet<Intent> reinforceIntents;
    static const HashSet<Intent> groupInterestedIntents;
    static const HashSet<Intent> movableFromIntents;
    static const HashSet<Intent> movableToIntents;
    static const HashSet<Intent> pvpIntents;

    static Vector3 GetTileCenterPosition(RealmCoordinate coordinate);
    /// For a point between tiles, such as a march on its way.
    static Vector3 FloatRealmCoordinateToRealmPosition(float x, float y);
};

} // namespace Pellory
