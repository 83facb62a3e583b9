#pragma once

#include "engine/frame/routine.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observation_set.h"

namespace Pellory {

enum class ReviewStoryType;

/// Has a character ask for a review in the app store whenever the server unlocks another, though not too often. What it
/// remembers is in the preferences. It stands in the persistent scene, so that a login counts as no news.
class StoreReviewController final : public SingletonBehaviour<StoreReviewController> {
public:
    /// With `feedbackOnCancel`, a player who declines is offered the help desk.
    void PromptPreReview(bool feedbackOnCancel);
    /// Nothing when it is too early to ask.
    static std::optional<std::string> GetAvailableReviewSlot();

protected:
    void OnCreate() override;

private:
    void OnUnfoldingUpdate(int oldLevel, int newLevel);
    void PromptWhenNothingIsOpen();
    /// The callback gets whether the player accepted.
    static void ShowConfirmationPopup(ReviewStoryType story, const Completion<void(bool)>& onAnswer);
    void PromptReview(const std::string& slot);
    static void PromptFeedback();
    static void OpenHelp();
    static Routine ShowNativeAndroidPrompt();

    ObservationSet observations;
    ObservationSet openViewsObservation;
};

} // namespace Pellory
