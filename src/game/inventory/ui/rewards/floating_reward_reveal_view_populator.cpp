/*
 * Animates the reveal of a single reward and fills in its texts and pictures. The shared base
 * class starts from a hidden state, moves the picture from its start to its target position while
 * everything fades in, and then lets it float in an endless loop. `SkipToFinish` jumps to that
 * same end state, and `Exit` fades out the background before the base class may finish the exit.
 * The two final classes differ only in the widget data that they add, one for rewards shown as
 * cells and one for furniture.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows one reward as a large picture, which flies out of the chest and floats above it.
class FloatingRewardRevealViewPopulator : public BaseRewardRevealViewPopulator {
public:
    static void Describe(Fields<FloatingRewardRevealViewPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void Reset() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;
    void Exit() override;

private:
    void SetBackgroundAlpha(float alpha) const;
    void FadeBackground(float from, float to, float seconds, const Callback<>& onComplete = {});
    void StartFloating();

    // Required, unlike `animatedBackground`. Its fade also carries the callback that completes the
    // exit.
    Handle<CanvasGroup> backgroundCanvasGroup;
    /// May be null.
    Handle<CanvasGroup> animatedBackground;
    float backgroundFadeInDuration = 0.4f;
    // Also the time by which `Exit` delays the exit of the base class.
    float exitFadeOutDuration = 0.25f;

    Handle<CanvasGroup> itemHeaderCanvasGroup;
    Handle<CanvasGroup> itemImageCanvasGroup;
    Handle<SceneNode> itemTransform;
    // The following positions are fractions of the content area.
    Vector3 itemIntroStartPosition;
    // The end of the intro and one end of the floating movement, so both animations meet here
    // without a jump.
    Vector3 itemIntroTargetPosition;
    // Sets the length of the whole intro: the picture and the header fade in over the same time,
    // and `PlayContentAnimation` waits just this long before it completes all tweens.
    float itemIntroMoveDuration = 0.5f;
    Vector3 itemIntroStartScale;
    Vector3 itemIntroTargetScale = Vector3::One();
    // If this is longer than `itemIntroMoveDuration`, the scale jumps to its target when the move
    // ends. With 0.8 and 0.5 seconds, the last 0.3 seconds are cut off.
    float itemIntroScaleDuration = 0.5f;
    /// While the picture floats, it moves back and forth between `itemIntroTargetPosition` and this position.
    Vector3 itemIdlePosition;
    // The time for one direction. At 0.5 seconds, the picture is back where it started after one
    // second.
    float itemIdleDuration = 0.5f;

    // Set by the first call of `Exit` and cleared by `Reset`, so that a view that is shown again
    // can exit again.
    bool hasExitStarted = false;
};

/// Reveals a reward that is shown like a cell in a list of rewards: points, hero experience or tokens for home decor.
class SingleRewardRevealViewPopulator final : public FloatingRewardRevealViewPopulator {
protected:
    void PopulateContentDetails() override;
};

// Reveals a piece of furniture as an equipment card, with its rarity, its number of copies and
// whether its kind is new to the player.
class FurnitureRewardRevealViewPopulator final : public FloatingRewardRevealViewPopulator {
public:
    /// The value of "furniture_slot_group" in the widget data for all furniture of heroes.
    static constexpr const char* RAZEZE_FURNITURE_SLOT_TYPE = "bedroom";

protected:
    void PopulateContentDetails() override;
};

} // namespace

void FloatingRewardRevealViewPopulator::RuntimeSetup(const ListRef& args) {
    BaseRewardRevealViewPopulator::RuntimeSetup(args);
    // The intro starts only after the base class has handled the arguments.
    StartRoutine(PlayIntroAnimation());
}

void FloatingRewardRevealViewPopulator::Reset() {
    BaseRewardRevealViewPopulator::Reset();
    hasExitStarted = false;
    // Hides both backgrounds, the header and the picture, so that nothing is visible before the
    // fades start from 0. The position isn't reset here, because `PlayContentAnimation` sets it
    // before it moves the picture.
    SetBackgroundAlpha(0);
    itemHeaderCanvasGroup->SetAlpha(0);
    itemImageCanvasGroup->SetAlpha(0);
    itemTransform->SetLocalScale(itemIntroStartScale);
}

Routine FloatingRewardRevealViewPopulator::PlayContentAnimation() {
    // The final state is already in place in this case, and playing the intro would move the
    // picture back to its start.
    if (isAnimationFinished)
        co_return;
    itemTransform->SetLocalScale(itemIntroStartScale);
    // The positions are fractions of the content area, and `GetAbsolutePosition` converts them to units.
    itemTransform->SetLocalPosition(GetAbsolutePosition(itemIntroStartPosition));
    // `OutBack` overshoots the target scale a little before it settles, which makes the picture
    // pop.
    Play(Tweens::Scale(*itemTransform, itemIntroTargetScale, itemIntroScaleDuration).WithEase(Ease::OutBack));
    Play(Tweens::MoveLocal(*itemTransform, GetAbsolutePosition(itemIntroTargetPosition), itemIntroMoveDuration));
    Play(FadeCanvasGroup(itemImageCanvasGroup, 0, 1, itemIntroMoveDuration));
    Play(FadeCanvasGroup(itemHeaderCanvasGroup, 0, 1, itemIntroMoveDuration));
    FadeBackground(0, 1, backgroundFadeInDuration);
    co_await Seconds(itemIntroMoveDuration);
    // Brings each intro tween to its exact end, even one that lasts longer than the move. This has
    // to come before `StartFloating`: the floating tween starts at the target position, and it
    // would otherwise be ended here as well.
    EndTweens(Completing::Yes);
    StartFloating();
    isAnimationFinished = true;
}

void FloatingRewardRevealViewPopulator::SkipToFinish() {
    BaseRewardRevealViewPopulator::SkipToFinish();
    // From here on, sets by hand the values that the tweens of `PlayContentAnimation` would have
    // reached, so both ways end in the same picture.
    itemTransform->SetLocalScale(itemIntroTargetScale);
    // Converts the position from fractions of the content area to units.
    itemTransform->SetLocalPosition(GetAbsolutePosition(itemIntroTargetPosition));
    itemHeaderCanvasGroup->SetAlpha(1);
    itemImageCanvasGroup->SetAlpha(1);
    SetBackgroundAlpha(1);
    StartFloating();
}

void FloatingRewardRevealViewPopulator::Exit() {
    // `std::exchange` returns the old value: false on the first call, and true on later ones,
    // which do nothing. Without this, repeated calls would restart the fade and run the exit of
    // the base class more than once.
    const bool isFirstCall = !std::exchange(hasExitStarted, true);
    if (isFirstCall)
        FadeBackground(1, 0, exitFadeOutDuration, {this, [this] { BaseRewardRevealViewPopulator::Exit(); }});
}

// `GetAbsolutePosition` converts the position from fractions of the content area to units.
void FloatingRewardRevealViewPopulator::StartFloating() {
    // The loop runs between the position at which the picture is now and `itemIdlePosition`.
    // Callers therefore put it at `itemIntroTargetPosition` first.
    Play(Tweens::MoveLocal(*itemTransform, GetAbsolutePosition(itemIdlePosition), itemIdleDuration)
             .WithEase(Ease::InOutSine)
             .WithLoops(Tween::forever, LoopType::Yoyo));
}

void FloatingRewardRevealViewPopulator::SetBackgroundAlpha(float alpha) const {
    backgroundCanvasGroup->SetAlpha(alpha);
    if (animatedBackground)
        animatedBackground->SetAlpha(alpha);
}

void FloatingRewardRevealViewPopulator::FadeBackground(float from, float to, float seconds,
                                                       const Callback<>& onComplete) {
    if (animatedBackground)
        Play(FadeCanvasGroup(animatedBackground, from, to, seconds));
    // Only this fade gets `onComplete`, because this background always exists. The callback thus
    // runs once, with or without an animated background.
    Play(FadeCanvasGroup(backgroundCanvasGroup, from, to, seconds, /*delay=*/0, onComplete));
}

