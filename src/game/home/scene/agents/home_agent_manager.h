#pragma once

#include "game/home/scene/agents/home_agent_tracker.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Shows some of the heroes who live in the home as characters. They walk from place to place, meet each other, leave
/// the home and come back.
class HomeAgentManager final : public Component {
public:
    void StartObserving();
    void StopObserving() { observations.Clear(); }

    /// The keys are hero types. Characters who are fading out are not included.
    const Dictionary<int, Ref<HomeAgentTracker>>& Agents() const { return agents; }

    static void Describe(Fields<HomeAgentManager>& fields);

protected:
    void OnCreate() override;

private:
    using Spot = HomeAgentSlotLocation;
    /// Ids of places where characters can go; see `HomeAgentSlotLocation::slotId`.
    using SlotIds = HashSet<int>;
    using Step = void (HomeAgentManager::*)(HomeAgentTracker&);

    void OnDataUpdate();
    bool CanAddAgent() const { return agents.Count() < slotLocationConfig.maxConcurrentRazezes; }
    std::vector<int> GetAvailableHeroIds() const;
    std::optional<int> GetRandomAvailableHeroId() const;
    Spot& GetRandomSpotExcept(const SlotIds& excludedSlotIds);
    Spot& ChooseNextSpot(HomeAgentTracker& tracker);

    /// Adds a character, whose target is a random place other than `excludedTarget`. The character appears at `start`,
    /// and walks to the target. If `start` is null, it fades in at the target instead.
    void CreateAgent(int heroId, const Spot* start, const Spot& excludedTarget);
    /// This and the next function call `next` when the character has arrived.
    Ref<HomeCharacterAgentTask> NewTask(HomeAgentTracker& tracker, Step next);
    void SendTo(HomeAgentTracker& tracker, Spot& spot, Step next);
    void OnFirstArrival(HomeAgentTracker& tracker);
    void StartWandering(HomeAgentTracker& tracker);
    void OnArrival(HomeAgentTracker& tracker);
    /// Calls `next` after a random time, unless the character has got another task by then. `seconds` contains the
    /// minimum and the maximum time.
    Routine Linger(Handle<HomeAgentTracker> tracker, Vector2 seconds, Step next);

    /// Starts the meeting if everybody has arrived.
    void StartAppointmentIfComplete(HomeAgentTracker& newcomer);
    void EndAppointment(HomeAgentTracker& tracker);
    /// Ends the meeting at this place, also for characters who are still on their way to it.
    void EndAppointmentAt(const Spot* spot);

    void SendAgentAway(HomeAgentTracker& tracker);
    void OnAgentAway(HomeAgentTracker& tracker);
    void TearDownAgent(HomeAgentTracker& tracker);
    Routine LetSomebodyReturn(const Spot* exit);

    /// The parent node of the characters. The positions of all places are in its local space.
    Handle<SceneNode> spawnTransform;
    Handle<HomeCharacterAgent> homeAgentPrefab;
    HomeAgentLocationConfig slotLocationConfig;

    Dictionary<int, Ref<HomeAgentTracker>> agents;
    ObservationSet observations;
    bool isFirstDataUpdate = true;
};

} // namespace Pellory
