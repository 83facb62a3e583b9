/*
 * Fills a list view with two sections: the stationed visitors in a building's lobby and the sites
 * on its floors. Changes in the store drive it. A new state of the building rebuilds both
 * sections, a change of the visitors or of the sites rebuilds one, and a change of the player's
 * marches only rewrites hero data in existing cells. The `Populate` methods build the cells and
 * index them by march id or floor, and `UpdateHeroActivity` reaches the same cells through these
 * indexes. After a section is rebuilt, `UpdateList` has to run, because it joins both sections
 * into the list that the widget shows.
 */
#include "game/realm/ui/buildings/multi_site_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/buildings/site_rows.h"
#include "game/realm/ui/buildings/visitor_list_populator.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/realm/ui/march/visitor_list_utility.h"
#include "game/realm/ui/site_config.h"
#include "game/research/model/requirement_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Marches = VisitorListUtility::Marches;

DictionaryRef Heading(const LocalizedString& title) {
    return {{"cell_identifier", "head"}, {"section_title", title}};
}

/// Maps each floor to the player's marches that go there or have arrived. Marches that attack a hero in the lobby are
/// left out.
Dictionary<int, Marches> UserMarchesByFloor(RealmCoordinate building) {
    Dictionary<int, Marches> marchesByFloor;
    for (const Ref<March>& march : RealmService::GetMyMarches()) {
        // Such a march belongs to the row of the visitor whom it attacks. `UpdateHeroActivity`
        // puts it there, so counting it here as well would also show the hero on the lobby's row.
        const bool attacksVisitor = march->TargetMarchId() && march->TargetType() == SiteType::LOBBY;
        if (!attacksVisitor && MarchExtension::GetDestinationCoordinate(*march) == building)
            marchesByFloor[march->destinationZ].push_back(march);
    }
    // A floor to which no march goes has no entry. Two marches to floor 2 and one to floor 5 give
    // entries for 2 and 5 only.
    return marchesByFloor;
}

} // namespace

ListRef MultiSitePopulator::BuildArgs(const Ref<MultiSite>& building, const Callback<>& onDismissed) {
    // The order has to match the one in which `RuntimeSetup` reads the arguments.
    return {building, onDismissed};
}

void MultiSitePopulator::RuntimeInitialize() {
    using Self = MultiSitePopulator;
    AddCallback("on_recall", [](const Ref<March>& march) {
        WorldAPI::RecallUserMarch(march->GetMarchType(), march->objectId, /*success=*/{},
                                  GetPlayerFacingFailureCallback(),
                                  /*retry=*/true);
    });
    // Does nothing, because the button itself opens the view about the visitor, through `present_view`.
    AddCallback("on_approach", [] {});
    AddCallback("on_see_all_visitors", &Self::OnSeeAllVisitors);
    AddCallback("on_go_see", &Self::OnGoSee);
}

void MultiSitePopulator::AddCallbacks() {
    AddCallback("open_site", &MultiSitePopulator::OpenSite);
}

void MultiSitePopulator::RuntimeSetup(const ListRef& args) {
    // The building must not be null here, because its coordinate is read at once. After that, `xy`
    // identifies the building, and `multiSite` is looked up again by it and can become null.
    ReadArguments(args, multiSite, Optional(onDismissed));
    xy = multiSite->xyCoordinate;
}

void MultiSitePopulator::StartRuntimePopulating() {
    // The name arrives through a callback, perhaps after the list is already shown, so the
    // callback marks the widget as dirty itself.
    SiteWidgetData::FetchBuildingName(xy, {this, [this](std::string name) {
                                               widgetData["building_name"] = name;
                                               SetDirty();
                                           }});
    RealmStore& store = RealmStore::Instance();
    // Observes the entry in the map and not the building object, so that a building that is
    // replaced or removed is noticed too.
    observations.Observe(KeyIn(store.sitesByCoordinateMap, xy), {this, &MultiSitePopulator::OnMultiSiteUpdate});
    observations.Observe(store.userMarches, {this, &MultiSitePopulator::OnUserMarchUpdate});
    // Updates the list when the player's research or other requirements change, because these can unlock sites.
    observations.Observe(RequirementStore::Instance().userRequirements, {this, &MultiSitePopulator::OnSitesUpdate});
    // Fills the list for the first time and starts the observations that depend on the current
    // building.
    OnMultiSiteUpdate();
}

