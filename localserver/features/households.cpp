/*
 * Sets up households and shows them to their owner and to other players. On login, `SendGameState`
 * moves a new player in, makes sure the neighbour exists, and sends the whole game state. The
 * other calls read a household and answer with its standing, its user data or its equipment. A
 * standing is computed on request from the households of all entries in `players`, so its cost
 * grows with their number.
 */
#include "localserver/features/features.h"
#include "localserver/game/household.h"
#include "localserver/game/production.h"
#include "localserver/game/rules.h"
#include "localserver/routes.h"
#include "localserver/world.h"

namespace LocalServer {
namespace {

constexpr int townhallLandId = 1;
/// So that a newcomer finds something to collect.
constexpr int productionHeadStart = 60;

// The starting data goes in first, since the loops below run over the rows it brings.
void MoveIn(const Household& household) {
    household.Patch(World::Setting("new_player").AsDictionary());
    UpdateProduction(household);
    // Set after `UpdateProduction` so that the head start is what remains. If it is now 1000,
    // production counts from 940.
    for (const auto& [type, resource] : household.Rows("resources"))
        resource.AsDictionary().Set("production_start_time", household.Now() - productionHeadStart);
    // Energy grows from this time on, so it must be the moment of moving in and not whatever time
    // the starting data holds.
    for (const auto& [type, energy] : household.Rows("user_energy"))
        energy.AsDictionary().Set("last_update_time", household.Now());
}

/// Somebody to visit, who has no account.
void MoveNeighbourIn(State& state) {
    const Value neighbour = World::Setting("neighbour");
    const Value& id = neighbour.Get("user").Get("user_id");
    // Every new player's first login comes through here, but the neighbour is shared and must be
    // set up only once.
    if (state.Table("players").Contains(id.ToString()))
        return;
    state.Table("players").Set(id.ToString(), ValueDictionary());
    const Household household(state, id.As<int>());
    MoveIn(household);
    // Applied after the general starting data, so that the neighbour's own values replace it.
    household.Patch(neighbour.AsDictionary());
}

void SendGameState(Call& call) {
    const Household household(call.state, call.UserId());
    // Saved data without `user_lands` marks a household that has not moved in yet. Later logins
    // skip this and keep their progress.
    if (!household.Saved().Contains("user_lands")) {
        MoveIn(household);
        MoveNeighbourIn(call.state);
    }
    call.answer["game_state"] = household.GameState();
}

/// The rooms' status alone; the client adds that of furniture and heroes.
float Score(const Household& household) {
    return Attribute(household, "protected_status_addition");
}

ValueDictionary Standing(State& state, const Household& household) {
    const float score = Score(household);
    int rank = 1;
    // Each strictly higher score adds 1, so 300, 200 and 200 give the ranks 1, 2 and 2. The
    // household itself is among those compared but never beats its own score.
    for (const std::string& id : state.Table("players").Keys())
        rank += Score(Household(state, std::stoi(id))) > score;
    // The copy keeps `score` and `rank` out of the saved user row. The score is cut to a whole
    // number only here, so 10.7 and 10.2 both show as 10 but rank apart.
    const ValueDictionary standing = household.Rows("user").Clone();
    standing["score"] = static_cast<int>(score);
    standing["rank"] = rank;
    return standing;
}

void GetOwnStanding(Call& call, Household& household) {
    call.answer["user_status_leaderboard_user_info"] = Standing(call.state, household);
}

void GetOtherUser(Call& call) {
    const Household other(call.state, call.Int("other_user_id"));
    const ValueDictionary user = other.Rows("user").Clone();
    user["townhall_level"] = other.Row("user_lands", townhallLandId).Get("building_level");
    call.answer["other_user"] = ValueDictionary{{"user", user}, {"user_leaderboard_info", Standing(call.state, other)}};
}

/// By entity type, entity and slot.
void ScoutEquipment(Call& call) {
    const Household other(call.state, call.Int("target_user_id"));
    for (const auto& [id, piece] : other.Rows("user_equipment_instances")) {
        // Without a slot, the piece is not being worn and stays out of the answer.
        if (piece.Get("attached_slot_id").IsNull())
            continue;
        const ValueDictionary entities = DictionaryAt(call.answer, piece.Get("attached_entity_type").ToString());
        DictionaryAt(entities, piece.Get("attached_entity_id").ToString())
            .Set(piece.Get("attached_slot_id").AsText(), ValueDictionary{{"equipment_id", piece.Get("equipment_id")}});
    }
}

} // namespace

void AddHouseholds(Routes& routes) {
    routes.OnLogin(SendGameState);
    AddGameCall(routes, "game/leaderboard/get_user_status_leaderboard/", GetOwnStanding);
    routes.Add("game/user/get_other_user_packet/", GetOtherUser);
    routes.Add("game/equipment/scout/scout_equipped_equipment", ScoutEquipment);
}

} // namespace LocalServer
