/*
 * Answers where a hero stands in the realm, whether it can be sent or redirected, and how long it
 * would travel. The hero's location fields lead through GetMarch to a march in RealmStore, and the
 * other methods judge that march by its stationing type, intent and coordinate. Being at home is
 * tested before the march is looked up, because a hero at home is handled without one.
 */
#include "foundation/logging/logging.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"

namespace Pellory {

Ref<March> UserHeroExtension::GetMarch(const UserHero& hero) {
    if (!hero.locationType || !hero.locationId)
        return nullptr;
    return RealmStore::Instance().userMarches.Get(RealmKey(*hero.locationType, *hero.locationId));
}

bool UserHeroExtension::IsIdling(const UserHero& hero, std::optional<RealmCoordinate> target) {
    const Ref<March> march = GetMarch(hero);
    // Comparing an empty stationingObjectType with a number gives false, so a march that isn't
    // stationed doesn't count as waiting in a lobby.
    const bool isInLobby = march && march->InSite() && march->stationingObjectType == static_cast<int>(SiteType::LOBBY);
    if (!isInLobby || !march->IsReusable())
        return false;
    // Without a target, a reusable march in any lobby is enough.
    return !target || MarchExtension::GetCurrentCoordinate(*march) == *target;
}

UserHeroExtension::MarchSelectionPriority UserHeroExtension::MarchPriority(const UserHero& hero,
                                                                           RealmCoordinate target) {
    using enum MarchSelectionPriority;
    // These checks come first, so a hero that is healing or has no health can't be sent even when
    // it is at home.
    if (!hero.postId || IsHealing(hero) || hero.health < 1)
        return CANNOT_SEND;
    if (IsHome(hero))
        return AT_HOME;
    if (IsIdling(hero, target))
        return IDLING_AT_TARGET_SITE;
    // The target site was ruled out above, so an idling hero is in some other lobby here.
    return IsIdling(hero) ? IDLING : CANNOT_SEND;
}

bool UserHeroExtension::CanSendOrMoveHero(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!HeroService::IsHeroAvailable(hero))
        return false;
    if (IsHome(*hero))
        return true;
    if (!hero->locationType) {
        Logging::LogError("Hero {0} is not at home, but also does not have a location", heroType);
        return false;
    }
    const Ref<March> march = GetMarch(*hero);
    // The type is null while the march isn't stationed. The hero can't be given a new target then.
    if (!march || !march->stationingObjectType)
        return false;
    const std::optional<Intent> intent = march->GetIntent();
    const auto currentSiteType = static_cast<SiteType>(*march->stationingObjectType);
    // A march without an intent can be redirected. Otherwise its intent must be in the set, and in
    // both cases the site must also allow it.
    const bool canInterruptIntent = !intent || RealmUtility::movableFromIntents.Contains(*intent);
    return canInterruptIntent && SiteTypeExtensions::IsMarchMovable(currentSiteType);
}

Vector3 UserHeroExtension::GetStartOfNextMarch(const UserHero& hero) {
    if (IsHome(hero)) {
        const Ref<Site> homeSite = RealmStore::Instance().UserCitySite();
        return Vector3(homeSite->x, homeSite->y, homeSite->z);
    }
    const Ref<March> march = GetMarch(hero);
    // Before the march leaves its source, the hero may still be on an upper floor there.
    if (!MarchExtension::HasLeftSourceCoordinate(*march))
        return Vector3(march->sourceX, march->sourceY, march->sourceZ);
    const RealmCoordinate tile = MarchExtension::GetCurrentCoordinate(*march);
    // Once the march is on its way, only the tile matters and the floor is 0.
    return Vector3(tile.x, tile.y, /*floor=*/0);
}

double UserHeroExtension::GetMarchTimeToSiteInSeconds(const UserHero& hero, Vector3 targetPosition, Intent intent) {
    return RealmUtility::GetMarchTimeToSite(GetStartOfNextMarch(hero), targetPosition, intent, hero.heroType);
}

std::string UserHeroExtension::GetMarchTimeToSite(const UserHero& hero, Vector3 targetPosition, Intent intent) {
    return RealmUtility::FormatMarchTime(GetMarchTimeToSiteInSeconds(hero, targetPosition, intent));
}

} // namespace Pellory