void MultiSitePopulator::StopRuntimePopulating() {
    buildingObservations.Clear();
    scheduledRefresh.Cancel();
}

void MultiSitePopulator::OnMultiSiteUpdate() {
    RealmStore& store = RealmStore::Instance();
    // These observations belong to the previous building object. If they stayed, its floors would
    // go on causing updates, and each call would add another set.
    buildingObservations.Clear();
    multiSite = store.sitesByCoordinateMap.Get(xy);
    if (multiSite)
        buildingObservations.Observe(multiSite->sitesByZCoordinate, {this, &MultiSitePopulator::OnSitesUpdate});
    if (const Ref<Site> lobby = multiSite ? MultiSiteExtension::GetLobby(*multiSite) : nullptr)
        buildingObservations.Observe(KeyIn(store.marchesByDestination, lobby->Key()),
                                     {this, &MultiSitePopulator::OnVisitorsUpdate});
    // Comes before `OnSitesUpdate`, whose call of `UpdateList` then publishes both new sections at
    // once.
    PopulateVisitors();
    OnSitesUpdate();
}

void MultiSitePopulator::OnSitesUpdate() {
    PopulateSites();
    UpdateList();
}

void MultiSitePopulator::OnVisitorsUpdate() {
    PopulateVisitors();
    UpdateList();
}

void MultiSitePopulator::OnUserMarchUpdate() {
    // The rows in the widget's list are the same objects as those in the indexes, so changing them
    // in place is enough and the list needn't be rebuilt.
    UpdateHeroActivity();
    SetDirty();
}

void MultiSitePopulator::PopulateVisitors() {
    visitorList = ListRef();
    visitorsByMarchId.Clear();
    const Ref<Site> lobby = multiSite ? MultiSiteExtension::GetLobby(*multiSite) : nullptr;
    Marches visitors = lobby ? RealmService::GetMarchesToSite(lobby->Key()) : Marches();
    // Drops marches that aren't stationed at the lobby, such as those still on their way. This
    // happens before the counts below, so the total covers only real visitors.
    std::erase_if(visitors, [](const Ref<March>& march) { return !march->IsStationing(); });
    // The section then stays empty, without even a heading, and the index holds no rows of earlier
    // visitors.
    if (visitors.empty())
        return;
    VisitorListUtility::SortVisitors(visitors);
    visitorList.Add(Heading(visitorSectionTitle));
    // Stopping at the first surplus visitor is right only because of the sort order. With a limit
    // of 3, one own march and five others give the own one and two others. Four own marches and
    // two others give just the four own ones.
    for (const Ref<March>& visitor : visitors) {
        // Shows all of the player's own marches, which come first. Other players' marches only fill the list up to
        // `visitorCountToDisplay`.
        if (!visitor->OwnedByMe() && visitorsByMarchId.Count() >= visitorCountToDisplay)
            break;
        const DictionaryRef row = VisitorListUtility::GetVisitorWidgetFromMarch(visitor, visitorPreviewView);
        visitorsByMarchId.Set(visitor->objectId, row);
        visitorList.Add(row);
    }
    // The extra row appears only if the loop left somebody out. Its total includes the visitors
    // who are shown.
    const ListRef noArguments;
    if (visitorsByMarchId.Count() < std::ssize(visitors))
        visitorList.Add(DictionaryRef{{"cell_identifier", "see_visitors"},
                                      {"total_visitor_count", visitors.size()},
                                      {"see_all_visitors_params", noArguments}});
}

