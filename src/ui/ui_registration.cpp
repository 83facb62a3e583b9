/*
 * Fills one registry with the types of the whole interface by handing it to the registration
 * function of one area after another. Nothing is returned or stored here, so the registry is the
 * only result. For example, `RegisterTransitionTypes` adds the view transitions, and
 * `RegisterTextInputTypes` the text components. A new area needs its own call in this list.
 */
#include "ui/ui_registration.h"

#include "audio/audio_registration.h"
#include "engine/data/type_registry.h"
#include "foundation/foundation_registration.h"
#include "ui/assets/asset_registration.h"
#include "ui/camera/camera_registration.h"
#include "ui/controls/game_control_registration.h"
#include "ui/effects/effect_registration.h"
#include "ui/graphics/graphic_registration.h"
#include "ui/navigation/navigation_registration.h"
#include "ui/scenes/addressable_scene_manager.h"
#include "ui/text/text_input_registration.h"
#include "ui/transitions/transition_registration.h"
#include "ui/utility/utility_registration.h"
#include "ui/views/view_registration.h"
#include "ui/widgets/widget_registration.h"

namespace Nuvo {

void RegisterUiTypes(TypeRegistry& registry) {
    RegisterFoundationTypes(registry);
    RegisterGraphicTypes(registry);
    RegisterEffectTypes(registry);
    RegisterGameControlTypes(registry);
    RegisterWidgetTypes(registry);
    RegisterAssetTypes(registry);
    RegisterViewTypes(registry);
    RegisterNavigationTypes(registry);
    // The scene types are added directly, without a registration function for their area.
    registry.Add<AddressableSceneItem>().Add<AddressableSceneManager>();
    RegisterAudioTypes(registry);
    RegisterTransitionTypes(registry);
    RegisterCameraTypes(registry);
    RegisterUtilityTypes(registry);
    RegisterTextInputTypes(registry);
}

} // namespace Nuvo
