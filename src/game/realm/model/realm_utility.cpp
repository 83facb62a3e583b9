/*
 * Holds fixed groups of types and intents, the arithmetic between tiles and the scene, and the
 * estimate of how long a march takes. The conversions rest on a pair of float functions that are
 * each other's inverse, and the whole-tile versions build on these. For a travel time, the intent
 * and the hero type first give a speed, from the config and the attribute bonuses, and the speed
 * then gives the seconds for the way, to which building delays are added. The functions keep no
 * state of their own: they read the world, the config and the sites at each call, so the same
 * arguments can give another result later.
 */
#include "game/realm/model/realm_utility.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/stores/config_store.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

// In squared tiles, so that no square root is needed for the comparison. Its root is about
// 0.00001, so positions closer than that count as the same.
constexpr float samePositionSquaredDistance = 9.9999994e-11f;

/// Returns how many seconds a march needs to leave or enter the building on this tile. 0 unless the store has several
/// sites there.
int BuildingDelayAt(RealmCoordinate tile) {
    const Ref<MultiSite> building = RealmService::GetSiteAt(tile);
    return building && building->sitesByZCoordinate.Count() >= 2 ? ConfigStore::Config().multisiteMarchDelay : 0;
}

} // namespace

const HashSet<SiteType> RealmUtility::wonderSiteTypes{SiteType::WONDER_MAJOR, SiteType::WONDER_SUB,
                                                      SiteType::WONDER_MINI, SiteType::WONDER_DYNAMIC};

const HashSet<MarchType> RealmUtility::userMarchTypes{MarchType::USER_SCOUTING, MarchType::USER_CASTING,
                                                      MarchType::USER_RESOURCE, MarchType::USER_OFFENSIVE_DYNAMIC,
                                                      MarchType::USER_REUSABLE};
// Decides which attackers `IsPveAttackOnUs` accepts, so a type added here also changes which
// activities count as ours when the store is cleared.
const HashSet<MarchType> RealmUtility::pveMarchTypes{MarchType::PVE_OFFENSIVE_STATIC, MarchType::PVE_OFFENSIVE_DYNAMIC};

using enum Intent;

const HashSet<Intent> RealmUtility::staticEncounterIntents{SOLO_PVE, SOLO_PVP, RALLY_PVE, RALLY_PVP, IDLE_ATTACK};
const HashSet<Intent> RealmUtility::gatheringIntents{GATHERING, GATHERING_ATTACK};
const HashSet<Intent> RealmUtility::rallyIntents{RALLY_PVE, RALLY_PVP};
const HashSet<Intent> RealmUtility::offensiveReinforceIntents{
    OFFENSIVE_REINFORCE_PVE_RALLY, OFFENSIVE_REINFORCE_PVP_RALLY, OFFENSIVE_REINFORCE_WONDER_RALLY,
    STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY};
// Repeats `offensiveReinforceIntents` and adds DEFENSIVE_REINFORCE. Nothing links the two sets, so
// a new offensive intent must be entered in both.
const HashSet<Intent> RealmUtility::reinforceIntents{OFFENSIVE_REINFORCE_PVE_RALLY, OFFENSIVE_REINFORCE_PVP_RALLY,
                                                     OFFENSIVE_REINFORCE_WONDER_RALLY,
                                                     STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY, DEFENSIVE_REINFORCE};
const HashSet<Intent> RealmUtility::groupInterestedIntents{RALLY_PVP};
const HashSet<Intent> RealmUtility::movableFromIntents{
    SOLO_PVE, SOLO_PVP, IDLE, GATHERING, GATHERING_ATTACK, DEFENSIVE_REINFORCE, IDLE_ATTACK, DUMPING};
// Contains all of `movableFromIntents` and also the four offensive reinforcements: a march can be
// redirected into these, but not out of them. The rally intents are in neither set.
const HashSet<Intent> RealmUtility::movableToIntents{SOLO_PVE,
                                                     SOLO_PVP,
                                                     IDLE,
                                                     GATHERING,
                                                     GATHERING_ATTACK,
                                                     STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY,
                                                     DEFENSIVE_REINFORCE,
                                                     OFFENSIVE_REINFORCE_PVP_RALLY,
                                                     OFFENSIVE_REINFORCE_PVE_RALLY,
                                                     OFFENSIVE_REINFORCE_WONDER_RALLY,
                                                     IDLE_ATTACK,
                                                     DUMPING};
const HashSet<Intent> RealmUtility::pvpIntents{OFFENSIVE_REINFORCE_PVP_RALLY, GATHERING_ATTACK, IDLE_ATTACK, SOLO_PVP,
                                               RALLY_PVP};

Vector3 RealmUtility::GetTileCenterPosition(RealmCoordinate coordinate) {
    return FloatRealmCoordinateToRealmPosition(static_cast<float>(coordinate.x), static_cast<float>(coordinate.y));
}

