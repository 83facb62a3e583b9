#include "game/account/ui/store_review_controller.h"

#include "engine/data/type_registry.h"
#include "game/account/model/helpshift_manager.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/story/scene/conversation_review_controller.h"
#include "platform/device/review_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// The next three values are in seconds: one day, 30 days, and 366 days plus one second.
constexpr int64_t leastTimeBetweenQuestions = 86400;
constexpr int64_t leastTimeBetweenReviews = 2592000;
constexpr int64_t leastTimeBetweenUsesOfSlot = 31622401;

int64_t ServerTimestamp() {
    return static_cast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp());
}

} // namespace

void StoreReviewController::OnCreate() {
    observations.ObserveKey(UnfoldingStore::Instance().userUnfoldings, UnfoldingStep::STORE_REVIEW,
                            {this, &StoreReviewController::OnUnfoldingUpdate});
}

void StoreReviewController::OnUnfoldingUpdate(int oldLevel, int newLevel) {
    if (newLevel > oldLevel)
        PromptWhenNothingIsOpen();
}

void StoreReviewController::PromptWhenNothingIsOpen() {
    auto& hasBlockingViews = ViewManager::Instance().hasBlockingViewsObservable;
    openViewsObservation.Clear();
    if (hasBlockingViews.Val())
        openViewsObservation.Observe(hasBlockingViews, {this, &StoreReviewController::PromptWhenNothingIsOpen});
    else
        PromptPreReview(/*feedbackOnCancel=*/true);
}

// The game requests at most three reviews a year, and stores the time of each in a slot.
std::optional<std::string> StoreReviewController::GetAvailableReviewSlot() {
    const PreferenceStore& preferences = PreferenceStore::Instance();
    const int64_t now = ServerTimestamp();
    if (now - preferences.LastReviewAskDate() < leastTimeBetweenQuestions ||
        now - preferences.LastReviewDate() < leastTimeBetweenReviews)
        return std::nullopt;
    for (const auto& [slot, lastUse] : preferences.ReviewSlots()) {
        if (now - lastUse >= leastTimeBetweenUsesOfSlot)
            return slot;
    }
    return std::nullopt;
}

// First asks whether the player enjoys the game. Only players who say yes are asked to rate it.
void StoreReviewController::PromptPreReview(bool feedbackOnCancel) {
    const std::optional<std::string> slot = GetAvailableReviewSlot();
    if (!slot)
        return;
    PreferenceStore::Instance().SetLastReviewAskDate(ServerTimestamp());
    const auto onAnswer = [self = Handle<StoreReviewController>(this), slot, feedbackOnCancel](bool isAccepted) {
        if (isAccepted && self)
            self->PromptReview(*slot);
        else if (!isAccepted && feedbackOnCancel)
            PromptFeedback();
    };
    ShowConfirmationPopup(ReviewStoryType::Intro, onAnswer);
}

void StoreReviewController::ShowConfirmationPopup(ReviewStoryType story, const Completion<void(bool)>& onAnswer) {
    ConversationReviewController::Instance().ShowReviewStory(
        story, [onAnswer] { onAnswer(/*isAccepted=*/true); }, [onAnswer] { onAnswer(/*isAccepted=*/false); });
}

void StoreReviewController::PromptReview(const std::string& slot) {
    const auto onAnswer = [self = Handle<StoreReviewController>(this), slot](bool isAccepted) {
        if (!isAccepted || !self)
            return;
        // The app store doesn't tell whether the player has rated the game, so the request itself uses up one of the
        // year's three slots.
        PreferenceStore::Instance().SetLastReviewDate(ServerTimestamp());
        PreferenceStore::Instance().SetReviewSlot(slot, ServerTimestamp());
        self->StartRoutine(ShowNativeAndroidPrompt());
    };
    // In this story, a character asks the player to rate the game in the app store.
    ShowConfirmationPopup(ReviewStoryType::Store, onAnswer);
}

void StoreReviewController::PromptFeedback() {
    ShowConfirmationPopup(ReviewStoryType::Help, [](bool isAccepted) {
        if (isAccepted)
            OpenHelp();
    });
}

void StoreReviewController::OpenHelp() {
    HelpshiftManager::Instance().ShowHelpConversations();
}

Routine StoreReviewController::ShowNativeAndroidPrompt() {
    const Ref<ReviewService::Operation> request = ReviewService::Current().RequestReviewFlow();
    co_await Until([request] { return request->isDone; });
    if (request->hasFailed)
        co_return;
    const Ref<ReviewService::Operation> review = ReviewService::Current().LaunchReviewFlow();
    // Keeps `review` alive until the player has closed the dialog.
    co_await Until([review] { return review->isDone; });
}

const Registration storeReviewController([](TypeRegistry& types) { types.Add<StoreReviewController>(); });

} // namespace Pellory
