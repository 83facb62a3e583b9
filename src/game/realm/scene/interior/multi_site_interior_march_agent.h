#pragma once

#include "engine/tween/tween.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_key.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Engine {
class Camera;
class Canvas;
class CanvasGroup;
} // namespace Engine

namespace Pellory {

class InteriorCharacterAgent;
class MultiSiteInteriorAgentManager;
struct InteriorCharacterAgentTask;
struct March;
struct SiteConfig;

/// The character of a march inside a building, with a name plate. It walks in, moves to the place where the march is
/// busy, and walks out.
class MultiSiteInteriorMarchAgent final : public AbstractWidgetPopulator {
public:
    static constexpr float MAX_INTRA_SITE_TRAVEL_DURATION = 0.8f;
    static constexpr float MAX_EXIT_TRAVEL_DURATION = 1.5f;

    /// The facts about the building that the character needs.
    struct Surroundings {
        RealmCoordinate tile;
        // `entrance` and `lobbyDoor` are positions in world space. Heroes for whom the lobby has no place go through
        // the lobby's door, and disappear.
        Vector3 entrance;
        Vector3 lobbyDoor;
        Quaternion rotation;
        Handle<Camera> camera;
    };

    void Setup(RealmKey key, MultiSiteInteriorAgentManager& manager, Surroundings newSurroundings);
    /// Updates where the character goes in the building, and which animation it plays there. Must be called when the
    /// places of the marches in the lobby have changed.
    void RefreshTask();
    /// This and the next function make the character leave, and then destroy it.
    void LeaveAndTerminate();
    void DisappearIntoLobbyAndTerminate();
    /// Removes the character's model immediately. The caller must destroy the node.
    void TearDown();

    void OnTap();

    static void Describe(Fields<MultiSiteInteriorMarchAgent>& fields);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    using Task = Ref<InteriorCharacterAgentTask>;

    void PopulateAndFadeIn();
    void OnMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    void OnActivityUpdate();
    void ObserveActivitiesAtSite();
    void ShowJobProgress();
    void OnGatheringButtonTap();

    Task GetAgentTask() const;
    Task GetPveTask() const;
    Task GetResourceNodeTask() const;
    Task GetLobbyTask() const;
    Task GetMarchingTask() const;
    Task GetDepartureTask() const;
    Task GetArrivalTask() const;
    bool IsFromLobby() const;
    Vector3 HostPosition() const;
    Vector3 VisitorPosition() const;
    Quaternion FacingForward() const;

    void LeaveTo(Vector3 exit, float seconds, bool isUnhurried);
    void Fade(float from, float to, float seconds, Callback<> onComplete = {});
    void SetAlpha(float alpha);

    Handle<InteriorCharacterAgent> agent;
    Handle<SceneNode> canvasTransform;
    Handle<CanvasGroup> uiCanvasGroup;
    Handle<Canvas> canvas;
    float fadeInDuration = 1;
    float fadeOutDuration = 1;
    ViewLayerPair miniProfileViewPair;
    ViewLayerPair visitorsViewPair;
    Ref<SiteConfig> siteConfig;

    RealmKey marchKey;
    Handle<MultiSiteInteriorAgentManager> agentManager;
    Surroundings surroundings;
    Ref<March> march;
    ObservationSet siteObservation;
    Tween activeTween;
};

} // namespace Pellory
