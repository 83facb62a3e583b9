/*
 * Shows what is in one furniture slot, or that the slot is empty, and lets the player inspect,
 * swap, upgrade, recycle or put away the piece. `BuildArgs` packs the slot and the caller's
 * callbacks into a list, which `RuntimeSetup` unpacks into `slot` and `options`. `Populate` then
 * caches the shown piece in `equippedEquipment` and derives most of the widget data from it, again
 * after each observed change. The button handlers act on this cached piece and mostly open further
 * views, whose opening and closing is reported back to the caller.
 */
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/home/ui/furniture_slot_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Pieces = UserEquipmentInstanceExtension;
using Track = EquipmentProgressionType;

} // namespace

// The list is positional, and `RuntimeSetup` reads it in this same order. A new value needs the
// same place in both, or later values end up in the wrong fields.
ListRef FurnitureSlotPreviewPopupPopulator::BuildArgs(EntityType entityType, int entityId, const std::string& slotId,
                                                      const Options& options) {
    return {entityType,
            entityId,
            slotId,
            options.onSecondaryViewPresented,
            options.onSecondaryViewDismissed,
            options.onSwapped,
            options.onUpgraded,
            options.onRecycled,
            options.onPurchased,
            options.movesHomeCamera,
            options.showsOtherPlayersHome,
            options.otherPlayersPiece};
}

// The lambdas capture only `this` and read `slot` and `options` when a button is tapped, so they
// use the values that `RuntimeSetup` has stored.
void FurnitureSlotPreviewPopupPopulator::RuntimeInitialize() {
    using Self = FurnitureSlotPreviewPopupPopulator;
    AddCallback("on_info", &Self::OnInfo);
    AddCallback("on_unequip", &Self::OnUnequip);
    AddCallback("on_swap", [this] {
        // Leaves out the last two arguments, which default to false. So the list begins with the
        // player's own pieces, and doesn't move the camera, which stays under the control of this
        // popup.
        PresentSecondaryView(swapView, FurnitureSlotInventoryPopupPopulator::BuildArgs(slot.entityType, slot.entityId,
                                                                                       slot.slotId, options.onSwapped,
                                                                                       options.onPurchased));
    });
    AddCallback("on_level_up", [this] { OnUpgrade(Track::A); });
    AddCallback("on_tier_up", [this] { OnUpgrade(Track::B); });
    AddCallback("on_recycle", &Self::OnRecycle);
    GetViewController()->AddWillTransitionEventListener({this, &Self::OnWillTransition});
}

void FurnitureSlotPreviewPopupPopulator::RuntimeSetup(const ListRef& args) {
    // The last three values are optional. The default is a popup for the player's own home that
    // leaves the camera alone.
    ReadArguments(args, slot.entityType, slot.entityId, slot.slotId, options.onSecondaryViewPresented,
                  options.onSecondaryViewDismissed, options.onSwapped, options.onUpgraded, options.onRecycled,
                  options.onPurchased, Optional(options.movesHomeCamera), Optional(options.showsOtherPlayersHome),
                  Optional(options.otherPlayersPiece));
    // Also closes other popups, which would be in the way.
    if (options.movesHomeCamera)
        slot.MoveCameraToSlot(/*popupToKeep=*/GetViewController()->viewHash);
    // The unlock state can change without a run of `Populate`, which doesn't write this value. So
    // the observer stores the value and marks the data dirty itself.
    const auto onRecyclingChanged = [this](bool isUnfolded) {
        widgetData["recycle_unlocked"] = isUnfolded;
        SetDirty();
    };
    UIEquipmentService::RegisterUnlockStepObserver(UIEquipmentService::RecycleFurnitureUnlockStep(slot.entityType),
                                                   {this, onRecyclingChanged});
}

void FurnitureSlotPreviewPopupPopulator::StartRuntimePopulating() {
    EquipmentStore& store = EquipmentStore::Instance();
    // Watches only this entity's entry, and not the equipment of other entities. A change of the
    // balances also runs `Populate`, which evaluates the upgrade flags again.
    CallNowAndOnChange(&FurnitureSlotPreviewPopupPopulator::Populate,
                       KeyIn(*store.GetObservableEquipDict(slot.entityType), slot.entityId), PlayerBalances);
    // Kept apart from `Populate`, so that viewing a piece or a product updates only the mark, and
    // not the whole popup.
    CallNowAndOnChange(&FurnitureSlotPreviewPopupPopulator::PopulateNewFurnitureMark,
                       store.unviewedEquipmentInstancesObservable, store.viewedEquipmentProductsObservable);
}

