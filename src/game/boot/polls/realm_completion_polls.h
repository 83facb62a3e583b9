#pragma once

#include "game/boot/polls/completion_polls.h"
#include "game/boot/polls/realm_object_batch_poll.h"

namespace Pellory {

struct Site;

/// When the countdown of a march or an activity ends, polls the server for the new state. After that, also polls for
/// the results, such as the report of a fight.
class RealmCompletionPolls : public CompletionPolls {
public:
    RealmCompletionPolls();

    void StartObserving() override;

    // The next three functions return true if the object is no longer in the store, or has moved on since the state
    // `lastKnown`. Then no poll is needed.

    static bool IsMarchPolled(const March& lastKnown);
    static bool IsActivityPolled(const Activity& lastKnown);
    /// Also returns true if `lastKnown` is null.
    static bool IsSitePolled(const Ref<Site>& lastKnown);

    const Ref<MarchBatchPoll> marchBatchPoll;
    const Ref<ActivityBatchPoll> activityBatchPoll;

private:
    void OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& diff);
    void OnActivitiesUpdate(const Dictionary<RealmKey, Ref<Activity>>& diff);
    void ListenToMarch(const Ref<March>& march);
    void ListenToActivity(const Ref<Activity>& activity);

    void PollMarch(const Ref<March>& march, float initialDelay);
    void PollAfterMarch(const PollAttempt& attempt);
    void PollActivity(const Ref<Activity>& activity, float initialDelay);
    void PollAfterActivity(const PollAttempt& attempt, bool pollsReport);
    void PollWorldUserState(const PollAttempt& attempt, const std::string& nameInLog, PollCallback onFailure);

    void ScheduleReportPoll(const PollAttempt& attempt, float delay, const Ref<Site>& siteBeforePolls = nullptr);
    void PollReport(const PollAttempt& attempt, Ref<Site> siteBeforePolls = nullptr);
    void CheckReport(const PollAttempt& attempt, const Ref<Site>& siteBeforePolls);

    /// Runs `action` after this number of seconds. If the application is paused at that time, runs it when the
    /// application resumes.
    void After(float seconds, std::function<void()> action);
};

} // namespace Pellory
