#pragma once

#include "engine/tween/sequence.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/home/scene/interior_camera_controller.h"
#include "game/home/scene/room_layer_controller.h"

namespace Nuvo {
class BaseObjectPool;
}

namespace Pellory {

/// Changes the floor that the home shows. In this class, a floor is called a layer. Layer 0 contains the main rooms,
/// and the layers above it contain the bedrooms.
///
/// While the player drags the camera beyond its bounds, only a part of the change is shown, which is called a peek.
/// When the player lets go, the rest of the change follows, or the peek is undone.
class HomeSceneLayerManager final : public SingletonBehaviour<HomeSceneLayerManager>,
                                    public IInteriorCameraControllerDelegate {
public:
    int CurrentLayer() const { return currLayerNum; }
    int TotalLayers() const { return totalLayers; }
    LayerType GetCurrentLayerType() const { return currLayer->GetLayerType(); }
    /// Returns the number of the floor on which this land's bedroom is. If there is no bedroom on the land, returns the
    /// last floor.
    int GetLayerOfBedroom(int landId) const;

    /// Changes the floor, and then calls `onTransitionComplete`. If the floor doesn't change, calls it immediately.
    void GoToLayer(int targetLayerNum, Completion<> onTransitionComplete = {});
    /// Changes to a floor of this type. `layerIndex` is its number among the floors of this type, from 0. If the type
    /// is unknown, this only logs an error, and `onTransitionComplete` never runs.
    void GoToLayer(LayerType layerType, int layerIndex, Completion<> onTransitionComplete = {});
    void GoUpOneLayer() { MoveBy(1); }
    void GoDownOneLayer() { MoveBy(-1); }
    /// Ends a running change of the floor immediately. If the player is still dragging the next floor into view, the
    /// old floor comes back. Otherwise, the new floor is shown.
    void EndActiveTweens();
    /// Ends the focus on a room or furniture slot. The home is then no longer dimmed, and the HUD is visible again.
    void ReleaseFocus();

    bool CanTransitionToLayer(int layerNum) const;
    bool CanTransitionUp() const { return CanTransitionToLayer(currLayerNum + 1); }
    bool CanTransitionDown() const { return CanTransitionToLayer(currLayerNum - 1); }
    /// While the player drags the camera beyond its bounds, a part of the animation that changes the floor is shown.
    /// Returns how large this part is, from 0 to less than 1.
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

    /// Adds the next floor to the scene, and ends the focus on a room. Returns false if the pool has no floor left.
    bool PrepareLayerTransition(int layerNum);
    Sequence CreateLayerTransition() const;
    void FinishTransition(float overscrollAmount);
    void CommitLayerChange();
    void RollbackLayerChange();

    float HeightOf(int layerNum) const { return layerHeight * static_cast<float>(layerNum); }
    Vector3 WallScaleAt(int layerNum) const;

    /// The wall of the house. It is scaled to the height of the current floor.
    Handle<SceneNode> wall;
    Handle<RoomLayerController> mainLayer;
    Handle<BaseObjectPool> roomyLayerPool;
    Handle<SceneNode> layerSpawnRoot;
    Handle<InteriorCameraController> homeCamera;
    int roomyRoomsPerLayer = 4;
    float wallHeightPerUnit = 6.28f;
    float wallOffset = -0.8f;
    float layerHeight = 15;
    /// When the player goes up, the new floor drops to its place from this height above it. When the player goes down,
    /// the old floor rises about as far.
    float layerSpawnHeightOffset = 100;

    TimedCurve floorDropTiming{0.6f};
    TimedCurve wallRiseTiming{0.6f};
    TimedCurve floorRiseTiming{0.6f};
    TimedCurve wallDropTiming{0.6f};
    TimedCurve cameraMoveTiming{0.6f};
    TimedCurve uiFadeInTiming{0.3f};
    TimedCurve uiFadeOutTiming{0.3f};

    float transitionOverscrollThreshold = 3;
    float overscrollRequiredForMaxPeek = 20;
    float maxPeekProgress = 0.8f;

    Handle<RoomLayerController> currLayer;
    Handle<RoomLayerController> upcomingLayer;
    int currLayerNum = 0;
    int upcomingLayerNum = 0;
    int totalLayers = 0;
    Sequence layerTransition;
    bool isPeekingAtNextLayer = false;
    bool afterStart = false;
};

} // namespace Pellory
