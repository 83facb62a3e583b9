#pragma once

#include "game/boot/polls/completion_polls.h"
#include "game/boot/polls/realm_object_batch_poll.h"

namespace Pellory {

struct Site;

/// Follows marches and activities to their ends: batches those whose countdown has finished, fetches the player's
/// state when one of theirs has gone, and fetches a combat's report and then its site.
class RealmCompletionPolls : public CompletionPolls {
public:
    RealmCompletionPolls();

    void StartObserving() override;

    // Whether the store has moved on from what it held then.

    static bool IsMarchPolled(const March& expected);
    static bool IsActivityPolled(const Activity& expected);
    static bool IsSitePolled(const Ref<Site>& expected);

    const Ref<MarchBatchPoll> marchBatchPoll;
    const Ref<ActivityBatchPoll> activityBatchPoll;

private:
    void OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& diff);
    void OnActivitiesUpdate(const Dictionary<RealmKey, Ref<Activity>>& diff);
    void ListenToMarch(const Ref<March>& march);
    void ListenToActivity(const Ref<Activity>& activity);

    void PollMarch(const Ref<March>& march, float initialDelay);
    void PollMarchOnClean(const PollAttempt& attempt);
    void PollActivity(const Ref<Activity>& activity, float initialDelay);
    void PollActivityOnClean(const PollAttempt& attempt, bool pollActivityData);
    void PollWorldUserState(const PollAttempt& attempt, const std::string& subject, PollCallback retry);

    void ScheduleActivityData(const PollAttempt& attempt, float delay, const Ref<Site>& expectedSite = nullptr);
    void PollActivityData(const PollAttempt& attempt, Ref<Site> expectedSite = nullptr);
    void PollActivityDataCallback(const PollAttempt& attempt, const Ref<Site>& expectedSite);

    /// The wait is the timer controller's, so it rests during a pause.
    void After(float seconds, std::function<void()> action);
};

} // namespace Pellory
