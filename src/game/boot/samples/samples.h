#pragma once

#include "engine/tween/tween.h"
#include "game/common/ui/view_widget_populator.h"

// Components with which a developer tries other parts by hand; see `data/views/samples/`.

namespace Pellory {

struct Reward;

/// Brings two assets into the scene, each by another road of the asset manager.
class LoadAddressableController : public Component {
protected:
    void OnStart() override;
};

/// Marks a call as in flight for five seconds, without sending it, so that input blockers react.
class InputBlockerTestViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* url = "game/example/a_very_long_call/";
    static constexpr const char* globalBlockUrl = "game/example/example_global_blocking_call/";

protected:
    void RuntimeInitialize() override;
};

/// Shows its preview data in the running game too, and logs what its widgets call.
class NestedWidgetPopulator : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

/// Plays the opening of a chest.
class RewardTestController : public Component {
public:
    void ShowRewards();

    static void Describe(Fields<RewardTestController>& fields);

    /// Set it, and the rewards are shown in the next frame.
    bool showRewards = false;

private:
    void OnUpdate() override;

    std::vector<Ref<Reward>> rewards;
    std::string chestAddress;
};

/// Travels up and down the realm's diagonal, for a camera to follow.
class FollowTester : public Component {
protected:
    void OnStart() override;
    void OnDestroy() override { movementTween.Kill(Completing::Yes); }

private:
    Tween movementTween;
};

} // namespace Pellory
