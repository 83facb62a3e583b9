#include "localserver/research/action_records.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/events/contests.h"
#include "localserver/groups/crews.h"
#include "localserver/research/requirements.h"
#include "localserver/story/conversations.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* recordsKey = "entity_action_records";

constexpr std::pair<const char*, const char*> actionsOfCalls[] = {
    {"game/city/complete_building_construction/", "complete_construction"},
    {"game/city/speedup_building_construction/", "complete_construction"},
    {"game/duration_quests/start_city_quest/", "start_errand"},
    {"game/duration_quests/start_clan_quest/", "start_errand"},
    {"game/duration_quests/collect_city_quest/", "run_errand"},
    {"game/duration_quests/collect_clan_quest/", "run_errand"},
    {"game/hero/choose_starting_hero", "choose_housemate"},
    {"game/gift/send_gift_request/", "give_present"},
    {"game/ally/buy_ally/", "hire_ally"},
    {"game/equipment/land/buy", "buy_furniture"},
    {"game/equipment/hero/buy", "buy_furniture"},
    {"game/equipment/land/apply_xp_and_upgrade_progression_level", "improve_furniture"},
    {"game/equipment/hero/apply_xp_and_upgrade_progression_level", "improve_furniture"},
    {"game/check_in/collect_user_check_in_reward", "collect_daily_reward"},
};

/// Returns the record that counts how often the player has done something. The record is added when missing. `name` is
/// a key of the table "action_records".
DictionaryRef FindOrAddRecord(const Player& player, const std::string& name) {
    const Value& action = World::Table("action_records").Get(name).Get("action_id");
    const ListRef records = ListAt(player.Saved(), recordsKey);
    const auto found = std::ranges::find(records, action, [](const Value& record) { return record.Get("action_id"); });
    if (found != records.end())
        return found->AsDictionary();
    const DictionaryRef record{
        {"entity_type", "USER"}, {"entity_id", player.Id()}, {"action_id", action}, {"amount", 0}};
    records.Add(record);
    return record;
}

/// Whether the player's saved state shows that they have done this at least once. An earlier version of the server may
/// not have counted it.
bool HasDone(const Player& player, std::string_view action) {
    if (action == "choose_housemate")
        return !player.Saved().Get("starting_hero").IsNull();
    if (action == "hire_ally")
        return player.Saved().Get("ally_stats_info").Get("count").AsOr(0) > 0;
    if (action == "complete_research")
        return std::ranges::any_of(player.Rows("user_requirements"), [](const auto& requirement) {
            return World::Table("requirements").Get(requirement.key).Get("type") == Value(researchType);
        });
    return action == "join_crew" && CrewIdOf(player);
}

void CountUncountedActions(const Player& player) {
    for (const char* action : {"complete_research", "choose_housemate", "hire_ally", "join_crew"}) {
        if (HasDone(player, action) && FindOrAddRecord(player, action).At("amount") == Value(0))
            CountAction(player, action);
    }
}

const Feature feature([](Game& game) {
    game.OnStart(CountUncountedActions);
    game.AddMember({.key = recordsKey});
    game.AddPrerequisite(recordsKey, [](const Player& player, const std::string& name) {
        return FindOrAddRecord(player, name).Get("amount");
    });
    for (const auto& [path, action] : actionsOfCalls)
        game.AddConsequence(path, [action](Call&, const Player& player) { CountAction(player, action); });
});

} // namespace

void CountAction(const Player& player, const std::string& name) {
    Value& amount = FindOrAddRecord(player, name)["amount"];
    amount = amount.As<int64_t>() + 1;
    CountForQuests(player, name);
    CountForContests(player, name);
    // The prerequisites of conversations and tutorial stages may depend on the count.
    UpdateConversations(player);
    EndNeedlessTutorialStages(player);
}

} // namespace LocalServer
