#include "game/home/scene/agents/home_agent_manager.h"

#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "foundation/collections/list_extension.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Returns the heroes who have a bedroom and aren't away, in the order of their rooms.
std::vector<int> HeroesAtHome() {
    std::vector<int> heroIds;
    for (const Ref<UserLandState>& land : CityService::PostableUserLands()) {
        const std::optional<int> heroId = HeroStoreUtils::GetHeroTypeInPost(land->landId);
        const Ref<UserHero> hero = heroId ? HeroStore::Instance().userHeroes.Get(*heroId) : nullptr;
        const bool isInTables = hero && HeroService::GetHeroTechTree(*heroId);
        if (isInTables && UserHeroExtension::IsHome(*hero))
            heroIds.push_back(*heroId);
    }
    return heroIds;
}

Wait RandomSeconds(Vector2 range) {
    return Seconds(Random::Shared().Range(range.x, range.y));
}

} // namespace

void HomeAgentManager::OnCreate() {
    slotLocationConfig.entranceLocation.Init(spawnTransform);
    for (Spot& spot : slotLocationConfig.slotLocations)
        spot.Init(spawnTransform);
}

void HomeAgentManager::StartObserving() {
    if (!IsActiveAndEnabled() || !HeroStore::TryInstance() || !CityStore::TryInstance())
        return;
    observations.Clear();
    observations.Observe(HeroStore::Instance().userHeroes, {this, &HomeAgentManager::OnDataUpdate});
    observations.Observe(CityStore::Instance().userLands, {this, &HomeAgentManager::OnDataUpdate});
    OnDataUpdate();
}

void HomeAgentManager::OnDataUpdate() {
    if (!HeroStore::TryInstance() || !CityStore::TryInstance())
        return;
    const std::vector<int> atHome = HeroesAtHome();
    SlotIds usedSlotIds;
    for (const int heroId : atHome) {
        if (agents.Contains(heroId) || !CanAddAgent())
            continue;
        if (isFirstDataUpdate) {
            // These heroes are already spread over the home. Each appears at `start`, and walks to another place.
            const Spot& start = GetRandomSpotExcept(usedSlotIds);
            usedSlotIds.Add(start.slotId);
            CreateAgent(heroId, &start, /*excludedTarget=*/start);
        } else {
            // Later heroes fade in at their target, which is any place but the entrance.
            CreateAgent(heroId, /*start=*/nullptr, /*excludedTarget=*/slotLocationConfig.entranceLocation);
        }
    }
    isFirstDataUpdate = false;

    for (const int heroId : agents.Keys()) {
        if (const Ref<HomeAgentTracker> tracker = agents.Get(heroId);
            tracker && std::ranges::count(atHome, heroId) == 0)
            SendAgentAway(*tracker);
    }
}

std::vector<int> HomeAgentManager::GetAvailableHeroIds() const {
    std::vector<int> available = HeroesAtHome();
    std::erase_if(available, [this](int heroId) { return !CanAddAgent() || agents.Contains(heroId); });
    return available;
}

std::optional<int> HomeAgentManager::GetRandomAvailableHeroId() const {
    const std::vector<int> available = GetAvailableHeroIds();
    return available.empty() ? std::nullopt : std::optional(ListExtension::GetRandomElement(available));
}

HomeAgentSlotLocation& HomeAgentManager::GetRandomSpotExcept(const SlotIds& excludedSlotIds) {
    std::vector<Spot>& spots = slotLocationConfig.slotLocations;
    const auto isExcluded = [&](const Spot& spot) { return excludedSlotIds.Contains(spot.slotId); };
    size_t index = GetRandomIndex<Spot>(spots, isExcluded);
    // If no position is free there, looks for the next allowed place that has one.
    for (size_t tries = 0; tries < spots.size(); ++tries) {
        if (spots[index].HasOpenPosition() && !isExcluded(spots[index]))
            break;
        index = (index + 1) % spots.size();
    }
    return spots.at(index);
}

