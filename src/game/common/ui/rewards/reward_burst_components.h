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

/// Marks where rewards fly to: `<RewardBurstTarget rewardType="RESOURCE" rewardId="1"/>`. Without an id it serves
/// its whole type, and without a type every type that has no targets of its own.
class RewardBurstTarget : public Component {
public:
    bool IsOnScreen() const;

    static void Describe(Fields<RewardBurstTarget>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// By default the view that it stands in.
    Handle<ViewController> viewController;
    RewardType rewardType = RewardBurstController::GENERIC_REWARD_TYPE;
    int rewardId = RewardBurstController::GENERIC_REWARD_ID;
};

/// The flying picture and amount of a reward that is not a currency.
class RewardBurstGenericReward : public PoolableObject {
public:
    /// The sprite that `hudPowerSprite` replaces.
    static constexpr const char* HUD_POWER_ICON_NEW = "HUD_Power_Icon_new";

    void SetupText(int64_t amount);
    /// Null shows no picture.
    void SetupImage(const Ref<Sprite>& image);

    static void Describe(Fields<RewardBurstGenericReward>& fields);

private:
    Handle<Text> amountText;
    Handle<Image> iconImage;
    Ref<Sprite> hudPowerSprite;
};

/// Keeps a picture that fills the screen at its own proportions.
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