void FurnitureSlotPreviewPopupPopulator::PopulateNewFurnitureMark() {
    widgetData["has_new_equipment"] =
        EquipmentStore::Instance().ExistsUnviewedEquipmentInSlot(slot.entityType, slot.slotId);
}

void FurnitureSlotPreviewPopupPopulator::Populate() {
    // The handlers use this reference and don't ask the slot again, so a tap concerns the piece
    // that was last shown. It is null for an empty slot, which is why they check it first.
    equippedEquipment = options.showsOtherPlayersHome ? options.otherPlayersPiece : slot.Piece();
    widgetData["ui_trigger_name"] = "FurnitureSlotPreviewPopup-" + slot.slotId;
    widgetData["furniture_slot_name_text"] = slot.Name();
    widgetData["enable_controls"] = !options.showsOtherPlayersHome;
    widgetData["currently_equipped"] = equippedEquipment != nullptr;
    if (equippedEquipment)
        PopulatePiece(*equippedEquipment);
    else
        PopulateEmptySlot();
    // Comes last because the links contain `equippedEquipment`. It runs for an empty slot too, so
    // no link keeps a piece that has left the slot.
    PopulateLinks();
}

// For example, an own piece at level 1 of 5 shows its level because it can still rise, and one at
// 5 of 5 because 5 >= 2. Only a piece at 1 of 1 fails both tests.
void FurnitureSlotPreviewPopupPopulator::PopulatePiece(const Piece& piece) {
    // Only the look of another player's piece is known. So this hides its level and its tier, and
    // `GetCombinedEquipmentAttributes` returns no attributes.
    const bool isOwn = !options.showsOtherPlayersHome;
    // A piece that always stays at level 1 shows no level.
    widgetData["enable_progression"] = isOwn && (piece.aProgression >= 2 || !Pieces::IsMaxProgression(piece, Track::A));
    // `isOwn` stands first in these conditions, so the upgrade checks aren't even called for
    // another player's piece.
    widgetData["enable_upgradable"] = isOwn && Pieces::CanUpgrade(piece);
    widgetData["is_levelup_ready"] = isOwn && Pieces::CanUpgradeTrack(piece, Track::A);
    widgetData["is_tierup_ready"] = isOwn && Pieces::CanUpgradeTrack(piece, Track::B);
    widgetData["furniture_name"] = Pieces::GetName(piece);
    widgetData["furniture_level"] = isOwn ? piece.aProgression : 0;
    widgetData["furniture_tier"] = isOwn ? piece.bProgression : 0;
    widgetData["furniture_tier_cap"] = isOwn ? Pieces::GetMaxProgression(piece, Track::B) : 0;
    const ListRef attributes =
        AttributeWidgetDataFactory::PopulateAttributeList(Pieces::GetCombinedEquipmentAttributes(piece));
    widgetData["attributes"] = attributes;
    widgetData["attribute_count"] = attributes.Count();
}

// Overwrites the name, numbers and attributes that `PopulatePiece` may have stored in `widgetData`
// before the slot became empty.
void FurnitureSlotPreviewPopupPopulator::PopulateEmptySlot() {
    widgetData["enable_progression"] = false;
    widgetData["enable_upgradable"] = false;
    widgetData["furniture_name"] = LocalizedString("Empty Slot");
    widgetData["furniture_level"] = 0;
    widgetData["furniture_tier"] = 0;
    widgetData["furniture_tier_cap"] = 0;
    widgetData["attributes"] = ListRef();
    widgetData["attribute_count"] = 0;
}

// Sets the parameters by which guidance can find buttons of this popup. For the button that opens the list of
// furniture, they include the player's pieces that fit the slot.
void FurnitureSlotPreviewPopupPopulator::PopulateLinks() {
    // `equippedEquipment.Get()` passes a null pointer when the slot is empty.
    const auto linkTo = [this](const std::optional<std::string>& slotId, std::optional<Track> track) {
        return FurnitureWidgetDataFactory::GetNavigationLinkParams(slot.entityType, slot.entityId, slotId,
                                                                   equippedEquipment.Get(), track);
    };
    widgetData["navigation_link_params_inventory"] = FurnitureSlotWidgetDataFactory::GetNavigationLinkParams(
        slot.entityType, slot.entityId, slot.slotId,
        EquipmentUtils::GetEquippableEquipmentInstancesInSlot(slot.entityType, slot.slotId));
    // A link without a slot fits every slot.
    widgetData["navigation_link_params_detail"] = linkTo(/*slotId=*/{}, /*track=*/{});
    // These links name the slot, so they fit only this one. The track tells the two upgrade
    // buttons apart.
    widgetData["navigation_link_params_upgrade_A"] = linkTo(slot.slotId, Track::A);
    widgetData["navigation_link_params_upgrade_B"] = linkTo(slot.slotId, Track::B);
}

