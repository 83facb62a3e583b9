/*
 * Adds the types of the common game code to the type registry, grouped by area.
 * `RegisterCommonTypes` is the way in: it adds a few types itself and then calls one helper for
 * each remaining area. Besides adding a type, a chain can attach a `Wire` function, which
 * completes the references of a component, or give a member function a name through `Method`. Each
 * `Wire` and `Method` comes after the `Add` of the class it belongs to, before any other `Add`,
 * and new entries should keep to that order.
 */
#include "game/common/common_registration.h"

#include "engine/data/type_registry.h"
#include "game/common/badges/badge_controller.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/closeup_face.h"
#include "game/common/characters/closeup_figure.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/characters/flat_figure.h"
#include "game/common/characters/interior_character_agent.h"
#include "game/common/characters/interior_character_facing_direction.h"
#include "game/common/cheats/core_cheat_provider.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/scenes/base_camera_input_controller.h"
#include "game/common/scenes/loading_controller.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/scenes/simulated_progress_setting.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/scenes/vignette_overlay.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/toasts/toast_populator.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/animations/button_animation_behaviour.h"
#include "game/common/ui/animations/cell_animations.h"
#include "game/common/ui/animations/idle_animations.h"
#include "game/common/ui/animations/research_detail_animation_behaviour.h"
#include "game/common/ui/bubble_popover_widget_populator.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/input_blocker.h"
#include "game/common/ui/input_validators.h"
#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/common/ui/pellory_ui_booter.h"
#include "game/common/ui/prerequisites/attribute_count_up_animation_widget.h"
#include "game/common/ui/prerequisites/prerequisite_list_view_populator.h"
#include "game/common/ui/rewards/reward_burst_components.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "game/common/ui/sliding_interface.h"
#include "game/common/ui/subview_widget_populator.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/timers/timer_widget_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_layer_pair_presenter.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/common/ui/widgets/color_asset_container.h"
#include "game/common/ui/widgets/present_view_widget.h"
#include "game/common/ui/widgets/rich_text_links.h"
#include "game/common/ui/widgets/scroll_to_start_grid_widget_populator.h"

