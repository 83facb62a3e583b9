/*
 * Lets the player move to a free tile with a teleport item. `Refill` runs at the start and
 * whenever the player's items or the site at the destination change; it closes the view once the
 * tile is taken, and otherwise writes all entries anew. It also stores the id of the item, which
 * the later clicks use. A click on teleport first asks for confirmation, and only then does
 * `Teleport` send the request.
 */
#include "game/realm/ui/cities/teleport_use_populator.h"

#include "engine/data/type_registry.h"
#include "game/chat/ui/share_coordinate_child_populator.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

ListRef TeleportUsePopulator::BuildArgs(int x, int y, const Callback<>& onDismissed) {
    return {x, y, onDismissed};
}

void TeleportUsePopulator::AddCallbacks() {
    AddCallback("on_teleport", &TeleportUsePopulator::OnTeleport);
    AddCallback("on_item_detail", &TeleportUsePopulator::OnItemDetail);
}

void TeleportUsePopulator::RuntimeSetup(const ListRef& args) {
    // `onDismissed` is optional, so arguments that hold just the two coordinates are accepted as
    // well.
    ReadArguments(args, destination.x, destination.y, Optional(onDismissed));
}

void TeleportUsePopulator::StartRuntimePopulating() {
    // Watches only the destination's key, so sites that change elsewhere don't cause a refill.
    CallNowAndOnChange(&TeleportUsePopulator::Refill, ItemStore::Instance().userItems,
                       KeyIn(RealmStore::Instance().sitesByCoordinateMap, destination));
}

void TeleportUsePopulator::Refill() {
    // Closes the view if the tile isn't free any more.
    if (RealmService::GetSiteAt(destination))
        return DismissView();
    const InventoryService::Items teleports = InventoryService::GetItemsOfType(CounterUnit::Type::Teleport);
    // An id of 0 means that there is no teleport item, and `OnItemDetail` tests for it. `front`
    // mustn't be called on an empty list, hence the same check for each value below.
    teleportCounterUnitId = teleports.empty() ? 0 : teleports.front()->id;
    // Counts only the first teleport item, the one whose id is sent. Others in the list don't add
    // to the number.
    const int64_t owned = teleports.empty() ? 0 : InventoryService::GetOwnedCount(teleportCounterUnitId);
    widgetData["realm_coordinates"] = RealmCoordinateChildPopulator::Populate(destination);
    widgetData["share_coordinate"] = ShareCoordinateChildPopulator::Populate(destination);
    widgetData["require_teleport_count"] = REQUIRED_TELEPORT_COUNT;
    widgetData["own_teleport_count"] = owned;
    // Owning exactly the required number is enough.
    widgetData["is_enough"] = owned >= REQUIRED_TELEPORT_COUNT;
    widgetData["teleport_item_name"] = teleports.empty() ? "" : teleports.front()->name;
    widgetData["teleport_item_address"] = teleports.empty() ? "" : teleports.front()->assetName;
    // Players needn't wait before they move again, and this plot is already free.
    widgetData["has_cooldown_timer"] = false;
    widgetData["has_vacancy_timer"] = false;
}

void TeleportUsePopulator::OnTeleport() {
    ConfirmationPopupController::Instance().Show(confirmTeleportTitle, confirmTeleportMessage,
                                                 {this, &TeleportUsePopulator::Teleport}, LocalizedString("OK"),
                                                 LocalizedString("Cancel"));
}

void TeleportUsePopulator::Teleport() {
    // Runs after the confirmation and uses the item id from the latest `Refill`. The view closes
    // on success as well as on failure, so a second try starts from a newly opened view.
    WorldAPI::ApplyInstantSpell(
        teleportCounterUnitId, destination.x, destination.y, /*clientState=*/{},
        {this, [this](const Value&) { DismissView(); }},
        GetPlayerFacingFailureCallback({this, [this](const Value&, const std::string&) { DismissView(); }}),
        /*retry=*/false);
}

void TeleportUsePopulator::OnItemDetail() {
    // Without an item there are no details to show, so the click does nothing.
    if (teleportCounterUnitId != 0)
        ViewManager::Instance().PresentView(itemDetailView,
                                            RewardModelUtility::BuildItemRewardDetailArgs(teleportCounterUnitId));
}

void TeleportUsePopulator::Describe(Fields<TeleportUsePopulator>& fields) {
    using Self = TeleportUsePopulator;
    // The title and the message of the confirmation are fields, so the view's data can set them.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("itemDetail", &Self::itemDetailView)
        .Add("confirmTitle", &Self::confirmTeleportTitle)
        .Add("confirmMessage", &Self::confirmTeleportMessage);
}

const Registration teleportUsePopulator([](TypeRegistry& types) { types.Add<TeleportUsePopulator>(); });

} // namespace Pellory
