#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class DebugMenuManager;

/// In a debug build Control and Tab open and close the debug menu, whose main page shows and hides the overlay.
class DebugKey : public Component {
protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Routine ToggleMenu();

    /// Made for the first press. It outlives scenes, but not this.
    Handle<DebugMenuManager> menu;
};

} // namespace Nuvo
