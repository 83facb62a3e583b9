#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Engine {
class Animator;
}

namespace Nuvo {
class AlphaMaterialGroup;
}

namespace Pellory {

/// The chest that rewards come out of. Its animator has the states "FurniBox_Idle", "Open", "Jump" and "Idle".
class RewardBoxController final : public Component {
public:
    /// Closed, waiting for a tap.
    void Idle();
    void Open();
    /// With its lid open already.
    void Jump();
    /// Either closed and hidden, or open and shown.
    void Reset(bool resetToIdle);

    void Hide();
    void Show();
    Tween Fade(float from, float to, float seconds);

    static void Describe(Fields<RewardBoxController>& fields);
    static void Wire(RewardBoxController& chest);

private:
    Handle<Animator> animator;
    Handle<AlphaMaterialGroup> alphaMaterialGroup;
};

} // namespace Pellory
