#pragma once

#include "foundation/pools/poolable_object.h"
#include "game/common/ui/rewards/reward_burst_controller.h"

namespace Engine {
class AspectRatioFitter;
class Image;
class Sprite;
class Text;
} // namespace Engine

namespace Nuvo {
class ViewController;
}

namespace Pellory {

/// Marks the place to which rewards fly: `<RewardBurstTarget rewardType="RESOURCE" rewardId="1"/>`. Without an id, the
/// target is for all rewards of this type that have no target of their own. Without a type, it is for all types that
/// have none. A target still counts after its view has been closed.
class RewardBurstTarget : public Component {
public:
    bool IsOnScreen() const;

    static void Describe(Fields<RewardBurstTarget>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Rewards only fly to this target while this view is visible. By default, it is the view that contains this
    /// component.
    Handle<ViewController> viewController;
    RewardType rewardType = RewardBurstController::GENERIC_REWARD_TYPE;
    int rewardId = RewardBurstController::GENERIC_REWARD_ID;
};

/// The picture and the amount of a flying reward. Resources and points don't use this class, since they have their own
/// icons.
class RewardBurstGenericReward : public PoolableObject {
public:
    /// If the reward's sprite has this name, `hudPowerSprite` is shown instead of it.
    static constexpr const char* HUD_POWER_ICON_NEW = "HUD_Power_Icon_new";

    void SetupText(int64_t amount);
    /// Shows `image`. If it is null, hides the picture.
    void SetupImage(const Ref<Sprite>& image);

    static void Describe(Fields<RewardBurstGenericReward>& fields);

private:
    Handle<Text> amountText;
    Handle<Image> iconImage;
    Ref<Sprite> hudPowerSprite;
};

/// Sets the aspect ratio of a picture to that of its sprite, so that the picture isn't distorted when it fills the
/// screen.
class ScreenFillerRectController : public Component {
public:
    void FillScreen();

    static void Describe(Fields<ScreenFillerRectController>& fields);

protected:
    void OnStart() override { FillScreen(); }

private:
    Handle<AspectRatioFitter> fitter;
    Handle<Image> image;
};

} // namespace Pellory
