#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/site_type.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Engine {
class Camera;
class Canvas;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// The realm's scale, and the sets by which marches are classified.
class RealmUtility {
public:
    /// The edge of a tile in world units. Realm x runs along world x, and realm y along world z.
    static constexpr float TILE_SIZE = 10;
    /// The time of a march that never arrives.
    static constexpr const char* DEFAULT_TIME_STRING = "Inf";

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
    static Vector3 RealmCoordinateToRealmPosition(RealmCoordinate tile) { return GetTileCenterPosition(tile); }
    static Vector2 RealmPositionToRealmCoordinateFloatVector(Vector3 realmPosition);
    /// `bound` keeps the tile from being negative; it may still lie beyond the far edges.
    static RealmCoordinate RealmPositionToRealmCoordinate(Vector3 realmPosition, bool bound);
    /// False before a world is known.
    static bool DoesMapContainPoint(Vector3 point);

    /// The point of `canvasTransform` at which the camera shows a place in the world.
    static Vector2 CalculatePositionOnCanvas(const Camera& camera, Vector3 worldPosition, const Canvas& canvas,
                                             const RectTransform& canvasTransform);

    static std::string FormatCoordinate(int x, int y);
    static std::string FormatMarchTime(double seconds);

    static ValueDictionary GetMarchSpeedBonusContext(Intent intent);
    /// In tiles per second.
    static float CalculateMarchSpeed(Intent intent, int heroType);
    /// In seconds, with the delays of leaving and entering buildings. The positions are tiles, with the floor as z.
    static double GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, float marchSpeed);
    static double GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, Intent intent, int heroType);
};

} // namespace Pellory
