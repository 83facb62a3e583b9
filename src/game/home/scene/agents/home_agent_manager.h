#pragma once

#include "game/home/scene/agents/home_agent_tracker.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Lets a few of the posted heroes wander between the spots of the home, meet, go out and come back.
class HomeAgentManager final : public Component {
public:
    void StartObserving();
    void StopObserving() { observations.Clear(); }

    /// By hero type. A character who is fading out is no longer among them.
    const Dictionary<int, Ref<HomeAgentTracker>>& Agents() const { return agents; }

    static void Describe(Fields<HomeAgentManager>& fields);

protected:
    void OnCreate() override;

private:
    using Spot = HomeAgentSlotLocation;
    /// By `slotId`.
    using Spots = HashSet<int>;
    using Step = void (HomeAgentManager::*)(HomeAgentTracker&);

    void OnDataUpdate();
    bool HasRoom() const { return agents.Count() < slotLocationConfig.maxConcurrentRazezes; }
    std::vector<int> GetAvailableHeroIds() const;
    std::optional<int> GetRandomAvailableHeroId() const;
    Spot& GetRandomTargetLocation(const Spots& excluded);
    Spot& GetNextLocation(HomeAgentTracker& tracker);

    /// The character is on its way from `source` when the home opens, or else fades in where it was going.
    void CreateAgent(int heroId, const Spot& source, bool fadesIn);
    Ref<HomeCharacterAgentTask> NewTask(HomeAgentTracker& tracker, Step onArrival);
    void SendTo(HomeAgentTracker& tracker, Spot& spot, Step onArrival);
    void OnFirstArrival(HomeAgentTracker& tracker);
    void StartWandering(HomeAgentTracker& tracker);
    void OnArrival(HomeAgentTracker& tracker);
    /// Takes the next step after a random time, unless the character has been given another task by then.
    Routine Linger(Handle<HomeAgentTracker> tracker, Vector2 seconds, Step next);

    void ExecuteAppointment(HomeAgentTracker& lastToArrive);
    void EndAppointment(HomeAgentTracker& tracker);
    /// For everybody who is there or on the way, so that nobody waits for a partner who has left.
    void EndAppointmentAt(const Spot* spot);

    void SendAgentAway(HomeAgentTracker& tracker);
    void OnAgentAway(HomeAgentTracker& tracker);
    void TearDownAgent(HomeAgentTracker& tracker);
    Routine EnterBack(const Spot* exit);

    /// The parent of the characters, and the space of the spots.
    Handle<SceneNode> spawnTransform;
    Handle<HomeCharacterAgent> homeAgentPrefab;
    HomeAgentLocationConfig slotLocationConfig;

    Dictionary<int, Ref<HomeAgentTracker>> agents;
    ObservationSet observations;
    bool isFirstDataUpdate = true;
};

} // namespace Pellory
