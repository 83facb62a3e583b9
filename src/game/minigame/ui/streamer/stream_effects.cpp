/*
 * Turns events of the StreamerPopulator into tweens on the interface. LiveStreamingEffect goes
 * through three stages: OnStart sets up the start screen, OnCountdown locks it and parks the top
 * HUD out of view, and OnLevelStarted slides the HUD in and fades the start screen away. The last
 * stage relies on the position set by the one before. BonusModeEffect instead runs on each change
 * of bonus mode, and asks the populator for the present state. Both classes are local to this
 * source, so the registration at the end is what makes them known outside.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/particles/interface_particles.h"
#include "engine/scene/component.h"
#include "engine/text/text.h"
#include "engine/tween/sequence.h"
#include "engine/tween/tweens.h"
#include "foundation/localization/localized_string.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "runtime/random.h"

namespace Pellory {
namespace {

/// Animates the start screen, the text at the start of the stream, and the signs that the stream is live, such as the
/// number of viewers.
class LiveStreamingEffect final : public Component {
public:
    static void Describe(Fields<LiveStreamingEffect>& fields);

protected:
    void OnStart() override;

private:
    Routine StartViewersCounter();
    void OnCountdown();
    void OnLevelStarted();

    Handle<StreamerPopulator> streamerPopulator;
    Handle<CanvasGroup> blackScreen;
    Handle<CanvasGroup> startScreen;
    Handle<CanvasGroup> goLiveButton;
    Handle<CanvasGroup> liveIcon;
    Handle<SceneNode> closeButton;
    Handle<RectTransform> topHud;
    Handle<Text> countdownText;
    Handle<Text> viewersText;
    Handle<InterfaceParticles> hearts;

    float fadeOutDuration = 0.5f;
    float fadeOutDelay = 0.2f;
    float startScreenHideDuration = 0.4f;
    LocalizedString countdownLiveText{"You're now live!"};
    int maxViewersCount = 10000;
    // The shortest and longest wait, in seconds, between two steps of the viewer count.
    float viewersCountMinDuration = 0.01f;
    float viewersCountMaxDuration = 0.1f;
    float scaleDuration = 0.6f;
    float goLiveButtonHideDuration = 0.2f;
    float liveIconShowDuration = 0.4f;
    /// This and the next field are vertical positions relative to the top of the screen. Positive values lie above the
    /// screen.
    float topHudYInitialPosition = 200;
    float topHudYTargetPosition = -44;
    float topHudMoveDuration = 0.6f;
};

/// Shows lights at both sides of the screen when a bonus item appears, and hides them when a bonus item disappears.
class BonusModeEffect final : public Component {
public:
    static void Describe(Fields<BonusModeEffect>& fields);

protected:
    void OnStart() override;

private:
    void OnBonusMode();

    Handle<StreamerPopulator> streamerPopulator;
    Handle<CanvasGroup> overlay;
    std::vector<Handle<RectTransform>> sideBars;
    float bonusBarDuration = 0.6f;
    float bonusShowDuration = 0.6f;
    float bonusHideDuration = 0.6f;
    // Kept between events so that the next change of bonus mode can stop an animation that is
    // still running.
    Sequence effect;
};

} // namespace

void LiveStreamingEffect::Describe(Fields<LiveStreamingEffect>& fields) {
    // The member `goLiveButton` has the key "onLiveButton", so a rename of one must not be carried
    // over to the other blindly. Durations and positions are not listed and keep their defaults.
    fields.Add("game", &LiveStreamingEffect::streamerPopulator)
        .Add("blackScreen", &LiveStreamingEffect::blackScreen)
        .Add("startScreen", &LiveStreamingEffect::startScreen)
        .Add("onLiveButton", &LiveStreamingEffect::goLiveButton)
        .Add("liveIcon", &LiveStreamingEffect::liveIcon)
        .Add("closeButton", &LiveStreamingEffect::closeButton)
        .Add("topHud", &LiveStreamingEffect::topHud)
        .Add("countdownText", &LiveStreamingEffect::countdownText)
        .Add("viewersText", &LiveStreamingEffect::viewersText)
        .Add("hearts", &LiveStreamingEffect::hearts);
}

void LiveStreamingEffect::OnStart() {
    streamerPopulator->OnCountdownStarted.Add({this, &LiveStreamingEffect::OnCountdown});
    streamerPopulator->OnLevelStarted.Add({this, &LiveStreamingEffect::OnLevelStarted});
    // The count runs beside everything else and starts here, not at OnLevelStarted, so it has
    // already climbed when the level begins.
    StartRoutine(StartViewersCounter());
    liveIcon->SetAlpha(0);
    countdownText->SetText("");
    blackScreen->SetAlpha(1);
    Tweens::Fade(*blackScreen, 0, fadeOutDuration).WithDelay(fadeOutDelay);
    // The button stays at size 0 until the black screen has gone. With the defaults it starts to
    // grow at 0.7 s and settles at 1.3 s, after OutBack has carried it slightly past full size.
    goLiveButton->Node().SetLocalScale({});
    Tweens::Scale(goLiveButton->Node(), 1, scaleDuration)
        .WithDelay(fadeOutDelay + fadeOutDuration)
        .WithEase(Ease::OutBack);
}

// Adds one viewer per random wait and then ends, leaving the last number on screen. At the default
// waits, 0.055 s on average, reaching 10000 takes about 550 s or more, since a wait can't end
// between two frames.
Routine LiveStreamingEffect::StartViewersCounter() {
    for (int viewers = 1; viewers <= maxViewersCount; ++viewers) {
        viewersText->SetText(ToText(viewers));
        co_await Seconds(Random::Shared().Range(viewersCountMinDuration, viewersCountMaxDuration));
    }
}

void LiveStreamingEffect::OnCountdown() {
    closeButton->SetActive(false);
    // Placed without a tween, so the HUD is out of view before OnLevelStarted moves it. That move
    // changes y alone, so the x of 0 set here stays.
    topHud->SetAnchoredPosition({0, topHudYInitialPosition});
    countdownText->SetText(countdownLiveText);
    // Takes effect at once, while the fade needs 0.2 s. Without it, the button could be pressed
    // again as it disappears.
    goLiveButton->SetInteractable(false);
    Tweens::Fade(*goLiveButton, 0, goLiveButtonHideDuration);
}

void LiveStreamingEffect::OnLevelStarted() {
    Tweens::MoveAnchoredY(*topHud, topHudYTargetPosition, topHudMoveDuration).WithEase(Ease::OutBack);
    Tweens::Fade(*liveIcon, 1, liveIconShowDuration);
    hearts->Play();
    // A group with alpha 0 can still catch touches. Letting them through at once means that the
    // player needn't wait for the fade to end.
    startScreen->SetBlocksRaycasts(false);
    Tweens::Fade(*startScreen, 0, startScreenHideDuration);
}

void BonusModeEffect::Describe(Fields<BonusModeEffect>& fields) {
    fields.Add("game", &BonusModeEffect::streamerPopulator)
        .Add("overlay", &BonusModeEffect::overlay)
        .Add("sideBars", &BonusModeEffect::sideBars);
}

void BonusModeEffect::OnStart() {
    overlay->SetAlpha(0);
    // The overlay is inactive outside bonus mode. OnBonusMode activates it before the fade in, and
    // deactivates it after the fade out.
    overlay->Node().SetActive(false);
    streamerPopulator->OnBonusModeUpdated.Add({this, &BonusModeEffect::OnBonusMode});
}

void BonusModeEffect::OnBonusMode() {
    const bool isOn = streamerPopulator->BonusModeEnabled();
    // If a new bonus begins during the 0.6 s of hiding, the old sequence must not finish, because
    // its last step would switch off the overlay that is now being shown.
    effect.Kill();
    effect = Tweens::NewSequence();
    if (isOn)
        overlay->Node().SetActive(true);
    // The fade and the bars are all inserted at 0, so they run side by side. After an interruption
    // they carry on from the alpha and scale reached so far.
    effect.Insert(0, Tweens::Fade(*overlay, isOn ? 1 : 0, isOn ? bonusShowDuration : bonusHideDuration));
    // The bars of light at the sides of the screen grow from their middle, and shrink back to it when the bonus mode
    // ends.
    for (const Handle<RectTransform>& bar : sideBars)
        effect.Insert(0, Tweens::Scale(bar->Node(), isOn ? Vector3::One() : Vector3(1, 0, 1), bonusBarDuration));
    // Waits for the whole sequence, so the overlay isn't switched off before the slower of fade
    // and bars is done.
    if (!isOn)
        effect.OnComplete({this, [this] { overlay->Node().SetActive(false); }});
}

const Registration streamEffects([](TypeRegistry& types) { types.Add<LiveStreamingEffect>().Add<BonusModeEffect>(); });

} // namespace Pellory
