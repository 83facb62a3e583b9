#include "engine/data/type_registry.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/marches/march_utility.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/actors/march_actor.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/site_config.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"
#include "runtime/fields.h"
#include "runtime/hash_set.h"
#include "ui/assets/asset_manager.h"
#include "ui/camera/camera_focus_target_component.h"

namespace Pellory {
namespace {

/// Shows the marches whose path crosses the view, and the march on which the camera is focused. Marches inside
/// buildings are hidden.
class RealmSceneMarchManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool removeDeleted) override;
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode, bool) override {}
    void OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    /// Passes the march's `BaseCameraFocusTargetComponent` to `onFind`, immediately or when the march's node has
    /// loaded. If the march is inside a building and therefore has no node, this takes the player to the building
    /// instead, and `onFind` doesn't run.
    bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) override;
    bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>&) override { return false; }
    void ReleaseFocusTargetComponent() override { cameraFocusedMarch = std::nullopt; }

    static void Describe(Fields<RealmSceneMarchManager>& fields);

private:
    void StartObserving();
    void OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& changed);
    /// Spawns the march's actor if the march is in view and outside buildings. Otherwise despawns the actor.
    void UpdateActor(RealmKey key, const Ref<March>& march);
    /// Checks regularly whether marches have left their buildings.
    Routine WatchBuildings();

    bool IsInView(const March& march) const;
    bool ShouldMarchBeRendered(const Ref<March>& march) const;
    std::string ActorAddressOf(const March& march) const;
    void SpawnMarch(const Ref<March>& march, FocusFound onSpawned = {});
    void LoadActor(RealmKey key, const std::string& address);
    void OnMarchInstantiated(RealmKey key, const Handle<MarchActor>& actor);
    void DespawnMarch(RealmKey key);
    void Cleanup();

    std::string defaultMarchActorAddress;
    Ref<SiteConfig> siteConfig;

    ObservationSet observations;
    std::optional<RealmKey> cameraFocusedMarch;
    /// The callbacks that wait until the actor of a march is loaded, so that the camera can focus on it. The keys are
    /// those of the marches.
    Dictionary<RealmKey, std::vector<FocusFound>> focusRequestsByLoadingMarch;
    HashSet<RealmKey> marchesInBuildings;
};

constexpr double secondsBetweenChecks = 0.5;

Ref<March> StoredMarch(RealmKey key) {
    return RealmStore::Instance().marches.Get(key);
}

} // namespace

void RealmSceneMarchManager::OnWillPresent() {
    StartObserving();
}

void RealmSceneMarchManager::StartObserving() {
    observations.ObserveDiff(RealmStore::Instance().marches, {this, &RealmSceneMarchManager::OnMarchesUpdate});
    StartRoutine(WatchBuildings());
}

void RealmSceneMarchManager::RenderRangeChanged(bool spawn, bool /*removeDeleted*/) {
    if (displayMode != RealmDisplayMode::DEFAULT)
        return;
    // Marches may have left the view or gone into buildings.
    for (const RealmKey key : Scene().instantiatedMarches.Keys()) {
        if (!ShouldMarchBeRendered(StoredMarch(key)))
            DespawnMarch(key);
    }
    // `UpdateActor` fills this set again, unless `spawn` is false because the camera glides fast. Usually, this
    // function runs again at the end of the glide.
    marchesInBuildings.Clear();
    if (spawn) {
        for (const auto& [key, march] : RealmStore::Instance().marches) {
            if (IsInView(*march))
                UpdateActor(key, march);
        }
    }
}

void RealmSceneMarchManager::OnMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& changed) {
    if (displayMode != RealmDisplayMode::DEFAULT)
        return;
    for (const auto& [key, previous] : changed)
        UpdateActor(key, StoredMarch(key));
}

void RealmSceneMarchManager::UpdateActor(RealmKey key, const Ref<March>& march) {
    const bool isInView = march && IsInView(*march);
    const bool isInside = isInView && MarchExtension::IsWithinBuilding(*march);
    if (isInView && !isInside)
        SpawnMarch(march);
    else
        DespawnMarch(key);
    if (isInside)
        marchesInBuildings.Add(key);
    else
        marchesInBuildings.Remove(key);
}

Routine RealmSceneMarchManager::WatchBuildings() {
    while (true) {
        co_await Seconds(secondsBetweenChecks);
        for (const RealmKey key : marchesInBuildings.ToVector())
            UpdateActor(key, StoredMarch(key));
    }
}

bool RealmSceneMarchManager::IsInView(const March& march) const {
    return march.Key() == cameraFocusedMarch || MarchExtension::PathInRange(march, Scene().RenderRange());
}

bool RealmSceneMarchManager::ShouldMarchBeRendered(const Ref<March>& march) const {
    return march && IsInView(*march) && !MarchExtension::IsWithinBuilding(*march);
}

std::string RealmSceneMarchManager::ActorAddressOf(const March& march) const {
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(march);
    const std::string address = hero ? hero->style.Get("march_actor").AsOrDefault<std::string>() : "";
    return address.empty() ? defaultMarchActorAddress : address;
}

