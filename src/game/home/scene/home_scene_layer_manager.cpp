#include "game/home/scene/home_scene_layer_manager.h"

#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "foundation/pools/base_object_pool.h"
#include "game/core/audio/audio_controller.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

constexpr const char* floorChangeSound = "home.floor.change";

void SetUpLayer(RoomLayerController& layer, int layerNum) {
    // `Setup` counts the floors with bedrooms separately, from 0.
    layer.Setup(std::max(layerNum - 1, 0));
    layer.EnableUI();
}

void EnableLayer(RoomLayerController& layer) {
    layer.SetUIOpacity(1);
    layer.EnableUIInteraction();
}

void RemoveLayer(RoomLayerController& layer) {
    layer.DisableUI();
    layer.Teardown();
    // Only the floors with bedrooms come from a pool.
    if (layer.GetLayerType() == LayerType::Razeze)
        layer.GetComponent<BasePoolableObject>()->Despawn();
    else
        layer.Node().SetActive(false);
}

Tween FadeInterface(const Handle<RoomLayerController>& layer, float from, float to, const TimedCurve& timing) {
    return timing.ApplyTo(Tweens::Between(from, to, timing.duration, {layer, &RoomLayerController::SetUIOpacity}));
}

} // namespace

void HomeSceneLayerManager::OnCreate() {
    SetInstance(this);
    currLayer = mainLayer;
    homeCamera->SetDelegate(this);
}

void HomeSceneLayerManager::OnStart() {
    afterStart = true;
    Setup();
}

void HomeSceneLayerManager::OnEnable() {
    if (afterStart)
        Setup();
}

void HomeSceneLayerManager::OnDisable() {
    if (CityStore* store = CityStore::TryInstance())
        store->userLands.RemoveObservation({this, &HomeSceneLayerManager::CountLayers});
}

void HomeSceneLayerManager::Setup() {
    SetUpLayer(*currLayer, currLayerNum);
    currLayer->EnableUIInteraction();
    CityStore::Instance().userLands.Observe({this, &HomeSceneLayerManager::CountLayers});
    CountLayers();
}

void HomeSceneLayerManager::CountLayers() {
    const auto rooms = static_cast<int>(CityService::PostableUserLands().size());
    totalLayers = (rooms + roomyRoomsPerLayer - 1) / roomyRoomsPerLayer + 1;
    totalLayersObservable.NotifyObserversSafe();
}

int HomeSceneLayerManager::GetLayerOfBedroom(int landId) const {
    const std::vector<Ref<UserLandState>> bedrooms = CityService::PostableUserLands();
    const auto bedroom = std::ranges::find_if(bedrooms, [=](const auto& land) { return land->landId == landId; });
    // Returns the last floor if there is no bedroom on the land. `bedroom` is then the end of the list.
    return std::min(static_cast<int>(bedroom - bedrooms.begin()) / roomyRoomsPerLayer + 1, totalLayers - 1);
}

bool HomeSceneLayerManager::CanTransitionToLayer(int layerNum) const {
    if (layersDisabled)
        return false;
    return layerNum < currLayerNum ? layerNum >= 0 : layerNum < totalLayers;
}

void HomeSceneLayerManager::GoToLayer(int targetLayerNum, Completion<> onTransitionComplete) {
    EndActiveTweens();
    if (targetLayerNum == currLayerNum || !CanTransitionToLayer(targetLayerNum) ||
        !PrepareLayerTransition(targetLayerNum))
        return onTransitionComplete();

    layerTransition = CreateLayerTransition();
    // `CreateLayerTransition` doesn't move the camera up or down to the floor, so this is added here. The forward axis
    // of the camera's bounds points up in the home.
    layerTransition
        .Insert(0,
                homeCamera->TranslateCameraBoundsOnForwardAxisWithAnimation(HeightOf(targetLayerNum), cameraMoveTiming,
                                                                            /*skippedSeconds=*/0,
                                                                            /*resetHorizontalOffset=*/true))
        .AppendCallback({this, &HomeSceneLayerManager::CommitLayerChange})
        .OnComplete({this, [onTransitionComplete] { onTransitionComplete(); }})
        .Play();
    AudioController::Play(floorChangeSound);
}

void HomeSceneLayerManager::GoToLayer(LayerType layerType, int layerIndex, Completion<> onTransitionComplete) {
    if (layerType == LayerType::Razeze || layerType == LayerType::Main)
        GoToLayer(layerType == LayerType::Main ? 0 : layerIndex + 1, std::move(onTransitionComplete));
    else
        Logging::LogError("Failed going to unsupported layer type {0} index {1}", layerType, layerIndex);
}

