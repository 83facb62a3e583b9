/*
 * Declares two components that animate the streaming interface, one for the start of the stream
 * and one for bonus mode. Each holds a handle to the StreamerPopulator, handles to the interface
 * parts it animates, and its own timings as fields with defaults. OnStart is the entry point of
 * both, and the private handlers have no parameters, so they have to look up any state they need.
 */
#pragma once

#include "engine/scene/component.h"
#include "engine/tween/sequence.h"
#include "foundation/localization/localized_string.h"

namespace Engine {
// Forward declarations are enough for these types, because the classes below hold them through
// Handle.
class CanvasGroup;
class InterfaceParticles;
class RectTransform;
class Text;
} // namespace Engine

namespace Pellory {

class StreamerPopulator;

/// The start screen, the words as the stream begins, and the signs that it is live.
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
    Handle<CanvasGroup> onLiveButton;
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
    float viewersCountMinDuration = 0.01f;
    float viewersCountMaxDuration = 0.1f;
    float scaleDuration = 0.6f;
    float onLiveButtonHideDuration = 0.2f;
    float liveIconShowDuration = 0.4f;
    /// From the top of the screen.
    float topHudYInitialPosition = 200;
    // A negative value lies below the upper edge, so with the defaults the HUD travels 244 units
    // downwards.
    float topHudYTargetPosition = -44;
    float topHudMoveDuration = 0.6f;
};

/// Lights at both sides while a bonus is out.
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
    float bonusBarShowDuration = 0.6f;
    float bonusShowDuration = 0.6f;
    float bonusHideDuration = 0.6f;
    // Held by value, unlike the parts above, which is why the header of Sequence has to be
    // included here.
    Sequence effect;
};

} // namespace Pellory