Vector3 RealmUtility::FloatRealmCoordinateToRealmPosition(float x, float y) {
    // Whole coordinates stand for the centers of tiles, hence the half tile. Tile (3, 4) covers 30
    // to 40 on the scene's x axis and 40 to 50 on its z axis, and its center is (35, 0, 45).
    return {(x + 0.5f) * TILE_SIZE, 0, (y + 0.5f) * TILE_SIZE};
}

Vector2 RealmUtility::RealmPositionToRealmCoordinateFloatVector(Vector3 realmPosition) {
    return {realmPosition.x / TILE_SIZE - 0.5f, realmPosition.z / TILE_SIZE - 0.5f};
}

RealmCoordinate RealmUtility::RealmPositionToRealmCoordinate(Vector3 realmPosition, bool clampToZero) {
    const Vector2 point = RealmPositionToRealmCoordinateFloatVector(realmPosition);
    // Rounds instead of cutting off, because whole numbers are centers here. A scene x of 38 gives
    // 3.3 and so tile 3, and an x of 32 gives 2.7, which is tile 3 as well.
    RealmCoordinate tile{RoundToInt(point.x), RoundToInt(point.y)};
    if (clampToZero)
        tile.Maximize({0, 0});
    return tile;
}

bool RealmUtility::DoesMapContainPoint(Vector3 point) {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    const Vector2 tile = RealmPositionToRealmCoordinateFloatVector(point);
    return world && 0 <= tile.x && tile.x < static_cast<float>(world->width) && 0 <= tile.y &&
           tile.y < static_cast<float>(world->height);
}

Vector2 RealmUtility::CalculatePositionOnCanvas(const Camera& camera, Vector3 worldPosition, const Canvas& canvas,
                                                const RectTransform& canvasTransform) {
    const Vector3 screen = camera.WorldToScreenPoint(worldPosition);
    // If the screen point can't be converted, the result is (0, 0), which callers can't tell from
    // a real hit at the local origin.
    return canvasTransform.ScreenPointToLocal({screen.x, screen.y}, canvas.ViewingCamera()).value_or(Vector2());
}

std::string RealmUtility::FormatCoordinate(int x, int y) {
    return Format("X: {0} Y: {1}", x, y);
}

std::string RealmUtility::FormatMarchTime(double seconds) {
    // A negative number marks a time that is unknown or endless. Zero is still formatted as a
    // time.
    return seconds < 0 ? DEFAULT_TIME_STRING
                       : LocalizationUtility::FormatAbbreviatedTimeSpan(TimeSpan::FromSeconds(seconds));
}

DictionaryRef RealmUtility::GetMarchSpeedBonusContext(Intent intent) {
    return {{"intent", ToLower(EnumName(intent))}};
}

float RealmUtility::CalculateMarchSpeed(Intent intent, int heroType) {
    const GameConfig& config = ConfigStore::Config();
    // An intent without an entry in the config has the multiplier 1 and so marches at the base
    // speed. The bonuses come on top of this product.
    const float baseSpeed = config.marchSpeedMultipliers.Get(static_cast<int>(intent), 1) * config.marchSpeedBase;
    return AttributeService::Query(PelloryAttributeGroups::MARCH_SPEED_BONUS, baseSpeed,
                                   GetMarchSpeedBonusContext(intent),
                                   HeroAttributeUtils::GetAttributeSourceFilterFn(heroType));
}

double RealmUtility::GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, float marchSpeed) {
    // Avoids a division by zero. The result is then 0 without any building delay, not an endless
    // time.
    if (marchSpeed <= 0)
        return 0;
    // The positions are tiles, with the floor as z. A hero who only changes the floor doesn't leave the building, but
    // needs the time for entering it.
    const Vector3 way = targetPosition - currentPosition;
    const float squaredTiles = way.x * way.x + way.y * way.y;
    // For example, the way from (0, 0) to (3, 4) is 5 tiles long and takes 2.5 seconds at a speed
    // of 2.
    double seconds = std::sqrt(squaredTiles) / marchSpeed;

    const RealmCoordinate from = RealmCoordinate::FromVector({currentPosition.x, currentPosition.y});
    const RealmCoordinate to = RealmCoordinate::FromVector({targetPosition.x, targetPosition.y});
    const bool changesTile = from != to;
    if (changesTile)
        seconds += BuildingDelayAt(from);
    // Unlike the check for leaving, this one includes the floor. Going from floor 0 to floor 2 on
    // the same tile gives 0 + 4, so the delay for entering is added once and that for leaving
    // isn't. A hero who is already at the target gets neither.
    const bool changesTileOrFloor = squaredTiles + way.z * way.z >= samePositionSquaredDistance;
    if (changesTileOrFloor)
        seconds += BuildingDelayAt(to);
    return seconds;
}

double RealmUtility::GetMarchTimeToSite(Vector3 currentPosition, Vector3 targetPosition, Intent intent, int heroType) {
    return GetMarchTimeToSite(currentPosition, targetPosition, CalculateMarchSpeed(intent, heroType));
}

} // namespace Pellory
