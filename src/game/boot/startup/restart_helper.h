#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// Carries out a restart over several frames: parks the game in an empty scene, unloads every other one,
/// ends the application and loads the first scene again. Its node must survive scene loads.
class RestartHelper : public Component {
public:
    static constexpr const char* RestartSceneName = "Restart";

protected:
    void OnCreate() override { StartRoutine(Restart()); }

private:
    Routine Restart();
};

} // namespace Pellory
