/*
 * Shows the controls for one hero's bedroom and carries out what the player chooses there. The
 * hero's type arrives as the view's argument and must be read before populating starts, because
 * the hero is looked up by it again for each use. Changes to the heroes, the marches or the
 * player's balances refill the widget data. The buttons open details, toggle a menu for moving the
 * hero out or to another room, or recall the hero's march. The hash of the open menu is the only
 * state kept between taps.
 */
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_floor_action_menu_child_populator.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/player_balances.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/march.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The view with the controls of the bedroom that has the focus. When the player closes the view, the room loses the
/// focus. The argument is the type of the hero who lives there.
class RazezeRoomOverlayPopulator final : public ViewWidgetPopulator {
public:
    void DismissAllViewsAndReleaseCamera();

    static void Describe(Fields<RazezeRoomOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// Returns the hero who lives in the room, or null if the player doesn't have the hero.
    Ref<UserHero> Resident() const;
    void Populate();
    void ToggleActionMenu();
    void OnPowerBreakdown(const Ref<UserHero>& hero);
    void OnSendHome();

    std::string heroActionMenuChildView;
    ViewLayerPair roomyPowerBreakdownViewPair;

    // -1 until `RuntimeSetup` has read the argument.
    int heroType = -1;
    // Set while the action menu is believed to be open. The view can be gone although the hash is
    // set, so `ToggleActionMenu` also asks the view manager.
    std::optional<ViewHash> heroActionMenuChildViewHash;
};

} // namespace

void RazezeRoomOverlayPopulator::Describe(Fields<RazezeRoomOverlayPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("actionMenu", &RazezeRoomOverlayPopulator::heroActionMenuChildView)
        .Add("powerBreakdown", &RazezeRoomOverlayPopulator::roomyPowerBreakdownViewPair);
}

void RazezeRoomOverlayPopulator::RuntimeInitialize() {
    using Self = RazezeRoomOverlayPopulator;
    AddCallback("view_roomy_btn", [this] {
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {heroType});
    });
    AddCallback("toggle_action_menu_btn", &Self::ToggleActionMenu);
    AddCallback("power_breakdown_btn", &Self::OnPowerBreakdown);
    AddCallback("on_send_home", &Self::OnSendHome);
}

void RazezeRoomOverlayPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, heroType);
}

void RazezeRoomOverlayPopulator::StartRuntimePopulating() {
    // Both checks come before the observation begins. If the player lacks the hero, or the hero
    // has no post, an error is logged and nothing is filled or observed, even if the hero gets a
    // room later.
    const Ref<UserHero> hero = Resident();
    if (!hero)
        return Logging::LogError("You don't own this roommmate!");
    if (!hero->postId)
        return Logging::LogError("Roommate isn't in a room!");
    // `PlayerBalances` stands for everything with which the player pays. The badge depends on it.
    CallNowAndOnChange(&RazezeRoomOverlayPopulator::Populate, HeroStore::Instance().userHeroes,
                       RealmStore::Instance().userMarches, PlayerBalances);
}

Ref<UserHero> RazezeRoomOverlayPopulator::Resident() const {
    return HeroStore::Instance().userHeroes.Get(heroType);
}

