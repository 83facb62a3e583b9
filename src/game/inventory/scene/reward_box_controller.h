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

/// The chest from which rewards are revealed. Its animator must have the states "FurniBox_Idle", "Open", "Jump" and
/// "Idle".
class RewardBoxController final : public Component {
public:
    /// Plays the animation of the closed chest that waits for a tap.
    void Idle();
    void Open();
    /// Makes the open chest jump.
    void Jump();
    /// Closes and hides the chest if `isClosed` is set. Otherwise shows it open.
    void Reset(bool isClosed);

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
