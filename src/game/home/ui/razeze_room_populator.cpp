/*
 * Fills the widget data of one bedroom with its land, the hero who lives there and that hero's
 * furniture. `roomIndex` selects a land from the bedrooms, and the land determines the resident.
 * `SetResident` keeps `heroType` and `furniture` in step, so both are set or both are empty, and
 * it must run before the furniture is populated. Any change in the observed stores runs the whole
 * of `Populate` again. Taps on slots are accepted only while the room has the focus.
 */
#include "game/home/ui/razeze_room_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "game/home/ui/furniture_slot_widget_data_factory.h"
#include "game/home/ui/land_widget_data_factory.h"
#include "game/home/ui/room_furniture.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// Logs configuration errors but still returns the group, so the room can be populated. The two
// checks are separate: a hero whose group id is set but whose group contains nothing gets only the
// second message.
EquipmentSlotGroup SlotGroupOf(int heroType) {
    const Ref<Hero> hero = HeroService::GetHeroTechTree(heroType);
    const EquipmentSlotGroup group = hero ? HeroExtension::GetEquipmentSlotGroup(*hero) : EquipmentSlotGroup();
    if (!hero || hero->equipmentSlotGroupId.empty())
        Logging::LogError("[RazezeRoomPopulator] Hero {0} has no slot group.", heroType);
    if (group.IsEmpty())
        Logging::LogError("[RazezeRoomPopulator] Hero {0} has an empty slot group.", heroType);
    return group;
}

} // namespace

RazezeRoomPopulator::RazezeRoomPopulator() = default;
RazezeRoomPopulator::~RazezeRoomPopulator() = default;

void RazezeRoomPopulator::Describe(Fields<RazezeRoomPopulator>& fields) {
    // The popup about security explains how heroes protect the home against other players.
    using Self = RazezeRoomPopulator;
    fields.Inherit<GenericWidgetPopulator>()
        .Add("furnitureSlotSettings", &Self::furnitureSlotSettings)
        .Add("securityInfoTitle", &Self::securityInfoTitle)
        .Add("securityInfoMessage", &Self::securityInfoMessage)
        .Add("securityInfoConfirmText", &Self::securityInfoConfirmText);
}

// A component set in the XML is kept. Otherwise the one on the populator's own node is used, and
// `PopulateFurniture` relies on it for the slot configurations.
void RazezeRoomPopulator::Wire(RazezeRoomPopulator& populator) {
    if (!populator.furnitureSlotSettings)
        populator.furnitureSlotSettings = populator.GetComponent<FurnitureSlotSettings>();
}

void RazezeRoomPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, roomIndex);
}

void RazezeRoomPopulator::RuntimeInitialize() {
    AddCallback("open_furniture_slot", &RazezeRoomPopulator::DisplayFurnitureSlotPreview);
    // Reads `heroType` when the button is tapped, so the dialog follows a change of resident
    // without registering the callback again.
    AddCallback("show_razeze_details", [this] {
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {heroType});
    });
    // The XML calls this callback by the same misspelled name.
    AddCallback("on_sercurity_info", [this] {
        AlertPopupController::Instance().Show(securityInfoTitle, securityInfoMessage, securityInfoConfirmText);
    });
}

void RazezeRoomPopulator::StartRuntimePopulating() {
    // Each start begins without the focus, so `room_focused` has a value before `Populate` first
    // runs.
    SetFocused(false);
    EquipmentStore& equipment = EquipmentStore::Instance();
    CallNowAndOnChange(&RazezeRoomPopulator::Populate, HeroStore::Instance().userHeroes,
                       CityStore::Instance().userLands, equipment.equippedSlotsByHeroType,
                       equipment.unequippedEquipmentObservable, equipment.unviewedEquipmentInstancesObservable,
                       equipment.viewedEquipmentProductsObservable, PlayerBalances);
}

void RazezeRoomPopulator::StopRuntimePopulating() {
    // Releases the furniture and forgets the hero's type. The next start then sees a change of
    // resident, even if the same hero still lives here, and creates new furniture.
    SetResident(nullptr);
}

void RazezeRoomPopulator::SetFocused(bool focused) {
    roomFocused = focused;
    widgetData["room_focused"] = focused;
    SetDirty();
}

