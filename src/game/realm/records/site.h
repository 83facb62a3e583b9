#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_object.h"
#include "game/realm/records/site_type.h"
#include "runtime/value.h"

namespace Pellory {

struct Lobby;
struct ResourceNode;
struct RewardDump;
struct WorldPve;
struct WorldPveHeroData;

enum class SiteState { SHIELD = 1, TELEPORT, DAMAGED, INACTIVE, DESPAWNING, INVISIBLE };

/// Something that stands on a tile. Unless it is a city, its `level` is the id of its definition.
struct Site : RealmObject {
    int x = 0;
    int y = 0;
    /// The floor within a building.
    int z = 0;
    /// Limits the site to the user (1) or the group (2) named by `visibilityId`.
    std::optional<int> visibilityType;
    std::optional<int> visibilityId;

    SiteType GetSiteType() const { return static_cast<SiteType>(objectType); }
    bool IsWonderSite() const { return SiteTypeExtensions::IsWonderSite(GetSiteType()); }

    RealmCoordinate Coordinate() const { return {x, y}; }
    std::string CoordinateString() const { return Coordinate().ToString(); }
    Vector2 GetQuadTreePosition() const { return Coordinate().GetQuadTreePosition(); }

    /// A city's user, or the id of any other site's definition.
    int64_t TargetId() const { return GetSiteType() == SiteType::USER_CITY ? objectId : level.value_or(0); }
    std::optional<AvatarInfo> OwnerAvatarInfo() const;
    std::string SpawnerUsername() const { return TextSlot(1); }
    /// The same for every site; an instanced one is told apart by `GetScope`.
    Scope SiteScope() const { return Scope::GENERAL; }

    /// Its definition; null for a site of another type, and for one that the tables lack.
    Ref<WorldPve> Pve() const;
    Ref<ResourceNode> GetResourceNode() const;
    Ref<RewardDump> GetRewardDump() const;
    Ref<Lobby> GetLobby() const;

    std::string DisplayName() const override;
    /// The level to show, as opposed to `level`.
    int SiteTypeLevel() const;
    bool IsTitanSite() const;
    bool IsShielded() const { return ActiveState() == static_cast<int>(SiteState::SHIELD); }
    bool IsInvisible() const { return ActiveState() == static_cast<int>(SiteState::INVISIBLE); }

    static void Describe(Fields<Site>& fields);
};

class SiteExtension {
public:
    static constexpr const char* NAVIGATION_LINK_SITE_TYPE_KEY = "site_type";
    static constexpr const char* NAVIGATION_LINK_TARGET_ID_KEY = "target_id";
    static constexpr const char* NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY = "target_instance_id";
    static constexpr int VISIBILITY_TYPE_USER = 1;
    static constexpr int VISIBILITY_TYPE_GROUP = 2;

    static ValueDictionary GetNavigationLinkParams(const Site& site);
    /// By hero type. A hero that the site's definition lacks is logged and left out.
    static Dictionary<int, WorldPveHeroData> GetPveHeroData(const Site& site);
    static bool IsInstanced(const Site& site);
    static bool ShouldSiteBeVisibleToPlayer(const Site& site);
};

} // namespace Pellory
