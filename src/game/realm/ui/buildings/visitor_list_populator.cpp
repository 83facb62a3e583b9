/*
 * Lists the marches that are in a building now, or only those at its lobby, together with a title
 * and their number. `RuntimeSetup` reduces the arguments to a coordinate and a filter, and
 * `Refresh` rebuilds the whole list from these. It runs at the start, when the observed marches or
 * activities change, and when the next march is due to arrive or leave. Each run also schedules
 * the next one.
 */
#include "game/realm/ui/buildings/visitor_list_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/visitor_list_utility.h"
#include "runtime/fields.h"

namespace Pellory {

ListRef VisitorListPopulator::BuildArgs(const Ref<MultiSite>& building, bool onlyShowLobbyMarches) {
    return {building, onlyShowLobbyMarches};
}

ListRef VisitorListPopulator::BuildArgs(RealmCoordinate building, bool onlyShowLobbyMarches) {
    return {building, onlyShowLobbyMarches};
}

void VisitorListPopulator::RuntimeInitialize() {
    AddCallback("on_recall", &VisitorListPopulator::RecallMarch);
}

void VisitorListPopulator::RuntimeSetup(const ListRef& args) {
    // The first argument is either the building or its tile.
    const auto building = args.Get(0).TryAs<Ref<MultiSite>>();
    // The first check is for the type of the argument, the second for a null building.
    if (building && *building) {
        xy = (*building)->xyCoordinate;
        // Skips the building, which has been read already, so that the flag is still taken from
        // the second position.
        ReadArguments(args, std::ignore, onlyShowLobbyMarches);
    } else {
        ReadArguments(args, xy, onlyShowLobbyMarches);
    }
}

void VisitorListPopulator::StartRuntimePopulating() {
    widgetData["title_text"] = onlyShowLobbyMarches ? lobbyVisitorTitle : allVisitorTitle;
    RealmStore& store = RealmStore::Instance();
    // Also fills the list for the first time, so no separate call is needed.
    CallNowAndOnChange(&VisitorListPopulator::Refresh, KeyIn(store.marchesInvolvingRealmCoordinate, xy),
                       store.activities);
}

void VisitorListPopulator::StopRuntimePopulating() {
    // Otherwise the timer could still call `Refresh` after populating has stopped.
    scheduledRefresh.Cancel();
}

void VisitorListPopulator::Refresh() {
    std::vector<Ref<March>> visitors = MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(xy).Values();
    // Without the filter, the marches on all floors stay in the list.
    if (onlyShowLobbyMarches)
        std::erase_if(visitors, [](const Ref<March>& march) { return !MarchExtension::IsAtLobby(*march); });
    VisitorListUtility::SortVisitors(visitors);

    // Maps the id of a visitor's march to the player's marches that target it, so that each row
    // can show who is attacking that visitor.
    const auto attackersByVisitor = VisitorListUtility::GetUserMarchesTargetingLobbyMarches(xy.x, xy.y);
    const ListRef rows;
    for (const Ref<March>& visitor : visitors) {
        const DictionaryRef row = VisitorListUtility::GetVisitorWidgetFromMarch(visitor, visitorPreviewView);
        VisitorListUtility::PopulateMultisiteRowDataWithMarchData(row, attackersByVisitor.Get(visitor->objectId));
        rows.Add(row);
    }
    widgetData["visitor_list"] = rows;
    // Counted after the filter, so the number matches the rows shown.
    widgetData["total_visitor_count"] = rows.Count();
    // Marches come and go as time passes, which needn't change anything in the store. The time is
    // for the whole building, so with the lobby filter a refresh can leave the list as it was.
    scheduledRefresh.Schedule(MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(xy),
                              {this, &VisitorListPopulator::Refresh});
    SetDirty();
}

void VisitorListPopulator::RecallMarch(const Ref<March>& march) {
    // No success handler is passed. The list changes through the observed marches and activities
    // instead.
    WorldAPI::RecallUserMarch(march->GetMarchType(), march->objectId, /*success=*/{}, GetPlayerFacingFailureCallback(),
                              /*retry=*/true);
}

void VisitorListPopulator::Describe(Fields<VisitorListPopulator>& fields) {
    using Self = VisitorListPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("approach", &Self::visitorPreviewView)
        .Add("lobbyVisitorTitle", &Self::lobbyVisitorTitle)
        .Add("allVisitorTitle", &Self::allVisitorTitle);
}

const Registration visitorListPopulator([](TypeRegistry& types) { types.Add<VisitorListPopulator>(); });

} // namespace Pellory