// The hero is looked up again because this also runs on later changes, when the hero may no longer
// be in the store. In that case the widget data keeps its last values.
void RazezeRoomOverlayPopulator::Populate() {
    const Ref<UserHero> hero = Resident();
    if (!hero)
        return;
    const Ref<March> march = UserHeroExtension::GetMarch(*hero);
    HeroWidgetDataFactory::PopulateHeroDetailData(widgetData, *hero);
    widgetData["power_breakdown_params"] = ListRef{hero};
    // Either possibility is enough for the badge: a hero who can't gain a level but can rise a
    // tier still shows it.
    widgetData["show_badge"] = UserHeroExtension::CanUpgradeLevel(*hero) || UserHeroExtension::CanTierUp(*hero);
    // True only while the hero is on a march that hasn't turned back. At home, `march` is null and
    // the entry is false; on the way back, it is false again.
    widgetData["is_razeze_returnable"] = march && !march->Returning();
    widgetData["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(heroType)}};
}

void RazezeRoomOverlayPopulator::ToggleActionMenu() {
    ViewManager& views = ViewManager::Instance();
    // Closes the menu if it is open. `menu` is also set if the menu couldn't be loaded, so this checks whether the view
    // exists.
    const std::optional<ViewHash> menu = std::exchange(heroActionMenuChildViewHash, std::nullopt);
    if (menu && views.GetLayerFromView(*menu))
        return views.DismissView(*menu);

    // The camera is focused on the hero's room. It leaves when the hero moves out or to another room.
    const auto releaseCamera = UIHomeService::GetCameraReleaseCallback();
    const auto playSoundAndReleaseCamera = [releaseCamera](const char* sound) {
        AudioController::Play(sound);
        releaseCamera();
    };
    // Sound and camera release wait for the callback of `UnassignHero`. The camera thus stays on
    // the room while the call is pending.
    const auto evict = [type = heroType, playSoundAndReleaseCamera] {
        UIHeroService::UnassignHero(
            type, [=](const Ref<UserHero>&) { playSoundAndReleaseCamera("stinger.razeze.move_out"); });
    };
    const auto swapRoom = [type = heroType, playSoundAndReleaseCamera](const Ref<UserLandState>& land) {
        UIHeroService::AssignHero(type, *land, [=] { playSoundAndReleaseCamera("stinger.razeze.move_in"); });
    };
    // Clears the hash when the menu reports back, so that the next tap opens a new one. Unlike the
    // two callbacks above, this one uses the populator and is passed along with it as owner.
    const auto forgetMenu = [this] { heroActionMenuChildViewHash.reset(); };
    heroActionMenuChildViewHash = views.PresentChildView(
        heroActionMenuChildView, *GetViewController(), /*position=*/{},
        HeroFloorActionMenuChildPopulator::BuildArgs(heroType, evict, swapRoom, {this, forgetMenu}));
}

// Without a hero, no view opens. Tier and level are taken from the hero at the moment of the tap.
void RazezeRoomOverlayPopulator::OnPowerBreakdown(const Ref<UserHero>& hero) {
    if (hero)
        ViewManager::Instance().PresentView(roomyPowerBreakdownViewPair,
                                            RazezePowerBreakdownPopulator::BuildArgs(hero->heroType, /*owned=*/true,
                                                                                     /*isPveHero=*/false,
                                                                                     hero->heroTier, hero->level));
}

void RazezeRoomOverlayPopulator::OnSendHome() {
    const Ref<UserHero> hero = Resident();
    // Looks up the march at the time of the tap, because it may have ended since the button was
    // drawn. Without a hero or a march, nothing is sent.
    const Ref<March> march = hero ? UserHeroExtension::GetMarch(*hero) : nullptr;
    if (!march)
        return;
    const auto onRefused = [](const Value&, const std::string& message) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchRecallError, message);
    };
    // The answer only plays a sound. The widget data isn't touched here, because `Populate` runs
    // again when `userMarches` changes.
    WorldService::RecallUserMarch(
        march->GetMarchType(), march->objectId, [](const Value&) { AudioController::Play("stinger.outing.recall"); },
        onRefused);
}

// Closes the views in the layer of this overlay's own view, then lets go of the camera. It needs
// the view controller to find that layer.
void RazezeRoomOverlayPopulator::DismissAllViewsAndReleaseCamera() {
    ViewManager::Instance().DismissAllViewsInViewLayer(GetViewController()->viewHash);
    UIHomeService::ReleaseCameraTarget();
}

const Registration razezeRoomOverlayPopulator([](TypeRegistry& types) {
    // Registers the method under its name as well, so that it can be called by that text. The
    // string must be changed together with its callers.
    types.Add<RazezeRoomOverlayPopulator>().Method("DismissAllViewsAndReleaseCamera",
                                                   &RazezeRoomOverlayPopulator::DismissAllViewsAndReleaseCamera);
});

} // namespace Pellory
