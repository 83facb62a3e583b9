#pragma once

#include "engine/tween/tween.h"
#include "game/home/scene/agents/home_agent_location_config.h"

namespace Pellory {

/// What `HomeAgentManager` knows of one character: its spot, its task and whom it is to meet. The configuration and
/// its spots are the manager's, and outlast the tracker.
class HomeAgentTracker final : public Object {
public:
    HomeAgentTracker(int heroId, Handle<HomeCharacterAgent> agent, const HomeAgentLocationConfig& config)
        : id(heroId), agent(std::move(agent)), config(config) {}

    int Id() const { return id; }
    HomeCharacterAgent& Agent() const { return *agent; }
    const Ref<HomeCharacterAgentTask>& CurrentTask() const { return task; }
    /// Where it has a position booked, whether or not it is there yet; or null.
    HomeAgentSlotLocation* Location() const { return location; }
    bool HasArrived() const { return arrivedToLocation; }
    void MarkArrived() { arrivedToLocation = true; }

    /// Books a position at the spot and makes that the task's target. The character is not told.
    void SetTarget(Ref<HomeCharacterAgentTask> newTask, HomeAgentSlotLocation& newLocation);
    void ClearLocation();
    void SetAnimation(HomeCharacterAnimationType type) { agent->SetTargetAnimationType(type); }
    /// Replaces a fade that is running.
    void Fade(float from, float to, float duration, Callback<> onComplete = {});
    /// Destroys the character.
    void TearDown();

    bool HasAppointment() const { return !appointmentAgents.empty(); }
    void AddAppointmentAgent(HomeAgentTracker& partner) { appointmentAgents.push_back(&partner); }
    /// The partners, once all have arrived; until then none.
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
