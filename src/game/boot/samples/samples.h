#pragma once

#include "engine/tween/tween.h"
#include "game/common/ui/view_widget_populator.h"

// With these components, developers can try parts of the game by hand. Their views are in `data/views/samples/`.

namespace Pellory {

struct Reward;

/// Adds two assets to the scene, by means of two different functions of the asset manager.
class LoadAddressableController : public Component {
protected:
    void OnStart() override;
};

/// Pretends for five seconds that a call is under way, so that developers can see how input blockers react. Nothing is
/// sent.
class InputBlockerTestViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* url = "game/example/a_very_long_call/";
    static constexpr const char* globalBlockUrl = "game/example/example_global_blocking_call/";

protected:
    void RuntimeInitialize() override;
};

/// Shows its preview data even in the running game, and logs the callbacks that its widgets run.
class NestedWidgetPopulator : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

/// Shows how a chest with rewards is opened.
class RewardTestController : public Component {
public:
    void ShowRewards();

    static void Describe(Fields<RewardTestController>& fields);

    /// If this is set to true, `ShowRewards` runs in the next frame.
    bool showRewards = false;

private:
    void OnUpdate() override;

    std::vector<Ref<Reward>> rewards;
    std::string chestAddress;
};

/// Moves its node to and fro across the city, so that developers can test a camera that follows it.
class FollowTester : public Component {
protected:
    void OnStart() override;
    void OnDestroy() override { movementTween.Kill(Completing::Yes); }

private:
    Tween movementTween;
};

} // namespace Pellory
