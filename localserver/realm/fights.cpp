#include "localserver/realm/fights.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/visits.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* reportsKind = "encounter_reports";
constexpr const char* forgetEvent = "encounter_forgotten";
/// For the fights of the cast, which only those who watch ask about.
constexpr int secondsRemembered = 3600;
/// A round is about one of the first five.
constexpr const char* stats[] = {"fitness", "wits", "charm", "luck", "style", "damage", "max_health"};
constexpr int statCount = 5;
constexpr int collaborative = 1;

enum class Side { Player, Rival };
enum class Result { Normal = 1, Defeat = 2 };
enum class MarchState { Win = 2, Loss = 3 };

struct Fighter {
    Side side;
    /// Within the encounter; a side's participant has a number of its own there.
    int id;
    int heroType;
    int health;
    Dictionary<std::string, int> stats;

    int ParticipantId() const { return static_cast<int>(side) + 1; }

    int Take(int damage) {
        const int loss = std::min(damage, health);
        health -= loss;
        return loss;
    }

    ValueDictionary Write(const ValueDictionary& more) const {
        const ValueDictionary rows, record{{"id", id},
                                           {"participant_id", ParticipantId()},
                                           {"hero_type", heroType},
                                           {"hero_health", health},
                                           {"hero_stats", rows}};
        for (const auto& [stat, value] : stats)
            rows[stat] = ValueDictionary{{"stat", stat}, {"value", value}};
        for (const auto& [key, value] : more)
            record[key] = value;
        return record;
    }
};

Fighter PlayersHero(const ValueDictionary& hero) {
    Fighter fighter{Side::Player, 1, hero.At("hero_type").As<int>(), hero.At("health").As<int>(), {}};
    for (const char* stat : stats)
        fighter.stats[stat] = StatOf(hero, stat);
    return fighter;
}

std::vector<Fighter> RivalsAt(const ValueDictionary& site) {
    std::vector<Fighter> rivals;
    for (const Value& component : site.At("components").AsList()) {
        Fighter rival{Side::Rival,
                      static_cast<int>(rivals.size()) + 2,
                      component.Get("component_id").As<int>(),
                      component.Get("size").As<int>(),
                      {}};
        for (const char* stat : stats)
            rival.stats[stat] = World::Row("pve_hero_stats", rival.heroType).Get(stat).Get("value").As<int>();
        rivals.push_back(std::move(rival));
    }
    return rivals;
}

/// The rounds of a fight as its report has them.
struct Rounds {
    ValueList turns;
    ValueDictionary heroes, contributions;
    int wins = 0;
    /// What both sides have put in together.
    int64_t score = 0;

    void Play(Fighter& hero, Fighter& rival) {
        const int turn = static_cast<int>(turns.Count());
        const std::string stat = stats[turn % statCount];
        const int ratings[] = {hero.stats.At(stat), rival.stats.At(stat)};
        const bool hasWon = ratings[0] >= ratings[1];
        // Even who wins a round does not come off unharmed.
        const float share =
            World::Setting("config").Get("pellory_encounter_config").Get("loss_damage_ratio").As<float>();
        const auto damage = [&](const Fighter& by, bool isWinner) {
            return static_cast<int>(static_cast<float>(by.stats.At("damage")) * (isWinner ? 1 : share));
        };
        const int losses[] = {hero.Take(damage(rival, !hasWon)), rival.Take(damage(hero, hasWon))};
        wins += hasWon;
        score += ratings[0] + ratings[1];
        turns.Add(ValueDictionary{{"turn_index", turn},
                                  {"acting_participant_id", hero.ParticipantId()},
                                  {"target_participant_id", rival.ParticipantId()},
                                  {"acting_hero_id", hero.id},
                                  {"target_hero_id", rival.id},
                                  {"acting_hero_stat", stat},
                                  {"target_hero_stat", stat},
                                  {"acting_hero_attack_rating", ratings[0]},
                                  {"target_hero_attack_rating", ratings[1]},
                                  {"acting_hero_health_loss", losses[0]},
                                  {"target_hero_health_loss", losses[1]},
                                  {"acting_hero_victory", hasWon}});
        Add(turn, hero, stat, ratings[0], losses[0]);
        Add(turn, rival, stat, ratings[1], losses[1]);
    }

private:
    void Add(int turn, const Fighter& fighter, const std::string& stat, int rating, int loss) const {
        const std::string participant = ToText(fighter.ParticipantId());
        ListAt(DictionaryAt(heroes, ToText(turn)), participant)
            .Add(ValueDictionary{{"turn_index", turn},
                                 {"hero_id", fighter.id},
                                 {"hero_stat", stat},
                                 {"hero_attack_rating", rating},
                                 {"hero_health_loss", loss}});
        constexpr const char* ofHero = "0";
        ListAt(DictionaryAt(DictionaryAt(contributions, ToText(turn)), participant), ofHero)
            .Add(ValueDictionary{{"turn_index", turn},
                                 {"participant_id", fighter.ParticipantId()},
                                 {"hero_id", fighter.id},
                                 {"contribution_type", 0},
                                 {"contribution_id", stat},
                                 {"value", rating},
                                 {"hero_type", fighter.heroType}});
    }
};

