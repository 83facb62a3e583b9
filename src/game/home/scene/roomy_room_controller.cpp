#include "game/home/scene/roomy_room_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_selection_dialog_populator.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"
#include "game/home/ui/razeze_room_populator.h"
#include "game/home/ui/ui_home_service.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns the type of the hero who lives in this room now, even if `land` is an older record.
std::optional<int> HeroTypeIn(const UserLandState& land) {
    return HeroStoreUtils::GetHeroTypeInPost(land.landId);
}

bool IsBuilt(const UserLandState& land) {
    return land.buildingLevel.value_or(0) > 0;
}

} // namespace

RazezeRoomPopulator& RoomyRoomController::Populator() const {
    return *GetComponent<RazezeRoomPopulator>();
}

void RoomyRoomController::Setup(int index) {
    roomIndex = index;
    Populator().Setup({index});
    Populator().StartPopulating();
    CityStore::Instance().userLands.Observe({this, &RoomyRoomController::OnUserLandsUpdate});
    OnUserLandsUpdate();
}

void RoomyRoomController::Teardown() {
    CityStore::Instance().userLands.RemoveObservation({this, &RoomyRoomController::OnUserLandsUpdate});
    landId.reset();
    ObserveHomeEvents(landId);
    Populator().StopPopulating();
}

Ref<UserLandState> RoomyRoomController::Land() const {
    const std::vector<Ref<UserLandState>> bedrooms = CityService::PostableUserLands();
    return roomIndex < std::ssize(bedrooms) ? bedrooms.at(roomIndex) : nullptr;
}

void RoomyRoomController::OnUserLandsUpdate() {
    // Null until the player has this bedroom.
    const Ref<UserLandState> land = Land();
    const std::optional<int> newLandId = land ? std::optional<int>(land->landId) : std::nullopt;
    if (landId == newLandId)
        return;
    landId = newLandId;
    ObserveHomeEvents(landId);
}

bool RoomyRoomController::ShouldRoomFocus() {
    if (AbstractWidgetPopulator::useDesignerData)
        return true;
    // `PresentRoomScreen` has a view for a room with a hero, and another one for a finished room without a hero.
    if (const Ref<UserLandState> land = Land())
        return HeroTypeIn(*land) || IsBuilt(*land);
    // The room is locked. Tells the player what unlocks the next bedroom, even if this room isn't the next one.
    if (const Ref<BasicPrerequisite> unlockCondition = CityService::GetNextPostBuildingToUnlock())
        DisplayNextRoomUpgrade(unlockCondition);
    return false;
}

void RoomyRoomController::OnRoomWillFocus() {
    if (Land())
        FurnishedRoomController::OnRoomWillFocus();
}

void RoomyRoomController::ApplyFocusEffects(bool isFocused) {
    isFocused ? Populator().OnRoomFocus() : Populator().OnRoomUnfocus();
}

void RoomyRoomController::PresentRoomScreen() {
    const Ref<UserLandState> land = Land();
    if (const std::optional<int> heroType = HeroTypeIn(*land))
        PresentWhileFocused(roomViewPair, {*heroType});
    else if (IsBuilt(*land))
        PresentHeroSelection(land);
}

void RoomyRoomController::PresentHeroSelection(const Ref<UserLandState>& land) {
    const auto showNewResident = [this] {
        AudioController::Play("stinger.razeze.move_in");
        OnRoomClicked();
    };
    showsResidentAfterCall = false;
    // Treats a failed call as a success if a hero has moved in: the server has then executed the call, and only its
    // answer was lost.
    const auto onFailed = [this, land, showNewResident](const Value&, const std::string&) {
        showsResidentAfterCall = HeroTypeIn(*land).has_value();
        if (showsResidentAfterCall)
            showNewResident();
    };
    const auto moveIn = [this, land, showNewResident, onFailed](const Ref<UserHero>& hero) {
        showsResidentAfterCall = true;
        UIHeroService::AssignHero(hero->heroType, *land, {this, showNewResident}, {this, onFailed});
    };
    const auto releaseCamera = UIHomeService::GetCameraReleaseCallback();
    // If nobody lives here yet, the camera leaves, and `showNewResident` may bring it back later. But a hero whom the
    // player has just hired in the dialog may have got this room from the server, without a call of `moveIn`.
    const auto onDismissed = [this, land, showNewResident, releaseCamera] {
        const bool hasResident = HeroTypeIn(*land).has_value();
        if (!hasResident)
            releaseCamera();
        else if (!showsResidentAfterCall)
            showNewResident();
    };
    const auto isAway = [](const Ref<UserHero>& hero) { return UserHeroExtension::IsAway(*hero); };
    const auto hasNoRoom = [](const Ref<UserHero>& hero) { return !hero->postId; };
    const ListRef args = HeroSelectionDialogPopulator::BuildArgs({this, moveIn}, /*disabledPredicate=*/isAway,
                                                                 /*badgePredicate=*/hasNoRoom);
    ViewManager::Instance().PresentView(selectRoomyViewPair, /*onWillPresent=*/{}, {this, onDismissed}, args);
}

void RoomyRoomController::DisplayNextRoomUpgrade(const Ref<BasicPrerequisite>& prerequisite) const {
    const std::string name = BasicPrerequisiteExtension::GetPrerequisiteName(*prerequisite, "requirements");
    ConfirmationPopupController::Instance().Show(
        roomUnlockedPopupTitle, "", [prerequisite] { PresentUpgradeOfRequiredRoom(*prerequisite); },
        roomUnlockedPopupButton, "", {.extraMessage = Format(roomUnlockedPopupDescription, name)});
}

void RoomyRoomController::PresentUpgradeOfRequiredRoom(const BasicPrerequisite& prerequisite) {
    const std::optional<int> requirementId = prerequisite.prerequisiteId;
    const Ref<Building> building = requirementId ? CityService::GetBuildingForRequirementId(*requirementId) : nullptr;
    const std::optional<int> landToUpgrade =
        building ? CityService::GetLandIdForBuildingId(building->id) : std::nullopt;
    if (landToUpgrade)
        UIHomeService::PresentRoomUpgrade(*landToUpgrade);
    else
        Logging::LogError("DisplayNextRoomUpgrade: Couldn't find landId for buildingId[{0}]",
                          building ? building->id : -1);
}

void RoomyRoomController::Describe(Fields<RoomyRoomController>& fields) {
    fields.Inherit<FurnishedRoomController>()
        .Add("roomView", &RoomyRoomController::roomViewPair)
        .Add("selectRoomyView", &RoomyRoomController::selectRoomyViewPair)
        .Add("roomUnlockedPopupDescription", &RoomyRoomController::roomUnlockedPopupDescription)
        .Add("roomUnlockedPopupTitle", &RoomyRoomController::roomUnlockedPopupTitle)
        .Add("roomUnlockedPopupButton", &RoomyRoomController::roomUnlockedPopupButton);
}

void RoomyRoomLayerController::Setup(int layerNum) {
    const std::vector<Handle<RoomyRoomController>> rooms = RoomsOfType<RoomyRoomController>();
    int roomIndex = static_cast<int>(rooms.size()) * layerNum;
    for (const Handle<RoomyRoomController>& room : rooms)
        room->Setup(roomIndex++);
}

void RoomyRoomLayerController::Teardown() {
    std::ranges::for_each(RoomsOfType<RoomyRoomController>(), &RoomyRoomController::Teardown);
}

const Registration roomyRoomController([](TypeRegistry& types) {
    types.Add<RoomyRoomLayerController>().Add<RoomyRoomController>();
});

} // namespace Pellory
