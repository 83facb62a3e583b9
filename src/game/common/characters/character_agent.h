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

/// Loads a character's model, and walks the character to the target of each task. By default, the speed is adjusted so
/// that the character arrives on time. The component's node needs a `PathFinder` and a `PathMover`.
class CharacterAgent : public Component {
public:
    static constexpr const char* ANIM_OFFSET_HASH = "AnimOffset";
    static constexpr const char* DEFAULT_CHARACTER_ADDRESS = "Heroes/Default/Character";
    static constexpr float SPEED_BUFFER_FACTOR = 1.1f;
    static constexpr float START_PARTWAY_THRESHOLD = 0.15f;
    static constexpr float START_PATH_THRESHOLD_SECONDS = 0.2f;
    static constexpr float PATH_FINISH_GRACE_PERIOD_SECONDS = 0.5f;

    /// Loads the character's model, and starts the first task without waiting for the model. If the character should
    /// have departed some time ago, it starts partway along its path.
    void Setup(const std::string& characterAddress, Ref<CharacterAgentTask> firstTask,
               const std::string& fallbackCharacterAddress = {});
    /// Gives the character a new task. If the target and the time limit are the same as before, the character doesn't
    /// start a new walk.
    void UpdateTask(Ref<CharacterAgentTask> newTask);
    void SetAlpha(float alpha);
    /// Stops the character and destroys its model. `Setup` can be called again afterwards.
    void TearDown();
    /// Forgets how far the character is with its task, but keeps the task itself.
    void ResetTaskState();

    bool IsMoving() const { return isOnTheWay; }
    DateTime GetTargetArrivalTime() const;
    bool EnoughTimeToStartPath() const;
    /// Returns the position that is `length` away from the start of the path, or the last corner if the path is
    /// shorter.
    static Vector3 GetPositionOnPath(const FoundPath& path, float length);

    static void Describe(Fields<CharacterAgent>& fields);

    /// Runs when the model has been loaded.
    Callback<void(CharacterAgent&)> onCharacterInitialized;

protected:
    // Overrides of the next three functions must call the base implementation.
    void OnCreate() override;
    void OnUpdate() override;
    virtual void FinishCharacterSetup();

    Ref<CharacterAgentTask> task;
    /// `animator` and `alphaGroup` are null until the model has been loaded. They stay null if the model lacks these
    /// components.
    Handle<Animator> animator;
    Handle<AlphaMaterialGroup> alphaGroup;

private:
    void LoadModel(const std::string& address, const std::string& fallbackAddress);
    void RequestPath();
    void OnPathFound(const FoundPath& path);
    /// Moves the character ahead to where it would be by now if it had departed on time. Returns the rest of the path.
    /// A short delay is ignored.
    FoundPath SkipMissedPart(const FoundPath& path);
    void SetSpeedForPath(float pathLength);
    bool IsOverdue() const;
    void TeleportAndArrive();
    void Arrive();
    void StartWalking();
    void StopWalking();
    void ApplyAnimationSpeed();
    void ApplyFixedFacing();

    float defaultMovementSpeed = 3;
    float defaultRotationSpeed = 10;
    float defaultAnimationSpeed = 1;

    Handle<PathMover> mover;
    Handle<PathFinder> pathFinder;
    Handle<SceneNode> model;
    /// The number of the latest request for a model. A model that was requested with an earlier number is discarded.
    int latestModelRequest = 0;
    std::optional<Vector3> fixedFacingDirection;
    std::optional<DateTime> plannedArrivalTime;
    std::optional<float> currSpeedBoostFactor;
    float secondsOnTheWay = 0;
    bool isFirstTask = true;
    bool isOnTheWay = false;
};

} // namespace Pellory