void HomeSceneLayerManager::MoveBy(int floors) {
    // Ends a running change of the floor first, because `currLayerNum` is the number of the old floor until the change
    // has ended.
    EndActiveTweens();
    GoToLayer(currLayerNum + floors);
}

void HomeSceneLayerManager::EndActiveTweens() {
    if (isPeekingAtNextLayer)
        RollbackLayerChange();
    // Completes floor changes until none is running, because the callback of a completed change may start another one.
    while (const Sequence running = std::exchange(layerTransition, {}))
        running.Complete();
}

void HomeSceneLayerManager::ReleaseFocus() {
    currLayer->AbandonFurnitureSlots();
    homeCamera->ReleaseCameraTarget();
}

float HomeSceneLayerManager::GetPeekProgress(float overscrollAmount) const {
    const float progress = std::abs(overscrollAmount) / overscrollRequiredForMaxPeek;
    // A peek never reaches 1, because the floor would then have changed completely.
    return std::max(std::min({progress, maxPeekProgress, 0.99f}), 0.0f);
}

void HomeSceneLayerManager::HandleVerticalOverscrollUpdate(float overscrollAmount) {
    const bool isOverscrolled = std::abs(overscrollAmount) > 1e-4f;
    const int direction = overscrollAmount > 0 ? 1 : -1;
    const bool continuesPeek = isPeekingAtNextLayer && isOverscrolled && upcomingLayerNum == currLayerNum + direction;
    // A peek shows the beginning of the change to the next floor. If this overscroll doesn't continue it,
    // `EndActiveTweens` undoes it. Any other running change of the floor is completed.
    if (!continuesPeek)
        EndActiveTweens();
    if (!isOverscrolled || !CanTransitionToLayer(currLayerNum + direction))
        return;

    if (!isPeekingAtNextLayer) {
        if (!PrepareLayerTransition(currLayerNum + direction))
            return;
        layerTransition = CreateLayerTransition();
        isPeekingAtNextLayer = true;
    }
    layerTransition.GoTo(GetPeekProgress(overscrollAmount) * layerTransition.Duration());
}

bool HomeSceneLayerManager::HandleVerticalOverscrollEnd(float overscrollAmount) {
    if (!isPeekingAtNextLayer || std::abs(overscrollAmount) < transitionOverscrollThreshold)
        return false;
    FinishTransition(overscrollAmount);
    return true;
}

// Plays the rest of the transition after the player has stopped dragging.
void HomeSceneLayerManager::FinishTransition(float overscrollAmount) {
    const float progressByDrag = GetPeekProgress(overscrollAmount);
    AudioController::Play(floorChangeSound);
    // Moves the camera and its bounds to the new floor. The forward axis of the bounds points up in the home. The drag
    // has already shown a part of the transition, so the camera skips its delay and the same part of its movement.
    homeCamera->TranslateCameraBoundsOnForwardAxisWithAnimation(
        HeightOf(upcomingLayerNum),
        {.duration = cameraMoveTiming.duration, .delay = 0, .curve = cameraMoveTiming.curve},
        /*skippedSeconds=*/progressByDrag * cameraMoveTiming.duration,
        /*resetHorizontalOffset=*/false);
    layerTransition.OnComplete({this, &HomeSceneLayerManager::CommitLayerChange})
        .GoTo(progressByDrag * layerTransition.Duration())
        .Play();
    isPeekingAtNextLayer = false;
}

bool HomeSceneLayerManager::PrepareLayerTransition(int layerNum) {
    upcomingLayer = layerNum == 0 ? mainLayer : roomyLayerPool->Spawn<RoomLayerController>();
    if (!upcomingLayer)
        return false;
    upcomingLayerNum = layerNum;
    if (layerNum != 0) {
        SceneNode& layerNode = upcomingLayer->LayerTransform();
        layerNode.SetParent(layerSpawnRoot, Keep::Local);
        // A layer is a floor of the home. On the way up, the new floor drops to its place. On the way down, it begins
        // in its place, and the old floor rises out of view.
        const float dropHeight = layerNum > currLayerNum ? layerSpawnHeightOffset : 0;
        layerNode.SetLocalPosition({0, HeightOf(layerNum) + dropHeight, 0});
    }
    upcomingLayer->Node().SetActive(true);

    ReleaseFocus();
    currLayer->SetUIOpacity(1);
    currLayer->DisableUIInteraction();
    SetUpLayer(*upcomingLayer, layerNum);
    upcomingLayer->DisableUIInteraction();
    upcomingLayer->SetUIOpacity(0);
    return true;
}