void FurnitureSlotPreviewPopupPopulator::OnInfo() {
    if (!equippedEquipment)
        return;
    // Passes another player's piece itself, and not its id, because the store only contains the player's own pieces.
    const Value piece = options.showsOtherPlayersHome ? Value(equippedEquipment) : Value(equippedEquipment->instanceId);
    // The info view must accept either an id or a piece as its only argument. This call bypasses
    // `PresentSecondaryView`, so the caller's callbacks for secondary views don't run.
    ViewManager::Instance().PresentView(infoView, {piece});
}

void FurnitureSlotPreviewPopupPopulator::OnUnequip() {
    if (equippedEquipment)
        slot.PutAway(*equippedEquipment, FurnitureSlot::PopupOf(*this));
}

// Both upgrade buttons end here. The track selects the view and is also passed on to it, together
// with the caller's callback.
void FurnitureSlotPreviewPopupPopulator::OnUpgrade(Track track) {
    if (equippedEquipment)
        PresentSecondaryView(track == Track::A ? levelUpView : tierUpView,
                             {equippedEquipment->instanceId, track, options.onUpgraded});
}

void FurnitureSlotPreviewPopupPopulator::OnRecycle() {
    if (equippedEquipment)
        PresentSecondaryView(recycleView, {equippedEquipment->instanceId, options.onRecycled});
}

void FurnitureSlotPreviewPopupPopulator::PresentSecondaryView(const ViewLayerPair& view, const ListRef& args) {
    // Copies the two callbacks instead of capturing `this`, so the listener doesn't depend on this
    // populator still existing when the other view closes.
    const auto onWillTransition = [onPresented = options.onSecondaryViewPresented,
                                   onDismissed = options.onSecondaryViewDismissed](TransitionType transition) {
        // Reports only the opening and the final closing. Other transitions are ignored, and a
        // caller may leave either callback unset.
        if (transition == TransitionType::Present)
            onPresented.InvokeIfSet();
        else if (transition == TransitionType::Dismiss)
            onDismissed.InvokeIfSet();
    };
    ViewManager::Instance().PresentView(view.viewAddress, view.layerName, onWillTransition, /*onDidTransition=*/nullptr,
                                        args);
}

// Dims on `Present` and ends the dimming on `Dismiss`, but does nothing in between. So the
// surroundings stay dimmed while the list of furniture covers this popup.
void FurnitureSlotPreviewPopupPopulator::OnWillTransition(TransitionType transition) {
    if (transition == TransitionType::Present)
        slot.DimSurroundings();
    if (transition != TransitionType::Dismiss)
        return;
    slot.EndDimming();
    // The same condition as in `RuntimeSetup`, so the camera only moves back if this popup has
    // moved it to the slot.
    if (options.movesHomeCamera)
        slot.MoveCameraBack();
}

// The strings identify the fields, so renaming a member doesn't require another string. `OnInfo`
// and `PresentSecondaryView` open the views that are stored in these fields.
void FurnitureSlotPreviewPopupPopulator::Describe(Fields<FurnitureSlotPreviewPopupPopulator>& fields) {
    using Self = FurnitureSlotPreviewPopupPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("infoView", &Self::infoView)
        .Add("swapView", &Self::swapView)
        .Add("levelUpView", &Self::levelUpView)
        .Add("tierUpView", &Self::tierUpView)
        .Add("recycleView", &Self::recycleView);
}

// The constructor of this global object registers the type at program start, without an explicit
// call. It lists no methods, unlike the registration of the inventory popup, whose methods the
// sorting bar calls.
const Registration furnitureSlotPreviewPopupPopulator([](TypeRegistry& types) {
    types.Add<FurnitureSlotPreviewPopupPopulator>();
});

} // namespace Pellory
