#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/heroes/skills.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/fighters.h"
#include "localserver/realm/visits.h"
#include "localserver/story/quest_run.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int visibleToUser = 1;

/// The purposes for which the server can add a site: a quest, or one of its stages.
enum class Scope { StoryQuest = 4, StoryQuestStage = 5 };

bool IsOnQuest(const Player& player, Scope scope, int id) {
    const char* runs = scope == Scope::StoryQuest        ? "instances"
                       : scope == Scope::StoryQuestStage ? "stage_instances"
                                                         : nullptr;
    return runs && QuestRows(player, runs).Get(ToText(id)).Get("end_date").IsNull() &&
           !QuestRows(player, runs).Get(ToText(id)).IsNull();
}

/// Returns the site that was made for this run of a quest or stage. Adds the site if there is none.
DictionaryRef FindOrAddSiteForQuest(const Call& call, const Player& player) {
    const auto scope = static_cast<Scope>(call.Int("scope"));
    const int id = call.Int("scope_id");
    if (!IsOnQuest(player, scope, id))
        throw Refusal("This quest has already ended.");
    // The "level" of this component is the id of the quest's or stage's run.
    const DictionaryRef questComponent{{"model_type", ModelType::Site},
                                       {"component_type", ComponentType::Quest},
                                       {"component_id", scope},
                                       {"level", id}};
    for (const DictionaryRef& site : SitesInWorldOf(player)) {
        if (std::ranges::count(site.At("components").AsList().Items(), Value(questComponent)) > 0)
            return site;
    }
    const ListRef plots = World::Setting("plots").AsList();
    const auto anyBuilding =
        std::ranges::find_if(plots, [](const Value& plot) { return !plot.Get("interior_type").IsNull(); });
    // Here, "tech_tree_ids" has the id of the definition that the site should have. Clients send at most one.
    const std::vector<int64_t> definitionIds = call.Longs("tech_tree_ids");
    const int64_t definitionId = definitionIds.empty() ? simplestDefinitionId : definitionIds.front();
    const auto type =
        call.Has("site_object_type") ? static_cast<SiteType>(call.Int("site_object_type")) : SiteType::Rival;
    if (type != SiteType::Rival && type != SiteType::Job && type != SiteType::Fund)
        Call::RefuseParameter("site_object_type");
    const DictionaryRef site =
        AddSite(player.state, DictionaryRef{{"object_type", type},
                                            {"level", definitionId},
                                            {"world_id", WorldIdOf(player)},
                                            {"x", anyBuilding->Get("x")},
                                            {"y", anyBuilding->Get("y")},
                                            {"z", firstInstancedFloor + player.state.NextNumber("instanced_floors")},
                                            {"visibility_type", visibleToUser},
                                            {"visibility_id", player.Id()}});
    site.At("components").AsList().Add(questComponent);
    return site;
}

bool MatchesSearch(const Call& call, const DictionaryRef& site) {
    if (site.At("object_type") == Value(SiteType::Home) || IsInstanced(site) || !site.Get("owner_user_id").IsNull())
        return false;
    if (call.Has("site_object_type") && site.At("object_type") != Value(call.Int("site_object_type")))
        return false;
    const std::vector<int64_t> definitionIds = call.Longs("tech_tree_ids");
    if (!definitionIds.empty() && std::ranges::count(definitionIds, DefinitionIdOf(site).As<int64_t>()) == 0)
        return false;
    if (!call.Has("level"))
        return true;
    const bool hasLevel = site.At("object_type") != Value(SiteType::Lobby);
    return hasLevel && DefinitionOf(site).Get("level") == Value(call.Int("level"));
}

