/*
 * Builds the requests for attacking, exploring and building on land, and passes them to Call. Each
 * method pairs a path with named parameters and hands on both callbacks and the retry flag. It
 * checks nothing and changes no local state, so validation is up to the caller. The main
 * difference lies in the options: the attack, the two starts and the speedups without a video set
 * mustTakeEffectOnce, PollLand sets only retry, and the others take their options from OverSocket.
 */
#include "game/home/model/city_api.h"

namespace Pellory {
namespace {

// Both token speedups, for exploration and for construction, get their parameters here, so a
// changed key affects both requests. The amount has 64 bits because the construction call takes it
// so, and the int of the exploration call widens without loss.
RemoteParameters TokenParameters(int64_t landId, int speedupTokenId, int64_t amount, int64_t expectedCompletionDate) {
    return {{"land_id", landId},
            {"speedup_token_id", speedupTokenId},
            {"amount", amount},
            {"expected_completion_date", expectedCompletionDate}};
}

// Shared by the two video speedups. A ticket id stands in place of the token id and the amount,
// while the land and the expected completion date are sent as with tokens.
RemoteParameters VideoParameters(const std::string& videoTicketId, int64_t landId, int64_t expectedCompletionDate) {
    return {{"ticket_id", videoTicketId}, {"land_id", landId}, {"expected_completion_date", expectedCompletionDate}};
}

} // namespace

void CityAPI::AttackLandPve(int landId, const std::vector<int>& heroes, const Dictionary<int, uint64_t>& troops,
                            Success success, Failure failure, bool retry) {
    // Unlike the other paths in this class, this one has no slash at the end.
    Call("game/city/attack_land_pve", {{"land_id", landId}, {"heroes", ToJson(heroes)}, {"troops", ToJson(troops)}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void CityAPI::CollectLandDrops(int landId, Success success, Failure failure, bool retry) {
    Call("game/city/collect_land_drops/", {{"land_id", landId}}, success, failure, OverSocket(retry));
}

// The map has to be turned into JSON to fit into a single parameter, as with the heroes and troops
// of an attack.
void CityAPI::PollLand(int64_t landId, const Dictionary<int, int>& noticesLastIdMap, Success success, Failure failure,
                       bool retry) {
    Call("game/city/poll_land/", {{"land_id", landId}, {"notices_last_id_map", ToJson(noticesLastIdMap)}}, success,
         failure, {.retry = retry});
}

// The same path serves a start with or without points. Only the use_points parameter tells them
// apart, so the caller's flag must be passed on unchanged.
void CityAPI::StartLandExploration(int64_t landId, bool usePoints, Success success, Failure failure, bool retry) {
    Call("game/city/start_land_exploration/", {{"land_id", landId}, {"use_points", usePoints}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

// Unlike the token and video variants, this request carries no expected completion date, only the
// land.
void CityAPI::SpeedupLandExploration(int64_t landId, Success success, Failure failure, bool retry) {
    Call("game/city/speedup_land_exploration/", {{"land_id", landId}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void CityAPI::SpeedupLandExplorationToken(int64_t landId, int speedupTokenId, int amount,
                                          int64_t expectedCompletionDate, Success success, Failure failure,
                                          bool retry) {
    Call("game/city/speedup_land_exploration_token/",
         TokenParameters(landId, speedupTokenId, amount, expectedCompletionDate), success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void CityAPI::SpeedupLandExplorationWithRewardedVideo(const std::string& videoTicketId, int64_t landId,
                                                      int64_t expectedCompletionDate, Success success, Failure failure,
                                                      bool retry) {
    // This path contains "with", but the one for constructions doesn't, so neither can be formed
    // from the other by exchanging the middle part.
    Call("game/city/speedup_land_exploration_with_rewarded_video/",
         VideoParameters(videoTicketId, landId, expectedCompletionDate), success, failure, OverSocket(retry));
}

void CityAPI::StartBuildingConstruction(int64_t landId, int buildingId, int buildingLevel, bool usePoints,
                                        Success success, Failure failure, bool retry) {
    // The level is sent as an absolute number, so a repeated request names the same level again
    // and not one more.
    Call("game/city/start_building_construction/",
         {{"land_id", landId},
          {"building_id", buildingId},
          {"building_level", buildingLevel},
          {"use_points", usePoints}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void CityAPI::SpeedupBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry) {
    Call("game/city/speedup_building_construction/", {{"land_id", landId}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void CityAPI::SpeedupBuildingConstructionToken(int64_t landId, int speedupTokenId, int64_t amount,
                                               int64_t expectedCompletionDate, Success success, Failure failure,
                                               bool retry) {
    Call("game/city/speedup_building_construction_token/",
         TokenParameters(landId, speedupTokenId, amount, expectedCompletionDate), success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

// The ticket id comes first in both video methods, whereas the other methods of this class begin
// with the land.
void CityAPI::SpeedupBuildingConstructionRewardedVideo(const std::string& videoTicketId, int64_t landId,
                                                       int64_t expectedCompletionDate, Success success, Failure failure,
                                                       bool retry) {
    Call("game/city/speedup_building_construction_rewarded_video/",
         VideoParameters(videoTicketId, landId, expectedCompletionDate), success, failure, OverSocket(retry));
}

void CityAPI::CompleteBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry) {
    // The land alone identifies the construction, which matches CityStore, where userConstructions
    // is keyed by land id.
    Call("game/city/complete_building_construction/", {{"land_id", landId}}, success, failure, OverSocket(retry));
}

} // namespace Pellory
