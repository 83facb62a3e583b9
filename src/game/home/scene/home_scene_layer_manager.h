#pragma once

#include "engine/tween/sequence.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/home/scene/interior_camera_controller.h"
#include "game/home/scene/room_layer_controller.h"

namespace Nuvo {
class BaseObjectPool;
}

namespace Pellory {

/// Changes the floor that the home shows. Layer 0 holds the main rooms, and each one above it the next few bedrooms.
///
/// A change is one sequence. A button plays it; a drag past the camera's bounds scrubs it, which is a "peek", and on
/// release either plays the rest or is rolled back.
class HomeSceneLayerManager final : public SingletonBehaviour<HomeSceneLayerManager>,
                                    public IInteriorCameraControllerDelegate {
public:
    int CurrentLayer() const { return currLayerNum; }
    int TotalLayers() const { return totalLayers; }
    LayerType GetCurrentLayerType() const { return currLayer->GetLayerType(); }
    /// The layer that holds a bedroom.
    int GetLayerOfPost(int landId) const;

    /// The completion runs when the change has ended, or at once when there is none to make.
    void GoToLayer(int targetLayerNum, Completion<> onTransitionComplete = {});
    /// `layerIndex` counts the floors of that type. An unknown type is logged, and the completion never runs.
    void GoToLayer(LayerType layerType, int layerIndex, Completion<> onTransitionComplete = {});
    void GoUpOneLayer() { MoveBy(1); }
    void GoDownOneLayer() { MoveBy(-1); }
    /// Rolls a peek back, or completes any other change.
    void EndActiveTweens();
    /// Lets go of the focused room or slot, which would otherwise keep the vignette up and the HUD hidden.
    void ReleaseFocus();

    bool CanTransitionToLayer(int layerNum) const;
    bool CanTransitionUp() const { return CanTransitionToLayer(currLayerNum + 1); }
    bool CanTransitionDown() const { return CanTransitionToLayer(currLayerNum - 1); }
    /// The fraction of a change that an overscroll shows.
    float GetPeekProgress(float overscrollAmount) const;

    void HandleVerticalOverscrollUpdate(float overscrollAmount) override;
    bool HandleVerticalOverscrollEnd(float overscrollAmount) override;

    static void Describe(Fields<HomeSceneLayerManager>& fields);

    bool layersDisabled = false;
    SimpleObservable<> currentLayerObservable;
    SimpleObservable<> totalLayersObservable;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Setup();
    void CountLayers();
    void MoveBy(int floors);

    /// False when the pool has no floor to give.
    bool PrepareLayerTransition(int layerNum);
    Sequence GetLayerTransitionSequence() const;
    void FinishTransition(float overscrollAmount);
    void CommitLayerChange();
    void RollbackLayerChange();

    float HeightOf(int layerNum) const { return layerHeight * static_cast<float>(layerNum); }
    Vector3 WallScaleAt(int layerNum) const;

    /// Scaled to reach up to the floor that is shown.
    Handle<SceneNode> wall;
    Handle<RoomLayerController> mainLayer;
    Handle<BaseObjectPool> roomyLayerPool;
    Handle<SceneNode> layerSpawnRoot;
    Handle<InteriorCameraController> homeCamera;
    int roomyRoomsPerLayer = 4;
    float wallHeightPerUnit = 6.28f;
    float wallOffset = -0.8f;
    float layerHeight = 15;
    /// How far above its place a floor drops in from, and rises out to.
    float layerSpawnHeightOffset = 100;

    TimedCurve floorDrop{0.6f};
    TimedCurve wallRise{0.6f};
    TimedCurve floorRise{0.6f};
    TimedCurve wallDrop{0.6f};
    TimedCurve cameraMove{0.6f};
    TimedCurve uiFadeIn{0.3f};
    TimedCurve uiFadeOut{0.3f};

    float transitionOverscrollThreshold = 3;
    float overscrollRequiredForMaxPeek = 20;
    float maxPeekProgress = 0.8f;

    Handle<RoomLayerController> currLayer;
    Handle<RoomLayerController> upcomingLayer;
    int currLayerNum = 0;
    int upcomingLayerNum = 0;
    int totalLayers = 0;
    Sequence currSequence;
    bool isPeeking = false;
    bool afterStart = false;
};

} // namespace Pellory
