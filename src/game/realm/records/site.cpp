/*
 * Joins a site's own fields with the definition tables of `TechTreeStore`. The definition getters
 * all go through `DefinitionOf`, which yields a row only for the matching site type, so the name
 * and level lookups can try one getter after another and take the first result that isn't null.
 * `SiteExtension` builds on this for links, hero health and visibility, and asks the stores for
 * the current user and crew.
 */
#include "game/realm/records/site.h"

#include "foundation/logging/logging.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/group_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Returns the row of `table` that defines the site. Its key is the site's `level`. Returns null if the site has
/// another type, or if there is no such row.
template <class T>
Ref<T> DefinitionOf(const Site& site, SiteType type, const TechTreeDictionary<int, Ref<T>>& table) {
    // The type decides which table `level` refers to. Without this test, an id could hit an
    // unrelated row of another table. Testing `level` keeps a null from being dereferenced.
    return site.GetSiteType() == type && site.level ? table[*site.level] : nullptr;
}

} // namespace

std::optional<AvatarInfo> Site::OwnerAvatarInfo() const {
    return GetAvatarInfo(RealmComponentUserAvatarTypeId::INITIATOR_ID);
}

Ref<WorldPve> Site::Pve() const {
    return DefinitionOf(*this, SiteType::WORLD_PVE, TechTreeStore::Tables().pves);
}

Ref<ResourceNode> Site::GetResourceNode() const {
    return DefinitionOf(*this, SiteType::RESOURCE_NODE, TechTreeStore::Tables().resourceNodes);
}

Ref<RewardDump> Site::GetRewardDump() const {
    return DefinitionOf(*this, SiteType::REWARD_DUMP, TechTreeStore::Tables().rewardDumps);
}

Ref<Lobby> Site::GetLobby() const {
    return DefinitionOf(*this, SiteType::LOBBY, TechTreeStore::Tables().lobbies);
}

std::string Site::DisplayName() const {
    if (GetSiteType() == SiteType::USER_CITY)
        return RealmObject::DisplayName();
    if (const Ref<WorldPve> pve = Pve())
        return pve->name;
    // Funds, lobbies and wonders, as well as rivals and jobs without a row in the tables, fall
    // back to the site's own `name`.
    const Ref<ResourceNode> node = GetResourceNode();
    return node ? node->name : name;
}

// A home without a level counts as level 1. Lobbies, wonders and sites whose definition isn't
// found get 0.
int Site::SiteTypeLevel() const {
    if (GetSiteType() == SiteType::USER_CITY)
        return level.value_or(1);
    if (const Ref<WorldPve> pve = Pve())
        return pve->level;
    if (const Ref<ResourceNode> node = GetResourceNode())
        return node->level;
    const Ref<RewardDump> dump = GetRewardDump();
    return dump ? dump->level : 0;
}

bool Site::IsTitanSite() const {
    const Ref<WorldPve> pve = Pve();
    return pve && WorldPveExtension::IsTitan(*pve);
}

void Site::Describe(Fields<Site>& fields) {
    fields.Inherit<RealmObject>()
        .Add("x", &Site::x)
        .Add("y", &Site::y)
        .Add("z", &Site::z)
        .Add("visibility_type", &Site::visibilityType)
        .Add("visibility_id", &Site::visibilityId);
}

// For a home, both ids in the link are `objectId`. For other sites, the target id is the
// definition's id, or 0 if `level` is null.
DictionaryRef SiteExtension::GetNavigationLinkParams(const Site& site) {
    return {{NAVIGATION_LINK_SITE_TYPE_KEY, SiteTypeExtensions::ToStringCached(site.GetSiteType())},
            {NAVIGATION_LINK_TARGET_ID_KEY, std::to_string(site.TargetId())},
            {NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY, std::to_string(site.objectId)}};
}

Dictionary<int, WorldPveHeroData> SiteExtension::GetPveHeroData(const Site& site) {
    const Ref<WorldPve> pve = site.Pve();
    Dictionary<int, WorldPveHeroData> heroes;
    for (const Ref<RealmComponent>& component : site.components) {
        // Only components that report a health are treated as heroes, and their `componentId` is
        // the hero type. If the site has no rival definition, the lookup below gives null for each
        // of them, so each is logged and the result stays empty.
        const std::optional<float> health = component->HeroHealth();
        if (!health)
            continue;
        const int heroType = component->componentId;
        if (const Ref<WorldPveHero> hero = pve ? pve->pveHeroes.Get(heroType) : nullptr) {
            heroes.Set(heroType, {*health, hero});
        } else {
            Logging::LogError(
                Format("PVE {0} Instance {1} does not have PVE hero {2}", site.TargetId(), site.objectId, heroType));
        }
    }
    return heroes;
}

bool SiteExtension::IsInstanced(const Site& site) {
    return RealmService::IsZInstancedSite(site.z);
}

// A type other than 1 or 2 is treated like null, so such a site is visible to everybody.
bool SiteExtension::ShouldSiteBeVisibleToPlayer(const Site& site) {
    if (site.visibilityType == VISIBILITY_TYPE_USER)
        return site.visibilityId == UserStore::Instance().UserId();
    if (site.visibilityType == VISIBILITY_TYPE_GROUP)
        return site.visibilityId == GroupStore::Instance().activeGroupId.Val();
    return true;
}

} // namespace Pellory
