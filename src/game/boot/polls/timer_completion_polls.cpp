#include "game/boot/polls/timer_completion_polls.h"

#include "foundation/logging/logging.h"
#include "game/boot/polls/poll_callbacks.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/api/poll_api.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/events/model/competitions/competition_service.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/records/duration_quest.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_api.h"
#include "game/home/model/city_store.h"
#include "game/research/model/requirement_store.h"
#include "runtime/random.h"

#include <cmath>

namespace Pellory {
namespace {

/// Whether the client has countdowns for this type of timer. There are none for the ranks of heroes, although the
/// server may send such timers.
bool IsTracked(TimerType timerType) {
    return TimerTrackingController::Instance().GetTrackerObservableDictionary(timerType) != nullptr;
}

/// Whether `stored`, which the store has now, is still the same timer, so that the server hasn't completed it yet. If
/// `stored` ends later than `timer`, it is another one, and has its own countdown.
bool IsSameTimer(const auto& timer, const auto& stored) {
    return stored && stored->completionDate <= timer.completionDate;
}

bool IsConstructionComplete(int64_t landId, const Construction& construction) {
    const CityStore& store = CityStore::Instance();
    const Ref<UserLandState> land = store.userLands.Get(landId);
    // A room that is being upgraded also has the state `BUILT`.
    if (!land || land->state != LandState::BUILT)
        return false;
    const Ref<Construction> stored = store.userConstructions.Get(landId);
    if (!stored)
        return land->buildingLevel >= construction.level;
    // A room has only one construction at a time. So if `stored` is another one, the server has completed
    // `construction`.
    return stored->level != construction.level || !IsSameTimer(construction, stored);
}

bool IsResearchComplete(int64_t id, const Research& research) {
    const RequirementStore& store = RequirementStore::Instance();
    // `researches` contains only those that are running.
    if (const Ref<Research> stored = store.researches.Get(id))
        return !IsSameTimer(research, stored);
    const Ref<UserRequirement> requirement = store.userRequirements.Get(id);
    const int currentLevel = requirement ? requirement->level : 0;
    return currentLevel >= research.level;
}

/// Whether the server has completed the hero's timer. This is so if the store no longer has the timer, or has a later
/// one. The hero's tier, rank and health aren't checked, because they may already have changed again.
bool IsHeroTimerComplete(const Ref<HeroTimer>& timer) {
    const HeroStore& store = HeroStore::Instance();
    if (timer.As<HeroTierTimer>())
        return !IsSameTimer(*timer, store.heroTierTimers.Get(timer->heroType));
    if (timer.As<HeroRankTimer>())
        return !IsSameTimer(*timer, store.heroRankTimers.Get(timer->heroType));
    return !IsSameTimer(*timer, store.heroHealingTimers.Get(timer->heroType));
}

PollAttempt FirstQuestPollAttempt(QuestType questType) {
    return {.id = static_cast<int64_t>(questType), .backOff = TimerCompletionPolls::DEFAULT_INITIAL_BACKOFF};
}

std::optional<int64_t> NextQuestRefreshTime(bool ofClan) {
    return ofClan ? DurationQuestStoreUtils::GetNextClanQuestRefresh()
                  : DurationQuestStoreUtils::GetNextCityQuestRefresh();
}

bool IsQuestRefreshComplete(bool ofClan, int64_t previousTime) {
    const int64_t nextTime = NextQuestRefreshTime(ofClan).value_or(0);
    const bool isRefreshPlanned = nextTime >= 1;
    const bool isInFuture = nextTime > TimeSyncStore::Instance().CurrentServerTimestamp();
    return !isRefreshPlanned || (isInFuture && nextTime > previousTime);
}

} // namespace

void TimerCompletionPolls::StartObserving() {
    const auto observeAndRun = [this](void (TimerCompletionPolls::*handler)(), auto&... sources) {
        (observations.Observe(sources, {this, handler}), ...);
        (this->*handler)();
    };
    HeroStore& heroes = HeroStore::Instance();
    // Any routines that polled quests have ended, because `PollController` ends all its routines when it is disabled.
    questTypesBeingPolled.Clear();
    observeAndRun(&TimerCompletionPolls::OnConstructionsUpdate, CityStore::Instance().userLands,
                  CityStore::Instance().userConstructions);
    observeAndRun(&TimerCompletionPolls::OnResearchUpdate, RequirementStore::Instance().researches);
    observeAndRun(&TimerCompletionPolls::OnHeroTierUpdate, heroes.userHeroes, heroes.heroTierTimers);
    observeAndRun(&TimerCompletionPolls::OnHeroRankUpdate, heroes.userHeroes, heroes.heroRankTimers);
    observeAndRun(&TimerCompletionPolls::OnHeroHealingUpdate, heroes.userHeroes, heroes.heroHealingTimers);
    observeAndRun(&TimerCompletionPolls::OnDurationQuestsUpdate, DurationQuestStore::Instance().durationQuestPacket);
    observeAndRun(&TimerCompletionPolls::OnGroupUpdate, GroupStore::Instance().activeGroupId);
    // Each phase of a competition has its own countdown. So `OnCompetitionsUpdate` must also run when the next phase
    // begins, even if the server has sent nothing new.
    observeAndRun(&TimerCompletionPolls::OnCompetitionsUpdate, CompetitionStore::Instance().competitionInstances,
                  CompetitionService::GetCompetitionPhaseObservable());
}

template <class Records, class IdOf>
void TimerCompletionPolls::ListenToAll(const Records& records, IdOf idOf, TimerType timerType, Poll poll) {
    if (!IsTracked(timerType))
        return;
    const bool isCompletedByPlayer =
        ConfigStore::Config().manualCompletionTimerTypes.Contains(static_cast<int>(timerType));
    if (isCompletedByPlayer)
        return;
    for (const auto& record : records.Values()) {
        const int64_t id = std::invoke(idOf, *record);
        const Ref<AbstractTimerTracker> tracker = TimerTrackingController::Instance().GetTracker(timerType, id);
        if (const Ref<TimerPollListener> listener = ListenerOf(tracker))
            listener->Update({this, poll}, record);
        else
            Listen(tracker, {this, poll}, {.id = id, .timedRecord = record, .backOff = DEFAULT_INITIAL_BACKOFF});
    }
}

void TimerCompletionPolls::OnConstructionsUpdate() {
    ListenToAll(CityStore::Instance().userConstructions, &Construction::landId, TimerType::CONSTRUCTION,
                &TimerCompletionPolls::PollConstruction);
}

void TimerCompletionPolls::OnResearchUpdate() {
    ListenToAll(RequirementStore::Instance().researches, &Research::researchId, TimerType::RESEARCH,
                &TimerCompletionPolls::PollResearch);
}

void TimerCompletionPolls::OnHeroTierUpdate() {
    ListenToAll(HeroStore::Instance().heroTierTimers, &HeroTimer::heroType, TimerType::HERO_TIER,
                &TimerCompletionPolls::PollHero);
}

void TimerCompletionPolls::OnHeroRankUpdate() {
    ListenToAll(HeroStore::Instance().heroRankTimers, &HeroTimer::heroType, TimerType::HERO_RANK,
                &TimerCompletionPolls::PollHero);
}

void TimerCompletionPolls::OnHeroHealingUpdate() {
    ListenToAll(HeroStore::Instance().heroHealingTimers, &HeroTimer::heroType, TimerType::HERO_HEALING,
                &TimerCompletionPolls::PollHero);
}

void TimerCompletionPolls::OnDurationQuestsUpdate() {
    const auto listen = [this](TimerType timerType, QuestType questType) {
        if (!IsTracked(timerType))
            return;
        const Ref<AbstractTimerTracker> tracker = TimerTrackingController::Instance().GetTracker(timerType, /*id=*/0);
        if (!ListenerOf(tracker))
            Listen(tracker, {this, &TimerCompletionPolls::BeginDurationQuestRefresh}, FirstQuestPollAttempt(questType));
    };
    listen(TimerType::QUESTING_CITY_DURATION_QUEST_REFRESH, QuestType::CITY_DURATION_QUEST);
    listen(TimerType::QUESTING_CLAN_DURATION_QUEST_REFRESH, QuestType::CLAN_DURATION_QUEST);
}

void TimerCompletionPolls::OnGroupUpdate() {
    // Refreshes the crew's quests now if they were due for a refresh while the player was in no crew.
    const std::optional<int64_t> refreshTime = NextQuestRefreshTime(/*ofClan=*/true);
    if (refreshTime > 0 && TimeSyncStore::Instance().TimeRemained(*refreshTime) <= TimeSpan::Zero())
        BeginDurationQuestRefresh(FirstQuestPollAttempt(QuestType::CLAN_DURATION_QUEST));
}

void TimerCompletionPolls::OnCompetitionsUpdate() {
    const Ref<AbstractTimerTracker> tracker = CompetitionService::GetNextUpdatingTimerTracker();
    if (!tracker)
        return;
    const Ref<CompetitionInstance> instance = CompetitionStore::Instance().competitionInstances.Get(tracker->Id());
    // A new listener polls after a random delay, so that the players don't all poll at the same time. After an update,
    // a listener polls without this delay.
    if (const Ref<TimerPollListener> listener = ListenerOf(tracker)) {
        listener->Update({this, &TimerCompletionPolls::PollCompetitions}, instance);
    } else {
        Listen(tracker, {this, &TimerCompletionPolls::PollCompetitionsWithJitter},
               {.id = tracker->Id(), .timedRecord = instance, .backOff = DEFAULT_INITIAL_BACKOFF});
    }
}

void TimerCompletionPolls::PollConstruction(const PollAttempt& attempt) {
    const Poll poll = &TimerCompletionPolls::PollConstruction;
    const auto isComplete = [attempt] {
        return IsConstructionComplete(attempt.id, *attempt.timedRecord.As<Construction>());
    };
    // `NoticesLastIdMap` tells the server the id of the latest notice that the client has in each category.
    CityAPI::PollLand(attempt.id, NoticeStoreUtils::NoticesLastIdMap(),
                      OnAnswer(PollAgainUnless(isComplete, poll, attempt, "Poll construction")),
                      PollLaterOnFailure(poll, attempt, "Error when polling construction: {0}"), /*retry=*/true);
}

void TimerCompletionPolls::PollResearch(const PollAttempt& attempt) {
    const Poll poll = &TimerCompletionPolls::PollResearch;
    const auto isComplete = [attempt] { return IsResearchComplete(attempt.id, *attempt.timedRecord.As<Research>()); };
    PollAPI::PollResearch(OnAnswer(PollAgainUnless(isComplete, poll, attempt, "Poll research")),
                          PollLaterOnFailure(poll, attempt, "Error when polling research: {0}"), /*retry=*/true);
}

void TimerCompletionPolls::PollHero(const PollAttempt& attempt) {
    const Poll poll = &TimerCompletionPolls::PollHero;
    const auto isComplete = [attempt] { return IsHeroTimerComplete(attempt.timedRecord.As<HeroTimer>()); };
    const Object& timer = *attempt.timedRecord;
    const auto timerType = ShortTypeName(typeid(timer));
    const std::string subject = Format("Poll hero of type {0}", timerType); // For the log.
    HeroAPI::GetHeroGamestate(attempt.id, OnAnswer(PollAgainUnless(isComplete, poll, attempt, subject)),
                              PollLaterOnFailure(poll, attempt, "Error when polling hero: {0}"), /*retry=*/true);
}

void TimerCompletionPolls::BeginDurationQuestRefresh(const PollAttempt& attempt) {
    // Doesn't start another poll if the client is already polling quests of this type. Otherwise, a poll could cause
    // the next one immediately, because its answer may contain a countdown that has already ended.
    if (questTypesBeingPolled.Add(attempt.id))
        PollDurationQuestRefresh(attempt);
}

void TimerCompletionPolls::PollDurationQuestRefresh(const PollAttempt& attempt) {
    // These attempts have the type of quest as their id.
    const auto questType = static_cast<QuestType>(attempt.id);
    const bool ofClan = questType == QuestType::CLAN_DURATION_QUEST;
    const std::optional<int64_t> refreshTime = NextQuestRefreshTime(ofClan);
    if (!refreshTime || (ofClan && !GroupService::IsInGroup())) {
        questTypesBeingPolled.Remove(attempt.id);
        return;
    }

    const Poll poll = &TimerCompletionPolls::PollDurationQuestRefresh;
    const auto tryToEndPolling = [=, this] {
        if (!IsQuestRefreshComplete(ofClan, *refreshTime))
            return false;
        questTypesBeingPolled.Remove(attempt.id);
        return true;
    };
    const auto getQuests = ofClan ? &DurationQuestAPI::GetClanQuests : &DurationQuestAPI::GetCityQuests;
    getQuests(OnAnswer(PollAgainUnless(tryToEndPolling, poll, attempt, "Duration quest refresh")),
              PollLaterOnFailure(poll, attempt, "Error when refreshing quests: {0}"), /*retry=*/true);
}

void TimerCompletionPolls::PollCompetitions(const PollAttempt& attempt) {
    // The call's own option `retry` repeats it only a few times. This polls again after any failure. Each call
    // concerns all competitions, so one such poll is enough, even if several calls have failed.
    const auto pollLater = [this, next = attempt.Next()] {
        if (!laterCompetitionsPoll || laterCompetitionsPoll->IsDone())
            laterCompetitionsPoll =
                StartRoutineIfOwnerIsActive(DelayedPollCallback(&TimerCompletionPolls::PollCompetitions, next));
    };
    const CompetitionStore& store = CompetitionStore::Instance();
    PollAPI::PollCompetitions(store.competitionInstances.Keys(), store.lastInstanceUpdatedDate, /*success=*/{},
                              CreatePollFailureCallback("Error polling competitions: {0}", {this, pollLater}),
                              /*retry=*/true);
}

void TimerCompletionPolls::PollCompetitionsWithJitter(const PollAttempt& attempt) {
    const float delay = std::floor(Random::Shared().Range(0.f, MAX_JITTER_DELAY));
    StartRoutineIfOwnerIsActive(DelayedPollCallback(&TimerCompletionPolls::PollCompetitions, attempt, delay));
}

Completion<> TimerCompletionPolls::PollAgainUnless(std::function<bool()> isComplete, Poll poll,
                                                   const PollAttempt& attempt, std::string subject) {
    return {this, [=, this, next = attempt.Next()] {
                if (isComplete())
                    return;
                StartRoutineIfOwnerIsActive(DelayedPollCallback(poll, next));
                Logging::LogWarning("{0}: {1} did not finish as expected.  Scheduling retry after {2}s",
                                    Logging::GetLogPrefix(owner.Get()), subject, next.backOff);
            }};
}

RemoteFailureCallback<> TimerCompletionPolls::PollLaterOnFailure(Poll poll, const PollAttempt& attempt,
                                                                 std::string_view errorFormat) {
    const auto pollLater = [this, poll, next = attempt.Next()] {
        StartRoutineIfOwnerIsActive(DelayedPollCallback(poll, next));
    };
    return CreatePollFailureCallback(errorFormat, {this, pollLater});
}

Routine TimerCompletionPolls::DelayedPollCallback(Poll poll, PollAttempt attempt, float delay) {
    co_await Seconds(delay + attempt.backOff);
    (this->*poll)(attempt);
}

Ref<RunningRoutine> TimerCompletionPolls::StartRoutineIfOwnerIsActive(Routine routine) {
    if (owner && owner->IsActiveAndEnabled())
        return owner->StartRoutine(std::move(routine));
    Logging::Log("{0}: Not starting a routine: the controller is no longer alive", Logging::GetLogPrefix(this));
    return nullptr;
}

} // namespace Pellory
