/*
 * Answers questions about a building as a whole: its lobby, its name, the parameters by which
 * guidance finds it, and the marches in it. Questions about the sites read the given `MultiSite`,
 * while the name comes from the current scene. The march queries take just a tile: they look it up
 * in the store's index of marches and then narrow the result by place or time. Nothing is cached
 * here, so a result can be outdated as soon as a march moves.
 */
#include "game/realm/model/multi_site.h"

#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_store.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

std::vector<Ref<March>> MarchesInvolving(RealmCoordinate tile) {
    return ObjectsUnder(RealmStore::Instance().marchesInvolvingRealmCoordinate, tile);
}

ListRef ToTexts(const HashSet<int64_t>& ids) {
    ListRef texts;
    for (const int64_t id : ids)
        texts.Add(std::to_string(id));
    return texts;
}

} // namespace

Ref<Site> MultiSiteExtension::GetLobby(const MultiSite& multiSite) {
    for (const auto& [z, site] : multiSite.sitesByZCoordinate) {
        if (site->GetSiteType() == SiteType::LOBBY)
            return site;
    }
    return nullptr;
}

// Both sets drop duplicates. Three sites with the target ids 7, 7 and 9 give two target ids, but
// three object ids.
DictionaryRef MultiSiteExtension::GetNavigationLinkParams(const MultiSite& multiSite) {
    if (multiSite.sitesByZCoordinate.IsEmpty())
        return {};
    // Guidance can look for any site of a kind by the "target id", or for one site by its own id.
    HashSet<int64_t> targetIds;
    HashSet<int64_t> siteIds;
    for (const auto& [z, site] : multiSite.sitesByZCoordinate) {
        targetIds.Add(site->TargetId());
        siteIds.Add(site->objectId);
    }
    return {{SiteExtension::NAVIGATION_LINK_TARGET_ID_KEY, ToTexts(targetIds)},
            {SiteExtension::NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY, ToTexts(siteIds)}};
}

void MultiSiteExtension::GetBuildingName(const MultiSite& multiSite, Completion<void(std::string)> callback) {
    if (!callback)
        return;
    // Without a scene, the callback runs before this function returns. Callers must be ready for
    // that.
    if (IRealmScene::current)
        IRealmScene::current->FetchBuildingName(multiSite.xyCoordinate, std::move(callback));
    else
        callback("");
}

Dictionary<RealmKey, Ref<March>> MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(RealmCoordinate tile) {
    Dictionary<RealmKey, Ref<March>> inside;
    // The index also holds marches that are still on their way, so each one is checked.
    for (const Ref<March>& march : MarchesInvolving(tile)) {
        if (MarchExtension::IsCurrentlyInsideMultiSite(*march, tile))
            inside.Add(march->Key(), march);
    }
    return inside;
}

std::vector<Ref<March>> MultiSiteMarchUtils::GetPrioritizedMarchesInMultiSite(RealmCoordinate tile) {
    std::vector<Ref<March>> inside = GetMarchesCurrentlyInMultiSite(tile).Values();
    // `false` sorts before `true`, hence the negation to put the player's own marches first.
    SortBy(inside, [](const Ref<March>& march) { return std::pair(!march->OwnedByMe(), march->arrivalTime); });
    return inside;
}

std::optional<DateTime> MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(RealmCoordinate tile) {
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    std::optional<DateTime> next;
    for (const Ref<March>& march : MarchesInvolving(tile)) {
        const bool leavesTile = MarchExtension::GetSourceCoordinate(*march) == tile;
        const bool entersTile = MarchExtension::GetDestinationCoordinate(*march) == tile;
        // A march that only changes the floor neither leaves nor enters the building.
        if (leavesTile && entersTile)
            continue;
        const DateTime moment = leavesTile ? march->SourceDateTime() : march->DestinationDateTime();
        // The strict comparison with `now` skips moments that have just been reached. At time 100,
        // the moments 90, 100, 130 and 120 give 120.
        if (now < moment && (!next || moment < *next))
            next = moment;
    }
    return next;
}

} // namespace Pellory
