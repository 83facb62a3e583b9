#include "game/common/characters/character_agent.h"

#include "engine/animation/animator.h"
#include "engine/navigation/path_finder.h"
#include "engine/navigation/path_mover.h"
#include "foundation/logging/logging.h"
#include "game/common/characters/interior_character_facing_direction.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "ui/assets/asset_manager.h"
#include "ui/utility/alpha_material_controller.h"

namespace Pellory {
namespace {

DateTime Now() {
    return TimeSyncStore::Instance().CurrentServerTime();
}

float SecondsBetween(DateTime from, DateTime to) {
    return static_cast<float>((to - from).TotalSeconds());
}

} // namespace

void CharacterAgent::OnCreate() {
    mover = GetComponent<PathMover>();
    pathFinder = GetComponent<PathFinder>();
}

void CharacterAgent::Setup(const std::string& characterAddress, Ref<CharacterAgentTask> firstTask,
                           const std::string& fallbackCharacterAddress) {
    if (!mover)
        return;
    task = std::move(firstTask);
    fixedFacingDirection.reset();
    isFirstTask = true;
    LoadModel(characterAddress,
              fallbackCharacterAddress.empty() ? DEFAULT_CHARACTER_ADDRESS : fallbackCharacterAddress);

    StopWalking();
    // The character only walks if enough time is left until it must arrive.
    if (!task->sourcePosition || !EnoughTimeToStartPath())
        return TeleportAndArrive();
    mover->Teleport(*task->sourcePosition);
    RequestPath();
}

void CharacterAgent::LoadModel(const std::string& address, const std::string& fallbackAddress) {
    const auto onLoaded = [=, this, request = ++latestModelRequest](Handle<SceneNode> loadedModel) {
        const bool isOutdated = request != latestModelRequest;
        if (IsDestroyed() || isOutdated) {
            if (loadedModel)
                loadedModel->Destroy();
        } else if (loadedModel) {
            model = loadedModel;
            FinishCharacterSetup();
        } else if (!fallbackAddress.empty()) {
            Logging::LogError("[CharacterAgent] Cannot load character with address {0}. Loading fallback instead.",
                              address);
            LoadModel(fallbackAddress, /*fallbackAddress=*/{});
        }
    };
    AssetManager::Instantiate(address, /*releaseOnDestroy=*/true, InstanceCallback<>(this, onLoaded), &Node());
}

void CharacterAgent::FinishCharacterSetup() {
    animator = model->GetComponent<Animator>();
    alphaGroup = model->GetComponent<AlphaMaterialGroup>();
    ApplyAnimationSpeed();
    // Each character begins its animations at a random point, so that a group doesn't move in step.
    if (animator)
        animator->SetFloat(ANIM_OFFSET_HASH, Random::Shared().Range(0.0f, 1.0f));
    if (const auto facing = model->GetComponent<InteriorCharacterFacingDirection>())
        fixedFacingDirection = facing->lookDirection;
    ApplyFixedFacing();
    onCharacterInitialized.InvokeIfSet(*this);
}

void CharacterAgent::UpdateTask(Ref<CharacterAgentTask> newTask) {
    const Ref<CharacterAgentTask> oldTask = std::exchange(task, std::move(newTask));
    if (oldTask && task->TargetEquals(*oldTask))
        return;
    isFirstTask = false; // The first task comes from `Setup`.
    StopWalking();
    ResetTaskState();
    // The character only walks if enough time is left until it must arrive.
    if (EnoughTimeToStartPath())
        RequestPath();
    else
        TeleportAndArrive();
}

void CharacterAgent::SetAlpha(float alpha) {
    if (alphaGroup)
        alphaGroup->SetAlpha(alpha);
}

void CharacterAgent::TearDown() {
    if (model)
        model->Destroy();
    StopWalking();
    ResetTaskState();
    // Discards a model that is still being loaded.
    ++latestModelRequest;
    isFirstTask = true;
    model = nullptr;
    animator = nullptr;
    alphaGroup = nullptr;
    onCharacterInitialized = nullptr;
}

void CharacterAgent::ResetTaskState() {
    plannedArrivalTime.reset();
    currSpeedBoostFactor.reset();
    secondsOnTheWay = 0;
    isOnTheWay = false;
}

DateTime CharacterAgent::GetTargetArrivalTime() const {
    return task->targetArrivalTime.value_or(Now() + TimeSpan::FromSeconds(task->maxTravelDurationSeconds.value_or(0)));
}

bool CharacterAgent::EnoughTimeToStartPath() const {
    return SecondsBetween(Now(), GetTargetArrivalTime()) >= START_PATH_THRESHOLD_SECONDS;
}

Vector3 CharacterAgent::GetPositionOnPath(const FoundPath& path, float length) {
    return path.After(length).corners.front();
}

void CharacterAgent::RequestPath() {
    pathFinder->FindPath(Node().Position(), task->targetPosition, {this, &CharacterAgent::OnPathFound});
}

void CharacterAgent::OnPathFound(const FoundPath& path) {
    plannedArrivalTime = GetTargetArrivalTime();
    if (!EnoughTimeToStartPath())
        return TeleportAndArrive();
    mover->SetDestination(task->targetPosition);
    isOnTheWay = true;
    // If no path was found, the mover stays stopped, although it has a destination. `OnUpdate` still ends the task.
    if (path.HasError())
        return;
    // The first task may have begun before the character appeared. A later one starts where the character stands.
    const FoundPath remainingPath = isFirstTask ? SkipMissedPart(path) : path;
    mover->SetPath(remainingPath.corners);
    SetSpeedForPath(remainingPath.Length());
    StartWalking();
}

FoundPath CharacterAgent::SkipMissedPart(const FoundPath& path) {
    // A character that has missed more than a small part of its walk starts partway along the path.
    const DateTime now = Now();
    const DateTime departure = std::min(task->sourceDepartureTime.value_or(now), now);
    const float missedFraction = SecondsBetween(departure, now) / SecondsBetween(departure, *plannedArrivalTime);
    if (missedFraction <= START_PARTWAY_THRESHOLD)
        return path;
    const FoundPath remainingPath = path.After(path.Length() * missedFraction);
    mover->Teleport(remainingPath.corners.front());
    return remainingPath;
}

void CharacterAgent::SetSpeedForPath(float pathLength) {
    const float speedToArriveOnTime = pathLength / SecondsBetween(Now(), *plannedArrivalTime);
    // `SPEED_BUFFER_FACTOR` makes the character arrive a little early.
    float boostFactor = speedToArriveOnTime / defaultMovementSpeed * SPEED_BUFFER_FACTOR;
    // If the task has no arrival time, `plannedArrivalTime` is the end of its time limit. The character may then walk
    // faster than normal, but not slower.
    const bool wouldSlowDown = !task->targetArrivalTime && boostFactor < 1;
    if (task->disableSpeedScaling || wouldSlowDown)
        boostFactor = 1;
    currSpeedBoostFactor = boostFactor;
    mover->maxSpeed = boostFactor * defaultMovementSpeed;
    mover->rotationSpeed = boostFactor * defaultRotationSpeed;
    ApplyAnimationSpeed();
}

void CharacterAgent::OnUpdate() {
    if (!isOnTheWay)
        return;
    secondsOnTheWay += Time::UnscaledDeltaTime();
    if (mover->HasReachedDestination())
        return Arrive();
    if (!IsOverdue())
        return;
    if (task->disableTeleportWhenTimeLimitExceeded)
        Arrive(); // Ends the task, although the character hasn't reached its target.
    else
        TeleportAndArrive();
}

bool CharacterAgent::IsOverdue() const {
    // The character is late from its arrival time on or, if it has none, from the end of its time limit on.
    const float secondsLate = task->targetArrivalTime ? SecondsBetween(*task->targetArrivalTime, Now())
                                                      : secondsOnTheWay - task->maxTravelDurationSeconds.value_or(0);
    return secondsLate >= PATH_FINISH_GRACE_PERIOD_SECONDS;
}

void CharacterAgent::TeleportAndArrive() {
    mover->Teleport(task->targetPosition);
    Arrive();
}

void CharacterAgent::Arrive() {
    // Without an orientation, the character stays where it is, even if this isn't the target.
    if (task->targetOrientation)
        mover->MoveNodeTo(task->targetPosition, *task->targetOrientation);
    ApplyFixedFacing();
    StopWalking();
    ResetTaskState(); // This keeps `task`, but resets the factor for the animation speed.
    ApplyAnimationSpeed();
    task->onArrival.InvokeIfSet();
}

void CharacterAgent::StartWalking() {
    mover->isStopped = false;
}

void CharacterAgent::StopWalking() {
    if (mover)
        mover->isStopped = true;
    // Cancels a path search that is still running. Its result would make the character walk again.
    if (pathFinder)
        pathFinder->CancelRequest();
}

void CharacterAgent::ApplyAnimationSpeed() {
    if (animator)
        animator->SetSpeed(currSpeedBoostFactor.value_or(1) * defaultAnimationSpeed);
}

void CharacterAgent::ApplyFixedFacing() {
    if (model && fixedFacingDirection)
        model->SetRotation(Quaternion::LookRotation(*fixedFacingDirection));
}

void CharacterAgent::Describe(Fields<CharacterAgent>& fields) {
    fields.Add("defaultMovementSpeed", &CharacterAgent::defaultMovementSpeed)
        .Add("defaultRotationSpeed", &CharacterAgent::defaultRotationSpeed)
        .Add("defaultAnimationSpeed", &CharacterAgent::defaultAnimationSpeed);
}

} // namespace Pellory
