/*
 * Shows the result of a mini game run: it hides the parts of the screen, brings them in with
 * overlapping animations while the points count up, and lets the player claim or retry. The caller
 * packs the result and two callbacks with `BuildArgs`, and `RuntimeSetup` has to unpack them
 * before populating starts, which already reads them. Both ways out share the flag `isLeaving`, so
 * only the first press counts, and both end in `DismissViewController`.
 */
#include "game/minigame/ui/mini_game_complete_populator.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/particles/interface_particles.h"
#include "engine/tween/tweens.h"
#include "game/core/audio/audio_controller.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr const char* SUCCESS_SFX = "stinger.razeze.move_in";
constexpr const char* FAIL_SFX = "stinger.razeze.move_out";
constexpr const char* SCORE_COUNTER_SFX = "stinger.minigame.score.counter";

} // namespace

ListRef MiniGameCompletePopulator::BuildArgs(bool won, int pointsEarned, int targetPoints,
                                             Callback<void(Handle<SceneNode>)> claim, Callback<> retry) {
    // The order must match `ReadArguments` in `RuntimeSetup`, as the list carries no names. The
    // callbacks are boxed so that they fit into a list of values.
    return {won, pointsEarned, targetPoints, Value::Box(std::move(claim)), Value::Box(std::move(retry))};
}

void MiniGameCompletePopulator::Describe(Fields<MiniGameCompletePopulator>& fields) {
    // The picture of the result looks like a post in a social network.
    using Self = MiniGameCompletePopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("title", &Self::title)
        .Add("score", &Self::scoreContainer)
        .Add("post", &Self::resultPicture)
        .Add("buttons", &Self::buttonsContainer)
        .Add("blackScreen", &Self::blackScreen)
        .Add("successParticles", &Self::successParticles)
        .Add("failParticles", &Self::failParticles)
        .Add("titleInitialY", &Self::titleInitialYPosition)
        .Add("titleTargetY", &Self::titleTargetYPosition)
        .Add("titleShowDelay", &Self::titleShowDelay)
        .Add("titleShowDuration", &Self::titleShowDuration)
        .Add("postInitialRotation", &Self::pictureInitialRotation)
        .Add("postTargetRotation", &Self::pictureTargetRotation)
        .Add("postScaleDuration", &Self::pictureScaleDuration)
        .Add("postRotationDuration", &Self::pictureRotationDuration);
}

void MiniGameCompletePopulator::RuntimeInitialize() {
    AddCallback("on_confirm", &MiniGameCompletePopulator::OnClaim);
    AddCallback("on_retry", &MiniGameCompletePopulator::OnRetry);
}

void MiniGameCompletePopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, levelWon, pointsEarned, targetPoints, Optional(onClaim), Optional(onRetry));
}

void MiniGameCompletePopulator::StartRuntimePopulating() {
    widgetData["retry_enabled"] = !levelWon;
    widgetData["is_won"] = levelWon;
    // The points still missing: with a target of 500 and 320 earned, the text gets 180.
    widgetData["fail_text"] = Format(scoreFailedText, targetPoints - pointsEarned);
    // `PlayEntrance` counts the points from 0.
    SetCurrentEarnedAmount(0);
    // Must run before `PlayEntrance`, whose tweens lead away from the values set here. Otherwise
    // the parts could already be in their final state, with nothing left to animate.
    HideEverything();
    PlayEntrance();
}

void MiniGameCompletePopulator::HideEverything() {
    title->GetRectTransform().SetAnchoredPosition({0, titleInitialYPosition});
    title->SetAlpha(0);
    scoreContainer->SetAlpha(0);
    resultPicture->SetAlpha(0);
    resultPicture->Node().SetLocalScale({});
    resultPicture->Node().SetLocalEulerAngles(pictureInitialRotation);
    buttonsContainer->SetLocalScale({});
}

// Starts all tweens at once, and only their delays stagger them.
void MiniGameCompletePopulator::PlayEntrance() {
    Tweens::MoveAnchoredY(title->GetRectTransform(), titleTargetYPosition, titleShowDuration);
    Tweens::Fade(*title, 1, titleShowDuration).WithDelay(titleShowDelay);
    Tweens::Fade(*scoreContainer, 1, scoreContainerShowDuration).WithDelay(scoreContainerShowDelay);
    // The cast drops the fraction, so 41.9 is shown as 41. `OnComplete` sets the exact total at
    // the end, as a float can't hold every int: 16777217 would become 16777216.
    Tweens::Between(0, static_cast<float>(pointsEarned), rollUpAnimationDuration,
                    {this, [this](float amount) { SetCurrentEarnedAmount(static_cast<int>(amount)); }})
        .WithDelay(scoreContainerShowDelay)
        .OnComplete({this, [this] { SetCurrentEarnedAmount(pointsEarned); }});
    Tweens::Fade(*resultPicture, 1, pictureScaleDuration);
    Tweens::Scale(resultPicture->Node(), 1, pictureScaleDuration).WithEase(Ease::OutBack);
    Tweens::RotateLocal(resultPicture->Node(), pictureTargetRotation, pictureRotationDuration);
    Tweens::Scale(*buttonsContainer, 1, buttonsContainerScaleDuration)
        .WithDelay(buttonsContainerScaleDelay)
        .WithEase(Ease::OutBack);
    AudioController::Play(levelWon ? SUCCESS_SFX : FAIL_SFX);
    (levelWon ? successParticles : failParticles)->Play();
}

void MiniGameCompletePopulator::SetCurrentEarnedAmount(int amount) {
    widgetData["earned_amount"] = amount;
    SetDirty();
    // After a win, plays a sound while the points are counted up, but not at every change.
    ++updatesSinceSound;
    // The count must exceed the interval: from a count of 0 and with an interval of 3, three calls
    // stay silent and the fourth plays the sound.
    if (levelWon && updatesSinceSound > soundInterval) {
        AudioController::Play(SCORE_COUNTER_SFX);
        updatesSinceSound = 0;
    }
}

void MiniGameCompletePopulator::OnClaim(const ListRef& args) {
    if (isLeaving)
        return;
    isLeaving = true;
    // Falls back to a default handle if the argument holds no node, so the claim callback may
    // receive one.
    const auto claimButton = args.Get(0).AsOrDefault<Handle<SceneNode>>();
    if (onClaim)
        onClaim(claimButton);
    DismissViewController();
}

void MiniGameCompletePopulator::OnRetry() {
    if (isLeaving)
        return;
    isLeaving = true;
    // Takes the input from the start of the fade, not only once the screen is black.
    blackScreen->SetBlocksRaycasts(true);
    // The callback for the retry waits for the end of the fade, so that the black screen covers
    // the change of views.
    Tweens::Fade(*blackScreen, 1, blackScreenFadeInDuration)
        .OnComplete({this, [this] {
                         onRetry.InvokeIfSet();
                         // The screen stays black for a moment, while the view of the next run opens.
                         Tweens::After(retryDelay, {this, &MiniGameCompletePopulator::DismissViewController});
                     }});
}

// Dismisses by layer, so other views in the layer of this one go as well.
void MiniGameCompletePopulator::DismissViewController() {
    ViewManager::Instance().DismissAllViewsInViewLayer(GetViewController()->viewHash);
}

const Registration miniGameCompletePopulator([](TypeRegistry& types) { types.Add<MiniGameCompletePopulator>(); });

} // namespace Pellory
