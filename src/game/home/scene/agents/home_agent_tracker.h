#pragma once

#include "engine/tween/tween.h"
#include "game/home/scene/agents/home_agent_location_config.h"

namespace Pellory {

/// A character of `HomeAgentManager`, with its place, its task and the characters that it is going to meet. The manager
/// must exist longer than the tracker, which refers to the manager's places and configuration.
class HomeAgentTracker final : public Object {
public:
    HomeAgentTracker(int heroId, Handle<HomeCharacterAgent> agent, const HomeAgentLocationConfig& config)
        : id(heroId), agent(std::move(agent)), config(config) {}

    int Id() const { return id; }
    HomeCharacterAgent& Agent() const { return *agent; }
    const Ref<HomeCharacterAgentTask>& CurrentTask() const { return task; }
    /// The place where the character has booked a position, even if it hasn't arrived there. Null if it has booked
    /// none.
    HomeAgentSlotLocation* Location() const { return location; }
    bool HasArrived() const { return arrivedToLocation; }
    void MarkArrived() { arrivedToLocation = true; }

    /// Sets a position at `newLocation` as the target of `newTask`, and books it, unless all positions there are taken.
    /// The caller must pass the task to the character.
    void SetTarget(Ref<HomeCharacterAgentTask> newTask, HomeAgentSlotLocation& newLocation);
    void ClearLocation();
    void SetAnimation(HomeCharacterAnimationType type) { agent->SetTargetAnimationType(type); }
    /// Fades the character from one opacity to another. Stops a fade that is still running.
    void Fade(float from, float to, float duration, Callback<> onComplete = {});
    /// Destroys the character.
    void TearDown();

    bool HasAppointment() const { return !appointmentAgents.empty(); }
    void AddAppointmentAgent(HomeAgentTracker& partner) { appointmentAgents.push_back(&partner); }
    /// Returns the characters whom this character meets, if all of them have arrived. Otherwise, returns an empty list.
    std::vector<Handle<HomeAgentTracker>> BeginAppointment() const;
    void FaceAppointmentAgent();
    void FinishAppointment();

private:
    int id;
    Handle<HomeCharacterAgent> agent;
    const HomeAgentLocationConfig& config;
    Ref<HomeCharacterAgentTask> task;
    HomeAgentSlotLocation* location = nullptr;
    std::optional<int> locationBookingId;
    bool arrivedToLocation = false;
    std::vector<Handle<HomeAgentTracker>> appointmentAgents;
    Tween fade;
};

} // namespace Pellory