namespace Pellory {
namespace {

// The types of characters that walk about, of their close-ups, and of the settings that number
// their animations and expressions.
void RegisterCharacterTypes(TypeRegistry& registry) {
    registry.Add<FlatFigure>().Add<InteriorCharacterAgent>().Add<InteriorCharacterFacingDirection>();
    registry.Add<ActorContentSettings>().Add<CloseupFace>().Add<CloseupFigure>();
    // The wiring fills in the animator, the face and the alpha group from the actor's children
    // where they were not set.
    registry.Add<ConversationCloseupActor>().Wire(&ConversationCloseupActor::Wire);
}

// The types for loading, moving between scenes, camera input and vignettes.
void RegisterSceneTypes(TypeRegistry& registry) {
    registry.Add<LoadingDisplaySetting>().Add<SimulatedProgressSetting>().Add<SceneTransitionController>();
    // The string is the name under which the function can be found at run time. It is separate
    // from the C++ name, so renaming the function does not change it, and whatever refers to the
    // string keeps working only if the string stays as it is.
    registry.Add<LoadingController>().Method("OnDiscordClicked", &LoadingController::OnDiscordClicked);
    registry.Add<BaseCameraInputController>().Add<PersistentReferenceSingleton>().Add<UIHitbox>();
    registry.Add<VignetteController>().Add<VignetteOverlay>();
}

// The types that fill, slide and present views. This group has the most wiring, because three of
// its classes bring their own `Wire` function.
void RegisterViewTypes(TypeRegistry& registry) {
    // Starting and stopping are registered as a pair, so that whatever starts the populating by
    // name can also stop it by name.
    registry.Add<ViewWidgetPopulator>()
        .Wire(&ViewWidgetPopulator::Wire)
        .Method("StartViewPopulating", &ViewWidgetPopulator::StartViewPopulating)
        .Method("StopViewPopulating", &ViewWidgetPopulator::StopViewPopulating);
    registry.Add<SlidingInterface>().Wire(&SlidingInterface::Wire);
    // `Wire` stands before the second `Add` because it belongs to `SubviewWidgetPopulator`.
    // `TabMetricsViewPopulator` is added without wiring.
    registry.Add<SubviewWidgetPopulator>().Wire(&SubviewWidgetPopulator::Wire).Add<TabMetricsViewPopulator>();
    registry.Add<PelloryViewConstants>();
    registry.Add<ViewLayerPairPresenter>().Method("PresentViewLayerPair",
                                                  &ViewLayerPairPresenter::PresentViewLayerPair);
    // Both loading and clearing the views can be reached by name.
    registry.Add<PelloryUIBooter>()
        .Method("LoadViews", &PelloryUIBooter::LoadViews)
        .Method("ClearViews", &PelloryUIBooter::ClearViews);
}

// The alert and the confirmation each need a controller and a populator, and the confirmation also
// has a template. The search popup has only a populator, whose search and clear actions are
// reachable by name.
void RegisterPopupTypes(TypeRegistry& registry) {
    registry.Add<AlertPopupController>().Add<AlertPopupPopulator>();
    registry.Add<ConfirmationPopupController>().Add<ConfirmationPopupPopulator>().Add<ConfirmationPopupTemplate>();
    registry.Add<SearchItemPopupPopulator>()
        .Method("DoSearch", &SearchItemPopupPopulator::DoSearch)
        .Method("ClearInputField", &SearchItemPopupPopulator::ClearInputField);
}

// The small building blocks of the interface, such as avatars, bubbles, links, colors and input
// blockers.
void RegisterWidgetTypes(TypeRegistry& registry) {
    registry.Add<AvatarWidgetPopulator>().Add<HalfBodyAvatarWidgetPopulator>();
    registry.Add<BubblePopoverWidgetPopulator>().Add<PelloryButtonChildWidgetPopulator>();
    registry.Add<ScrollToStartGridWidgetPopulator>().Add<CallbackPopulator>().Add<RichTextHtmlLinkInterpreter>();
    registry.Add<PresentViewWidget>().Method("OnPresentView", &PresentViewWidget::OnPresentView);
    registry.Add<ColorAssetContainer>().Add<UIConfiguration>();
    // `Scheme` differs from the other calls: it ties the prefix "validator:" to the function
    // `LoadInputValidator` and not to a class. The prefix includes the colon.
    registry.Add<InputBlocker>().Add<InputBlockerGlobal>().Scheme("validator:", &LoadInputValidator);
    registry.Add<PrerequisiteListViewPopulator>();
    registry.Add<AttributeCountUpAnimationWidget>().Wire(&AttributeCountUpAnimationWidget::Wire);
}

// The types for the burst of rewards and for the grids that list them. They need neither wiring
// nor named functions here.
void RegisterRewardTypes(TypeRegistry& registry) {
    registry.Add<RewardBurstController>().Add<RewardBurstTarget>().Add<RewardBurstGenericReward>();
    registry.Add<ScreenFillerRectController>().Add<RewardGridPopulator>().Add<CollabRewardDetailPopulator>();
    registry.Add<RewardGridChildPopulator>().Add<RewardDescriptionGridChildPopulator>();
}

// The controller that tracks timers, and the widgets that show them. Only `TimerWidgetController`
// has functions that are called by name, one for showing and one for hiding.
void RegisterTimerTypes(TypeRegistry& registry) {
    registry.Add<TimerTrackingController>().Add<TimerWidgetPopulator>();
    registry.Add<TimerWidgetController>()
        .Method("OnShow", &TimerWidgetController::OnShow)
        .Method("OnHide", &TimerWidgetController::OnHide);
}

// The animations of buttons, icons, cells and the research details. Two of the classes expose a
// function by name: one animates a button, the other reacts to the tap that continues.
void RegisterAnimationTypes(TypeRegistry& registry) {
    registry.Add<ButtonAnimationBehaviour>().Method("AnimateButton", &ButtonAnimationBehaviour::AnimateButton);
    registry.Add<ShakeIconAnimation>().Add<ShineJumpAnimation>();
    registry.Add<ErrandCellAnimationBehaviour>().Add<ResearchCellAnimationBehaviour>();
    registry.Add<ResearchDetailAnimationBehaviour>().Method("TapToContinue",
                                                            &ResearchDetailAnimationBehaviour::TapToContinue);
}

} // namespace

// The helpers above are local to this file, so a new one takes effect only when it is also called
// from here. A type that belongs to none of the areas can be added directly, as the cheats, toasts
// and badges are.
void RegisterCommonTypes(TypeRegistry& registry) {
    registry.Add<CoreCheatProvider>().Add<ArtifactCheatProvider>();
    registry.Add<PelloryToastManager>().Add<PelloryToastConsumer>().Add<ToastPopulator>();
    registry.Add<BadgeController>();
    RegisterCharacterTypes(registry);
    RegisterSceneTypes(registry);
    RegisterViewTypes(registry);
    RegisterPopupTypes(registry);
    RegisterWidgetTypes(registry);
    RegisterRewardTypes(registry);
    RegisterTimerTypes(registry);
    RegisterAnimationTypes(registry);
}

} // namespace Pellory