HomeAgentSlotLocation& HomeAgentManager::ChooseNextSpot(HomeAgentTracker& tracker) {
    const Spot* currentSpot = tracker.Location();
    std::vector<Spot>& spots = slotLocationConfig.slotLocations;
    const auto meetingSpot = std::ranges::find_if(spots, [currentSpot](const Spot& spot) {
        return &spot != currentSpot && !spot.isExitLocation && spot.HasOpenPosition() && spot.HasUsedPositions();
    });
    const bool wantsToMeet = Random::Shared().Range(0.0f, 1.0f) <= slotLocationConfig.appointmentChance;
    if (!wantsToMeet || meetingSpot == spots.end())
        return GetRandomSpotExcept(currentSpot ? SlotIds{currentSpot->slotId} : SlotIds());

    // Makes an appointment with everybody who is at this place or on their way to it.
    for (const auto& [heroId, other] : agents) {
        if (other->Location() == &*meetingSpot) {
            other->AddAppointmentAgent(tracker);
            tracker.AddAppointmentAgent(*other);
        }
    }
    return *meetingSpot;
}

void HomeAgentManager::CreateAgent(int heroId, const Spot* start, const Spot& excludedTarget) {
    const Handle<HomeCharacterAgent> agent = Instantiate(*homeAgentPrefab, spawnTransform);
    const auto tracker = New<HomeAgentTracker>(heroId, agent, slotLocationConfig);
    agents.Add(heroId, tracker);

    const Ref<HomeCharacterAgentTask> task = NewTask(*tracker, &HomeAgentManager::OnFirstArrival);
    tracker->SetTarget(task, GetRandomSpotExcept({excludedTarget.slotId}));
    // Without a start, the character fades in at the target.
    task->sourcePosition = start ? start->GetAnyRandomPosition() : task->targetPosition;
    if (!start) {
        const auto fadeIn = [&newTracker = *tracker, seconds = slotLocationConfig.fadeInDuration](CharacterAgent&) {
            newTracker.Fade(/*from=*/0, /*to=*/1, seconds);
        };
        agent->onCharacterInitialized = {tracker, fadeIn};
    }
    const auto model = HeroExtension::GetInteriorCharacterAsset(*HeroExtension::GetHero(heroId));
    agent->Setup(model.value_or(CharacterAgent::DEFAULT_CHARACTER_ADDRESS), task);
}

Ref<HomeCharacterAgentTask> HomeAgentManager::NewTask(HomeAgentTracker& tracker, Step next) {
    const auto task = New<HomeCharacterAgentTask>();
    task->maxTravelDurationSeconds = slotLocationConfig.maxTravelDuration;
    const auto finishWalk = [this, next, walker = Handle<HomeAgentTracker>(&tracker)] {
        walker->MarkArrived();
        (this->*next)(*walker);
    };
    task->onArrival = {this, finishWalk};
    return task;
}

void HomeAgentManager::SendTo(HomeAgentTracker& tracker, Spot& spot, Step next) {
    tracker.SetTarget(NewTask(tracker, next), spot);
    tracker.Agent().UpdateTask(tracker.CurrentTask());
}

void HomeAgentManager::OnFirstArrival(HomeAgentTracker& tracker) {
    // While this character was on its first walk, another one may have arranged to meet it here. If the other one is
    // already waiting, the meeting must begin now.
    tracker.HasAppointment() ? StartAppointmentIfComplete(tracker) : StartWandering(tracker);
}

void HomeAgentManager::StartWandering(HomeAgentTracker& tracker) {
    // A character with an appointment stays here for now. `EndAppointmentAt` can call this again.
    if (tracker.HasAppointment())
        return;
    Spot& next = ChooseNextSpot(tracker);
    if (next.HasOpenPosition() && &next != tracker.Location())
        return SendTo(tracker, next, &HomeAgentManager::OnArrival);
    // No other place has a free position, so the character stays here and tries again later. It counts as having
    // arrived, so that others can meet it here.
    tracker.MarkArrived();
    StartRoutine(Linger(&tracker, slotLocationConfig.delayBeforeNextTravel, &HomeAgentManager::StartWandering));
}

