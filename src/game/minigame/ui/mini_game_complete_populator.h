#pragma once

#include "engine/math/vector.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class CanvasGroup;
class InterfaceParticles;
} // namespace Engine

namespace Pellory {

/// Shows the result of a run of a mini game. The player can claim the reward of a won run, or try again after a lost
/// run.
class MiniGameCompletePopulator final : public ViewWidgetPopulator {
public:
    /// Creates the arguments of the view. `claim` receives the button that the player has pressed.
    static ListRef BuildArgs(bool won, int pointsEarned, int targetPoints, Callback<void(Handle<SceneNode>)> claim,
                             Callback<> retry);

    static void Describe(Fields<MiniGameCompletePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void HideEverything();
    void PlayEntrance();
    void SetCurrentEarnedAmount(int amount);
    void OnClaim(const ListRef& args);
    void OnRetry();
    void DismissViewController();

    bool levelWon = false;
    int pointsEarned = 0;
    int targetPoints = 0;
    Callback<void(Handle<SceneNode>)> onClaim;
    Callback<> onRetry;

    Handle<CanvasGroup> title;
    Handle<CanvasGroup> scoreContainer;
    /// A picture that shows the result as a post of the streamer.
    Handle<CanvasGroup> resultPicture;
    Handle<SceneNode> buttonsContainer;
    Handle<CanvasGroup> blackScreen;
    Handle<InterfaceParticles> successParticles;
    Handle<InterfaceParticles> failParticles;

    float titleInitialYPosition = 90;
    float titleTargetYPosition = 0;
    float titleShowDelay = 0;
    float titleShowDuration = 0.5f;
    float scoreContainerShowDelay = 0.3f;
    float scoreContainerShowDuration = 0.4f;
    float pictureScaleDuration = 0.5f;
    float pictureRotationDuration = 0.5f;
    Vector3 pictureInitialRotation{0, 0, 25};
    Vector3 pictureTargetRotation{0, 0, -4};
    float buttonsContainerScaleDelay = 0.8f;
    float buttonsContainerScaleDuration = 0.4f;
    float blackScreenFadeInDuration = 0.4f;
    float retryDelay = 0.2f;
    float rollUpAnimationDuration = 1.5f;
    int soundInterval = 3;
    LocalizedString scoreFailedText{"ONLY {0} POINTS AWAY!"};

    int updatesSinceSound = 0;
    bool isLeaving = false;
};

} // namespace Pellory
