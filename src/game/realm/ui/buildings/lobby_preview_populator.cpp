/*
 * Fills the preview of a lobby site and opens the march selection or the list of visitors from it.
 * The base class supplies `targetSite`, and `RuntimeSetup` adds the interior type and the zone,
 * which serve only to find the picture. `Refill` writes the widget data and also sets `canMarch`,
 * which `MarchToLobby` checks later when the player taps the button.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/ui/share_coordinate_child_populator.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/home/records/lobby.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/interior.h"
#include "game/realm/ui/buildings/visitor_list_populator.h"
#include "game/realm/ui/buildings/visitor_pins.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows the heroes in a building's lobby and on their way there, and lets the player send one. The view's arguments
/// may include the interior type and the zone of the building.
class LobbyPreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<LobbyPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void Refill() override;

private:
    void MarchToLobby();

    ViewLayerPair visitorListViewLayerPair;
    int maxVisitorsDisplayed = 7;

    // Both values are needed for the picture. `Refill` treats an empty value and 0 alike, as
    // unknown.
    std::optional<int> interiorType;
    std::optional<int> zone;
    // Holds the result of the latest `Refill`. It is false while the player has a march to this
    // lobby, so that a second one is refused.
    bool canMarch = true;
};

} // namespace

void LobbyPreviewPopulator::RuntimeInitialize() {
    AddCallback("on_march_lobby", &LobbyPreviewPopulator::MarchToLobby);
    AddCallback("on_visitor_list", [this] { // The button is for all visitors of the building.
        ViewManager::Instance().PresentView(visitorListViewLayerPair,
                                            VisitorListPopulator::BuildArgs(targetSite->Coordinate(),
                                                                            /*onlyShowLobbyMarches=*/false));
    });
}

void LobbyPreviewPopulator::RuntimeSetup(const ListRef& args) {
    SitePreviewPopulator::RuntimeSetup(args);
    // The two ignored places belong to the site and the dismissal callback, as in the list that
    // `MultiSiteInteriorPopulator::ShowSiteInfo` passes. If the order changes there, it must
    // change here, too.
    ReadArguments(args, std::ignore, std::ignore, interiorType, zone);
}

void LobbyPreviewPopulator::Refill() {
    widgetData["realm_coordinates"] = RealmCoordinateChildPopulator::Populate(targetSite->Coordinate());
    widgetData["share_coordinate"] = ShareCoordinateChildPopulator::Populate(targetSite);
    // The site may have no lobby record. The name is then empty, but the visitors are still shown,
    // because they are found by the site's key.
    const Ref<Lobby> lobby = targetSite->GetLobby();
    widgetData["name"] = lobby ? lobby->name : "";
    // There is no picture if the interior type or the zone is unknown.
    const Ref<InteriorMapping> mapping = interiorType.value_or(0) != 0 && zone.value_or(0) != 0
                                             ? InteriorMappingUtils::GetInteriorMapping(*interiorType, *zone)
                                             : nullptr;
    widgetData["interior_img"] = mapping ? Value(InteriorMappingExtension::GetBackgroundAddress(*mapping)) : Value();

    // These are all marches to this site, not to the whole building. The button for the visitor
    // list covers more, because it goes by the coordinate.
    const std::vector<Ref<March>> visitors = RealmService::GetMarchesToSite(targetSite->Key());
    const bool hasMyMarch = RealmService::GetUserMarchToSite(targetSite->Key()) != nullptr;
    canMarch = !hasMyMarch;
    widgetData["visitor_list"] = VisitorPins::Create(visitors, maxVisitorsDisplayed);
    widgetData["is_occupied_by_me"] = hasMyMarch;
    widgetData["visitor_count"] = visitors.size();
    widgetData["extra_visitor_count"] =
        Format(LocalizedString("{0}+"), VisitorPins::CountHidden(visitors, maxVisitorsDisplayed));
}

void LobbyPreviewPopulator::MarchToLobby() {
    // An existing march is checked first, so its toast appears even if no hero could be sent. If
    // the player has no march here but the hero check fails, the selection stays closed.
    if (!canMarch)
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError,
                                                          LocalizedString("You already have a march at this lobby!"));
    else if (UIHeroService::ValidateSendableHeroesAvailable())
        PresentMarchSelection(/*conflictType=*/{}, Intent::IDLE);
}

void LobbyPreviewPopulator::Describe(Fields<LobbyPreviewPopulator>& fields) {
    fields.Inherit<SitePreviewPopulator>()
        .Add("visitorList", &LobbyPreviewPopulator::visitorListViewLayerPair)
        .Add("maxVisitorsDisplayed", &LobbyPreviewPopulator::maxVisitorsDisplayed);
}

const Registration lobbyPreviewPopulator([](TypeRegistry& types) { types.Add<LobbyPreviewPopulator>(); });

} // namespace Pellory