Sequence HomeSceneLayerManager::CreateLayerTransition() const {
    // A layer is a floor of the home. On the way up, the new floor drops to its place. On the way down, the old floor
    // rises out of view.
    const bool isUp = upcomingLayerNum > currLayerNum;
    const TimedCurve& wallTiming = isUp ? wallRiseTiming : wallDropTiming;
    const TimedCurve& floorTiming = isUp ? floorDropTiming : floorRiseTiming;
    SceneNode& movingFloor = (isUp ? upcomingLayer : currLayer)->LayerTransform();
    const float newFloorHeight = HeightOf(upcomingLayerNum);
    const float heightOutOfView = newFloorHeight + layerHeight + layerSpawnHeightOffset;
    const float movingFloorTarget = isUp ? newFloorHeight : heightOutOfView;

    // `WithTarget` ends the animation if this object is destroyed.
    const Sequence sequence = Tweens::NewSequence();
    sequence.Insert(0, wallTiming.ApplyTo(Tweens::Scale(*wall, WallScaleAt(upcomingLayerNum), wallTiming.duration)))
        .Insert(0, floorTiming.ApplyTo(Tweens::MoveLocalY(movingFloor, movingFloorTarget, floorTiming.duration)))
        .Insert(0, FadeInterface(upcomingLayer, /*from=*/0, /*to=*/1, uiFadeInTiming))
        .Insert(0, FadeInterface(currLayer, /*from=*/1, /*to=*/0, uiFadeOutTiming))
        .WithTarget(*this)
        .Pause();
    return sequence;
}

// The layers are the floors of the home.
void HomeSceneLayerManager::CommitLayerChange() {
    RemoveLayer(*currLayer);
    EnableLayer(*upcomingLayer);
    layerTransition = {};
    currLayerNum = upcomingLayerNum;
    currLayer = std::exchange(upcomingLayer, nullptr);
    currentLayerObservable.NotifyObserversSafe();
}

void HomeSceneLayerManager::RollbackLayerChange() {
    std::exchange(layerTransition, {}).Kill();
    isPeekingAtNextLayer = false;
    wall->SetLocalScale(WallScaleAt(currLayerNum));
    currLayer->LayerTransform().SetLocalPosition({0, HeightOf(currLayerNum), 0});
    RemoveLayer(*std::exchange(upcomingLayer, nullptr));
    EnableLayer(*currLayer);
}

Vector3 HomeSceneLayerManager::WallScaleAt(int layerNum) const {
    Vector3 scale = wall->LocalScale();
    scale.y = (HeightOf(layerNum) - wallOffset) / wallHeightPerUnit;
    return scale;
}

void HomeSceneLayerManager::Describe(Fields<HomeSceneLayerManager>& fields) {
    // A layer is a floor of the home. A peek shows a part of the change to the next floor while the player drags the
    // camera.
    using Self = HomeSceneLayerManager;
    fields.Add("wall", &Self::wall)
        .Add("mainLayer", &Self::mainLayer)
        .Add("roomyLayerPool", &Self::roomyLayerPool)
        .Add("layerSpawnRoot", &Self::layerSpawnRoot)
        .Add("homeCamera", &Self::homeCamera)
        .Add("roomyRoomsPerLayer", &Self::roomyRoomsPerLayer)
        .Add("wallHeightPerUnit", &Self::wallHeightPerUnit)
        .Add("wallOffset", &Self::wallOffset)
        .Add("layerHeight", &Self::layerHeight)
        .Add("layerSpawnHeightOffset", &Self::layerSpawnHeightOffset)
        .Add("floorDrop", &Self::floorDropTiming)
        .Add("wallRise", &Self::wallRiseTiming)
        .Add("floorRise", &Self::floorRiseTiming)
        .Add("wallDrop", &Self::wallDropTiming)
        .Add("cameraMove", &Self::cameraMoveTiming)
        .Add("uiFadeIn", &Self::uiFadeInTiming)
        .Add("uiFadeOut", &Self::uiFadeOutTiming)
        .Add("transitionOverscrollThreshold", &Self::transitionOverscrollThreshold)
        .Add("overscrollRequiredForMaxPeek", &Self::overscrollRequiredForMaxPeek)
        .Add("maxPeekProgress", &Self::maxPeekProgress);
}

const Registration homeSceneLayerManager([](TypeRegistry& types) { types.Add<HomeSceneLayerManager>(); });

} // namespace Pellory