void RealmSceneMarchManager::SpawnMarch(const Ref<March>& march, FocusFound onSpawned) {
    const RealmKey key = march->Key();
    if (const Handle<MarchActor> actor = Scene().GetMarchActor(key))
        return onSpawned(actor->GetComponent<BaseCameraFocusTargetComponent>());
    const bool isLoading = focusRequestsByLoadingMarch.Contains(key);
    focusRequestsByLoadingMarch[key].push_back(std::move(onSpawned));
    if (!isLoading)
        LoadActor(key, ActorAddressOf(*march));
}

void RealmSceneMarchManager::LoadActor(RealmKey key, const std::string& address) {
    const auto onLoaded = [=, this](const Handle<MarchActor>& actor) {
        // Uses the default actor if this version of the game doesn't have the actor that the server has named.
        if (!actor && address != defaultMarchActorAddress)
            LoadActor(key, defaultMarchActorAddress);
        else
            OnMarchInstantiated(key, actor);
    };
    AssetManager::Instantiate<MarchActor>(address, /*releaseOnDestroy=*/true, {this, onLoaded}, &Node());
}

void RealmSceneMarchManager::OnMarchInstantiated(RealmKey key, const Handle<MarchActor>& actor) {
    // While the actor was loading, the march may have changed or disappeared, or the scene may have been dismissed.
    // This can run even after this manager has been destroyed. The manager's memory stays valid until this function
    // returns.
    const bool isExpected = !IsDestroyed() && focusRequestsByLoadingMarch.Contains(key);
    const Ref<March> march = isExpected ? StoredMarch(key) : nullptr;
    const bool isShown = actor && ShouldMarchBeRendered(march); // False if `march` is null.
    if (isShown) {
        Scene().instantiatedMarches.Set(key, actor);
        actor->SetupMarch(march);
    } else if (actor) {
        actor->Node().Destroy();
    }
    const auto focusTarget = isShown ? actor->GetComponent<BaseCameraFocusTargetComponent>() : nullptr;
    const std::vector<FocusFound> focusRequests = focusRequestsByLoadingMarch.Get(key);
    focusRequestsByLoadingMarch.Remove(key);
    for (const FocusFound& onFind : focusRequests)
        onFind(focusTarget);
}

void RealmSceneMarchManager::DespawnMarch(RealmKey key) {
    if (const Handle<MarchActor> actor = Scene().GetMarchActor(key))
        actor->DespawnMarch();
    Scene().instantiatedMarches.Remove(key);
}

void RealmSceneMarchManager::Cleanup() {
    observations.Clear();
    StopAllRoutines();
    marchesInBuildings.Clear();
    for (const RealmKey key : Scene().instantiatedMarches.Keys())
        DespawnMarch(key);
    // Empties `focusRequestsByLoadingMarch`, so that an actor that finishes loading later is dropped, unless its march
    // needs one again by then.
    for (const auto& [key, focusRequests] : std::exchange(focusRequestsByLoadingMarch, {})) {
        for (const FocusFound& onFind : focusRequests)
            onFind(nullptr);
    }
}

void RealmSceneMarchManager::OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool /*animated*/) {
    if (newMode != RealmDisplayMode::MINIMAP)
        return;
    displayMode = newMode;
    Cleanup();
}

void RealmSceneMarchManager::OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool /*animated*/) {
    if (newMode == RealmDisplayMode::MINIMAP)
        return;
    displayMode = newMode;
    StartObserving();
    RenderRangeChanged(/*spawn=*/true, /*removeDeleted=*/false);
}

void RealmSceneMarchManager::OnDidDismiss() {
    Cleanup();
    cameraFocusedMarch = std::nullopt;
}

bool RealmSceneMarchManager::FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) {
    const Ref<March> march = realmObject.As<March>();
    if (!march || !StoredMarch(march->Key()))
        return false;
    // Makes `IsInView` return true for this march, so that it can get an actor before the camera has reached it. While
    // the minimap is open, marches have no actors on which the camera could focus.
    cameraFocusedMarch = march->Key();
    if (displayMode == RealmDisplayMode::MINIMAP)
        return false;
    // A march that has just gone into a building may still have its actor. `SpawnMarch` then uses this one.
    if (MarchExtension::IsWithinBuilding(*march) && !Scene().GetMarchActor(march->Key()))
        MarchUtility::GoToMarchInRealm(march, siteConfig);
    else
        SpawnMarch(march, std::move(onFind));
    return true;
}

void RealmSceneMarchManager::Describe(Fields<RealmSceneMarchManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>()
        .Add("defaultMarchActor", &RealmSceneMarchManager::defaultMarchActorAddress)
        .Add("siteConfig", &RealmSceneMarchManager::siteConfig);
}

const Registration realmSceneMarchManager([](TypeRegistry& types) { types.Add<RealmSceneMarchManager>(); });

} // namespace Pellory
