#include "foundation/debug/debug_key.h"

#include "engine/assets/assets.h"
#include "engine/input/input.h"
#include "foundation/debug/debug_menu_manager.h"
#include "foundation/debug/debug_overlay_controller.h"
#include "platform/build_info.h"

#include <algorithm>

namespace Nuvo {
namespace {

void ToggleOverlay() {
    if (const Handle<DebugOverlayController> overlay = DebugOverlayController::TryInstance())
        overlay->Node().Destroy();
    else
        Assets::Instantiate("Debug/Overlay")->SurviveSceneLoads();
}

} // namespace

void DebugKey::OnUpdate() {
    const auto isMenuShortcut = [](const Keystroke& stroke) { return stroke.key == Key::Tab && stroke.control; };
    if (IsDebugBuild() && std::ranges::any_of(Input::Keystrokes(), isMenuShortcut))
        StartRoutine(ToggleMenu());
}

void DebugKey::OnDestroy() {
    if (menu)
        menu->Node().Destroy();
}

Routine DebugKey::ToggleMenu() {
    if (!menu) {
        menu = Assets::Instantiate("Debug/Menu")->GetComponent<DebugMenuManager>();
        // The menu has a single item, which is a button.
        menu->RegisterDrivers({New<ButtonDriver>("Frame Rate and Memory", &ToggleOverlay)});
        // A new menu hides its panel when it starts. So this waits for a frame before it shows the panel.
        co_await NextFrame();
    }
    if (menu->IsShown())
        menu->CloseDebugMenu();
    else
        menu->ShowDebugMenu();
}

} // namespace Nuvo