void MultiSitePopulator::PopulateSites() {
    siteList = ListRef{Heading(sitesSectionTitle)};
    siteRowsByFloor.Clear();
    // Holds the earliest expiry among the invisible sites: with 500 and then 300, it becomes 500
    // and then 300. The refresh at that time runs this method again, which finds the following
    // expiry, so a single timer is enough.
    std::optional<int64_t> nextAppearance;
    std::vector<int> floors = multiSite ? multiSite->sitesByZCoordinate.Keys() : std::vector<int>();
    // The keys of the dictionary come in no promised order, and the rows should go up floor by
    // floor.
    std::ranges::sort(floors);
    for (const int z : floors) {
        const Ref<Site> site = multiSite->sitesByZCoordinate.At(z);
        if (site->IsInvisible()) {
            // The site appears when its invisible state expires.
            if (site->stateExpiryTime)
                nextAppearance = std::min(nextAppearance.value_or(*site->stateExpiryTime), *site->stateExpiryTime);
            // The site gets no row and no entry in the index, so the player's marches to it don't
            // show up either.
            continue;
        }
        const DictionaryRef row = SiteRows::Create(site, *siteConfig);
        siteRowsByFloor.Set(z, row);
        siteList.Add(row);
    }
    // Updates the list when the next invisible site appears.
    scheduledRefresh.Schedule(nextAppearance ? std::optional(DateTime::FromUnixSeconds(*nextAppearance)) : std::nullopt,
                              {this, &MultiSitePopulator::OnSitesUpdate});
}

void MultiSitePopulator::UpdateHeroActivity() {
    const auto marchesByFloor = UserMarchesByFloor(xy);
    // Goes through all rows, also those without a march, because a row may still show a march that
    // has left since the last call.
    for (const auto& [z, row] : siteRowsByFloor)
        VisitorListUtility::PopulateMultisiteRowDataWithMarchData(row, marchesByFloor.Get(z));
    const auto attackersByVisitor = VisitorListUtility::GetUserMarchesTargetingLobbyMarches(xy.x, xy.y);
    for (const auto& [marchId, row] : visitorsByMarchId)
        VisitorListUtility::PopulateMultisiteRowDataWithMarchData(row, attackersByVisitor.Get(marchId));
}

void MultiSitePopulator::UpdateList() {
    // Runs first, so that newly built rows already have their hero data when the list is
    // published.
    UpdateHeroActivity();
    const ListRef rows;
    for (const ListRef& section : {visitorList, siteList}) {
        for (const Value& row : section)
            rows.Add(row);
    }
    widgetData["multisite_list"] = rows;
    SetDirty();
}

void MultiSitePopulator::OpenSite(const ListRef& args) {
    // The arguments are the pair that `SiteRows::Create` stores under "bt_do": the view and the
    // site. A null view means that the site can't be opened, and the button then does nothing.
    if (!args.Get(0).IsNull())
        ViewManager::Instance().PresentView(args.Get(0).As<ViewLayerPair>(), {args.Get(1), /*onDismissed=*/nullptr});
}

void MultiSitePopulator::OnSeeAllVisitors() {
    // The building can disappear while the row with this button is still on the screen.
    if (multiSite)
        ViewManager::Instance().PresentView(allVisitorsViewPair,
                                            VisitorListPopulator::BuildArgs(multiSite, /*onlyShowLobbyMarches=*/true));
}

void MultiSitePopulator::OnGoSee(const Ref<March>& march) {
    DismissView();
    // Clears the callback, so that it doesn't run again once the view has closed.
    std::exchange(onDismissed, {}).InvokeIfSet();
    RealmService::FocusOnRealmObject(march);
}

void MultiSitePopulator::Describe(Fields<MultiSitePopulator>& fields) {
    using Self = MultiSitePopulator;
    // The names in quotes are separate from the members: "allVisitors" and "approach" fill members
    // that are called something else. Renaming a member doesn't require a change of its name here.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("siteConfig", &Self::siteConfig)
        .Add("visitorCountToDisplay", &Self::visitorCountToDisplay)
        .Add("visitorSectionTitle", &Self::visitorSectionTitle)
        .Add("sitesSectionTitle", &Self::sitesSectionTitle)
        .Add("allVisitors", &Self::allVisitorsViewPair)
        .Add("approach", &Self::visitorPreviewView);
}

const Registration multiSitePopulator([](TypeRegistry& types) { types.Add<MultiSitePopulator>(); });

} // namespace Pellory