void RazezeRoomPopulator::Populate() {
    const std::vector<Ref<UserLandState>> bedrooms = CityService::PostableUserLands();
    // With three bedrooms, indices 0 to 2 give a land, while -1 and 3 give null. `std::ssize` is
    // signed, so the comparison with an `int` works as expected. A null land isn't an error: the
    // room is then populated as empty.
    const Ref<UserLandState> land = roomIndex >= 0 && roomIndex < std::ssize(bedrooms) ? bedrooms[roomIndex] : nullptr;
    const Ref<UserHero> hero = land ? LandWidgetDataFactory::GetResident(*land) : nullptr;
    SetResident(hero);

    LandWidgetDataFactory::PopulateHeroLandData(widgetData, land ? *land : UserLandState(), hero);
    // Cleared on each run, because `PopulateFurniture` only runs with a resident. Without this, a
    // room whose hero has moved out would keep the hero's slots and badges.
    widgetData["furniture_slots"] = DictionaryRef();
    widgetData["navigation_link_params"] = DictionaryRef();
    widgetData["has_new_equipment"] = false;
    widgetData["has_equipable_empty_slots"] = false;
    if (hero)
        PopulateFurniture(hero->heroType);
    SetDirty();
}

void RazezeRoomPopulator::SetResident(const Ref<UserHero>& hero) {
    const std::optional<int> newHeroType = hero ? std::optional(hero->heroType) : std::nullopt;
    // Returning early matters because `Populate` runs at every store change and is also the
    // callback of `furniture`. Creating new furniture each time would discard the piece being
    // previewed. A change from hero 4 to hero 9 replaces it; 4 to 4, or empty to empty, does not.
    if (heroType == newHeroType)
        return;
    heroType = newHeroType;
    furniture = heroType
                    ? New<RoomFurniture>(EntityType::Hero, *heroType, Callback<>{this, &RazezeRoomPopulator::Populate})
                    : nullptr;
}

// Requires that `SetResident` has already been called with this hero, because `furniture` is null
// otherwise.
void RazezeRoomPopulator::PopulateFurniture(int residentType) {
    EquipmentStore& store = EquipmentStore::Instance();
    // Furniture that the player is only trying out is shown in its slot, too.
    const EquippedSlots shownPieces =
        furniture->WithPreviewedPiece(store.GetAttachedUserEquipment(EntityType::Hero, residentType));
    const DictionaryRef slots;
    FurnitureSlotWidgetDataFactory::PopulateFurnitureSlots(
        EntityType::Hero, residentType, shownPieces, SlotGroupOf(residentType),
        furnitureSlotSettings->slotConfigBySlotId, slots, /*locked=*/false,
        /*preview=*/furniture->PreviewedPiece());
    for (const auto& [slotId, slot] : slots)
        slot.AsDictionary()["furniture_info_enabled"] = true;
    widgetData["furniture_slots"] = slots;
    // This badge asks about furniture for heroes in general, not just for this resident. The next
    // entry is limited to the resident's own slots.
    widgetData["has_new_equipment"] = store.ExistsUnviewedEquipmentForEntityType(EntityType::Hero);
    widgetData["has_equipable_empty_slots"] =
        store.ExistsEquipableEmptyEquipmentSlotsForEntity(EntityType::Hero, residentType);
    widgetData["navigation_link_params"] = DictionaryRef{
        {"hero_type", ToText(residentType)}, {"entity_id", ToText(residentType)}, {"entity_type", "Hero"}};
}

void RazezeRoomPopulator::DisplayFurnitureSlotPreview(const ListRef& args) {
    // Unlike a main room, a bedroom doesn't treat this tap as a tap on the room, but logs an error
    // and ignores it. An empty room is ignored silently, and only then is a missing slot id an
    // error.
    if (!roomFocused)
        return Logging::LogError(
            "[RazezeRoomPopulator] DisplayFurnitureSlotPreview called while room is not focused. Ignoring.");
    if (!heroType)
        return;
    if (args.IsEmpty())
        throw ArgumentError("RazezeRoomFurniturePopulator.DisplayFurnitureSlotPreview - Must have at least one arg "
                            "indicating the slot to preview.");
    const auto slotId = args[0].AsOrDefault<std::string>();
    // Takes the piece that is really equipped, not the previewed one. `OnFurnitureSlotSelected`
    // therefore reports false for an empty slot even while the player is trying out furniture in
    // it.
    const auto piece = EquipmentStore::Instance().GetEquipmentInSlot(EntityType::Hero, *heroType, slotId);
    furniture->PresentSlotPopup(*this, slotId, piece, /*isNeighbourHome=*/false,
                                {this, [this] { OnFurnitureSlotShown.Invoke(); }});
    OnFurnitureSlotSelected.Invoke(slotId, piece != nullptr);
}

// Registers the type at program start and has `Wire` supply the slot settings if the XML doesn't.
const Registration razezeRoomPopulator([](TypeRegistry& types) {
    types.Add<RazezeRoomPopulator>().Wire(&RazezeRoomPopulator::Wire);
});

} // namespace Pellory
