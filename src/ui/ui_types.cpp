/*
 * Passes a single registry through the registration functions of the interface, audio and
 * foundation areas, each of which adds its own types. The function keeps no state of its own. A
 * type added to one of these areas belongs in that area's function, and needs no change here.
 */
#include "ui/ui_types.h"

#include "audio/audio_types.h"
#include "engine/data/type_registry.h"
#include "foundation/foundation_types.h"
#include "ui/assets/asset_types.h"
#include "ui/camera/camera_types.h"
#include "ui/controls/game_control_types.h"
#include "ui/effects/effect_types.h"
#include "ui/graphics/graphic_types.h"
#include "ui/navigation/navigation_types.h"
#include "ui/scenes/addressable_scene_manager.h"
#include "ui/text/text_input_types.h"
#include "ui/transitions/transition_types.h"
#include "ui/utility/utility_types.h"
#include "ui/views/view_types.h"
#include "ui/widgets/widget_types.h"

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
    // These two come straight from the scene manager's header, so they are added here instead of
    // through a function for scenes.
    registry.Add<AddressableSceneItem>().Add<AddressableSceneManager>();
    RegisterAudioTypes(registry);
    RegisterTransitionTypes(registry);
    RegisterCameraTypes(registry);
    RegisterUtilityTypes(registry);
    RegisterTextInputTypes(registry);
}

} // namespace Nuvo