/// Answers with the site for the quest that the call names, or else with the matching site that is nearest to the
/// player's home. Sites on upper floors come last, because clients show only their building. If no site matches, the
/// answer is empty, and the client asks again.
void FindSite(Call& call, const Player& player) {
    if (call.Has("biome_id"))
        throw Refusal("You can only search the whole city, not just a part of it.");
    const DictionaryRef found = DictionaryAt(DictionaryAt(call.answer, "world_state"), sitesKind);
    if (call.Has("scope_id")) {
        const DictionaryRef site = FindOrAddSiteForQuest(call, player);
        found[ObjectKey(site).Text()] = site;
        return;
    }
    const DictionaryRef home = HomeOf(player);
    // Compares the floor first: all sites on upper floors count as further away than those at street level.
    const auto distance = [&](const DictionaryRef& site) {
        const int x = site.At("x").As<int>() - home.At("x").As<int>(),
                  y = site.At("y").As<int>() - home.At("y").As<int>();
        const bool isOnUpperFloor = site.At("z") != Value(0);
        return std::pair(isOnUpperFloor, x * x + y * y);
    };
    std::vector<DictionaryRef> sites = SitesInWorldOf(player);
    std::erase_if(sites, [&](const DictionaryRef& site) { return !MatchesSearch(call, site); });
    const auto nearest = std::ranges::min_element(sites, {}, distance);
    if (nearest != sites.end())
        found[ObjectKey(*nearest).Text()] = *nearest;
}

DictionaryRef HeroSummary(const DictionaryRef& hero) {
    const DictionaryRef stats; // Filled below.
    const DictionaryRef summary{{"stats_map", stats}};
    for (const char* key : {"hero_type", "health", "level", "hero_tier", "hero_rank"})
        summary[key] = hero.At(key);
    for (const char* stat : {"fitness", "wits", "charm", "luck", "style", "damage", "max_health"})
        stats[stat] = StatWithSkills(hero, stat);
    stats["carry"] = CarryCapacityOf(hero);
    // Heroes don't lose stamina on this server, so each hero has all of it.
    summary["stamina"] = 100;
    summary["displayed_asset"] = TierRow(hero, hero.At("hero_tier").As<int>()).Get("displayed_asset");
    return summary;
}

/// Whether a hero is at a place. A hero's "location" is a march, or null at home. The place can be this march, the
/// object in which it is stationed, or the site to which it went.
bool IsHeroAt(State& state, const Value& hero, ObjectKey place) {
    if (hero.Get("location_id").IsNull())
        return false;
    const ObjectKey marchKey(hero.Get("location_type").As<int>(), hero.Get("location_id").As<int64_t>());
    const auto march = FindObject(state, marchesKind, marchKey);
    if (!march)
        return false;
    if (marchKey == place)
        return true;
    const auto isPlaceIn = [&](const char* typeKey, const char* idKey) {
        return march->At(typeKey) == Value(place.type) && march->At(idKey) == Value(place.id);
    };
    return IsStationed(*march) && (isPlaceIn("stationing_object_type", "stationing_object_id") ||
                                   isPlaceIn("destination_site_object_type", "destination_site_object_id"));
}

void GetHeroesAtLocation(Call& call) {
    const ObjectKey place(call.Int("location_type"), call.Long("location_id"));
    const DictionaryRef heroes = DictionaryAt(call.answer, "other_users_heroes_shallow_stats");
    for (const int64_t userId : call.Longs("other_user_ids", /*maxCount=*/Call::mostPlayers)) {
        const Player owner(call.state, static_cast<int>(userId));
        const ListRef heroesThere = ListAt(heroes, ToText(userId));
        for (const auto& [type, hero] : owner.Rows("user_heroes")) {
            if (IsHeroAt(call.state, hero, place))
                heroesThere.Add(HeroSummary(hero.AsDictionary()));
        }
    }
}

void GetOtherUserInfo(Call& call) {
    const Player other(call.state, call.Int("other_user_id"));
    const ListRef heroes = ListAt(call.answer, "hero_shallow_stats");
    for (const DictionaryRef& hero : DefendersAtHome(other))
        heroes.Add(HeroSummary(hero));
}

const Feature feature([](Game& game) {
    game.AddCall("game/world/find_site", FindSite);
    game.AddCall("game/user/get_other_user_info/", GetOtherUserInfo);
    game.AddCall("game/user/get_user_heroes_at_location/", GetHeroesAtLocation);
});

} // namespace
} // namespace LocalServer
