#pragma once

#include "engine/scene/component.h"
#include "game/common/characters/character_agent_task.h"

namespace Engine {
class Animator;
class PathFinder;
class PathMover;
struct FoundPath;
} // namespace Engine

namespace Nuvo {
class AlphaMaterialGroup;
}

namespace Pellory {

/// Loads a character's model and walks it to the target of each task, at the pace that gets it there on time.
/// Its node needs a `PathFinder` and a `PathMover`.
class CharacterAgent : public Component {
public:
    static constexpr const char* ANIM_OFFSET_HASH = "AnimOffset";
    static constexpr const char* DEFAULT_CHARACTER_ADDRESS = "Heroes/Default/Character";
    static constexpr float SPEED_BUFFER_FACTOR = 1.1f;
    static constexpr float START_PARTWAY_THRESHOLD = 0.15f;
    static constexpr float START_PATH_THRESHOLD_SECONDS = 0.2f;
    static constexpr float PATH_FINISH_GRACE_PERIOD_SECONDS = 0.5f;

    /// The walk begins at once, without waiting for the model. One that is under way is joined where it would be.
    void Setup(const std::string& characterAddress, Ref<CharacterAgentTask> firstTask,
               const std::string& fallbackCharacterAddress = {});
    /// A task with the present target leaves the movement as it is.
    void UpdateTask(Ref<CharacterAgentTask> newTask);
    void SetAlpha(float alpha);
    /// Drops the model; a later `Setup` starts afresh.
    void TearDown();
    void ResetTaskState();

    bool IsMoving() const { return isMoving; }
    DateTime GetTargetArrivalTime() const;
    bool EnoughTimeToStartPath() const;
    /// The last corner, when the path is shorter.
    static Vector3 GetPositionOnPath(const FoundPath& path, float length);

    static void Describe(Fields<CharacterAgent>& fields);

    /// Runs once the model is ready.
    Callback<void(CharacterAgent&)> onCharacterInitialized;

protected:
    // An override of these calls the one here.
    void OnCreate() override;
    void OnUpdate() override;
    virtual void FinishCharacterSetup();

    Ref<CharacterAgentTask> task;
    /// These two are null until the model is ready, or if it lacks them.
    Handle<Animator> animator;
    Handle<AlphaMaterialGroup> alphaGroup;

private:
    void LoadModel(const std::string& address, const std::string& fallbackAddress);
    void RequestPath();
    void OnPathFound(const FoundPath& path);
    /// Returns what is left to walk.
    FoundPath JoinWalkUnderWay(const FoundPath& path);
    void SetPace(float length);
    bool IsOverdue() const;
    void TeleportAndArrive();
    void Arrive();
    void ActivateAI();
    void DeactivateAI();
    void ApplyAnimationSpeed();
    void ApplyFixedFacing();

    float defaultMovementSpeed = 3;
    float defaultRotationSpeed = 10;
    float defaultAnimationSpeed = 1;

    Handle<PathMover> mover;
    Handle<PathFinder> pathFinder;
    Handle<SceneNode> model;
    /// Tells the model that is wanted from one that was asked for before a tear-down.
    int modelRequest = 0;
    std::optional<Vector3> fixedFacingDirection;
    std::optional<DateTime> targetArrivalTime;
    std::optional<float> currSpeedBoostFactor;
    float secondsOnTheWay = 0;
    bool isFirstTask = true;
    bool isMoving = false;
};

} // namespace Pellory
