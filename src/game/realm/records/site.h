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

/// Something that stands on a tile of the city. The `level` of a site is the id of its definition, unless the site is a
/// player's home.
struct Site : RealmObject {
    int x = 0;
    int y = 0;
    /// The floor within a building.
    int z = 0;
    /// Who can see the site: one user (1), one crew (2), or everybody (null). `visibilityId` is the id of this user or
    /// crew.
    std::optional<int> visibilityType;
    std::optional<int> visibilityId;

    SiteType GetSiteType() const { return static_cast<SiteType>(objectType); }
    bool IsWonderSite() const { return SiteTypeExtensions::IsWonderSite(GetSiteType()); }

    RealmCoordinate Coordinate() const { return {x, y}; }
    std::string CoordinateString() const { return Coordinate().ToString(); }
    Vector2 GetQuadTreePosition() const { return Coordinate().GetQuadTreePosition(); }

    /// For a player's home, returns the id of the player. For any other site, returns the id of its definition in the
    /// tables.
    int64_t TargetId() const { return GetSiteType() == SiteType::USER_CITY ? objectId : level.value_or(0); }
    std::optional<AvatarInfo> OwnerAvatarInfo() const;
    std::string SpawnerUsername() const { return DescriptionText(1); }
    /// Returns how much heroes can still earn at a job, or how much a fund still accepts. While a hero works at a job,
    /// this stays the same, and `GetCurrentNodeAmount` returns what is left.
    uint64_t RemainingAmount() const { return Size(); }
    /// Returns the same value for every site. To find out for which quest or event a site exists, use `GetScope`.
    Scope SiteScope() const { return Scope::GENERAL; }

    /// This and the next three functions return the definition of the site. They return null if the site has another
    /// type, or if the tables lack the definition.
    Ref<WorldPve> Pve() const;
    Ref<ResourceNode> GetResourceNode() const;
    Ref<RewardDump> GetRewardDump() const;
    Ref<Lobby> GetLobby() const;

    std::string DisplayName() const override;
    /// Returns the level that is shown to the player. For most sites, `level` is an id instead.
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

    static DictionaryRef GetNavigationLinkParams(const Site& site);
    /// Returns the characters at a rival's site with their health. The keys are hero types. Characters that the rival's
    /// definition lacks are skipped, with an error in the log.
    static Dictionary<int, WorldPveHeroData> GetPveHeroData(const Site& site);
    static bool IsInstanced(const Site& site);
    static bool ShouldSiteBeVisibleToPlayer(const Site& site);
};

} // namespace Pellory
