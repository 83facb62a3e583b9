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

/// Converts between tiles and positions in the 3D scene, and calculates how fast marches are. Also defines groups of
/// site types, march types and intents, such as `rallyIntents`.
class RealmUtility {
public:
    /// The side length of a tile in world units. The x axis of the tiles is the x axis of the scene, and their y axis
    /// is the scene's z axis.
    static constexpr float TILE_SIZE = 10;
    /// The text that is shown instead of a time that is unknown or endless.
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
    /// Converts a position in tiles to a position in the scene. The position can lie between two tiles, such as that of
    /// a moving march.
    static Vector3 FloatRealmCoordinateToRealmPosition(float x, float y);
    static Vector3 RealmCoordinateToRealmPosition(RealmCoordinate tile) { return GetTileCenterPosition(tile); }
    static Vector2 RealmPositionToRealmCoordinateFloatVector(Vector3 realmPosition);
    /// Returns the nearest tile. With `clampToZero`, its coordinates are at least 0, but it may still lie beyond the
    /// far edges of the map.
    static RealmCoordinate RealmPositionToRealmCoordinate(Vector3 realmPosition, bool clampToZero);
    /// Returns false until a world is known.
    static bool DoesMapContainPoint(Vector3 point);

    /// Returns the point at which the camera shows `worldPosition`, in the local coordinates of `canvasTransform`.
    static Vector2 CalculatePositionOnCanvas(const Camera& camera, Vector3 worldPosition, const Canvas& canvas,
                                             const RectTransform& canvasTransform);

    static std::string FormatCoordinate(int x, int y);
    static std::string FormatMarchTime(double seconds);

    static DictionaryRef GetMarchSpeedBonusContext(Intent intent);
    /// In tiles per second.
    static float CalculateMarchSpeed(Intent intent, int heroType);
    /// Returns the time in seconds, including the delays for leaving and entering buildings. The positions are in
    /// tiles, with the floor as z.
    static double GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, float marchSpeed);
    static double GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, Intent intent, int heroType);
};

} // namespace Pellory
