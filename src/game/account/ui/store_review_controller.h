#pragma once

#include "engine/frame/routine.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observation_set.h"

namespace Pellory {

enum class ReviewStoryType;

/// Has a character ask the player to review the game in the app store, unless it is too early to ask again. This
/// happens whenever the level of the unfolding "STORE_REVIEW" rises. The table "unfoldings" has the conditions for each
/// level.
///
/// Create the controller after the login. Otherwise the level that the login brings would count as a rise.
class StoreReviewController final : public SingletonBehaviour<StoreReviewController> {
public:
    /// Asks whether the player enjoys the game, and if so, asks for a review. Does nothing if it is too early. If
    /// `feedbackOnCancel` is true, a player who doesn't enjoy the game is offered the help desk.
    void PromptPreReview(bool feedbackOnCancel);
    /// The game can request only a few reviews a year, and notes each in a slot. Returns the slot for the next review,
    /// or null if it is too early to ask. See `PreferenceStore::ReviewSlots`.
    static std::optional<std::string> GetAvailableReviewSlot();

protected:
    void OnCreate() override;

private:
    void OnUnfoldingUpdate(int oldLevel, int newLevel);
    void PromptWhenNothingIsOpen();
    /// Has a character ask the player a question, such as whether they want to review the game. `story` selects the
    /// question. `onAnswer` receives true if the player accepts, and false if they decline.
    static void ShowConfirmationPopup(ReviewStoryType story, const Completion<void(bool)>& onAnswer);
    void PromptReview(const std::string& slot);
    static void PromptFeedback();
    static void OpenHelp();
    static Routine ShowNativeAndroidPrompt();

    ObservationSet observations;
    ObservationSet openViewsObservation;
};

} // namespace Pellory
