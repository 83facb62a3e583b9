#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class DebugMenuManager;

/// Opens and closes the debug menu when Ctrl+Tab is pressed. This only works in debug builds. The main page of the menu
/// has a button that shows and hides the debug overlay.
class DebugKey : public Component {
protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Routine ToggleMenu();

    /// Null until the menu is first opened. The menu survives changes of the scene, but is destroyed with this
    /// component.
    Handle<DebugMenuManager> menu;
};

} // namespace Nuvo
