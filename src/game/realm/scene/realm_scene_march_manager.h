#pragma once

#include "game/realm/records/realm_key.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

class MarchActor;
struct March;
struct SiteConfig;

/// Shows the marches whose way crosses the view, and the one that the camera is on. Those inside a building cannot be
/// seen. A change of the store costs what has changed; only a move of the camera looks at every march.
class RealmSceneMarchManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool forceRemoveNull) override;
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode, bool) override {}
    void OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    /// Leads to the building of a march that is inside one.
    bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) override;
    bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>&) override { return false; }
    void ReleaseFocusTargetComponent() override { cameraFocusedMarch = std::nullopt; }

    static void Describe(Fields<RealmSceneMarchManager>& fields);

private:
    void StartObserving();
    void OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& changed);
    /// Makes the actor come or go.
    void Refresh(RealmKey key, const Ref<March>& march);
    /// Marches leave buildings without a word from the server.
    Routine WatchBuildings();

    bool IsInView(const March& march) const;
    bool ShouldMarchBeRendered(const Ref<March>& march) const;
    std::string ActorAddressOf(const March& march) const;
    void SpawnMarch(const Ref<March>& march, FocusFound onFind = {});
    void LoadActor(RealmKey key, const std::string& address);
    void OnMarchInstantiated(RealmKey key, const Handle<MarchActor>& actor);
    void DespawnMarch(RealmKey key);
    void Cleanup();

    std::string defaultMarchActorAddress;
    Ref<SiteConfig> siteConfig;

    ObservationSet observations;
    std::optional<RealmKey> cameraFocusedMarch;
    /// Those whose actors are being loaded, with who waits to focus on them.
    Dictionary<RealmKey, std::vector<FocusFound>> loadingMarches;
    HashSet<RealmKey> marchesInBuildings;
};

} // namespace Pellory