void FloatingRewardRevealViewPopulator::Describe(Fields<FloatingRewardRevealViewPopulator>& fields) {
    using Self = FloatingRewardRevealViewPopulator;
    // The keys are independent of the names of the fields, such as "item" for `itemTransform`.
    // Renaming a field must leave its key as it is, or existing data no longer matches.
    fields.Inherit<BaseRewardRevealViewPopulator>()
        .Add("background", &Self::backgroundCanvasGroup)
        .Add("animatedBackground", &Self::animatedBackground)
        .Add("backgroundFadeInDuration", &Self::backgroundFadeInDuration)
        .Add("exitFadeOutDuration", &Self::exitFadeOutDuration)
        .Add("itemHeader", &Self::itemHeaderCanvasGroup)
        .Add("itemImage", &Self::itemImageCanvasGroup)
        .Add("item", &Self::itemTransform)
        .Add("itemIntroStartPosition", &Self::itemIntroStartPosition)
        .Add("itemIntroTargetPosition", &Self::itemIntroTargetPosition)
        .Add("itemIntroMoveDuration", &Self::itemIntroMoveDuration)
        .Add("itemIntroStartScale", &Self::itemIntroStartScale)
        .Add("itemIntroTargetScale", &Self::itemIntroTargetScale)
        .Add("itemIntroScaleDuration", &Self::itemIntroScaleDuration)
        // Despite this key, the position isn't an offset from the others.
        .Add("itemIdlePositionOffset", &Self::itemIdlePosition)
        .Add("itemIdleDuration", &Self::itemIdleDuration);
}