/// Where players work together, the row of "pve_reward_tiers" that the score has reached; or null.
Value TierFor(const Value& definition, int64_t score) {
    Value reached;
    for (const auto& [key, tier] : definition.Get("pve_reward_tiers").AsOr<ValueDictionary>()) {
        if (tier.Get("required_score").As<int64_t>() <= score &&
            tier.Get("reward_tier").As<int>() > reached.Get("reward_tier").AsOr(0))
            reached = tier;
    }
    return reached;
}

ValueList LootOf(const Player& owner, const Value& definition, int64_t score) {
    const bool isTogether = definition.Get("conflict_type") == Value(collaborative);
    const Value tier = isTogether ? TierFor(definition, score) : Value();
    const ValueList loot;
    for (const Reward& reward : RewardsOf(isTogether ? tier : definition)) {
        const ValueDictionary record = reward.Write();
        record["owner_type"] = Side::Player;
        record["owner_id"] = owner.Id();
        record["reward_tier"] = tier.Get("reward_tier");
        loot.Add(record);
    }
    return loot;
}

void GetReports(Call& call) {
    const ValueList reports;
    for (const int64_t id : call.Longs("encounter_ids")) {
        const auto fight = call.state.Find(reportsKind, id);
        if (fight && static_cast<int>(reports.Count()) < call.Int("limit"))
            reports.Add(fight->At("report"));
    }
    call.answer["encounter_reports"] = reports;
}

void GetReport(Call& call) {
    const ValueList reports;
    if (const auto fight = call.state.Find(reportsKind, call.Long("instance_id")))
        reports.Add(fight->At("report"));
    call.answer["encounter_reports"] = reports;
}

void MarkAsViewed(Call& call, const Player& player) {
    const ValueList reports;
    for (const int64_t id : call.Longs("encounter_ids")) {
        const auto fight = call.state.Find(reportsKind, id);
        if (!fight || fight->At("report").Get("attacker_id") != Value(player.Id()))
            throw Refusal("That is not yours to tick off.");
        fight->At("report").AsDictionary().Set("viewed", true);
        reports.Add(fight->At("report"));
    }
    call.answer["encounter_reports"] = reports;
}

const Feature feature([](Game& game) {
    game.AddCall("game/encounter/get_encounter_reports", GetReports);
    game.AddCall("game/encounter/mark_user_encounters_as_viewed", MarkAsViewed);
    game.AddCall("game/nonessential/get_combat", GetReport);
    game.AddEvent(forgetEvent, [](State& state, const ValueDictionary& arguments) {
        state.Remove(reportsKind, arguments.At("id").As<int64_t>());
    });
});

} // namespace

void BeginFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
                const ValueDictionary& site) {
    const ValueDictionary record = HeroOf(owner, march);
    const Value& definition = World::Row("pves", site.At("level").As<int>());
    Fighter hero = PlayersHero(record);
    std::vector<Fighter> rivals = RivalsAt(site);

    const ValueDictionary heroes, opponents;
    heroes[ToText(hero.id)] = hero.Write({{"hero_rank", record.At("hero_rank")},
                                          {"hero_tier", record.At("hero_tier")},
                                          {"hero_level", record.At("level")}});
    for (const Fighter& rival : rivals)
        opponents[ToText(rival.id)] = rival.Write({});

    Rounds rounds;
    const int limit = World::Setting("config").Get("pellory_encounter_config").Get("rounds_in_encounter").As<int>();
    const auto isStanding = [](const Fighter& fighter) { return fighter.health > 0; };
    for (int round = 0; round < limit && isStanding(hero); ++round) {
        const auto rival = std::ranges::find_if(rivals, isStanding);
        if (rival == rivals.end())
            break;
        rounds.Play(hero, *rival);
    }
    const bool isDefeat = std::ranges::none_of(rivals, isStanding);
    const bool isVictory = isDefeat || (isStanding(hero) && 2 * rounds.wins > static_cast<int>(rounds.turns.Count()));

    const Value &user = owner["user"], &siteId = site.At("object_id");
    const auto participant = [&](Side side, const Value& ownerId, const Value& name, const ValueDictionary& members) {
        return ValueDictionary{{"id", static_cast<int>(side) + 1},
                               {"owner_type", side},
                               {"owner_id", ownerId},
                               {"owner_name", name},
                               {"side", side},
                               {"encounter_heroes", members}};
    };
    const ValueDictionary attacker = participant(Side::Player, owner.Id(), user.Get("username"), heroes);
    const ValueDictionary defender = participant(Side::Rival, siteId, definition.Get("name"), opponents);
    defender["owner_type_id"] = definition.Get("id");
    const ValueDictionary report{{"instance_id", activity.At("object_id")},
                                 {"conflict_type", definition.Get("conflict_type")},
                                 {"attacker_type", Side::Player},
                                 {"attacker_id", owner.Id()},
                                 {"attacker_name", user.Get("username")},
                                 {"attacker_group_id", march.Get("owner_group_id")},
                                 {"attacker_group_name", march.Get("owner_group_name")},
                                 {"attacker_avatar_id", user.Get("avatar_id")},
                                 {"attacker_avatar_type", user.Get("avatar_type")},
                                 {"defender_type", Side::Rival},
                                 {"defender_id", siteId},
                                 {"defender_name", definition.Get("name")},
                                 {"defender_group_id", definition.Get("id")},
                                 {"site_type", site.At("object_type")},
                                 {"site_id", siteId},
                                 {"x", site.At("x")},
                                 {"y", site.At("y")},
                                 {"z", site.At("z")},
                                 {"start_time", activity.At("start_time")},
                                 {"end_time", activity.At("end_time")},
                                 {"result", isDefeat ? Result::Defeat : Result::Normal},
                                 {"completed", true},
                                 {"attacker_victory", isVictory},
                                 {"encounter_participants", ValueDictionary{{"1", attacker}, {"2", defender}}},
                                 {"encounter_turns", rounds.turns},
                                 {"encounter_turn_heroes", rounds.heroes},
                                 {"encounter_turn_contributions", rounds.contributions},
                                 {"encounter_loot", isVictory ? LootOf(owner, definition, rounds.score) : ValueList()},
                                 {"is_rally", false},
                                 {"viewed", false}};
    const ValueDictionary fight = owner.state.Document(reportsKind, activity.At("object_id").As<int64_t>());
    fight["report"] = report;
    fight["health"] = hero.health;
    for (const Fighter& rival : rivals)
        DictionaryAt(fight, "rivals")[ToText(rival.heroType)] = rival.health;
    if (IsNeighbour(owner))
        owner.state.Schedule(owner.Now() + secondsRemembered, forgetEvent, {{"id", activity.At("object_id")}});
}

void EndFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
              const std::optional<ValueDictionary>& site) {
    const ValueDictionary fight = owner.state.Document(reportsKind, activity.At("object_id").As<int64_t>());
    HeroOf(owner, march)["health"] = fight.At("health");
    march.At("components").AsList().Get(0).AsDictionary().Set("size", fight.At("health"));
    const Value& report = fight.At("report");
    const bool isVictory = report.Get("attacker_victory") == Value(true);
    march["state"] = isVictory ? MarchState::Win : MarchState::Loss;
    if (isVictory)
        Learn(owner, march, World::Row("pves", report.Get("defender_group_id").As<int>()));
    for (const Value& loot : report.Get("encounter_loot").AsList())
        AddLoot(owner, march, Reward::Read(loot));
    if (!site)
        return;
    // Somebody else may have been there at the same time.
    for (const Value& rival : site->At("components").AsList()) {
        const Value& left = fight.At("rivals").Get(rival.Get("component_id").ToString());
        rival.AsDictionary().Set("size", std::min(rival.Get("size").As<int>(), left.As<int>()));
    }
    if (HealthOf(*site) == 0)
        UseUp(owner.state, *site);
}

} // namespace LocalServer