void HomeAgentManager::OnArrival(HomeAgentTracker& tracker) {
    const Spot* spot = tracker.Location();
    if (tracker.HasAppointment()) {
        StartAppointmentIfComplete(tracker);
    } else if (spot && spot->isExitLocation) {
        TearDownAgent(tracker);
        StartRoutine(LetSomebodyReturn(spot));
    } else {
        StartRoutine(Linger(&tracker, slotLocationConfig.delayBeforeNextTravel, &HomeAgentManager::StartWandering));
    }
}

Routine HomeAgentManager::Linger(Handle<HomeAgentTracker> tracker, Vector2 seconds, Step next) {
    const Ref<HomeCharacterAgentTask> task = tracker->CurrentTask();
    co_await RandomSeconds(seconds);
    if (tracker && tracker->CurrentTask() == task)
        (this->*next)(*tracker);
}

void HomeAgentManager::StartAppointmentIfComplete(HomeAgentTracker& newcomer) {
    std::vector<Handle<HomeAgentTracker>> party = newcomer.BeginAppointment();
    // The party is empty until everybody has arrived.
    if (party.empty())
        return;
    party.push_back(&newcomer);
    const HomeCharacterAnimationType animation = slotLocationConfig.GetRandomAppointmentAnimation();
    for (const Handle<HomeAgentTracker>& member : party) {
        member->FaceAppointmentAgent();
        member->SetAnimation(animation);
    }
    StartRoutine(Linger(&newcomer, slotLocationConfig.appointmentDuration, &HomeAgentManager::EndAppointment));
}

void HomeAgentManager::EndAppointment(HomeAgentTracker& tracker) {
    if (tracker.HasAppointment())
        EndAppointmentAt(tracker.Location());
}

void HomeAgentManager::EndAppointmentAt(const Spot* spot) {
    // The characters who are already at this place can walk on now. Others can still be on their way to it, and finish
    // their walk first. `Location` returns this place for both.
    std::vector<Ref<HomeAgentTracker>> arrivedMembers;
    for (const auto& [heroId, member] : agents) {
        if (member->Location() != spot || !member->HasAppointment())
            continue;
        if (member->HasArrived())
            arrivedMembers.push_back(member);
        member->FinishAppointment();
    }
    for (const Ref<HomeAgentTracker>& member : arrivedMembers)
        StartWandering(*member);
}

void HomeAgentManager::SendAgentAway(HomeAgentTracker& tracker) {
    // `Location` is also the place to which a character is still walking.
    const Spot* destination = tracker.Location();
    const bool isAlreadyLeaving = destination == &slotLocationConfig.entranceLocation;
    if (isAlreadyLeaving)
        return;
    const Spot* meetingSpot = tracker.HasAppointment() ? destination : nullptr;
    tracker.FinishAppointment();
    SendTo(tracker, slotLocationConfig.entranceLocation, &HomeAgentManager::OnAgentAway);
    // `FinishAppointment` has ended the appointment only for this character.
    if (meetingSpot)
        EndAppointmentAt(meetingSpot);
}

void HomeAgentManager::OnAgentAway(HomeAgentTracker& tracker) {
    TearDownAgent(tracker);
    OnDataUpdate();
}

void HomeAgentManager::TearDownAgent(HomeAgentTracker& tracker) {
    const Ref<HomeAgentTracker> leaving = agents.Take(tracker.Id()).value();
    leaving->Agent().onCharacterInitialized = nullptr;
    leaving->Fade(/*from=*/1, /*to=*/0, slotLocationConfig.fadeOutDuration, {this, [leaving] { leaving->TearDown(); }});
}

Routine HomeAgentManager::LetSomebodyReturn(const Spot* exit) {
    co_await RandomSeconds(exit->delayBeforeEnteringBack);
    if (const std::optional<int> heroId = GetRandomAvailableHeroId())
        CreateAgent(*heroId, /*start=*/nullptr, /*excludedTarget=*/*exit);
}

void HomeAgentManager::Describe(Fields<HomeAgentManager>& fields) {
    using Self = HomeAgentManager;
    fields.Add("spawnTransform", &Self::spawnTransform)
        .Add("homeAgentPrefab", &Self::homeAgentPrefab)
        .Add("slotLocationConfig", &Self::slotLocationConfig);
}

const Registration homeAgentManager([](TypeRegistry& types) { types.Add<HomeAgentManager>(); });

} // namespace Pellory
