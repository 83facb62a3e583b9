#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// Restarts the game within its process, which takes several frames. Loads an empty scene, unloads all other scenes,
/// ends the application object, and loads the first scene again. The node of this component must survive loading
/// scenes.
class RestartHelper : public Component {
public:
    static constexpr const char* RestartSceneName = "Restart";

protected:
    void OnCreate() override { StartRoutine(Restart()); }

private:
    Routine Restart();
};

} // namespace Pellory
