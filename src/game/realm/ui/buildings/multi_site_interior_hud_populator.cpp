/*
 * Fills the controls over a building's interior with its name, the visitors inside and the
 * player's own marches on their way there. `RefreshVisitors` does the main work: it runs at the
 * start, after changes of marches or activities, and when a timer reports the next arrival or
 * departure. Each row carries its march, which comes back to `OnMarchPreview` when the row is
 * tapped. `ExitToRealm` starts the way back to the city and uses `isLeaving` to let only one
 * transition run at a time.
 */
#include "game/realm/ui/buildings/multi_site_interior_hud_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/buildings/visitor_list_populator.h"
#include "game/realm/ui/march/visitor_list_utility.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// The first place takes a hero's name and the second the number of further marches, so it is used
// only for two or more.
const LocalizedString MULTIPLE_RAZEZE_FORMAT = "{0} and {1} other(s)";

} // namespace

void MultiSiteInteriorHudPopulator::RuntimeInitialize() {
    using Self = MultiSiteInteriorHudPopulator;
    AddCallback("on_exit", &Self::ExitToRealm);
    AddCallback("on_see_visitors", &Self::OnSeeVisitors);
    AddCallback("on_player_preview", &Self::OnMarchPreview);
}

void MultiSiteInteriorHudPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, multiSite);
    xy = multiSite->xyCoordinate;
}

void MultiSiteInteriorHudPopulator::StartRuntimePopulating() {
    // A successful exit leaves this flag set. Without the reset, the exit button would do nothing
    // if the controls were populated again.
    isLeaving = false;
    // Shows a substitute such as "Multisite (12, 34)" until the name is known. It has to be
    // written before the request, or it could overwrite a name that arrives at once.
    widgetData["building_name_text"] = Format("{0} ({1}, {2})", LocalizedString("Multisite"), xy.x, xy.y);
    const auto onName = [this](const std::string& name) {
        // An empty name leaves the substitute in place.
        if (name.empty() || IsDestroyed())
            return;
        widgetData["building_name_text"] = name;
        SetDirty();
    };
    MultiSiteExtension::GetBuildingName(*multiSite, {this, onName});
    RealmStore& store = RealmStore::Instance();
    CallNowAndOnChange(&MultiSiteInteriorHudPopulator::RefreshVisitors,
                       KeyIn(store.marchesInvolvingRealmCoordinate, xy), store.activities);
}

void MultiSiteInteriorHudPopulator::StopRuntimePopulating() {
    scheduledRefresh.Cancel();
}

void MultiSiteInteriorHudPopulator::RefreshVisitors() {
    PopulateIncomingMarches();
    // Only marches that are in the building now become rows. Those still on their way are covered
    // by `PopulateIncomingMarches`.
    std::vector<Ref<March>> visitors = MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(xy).Values();
    VisitorListUtility::SortVisitors(visitors);
    const ListRef rows;
    for (const Ref<March>& visitor : visitors) {
        const DictionaryRef row{{"razeze_thumbnail_img", visitor->PrimaryHeroTierAvatarAsset()},
                                {"is_lobby", MarchExtension::IsAtLobby(*visitor)},
                                {"on_player_preview_params", ListRef{visitor}}};
        VisitorListUtility::PopulateMarchStateData(*visitor, row);
        rows.Add(row);
    }
    widgetData["visitor_list"] = rows;
    widgetData["visitor_count"] = rows.Count();
    // An arrival or departure may happen without a change in the store, so each refresh sets the
    // timer for the next one.
    scheduledRefresh.Schedule(MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(xy),
                              {this, &MultiSiteInteriorHudPopulator::RefreshVisitors});
    SetDirty();
}

void MultiSiteInteriorHudPopulator::PopulateIncomingMarches() {
    int count = 0;
    std::string firstName;
    for (const Ref<March>& march : ObjectsUnder(RealmStore::Instance().marchesInvolvingRealmCoordinate, xy)) {
        // Leaves out marches of other players, marches that merely involve this coordinate but
        // lead elsewhere, and marches that have already arrived.
        if (!march->OwnedByMe() || MarchExtension::GetDestinationCoordinate(*march) != xy || march->AtDestinationXY())
            continue;
        ++count;
        const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
        // A march without a known hero still counts, but the name comes from the first march that
        // can provide one.
        if (firstName.empty() && hero)
            firstName = HeroExtension::GetName(*hero);
    }
    widgetData["is_incoming_march"] = count > 0;
    // For three marches, `count - 1` is 2, and the text reads like "Ada and 2 other(s)". A single
    // march gives the name alone, and no march gives an empty text.
    widgetData["razeze_name_text"] = count > 1 ? Format(MULTIPLE_RAZEZE_FORMAT, firstName, count - 1) : firstName;
}

void MultiSiteInteriorHudPopulator::ExitToRealm() {
    // Ignores a second tap, because the city is already being opened.
    if (isLeaving)
        return;
    isLeaving = true;
    // If the transition fails and the player is still in the building, they can try again.
    using Scenes = SceneTransitionController;
    const Scenes::ErrorCallback onError{this, [this](const Ref<SceneLoadingHandle>& request) {
                                            isLeaving = false;
                                            // The failure is also passed on to the controller,
                                            // because this callback does no more than unlock the
                                            // button.
                                            Scenes::Instance().OnTransitionFailed(request);
                                        }};
    Scenes::Instance().TransitionToScene(Scenes::RealmSceneItemName, /*onStart=*/{}, /*onVisible=*/{},
                                         /*onComplete=*/{}, onError);
}

void MultiSiteInteriorHudPopulator::OnSeeVisitors() {
    ViewManager::Instance().PresentView(allVisitorsViewPair,
                                        VisitorListPopulator::BuildArgs(multiSite, /*onlyShowLobbyMarches=*/false));
}

void MultiSiteInteriorHudPopulator::OnMarchPreview(const ListRef& args) {
    ViewManager::Instance().PresentView(marchPreviewPair, {args.Get(0).AsOrDefault<Ref<March>>()});
}

void MultiSiteInteriorHudPopulator::Describe(Fields<MultiSiteInteriorHudPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("allVisitors", &MultiSiteInteriorHudPopulator::allVisitorsViewPair)
        .Add("marchPreview", &MultiSiteInteriorHudPopulator::marchPreviewPair);
}

const Registration multiSiteInteriorHudPopulator([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorHudPopulator>();
});

} // namespace Pellory
