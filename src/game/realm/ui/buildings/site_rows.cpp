/*
 * Turns a site into the dictionary behind one cell of a list. `Create` writes the keys that all
 * types share, and then one `Populate` function for the type picks the cell identifier and adds or
 * replaces keys. That order matters, because the shared values are defaults which the later step
 * overrides. Rows are passed by reference, so the helpers change them in place. Where a rival,
 * hero, job or lobby isn't found, the row is still built, with an empty picture or fallback
 * values.
 */
#include "game/realm/ui/buildings/site_rows.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/heroes/records/pve_hero.h"
#include "game/home/records/lobby.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/realm/ui/site_config.h"

namespace Pellory {
namespace {

constexpr const char* PVE_CELL_IDENTIFIER = "pve_site";
constexpr const char* GATHER_CELL_IDENTIFIER = "gather_site";
constexpr const char* LOBBY_CELL_IDENTIFIER = "lobby_site";
constexpr const char* TITAN_CELL_IDENTIFIER = "titan_site";
constexpr const char* TITAN_REWARD_CELL_IDENTIFIER = "titan_rewards_site";
constexpr const char* PLACEHOLDER_CELL_IDENTIFIER = "placeholder";
// `Create` sets this to true. Only rivals and jobs replace it, so lobbies and placeholders count
// as unlocked.
constexpr const char* IS_LEVEL_UNLOCKED_KEY = "actionable_value_doit";

const LocalizedString DEFAULT_ACTION_NAME = "Do it";

std::string ActionNameOrDefault(const std::string& nameFromTables) {
    // An empty name is also what the callers pass if there is no rival or job, so these rows get
    // the default too.
    return nameFromTables.empty() ? DEFAULT_ACTION_NAME : LocalizedString(nameFromTables);
}

// Rivals and jobs fill both keys with the same picture. A lobby sets "site_img" alone.
void SetPicture(const DictionaryRef& row, const Value& picture) {
    row["site_img"] = picture;
    row["resource_icon"] = picture;
}

/// Sets how much is left at the site, of a rival's health or of a job's reward.
void SetRemainingAmount(const DictionaryRef& row, float amount, float maximum) {
    // The share that is left, for example 0.25 for 30 of 120. A maximum of 0, which callers pass
    // if the hero or job is missing, gives 0 and avoids a division by zero.
    row["site_hp_value"] = maximum > 0 ? amount / maximum : 0.0F;
    row["site_hp_current_amount"] = amount;
}

/// Returns the first character at a rival's site. The result is empty if there is none.
WorldPveHeroData DefenderOf(const Site& site) {
    // The id of the hero component is the key to the hero data of the site.
    const Ref<RealmComponent> hero = site.GetRealmComponent(RealmComponentType::HERO);
    return hero ? SiteExtension::GetPveHeroData(site).Get(hero->componentId) : WorldPveHeroData();
}

// Combines two lookups that can fail separately. Without the hero, the picture is empty and the
// health share is 0. Without the rival, the action gets its default name and the level counts as
// locked.
void PopulateRival(const DictionaryRef& row, const Site& site) {
    const Ref<WorldPve> rival = site.Pve();
    const WorldPveHeroData defender = DefenderOf(site);
    // `hero` has the character's maximum health, and `heroRow` has their name and pictures.
    const Ref<WorldPveHero>& hero = defender.hero;
    const Ref<PveHero> heroRow = hero ? WorldPveHeroExtension::GetHero(*hero) : nullptr;
    row["cell_identifier"] = site.IsTitanSite() ? TITAN_CELL_IDENTIFIER : PVE_CELL_IDENTIFIER;
    SetPicture(row, heroRow ? PveHeroExtension::GetAvatarAsset(*heroRow).value_or("") : "");
    SetRemainingAmount(row, defender.currentHealth, hero ? static_cast<float>(hero->maxHealth) : 0);
    row["action_name"] = ActionNameOrDefault(rival ? WorldPveExtension::GetActionName(*rival) : "");
    row[IS_LEVEL_UNLOCKED_KEY] = rival && WorldPveExtension::IsLevelUnlocked(*rival);
}

// Returns the picture of another player's hero who gathers at the site. The result is empty if the
// site is the player's own, if no gathering is going on, or if no suitable march is found.
std::string PictureOfGatherer(const Site& site) {
    // The row already shows the player's own hero in another place.
    if (site.OwnedByMe() || !RealmService::GetOngoingGatheringActivity(site.Key(), /*excludeEndedEarly=*/true))
        return "";
    // The list can also contain marches that are still under way or belong to the player, so the
    // first stationed march of somebody else is taken.
    for (const Ref<March>& march : RealmService::GetMarchesToSite(site.Key())) {
        if (march->IsStationing() && !march->OwnedByMe())
            return march->PrimaryHeroTierAvatarAsset();
    }
    return "";
}

void PopulateJob(const DictionaryRef& row, const Site& site) {
    const Ref<ResourceNode> job = site.GetResourceNode();
    // The tables can mark a job as the reward for the victory over a titan.
    const bool isTitansReward = job && job->style.Get("is_titan").AsOr(false);
    row["cell_identifier"] = isTitansReward ? TITAN_REWARD_CELL_IDENTIFIER : GATHER_CELL_IDENTIFIER;
    SetPicture(row, job ? SiteWidgetData::RewardIcon(job->rewardType, job->rewardId) : Value());
    // Compares what is left at the site with the full amount of the job: 150 of 600 gives a share
    // of 0.25.
    SetRemainingAmount(row, static_cast<float>(site.RemainingAmount()), job ? static_cast<float>(job->amount) : 0);
    // Replaces the value from `Create`, which is true for any owner. A job that the player holds
    // doesn't count as occupied here.
    row["enable_occupied"] = site.HasOwner() && !site.OwnedByMe();
    row["action_name"] = ActionNameOrDefault(job ? ResourceNodeExtension::GetActionName(*job) : "");
    row["razeze_img"] = site.HasOwner() ? Value(PictureOfGatherer(site)) : Value();
    row[IS_LEVEL_UNLOCKED_KEY] = job && ResourceNodeExtension::IsLevelUnlocked(*job);
}

void PopulateLobby(const DictionaryRef& row, const Site& site) {
    const Ref<Lobby> lobby = site.GetLobby();
    // Only reports the missing entry. The row is still created, with an empty picture, so the
    // floor stays in the list.
    if (!lobby)
        Logging::LogError("Tech tree does not have a lobby of id {0}!", site.TargetId());
    row["cell_identifier"] = LOBBY_CELL_IDENTIFIER;
    row["site_img"] = lobby ? lobby->displayedAsset : "";
    // Replaces the display name that `Create` has set with the plain name of the site.
    row["site_name"] = site.name;
}

// Keeps a site of an unsupported type visible. Its button has no view, because `Create` looks one
// up only for the three supported types.
void PopulatePlaceholder(const DictionaryRef& row, const Site& site) {
    Logging::LogError("No view set up for site type {0}, using default", site.GetSiteType());
    row["cell_identifier"] = PLACEHOLDER_CELL_IDENTIFIER;
    row["site_name"] = LocalizedString("Placeholder");
}

} // namespace

DictionaryRef SiteRows::Create(const Ref<Site>& site, const SiteConfig& views) {
    const SiteType type = site->GetSiteType();
    // For other types the configuration isn't asked at all, and the view stays null.
    const bool canOpen = type == SiteType::WORLD_PVE || type == SiteType::RESOURCE_NODE || type == SiteType::LOBBY;
    const std::optional<ViewLayerPair> view = canOpen ? views.GetViewForSite(*site) : std::nullopt;
    // `MultiSitePopulator::OpenSite` reads these by position: first the view, or null if there is
    // none, and then the site.
    const ListRef buttonArguments{view ? Value::Box(*view) : Value(), site};
    // In "razeze_img", null means that the site has no owner, and an empty text that the owner's hero isn't shown. Only
    // `PopulateJob` sets a picture there later.
    const DictionaryRef row{{"site_level", site->SiteTypeLevel()},
                            {"site_name", site->DisplayName()},
                            {"enable_occupied", site->HasOwner()},
                            {"occupy_name", site->HasOwner() ? site->ownerUsername : ""},
                            {"razeze_img", site->HasOwner() ? Value("") : Value()},
                            {IS_LEVEL_UNLOCKED_KEY, true},
                            {"bt_do", buttonArguments}};
    switch (type) {
    case SiteType::WORLD_PVE: PopulateRival(row, *site); break;
    case SiteType::RESOURCE_NODE: PopulateJob(row, *site); break;
    case SiteType::LOBBY: PopulateLobby(row, *site); break;
    default: PopulatePlaceholder(row, *site); break;
    }
    return row;
}

} // namespace Pellory
