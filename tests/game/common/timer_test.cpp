/*
 * Runs countdowns, the controller that ticks them and scheduled callbacks against a clock that the
 * tests move by hand. A Job holds absolute moments on the scale of Now(), a tracker derives its
 * state from them, and a manager turns a dictionary of jobs into the trackers that the controller
 * hands out. The tests change a job or let time pass, then read what a state log, a spy or the
 * list of executed callbacks has gathered. Ticks come at least a second after the last one, so an
 * announcement can lag behind the clock.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/records/timer_base.h"
#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using enum TimerState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// A timer type for which no feature has a manager.
constexpr TimerType jobType = TimerType::CRAFTING;

struct Job : Object {
    // The parameter finish hides the member of that name, so free gets a proper value although the
    // member finish is initialised after it. With both moments equal, a job has no free window
    // until a test moves free to an earlier moment.
    Job(int id, int start, int finish) : id(id), start(start), free(finish), finish(finish) {}

    int id;
    int start;
    int free;
    int finish;
    bool helpable = false;
    bool watchable = false;
};

template <class Base>
class JobTrackerOf : public TimerTrackerOf<Job, Base> {
public:
    JobTrackerOf(int64_t id, Ref<Job> job) : TimerTrackerOf<Job, Base>(id, jobType, job) {}

    // Only this method and FinishTime answer without a model. The ones below them dereference it,
    // so they may be called only while there is one.
    int GetDuration() const override { return model ? model->finish - model->start : 1; }
    int64_t FinishTime() const override { return model ? model->finish : Base::NEVER; }
    int64_t FreeStateTime() const override { return model->free; }
    bool CanBeHelped() const override { return model->helpable; }
    bool CanBeSpedUpWithVideo() const override { return model->watchable; }
    std::optional<int> GetScopeId() const override { return model->id; }

private:
    using TimerTrackerOf<Job, Base>::model;
};

using JobTracker = JobTrackerOf<AbstractTimerTracker>;
using FutureJobTracker = JobTrackerOf<AbstractServerTimerTracker>;

class JobManager : public TimerTrackerManagerOf<JobTracker> {
public:
    JobManager() : TimerTrackerManagerOf({jobType}) {}

    void StartObserving() override { Watch(jobs); }
    // Writing to jobs refreshes the trackers through Watch, but isValid and isAvailable are plain
    // fields: after changing them, a test has to call this itself or write to jobs.
    void RefreshTimers() override { UpdateTimerType(jobType, jobs, &Job::id, isValid); }
    bool GetCurrentAvailableState(TimerType) const override { return isAvailable; }

    ObservableDictionary<int, Ref<Job>> jobs;
    TrackerTest isValid;
    bool isAvailable = false;
};

struct StateLog : Object {
    // Registration doesn't report the present state, so the log begins with the first change after
    // it.
    explicit StateLog(AbstractTimerTracker& tracker) { tracker.ObserveState({this, &StateLog::Add}); }
    void Add(TimerState state) { states.push_back(state); }

    std::vector<TimerState> states;
};

class TimerTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The server's clock is an hour behind the client's. The test begins at a whole second of the server's time.
        Deliver(Format(R"({{"server_time": {0}}})", Now() - 3600));
        FrameAfter(0);
    }

    void FrameAfter(double seconds) {
        clock.AdvanceSeconds(seconds);
        FrameLoop::RunFrame();
    }

    // The job starts now, so JobOf(0) is finished from the beginning.
    static Ref<Job> JobOf(int seconds, int id = 1) { return New<Job>(id, Now(), Now() + seconds); }
    static TimerTrackingController& Controller() { return TimerTrackingController::Instance(); }

    static Ref<JobManager> AddManager() {
        const Ref<JobManager> manager = New<JobManager>();
        TimerTrackingController::RegisterTimerTrackerManager(manager);
        return manager;
    }

    TimerScheduledCallback RecordExecution(std::string name) {
        return [this, name] { executedCallbacks.push_back(name); };
    }

    std::vector<std::string> executedCallbacks;
};

TEST_F(TimerTest, FinishingOutranksTheFreeWindowWhichOutranksHelpAndThenVideo) {
    // Each row takes away the condition that won in the row before. With free and finish both at 0
    // all four apply and FINISHED wins; moving finish to 9 leaves the free window, open since now;
    // moving free to 5 leaves help, and so on down to a job that is merely running.
    const struct {
        int free, finish;
        bool helpable, watchable;
        TimerState expected;
    } cases[] = {{0, 0, true, true, STATE_FINISHED},
                 {0, 9, true, true, STATE_FREE},
                 {5, 9, true, true, STATE_HELPABLE},
                 {5, 9, false, true, STATE_VIDEO_WATCHABLE},
                 {5, 9, false, false, STATE_RUNNING}};
    for (const auto& each : cases) {
        const Ref<Job> job = JobOf(each.finish);
        job->free = Now() + each.free;
        job->helpable = each.helpable;
        job->watchable = each.watchable;
        EXPECT_EQ(New<JobTracker>(1, job)->State(), each.expected);
    }
}

TEST_F(TimerTest, CountsDownAndFinishesWithLessThanASecondLeft) {
    const auto tracker = New<JobTracker>(1, JobOf(4));
    StateLog stateLog(*tracker);

    FrameAfter(1.5);
    EXPECT_EQ(tracker->GetTimeRemaining(), 2);
    EXPECT_FLOAT_EQ(tracker->GetTimeRemainingFloat(), 2.5f);
    // The ratio counts whole seconds: 4 - 1.5 leaves 2.5, which becomes 2, and 2 / 4 is 0.5, where
    // the exact time would give 0.625.
    EXPECT_FLOAT_EQ(tracker->GetTimeRemainingRatio(), 0.5f);
    EXPECT_EQ(tracker->GetTimeRemainingFormatted(), "00:00:02");
    FrameAfter(1.5);
    EXPECT_THAT(stateLog.states, IsEmpty());
    FrameAfter(1);
    EXPECT_THAT(stateLog.states, ElementsAre(STATE_FINISHED));

    EXPECT_TRUE(tracker->UpdateModel(JobOf(1)));
    // A tenth of a second is too short for a tick. CheckState looks at the clock itself, finds 0.9
    // seconds left, which is 0 whole seconds, and ends the job.
    FrameAfter(0.1);
    EXPECT_TRUE(tracker->CheckState());
    EXPECT_THAT(stateLog.states, ElementsAre(STATE_FINISHED, STATE_RUNNING, STATE_FINISHED));
}

TEST_F(TimerTest, NobodyLearnsOfTheEndBeforeTheObserversOrHearsOfItTwice) {
    const auto manager = AddManager();
    manager->jobs.Put(1, JobOf(4));
    const Ref<AbstractTimerTracker> tracker = Controller().GetTracker(jobType, 1);
    StateLog stateLog(*tracker);
    FrameAfter(2.5);
    // The tick at 2.5 seconds makes the next one due at 3.5. At 3.4 only 0.6 seconds are left, but
    // the tracker still answers 1 and ongoing, so that no caller sees the end before the observers
    // are told. The tick at 3.5 ends it.
    FrameAfter(0.9);
    EXPECT_TRUE(tracker->IsOngoing()) << "between two ticks";
    EXPECT_EQ(tracker->GetTimeRemaining(), 1);
    FrameAfter(0.1);
    EXPECT_TRUE(tracker->IsReadyToComplete());

    // Moves the server's clock back, so the finish lies ahead again. A finished tracker must not
    // start over and announce its end a second time.
    Deliver(Format(R"({{"server_time": {0}}})", Now() - 9));
    FrameAfter(0.1);
    manager->RefreshTimers();
    EXPECT_EQ(tracker->GetTimeRemaining(), 0);
    EXPECT_THAT(stateLog.states, ElementsAre(STATE_FINISHED));
}

TEST_F(TimerTest, TickObserversNeedNoStateObserverAndHearNothingAfterTheEnd) {
    const auto tracker = New<JobTracker>(1, JobOf(3));
    Spy ticks;
    tracker->ObserveTicks(ticks.Observer());
    // An observer is called once as soon as it is added.
    EXPECT_EQ(ticks.TakeCount(), 1);

    FrameAfter(1);
    FrameAfter(0.9);
    EXPECT_EQ(ticks.TakeCount(), 1);
    FrameAfter(2);
    EXPECT_EQ(ticks.TakeCount(), 2) << "the tick, and a last one in the finished state";
    FrameAfter(2);
    EXPECT_EQ(ticks.TakeCount(), 0);
}

TEST_F(TimerTest, ARecordOfAnotherClassCountsAsNoModel) {
    const auto tracker = New<JobTracker>(1, nullptr);
    EXPECT_FALSE(tracker->UpdateModel(New<TimerBase>()));
    EXPECT_EQ(tracker->State(), STATE_UNSTARTED);
    EXPECT_EQ(tracker->GetTimeRemaining(), INT32_MAX);
    EXPECT_EQ(tracker->GetTimeRemainingRatio(), 1);
}

TEST_F(TimerTest, ATransactionAnnouncesOnlyTheLastStateAndAFakeCommitNone) {
    const auto tracker = New<JobTracker>(1, nullptr);
    StateLog stateLog(*tracker);
    {
        const TransactionScope transaction(*tracker);
        tracker->UpdateModel(JobOf(9));
        tracker->UpdateModel(JobOf(0));
    }
    tracker->BeginTransaction();
    tracker->UpdateModel(JobOf(9));
    // The fake commit keeps quiet about the return to RUNNING, so the log doesn't grow.
    tracker->CommitTransaction(true);
    EXPECT_THAT(stateLog.states, ElementsAre(STATE_FINISHED));
}

TEST_F(TimerTest, ATrackerCleanedDuringATickStaysCleaned) {
    const auto first = New<JobTracker>(1, JobOf(1));
    const auto second = New<JobTracker>(2, JobOf(60));
    StateLog stateLog(*second);
    // The first job ends at the tick and cleans the second from within its observer. If that same
    // tick judged the second by its model afterwards, the 59 seconds it has left would make it
    // RUNNING again.
    first->ObserveState([&](TimerState) { second->Clean(); });

    FrameAfter(1);
    EXPECT_EQ(second->State(), STATE_CLEANED);
    EXPECT_THAT(stateLog.states, ElementsAre(STATE_CLEANED));
    EXPECT_TRUE(second->IsReadyToComplete());
}

TEST_F(TimerTest, AFutureTimerStartsByItselfUnlessCleaned) {
    const auto tracker = New<FutureJobTracker>(1, New<Job>(1, Now() + 10, Now() + 60));
    const auto cleaned = New<FutureJobTracker>(2, New<Job>(2, Now() + 10, Now() + 60));
    cleaned->Clean();
    // Moves the start from 10 to 20 seconds. At 19 the old start is long past, so a tracker that
    // is still UNSTARTED shows that the new one counts.
    tracker->UpdateModel(New<Job>(1, Now() + 20, Now() + 60));

    FrameAfter(19);
    EXPECT_EQ(tracker->State(), STATE_UNSTARTED);
    EXPECT_EQ(tracker->GetTimeToStart(), 1);
    FrameAfter(1);
    EXPECT_EQ(tracker->State(), STATE_RUNNING);
    EXPECT_EQ(cleaned->State(), STATE_CLEANED);
}

TEST_F(TimerTest, IsNamedToTheServerByItsTypeAndScope) {
    const Ref<Job> job = JobOf(60, 7);
    const auto tracker = New<JobTracker>(7, job);
    const auto describesTracker = [&](std::string_view json) {
        return TimerBaseExtension::IsEquivalentTo(*FromJson<Ref<TimerBase>>(json), *tracker);
    };
    EXPECT_TRUE(describesTracker(R"({"timer_type": 9, "scope_id": 7, "fire_result_id": 0})"));
    EXPECT_FALSE(describesTracker(R"({"timer_type": 9, "scope_id": 7, "fire_result_id": 1})"));
    EXPECT_FALSE(describesTracker(R"({"timer_type": 1, "scope_id": 7})"));

    TimerAPI::RequestTimerHelps(tracker);
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/timer/request_timer_helps/")));
    // The tracker shares this record, so the change reaches CanBeHelped without an update of the
    // model.
    job->helpable = true;
    TimerAPI::RequestTimerHelps(tracker);
    ExpectCall("game/timer/request_timer_helps/", {{"timer_type", 9}, {"scope_id", 7}});
}

TEST_F(TimerTest, AManagerKeepsOneTrackerForEachRecord) {
    const auto manager = AddManager();
    manager->jobs.Put(1, JobOf(60));
    const auto first = Controller().GetTracker(jobType, 1);
    Spy changes(*Controller().GetTrackerObservableDictionary(jobType));

    manager->jobs.Put(1, JobOf(30));
    EXPECT_EQ(first->GetTimeRemaining(), 30);
    EXPECT_EQ(changes.TakeCount(), 0);
    manager->jobs.Put(1, JobOf(0));
    EXPECT_EQ(changes.TakeCount(), 1) << "a change of state";

    manager->isAvailable = true;
    manager->RefreshTimers();
    EXPECT_EQ(changes.TakeCount(), 1) << "a change of availability";

    manager->jobs.ReplaceBackingDictionary({{2, JobOf(60, 2)}});
    EXPECT_EQ(changes.TakeCount(), 1) << "one that came and one that went";
    EXPECT_EQ(first->State(), STATE_CLEANED);
    // Asking for an id without a record creates an unstarted tracker and keeps it, which is why
    // key 1 stands behind key 2 below.
    EXPECT_EQ(Controller().GetTracker(jobType, 1)->State(), STATE_UNSTARTED);
    EXPECT_THAT(Controller().GetTrackerObservableDictionary(jobType)->Keys(), ElementsAre(2, 1));
}

TEST_F(TimerTest, AManagersOwnTestDecidesWhichTrackersStay) {
    const auto manager = AddManager();
    manager->jobs.ReplaceBackingDictionary({{1, JobOf(60, 1)}, {2, JobOf(60, 2)}});
    const auto renewed = Controller().GetTracker(jobType, 1);
    const auto kept = Controller().GetTracker(jobType, 2);

    manager->isValid = [](int64_t id) { return id == 2; };
    // Removing the record triggers the refresh that applies the new test. Tracker 2 stays although
    // its record is gone. Tracker 1 is rejected and cleaned, but its record is still there, so a
    // new tracker takes its place.
    manager->jobs.Remove(2);
    EXPECT_EQ(kept->State(), STATE_RUNNING);
    EXPECT_EQ(renewed->State(), STATE_CLEANED);
    EXPECT_EQ(Controller().GetTracker(jobType, 1)->State(), STATE_RUNNING);
}

TEST_F(TimerTest, AManagerWaitsForTheControllerAndATypeKeepsItsFirst) {
    // Without a controller the first manager has to wait, and the later one for the same type is
    // refused with an error. If that empty manager had won, tracker 1 would be unstarted below,
    // not running.
    Controller().Node().DestroyImmediately();
    const auto manager = AddManager();
    manager->jobs.Put(1, JobOf(60));
    AddManager();

    SceneNode::Create("Timers")->AddComponent<TimerTrackingController>();
    const auto second = SceneNode::Create("Second")->AddComponent<TimerTrackingController>();
    RunFrames();
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("for TimerType:CRAFTING"), HasSubstr("Second instance awoken")));
    EXPECT_FALSE(second);
    EXPECT_EQ(Controller().GetTracker(jobType, 1)->State(), STATE_RUNNING);
    EXPECT_THROW(Controller().GetTracker(TimerType::TRAINING, 1), KeyNotFoundError);
}

TEST_F(TimerTest, CallbacksRunAtTheServersMomentUnlessCancelled) {
    Ref<ScheduledCallback> cancelledCallback;
    // Captures the handle by reference, since it is filled only on the next line. Both callbacks
    // are due at the same second, so the cancellation works only if the one scheduled first also
    // runs first.
    Controller().ScheduleCallback([&] { Controller().CancelScheduledCallback(cancelledCallback); }, Now() + 5);
    cancelledCallback = Controller().ScheduleCallback(RecordExecution("victim"), Now() + 5);
    Controller().ScheduleCallback([] { throw InvalidOperationError("broken"); }, Now() + 5);
    const auto replaced = Controller().ScheduleCallback(RecordExecution("replaced"), Now() + 2);
    // Passing the earlier callback cancels it: it was due after 2 seconds, yet nothing has run
    // after 4.
    Controller().ScheduleCallbackFromNow(RecordExecution("due"), 5, replaced);

    FrameAfter(4);
    EXPECT_THAT(executedCallbacks, IsEmpty());
    FrameAfter(1);
    FrameAfter(1);
    EXPECT_THAT(executedCallbacks, ElementsAre("due"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Failed to invoke scheduled callback")));
}

TEST_F(TimerTest, ACallbackThatSchedulesItselfInThePastRunsOnceATick) {
    int runs = 0;
    TimerScheduledCallback scheduleAgain;
    scheduleAgain = [&] {
        ++runs;
        // The moment 1 is long past, so the new callback is due at once. It has to wait for the
        // next tick, or this would never end.
        Controller().ScheduleCallback(scheduleAgain, 1);
    };
    Controller().ScheduleCallback(scheduleAgain, 1);
    FrameAfter(1);
    FrameAfter(1);
    EXPECT_EQ(runs, 2);
}

TEST_F(TimerTest, RestsDuringAPauseAndThenCatchesUpEarliestFirst) {
    const auto manager = AddManager();
    manager->jobs.Put(1, JobOf(10));
    Spy changes(*Controller().GetTrackerObservableDictionary(jobType));
    Controller().ScheduleCallbackFromNow(RecordExecution("late"), 20);
    Controller().ScheduleCallbackFromNow(RecordExecution("early"), 10);

    FrameLoop::SetPaused(true);
    FrameAfter(30);
    EXPECT_THAT(executedCallbacks, IsEmpty());
    FrameLoop::SetPaused(false);
    // No frame has run since the pause ended, so the tracker doesn't need one to catch up. The
    // callbacks wait for the next frames and then run by their due time, 10 before 20, not in the
    // order they were scheduled.
    EXPECT_EQ(Controller().GetTracker(jobType, 1)->State(), STATE_FINISHED);
    EXPECT_EQ(changes.TakeCount(), 1);
    RunFrames();
    EXPECT_THAT(executedCallbacks, ElementsAre("early", "late"));
}

TEST_F(TimerTest, GoesByTheServersTimeAgainAfterTheDevicesClockWasSet) {
    const auto manager = AddManager();
    manager->jobs.Put(1, JobOf(100));
    const AbstractTimerTracker& job = *Controller().GetTracker(jobType, 1);
    Controller().ScheduleCallbackFromNow(RecordExecution("soon"), 10);
    const int64_t serverTime = Now();
    Spy ticks;
    Controller().ObserveTicks(ticks.Observer());

    // Ticks have to go on although the clock jumped back an hour. Waiting for the old time to
    // return would take 3600 seconds.
    clock.SetUtcNow(clock.UtcNow().AddHours(-1));
    FrameAfter(1);
    FrameAfter(1);
    EXPECT_EQ(ticks.TakeCount(), 2);
    Deliver(Format(R"({{"server_time": {0}}})", serverTime + 11));
    FrameAfter(1);
    EXPECT_THAT(executedCallbacks, ElementsAre("soon"));

    // The device is an hour ahead until the server's time arrives again, so the job of 100 seconds
    // looks finished. With only about 14 of them gone by the server's clock, it must return to
    // running.
    clock.SetUtcNow(clock.UtcNow().AddHours(1));
    FrameAfter(1);
    EXPECT_EQ(job.State(), STATE_FINISHED);
    Deliver(Format(R"({{"server_time": {0}}})", serverTime + 14));
    FrameAfter(1);
    EXPECT_EQ(job.State(), STATE_RUNNING);
}

} // namespace
} // namespace Pellory
