#include "game/realm/model/realm_utility.h"

namespace Pellory {

const HashSet<SiteType> RealmUtility::wonderSiteTypes{SiteType::WONDER_MAJOR, SiteType::WONDER_SUB,
                                                      SiteType::WONDER_MINI, SiteType::WONDER_DYNAMIC};

const HashSet<MarchType> RealmUtility::userMarchTypes{MarchType::USER_SCOUTING, MarchType::USER_CASTING,
                                                      MarchType::USER_RESOURCE, MarchType::USER_OFFENSIVE_DYNAMIC,
                                                      MarchType::USER_REUSABLE};
const HashSet<MarchType> RealmUtility::pveMarchTypes{MarchType::PVE_OFFENSIVE_STATIC, MarchType::PVE_OFFENSIVE_DYNAMIC};

using enum Intent;

const HashSet<Intent> RealmUtility::staticEncounterIntents{SOLO_PVE, SOLO_PVP, RALLY_PVE, RALLY_PVP, IDLE_ATTACK};
const HashSet<Intent> RealmUtility::gatheringIntents{GATHERING, GATHERING_ATTACK};
const HashSet<Intent> RealmUtility::rallyIntents{RALLY_PVE, RALLY_PVP};
const HashSet<Intent> RealmUtility::offensiveReinforceIntents{
    OFFENSIVE_REINFORCE_PVE_RALLY, OFFENSIVE_REINFORCE_PVP_RALLY, OFFENSIVE_REINFORCE_WONDER_RALLY,
    STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY};
const HashSet<Intent> RealmUtility::reinforceIntents{OFFENSIVE_REINFORCE_PVE_RALLY, OFFENSIVE_REINFORCE_PVP_RALLY,
                                                     OFFENSIVE_REINFORCE_WONDER_RALLY,
                                                     STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY, DEFENSIVE_REINFORCE};
const HashSet<Intent> RealmUtility::groupInterestedIntents{RALLY_PVP};
const HashSet<Intent> RealmUtility::movableFromIntents{
    SOLO_PVE, SOLO_PVP, IDLE, GATHERING, GATHERING_ATTACK, DEFENSIVE_REINFORCE, IDLE_ATTACK, DUMPING};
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
    return {(x + 0.5f) * TILE_SIZE, 0, (y + 0.5f) * TILE_SIZE};
}

} // namespace Pellory