void SingleRewardRevealViewPopulator::PopulateContentDetails() {
    FloatingRewardRevealViewPopulator::PopulateContentDetails();
    // Adds the data of the reward's cell to the same `widgetData` that the base class has just
    // filled.
    RewardDetailWidgetDataFactory::PopulateReward(widgetData, reward, {.useSubCellIdentifiers = true});
}

void FurnitureRewardRevealViewPopulator::PopulateContentDetails() {
    FloatingRewardRevealViewPopulator::PopulateContentDetails();
    const Reward::Detail detail = *ICloneableRewardInfoExtensions::GetDetail(*reward);
    widgetData["name_text"] = detail.name;
    widgetData["description_text"] = detail.description;
    widgetData["furniture_image_address"] = detail.assetName;
    widgetData["rewards_number"] = reward->amount;
    // Looks up the kind of furniture by its id, not the single copy, so a further copy of a known
    // kind doesn't count as new.
    const bool isKnownKind = EquipmentStore::Instance().IsEquipmentUnboxed(reward->rewardId);
    widgetData["is_new_furniture"] = !isKnownKind;
    // A reward without a rarity is shown with rarity 0.
    PopulateRarity(ICloneableRewardInfoExtensions::GetRarity(*reward).value_or(0));

    // Has to run before the slot group is set below, so that the value for heroes is the one that
    // remains.
    FurnitureWidgetDataFactory::PopulateEquipmentCard(widgetData, reward->rewardId);
    // Here, all furniture of heroes belongs to the same slot group, whichever slot it is for.
    if (PelloryEquipmentExtension::Find(reward->rewardId)->equipmentType == EquipmentTypes::HERO)
        widgetData["furniture_slot_group"] = RAZEZE_FURNITURE_SLOT_TYPE;
}

// Registers just the two final classes. The class that they share serves only as their base, and
// its fields reach the registry through them.
const Registration floatingRewardRevealViewPopulator([](TypeRegistry& types) {
    types.Add<SingleRewardRevealViewPopulator>().Add<FurnitureRewardRevealViewPopulator>();
});

} // namespace Pellory
