#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Engine {
class Image;
}

namespace Pellory {

struct ScheduledCallback;

/// Makes the HUD's warning glow from some minutes before the next enemy reaches the player.
class AttackIndicatorController final : public Component {
public:
    static void Describe(Fields<AttackIndicatorController>& fields);

protected:
    void OnStart() override;

private:
    void UpdateGlowState();
    void ScheduleGlowStateUpdate(int64_t startTime);
    void CancelGlowStateUpdate();
    void ActivateGlow();
    void DeactivateGlow();

    Handle<Image> glowImage;
    float fadeDuration = 1;
    Ease fadeCurve = Ease::InOutSine;

    /// The glow is on while this runs.
    Tween glowTween;
    /// Null unless the glow is still to start.
    Ref<ScheduledCallback> pendingUpdate;
};

} // namespace Pellory
