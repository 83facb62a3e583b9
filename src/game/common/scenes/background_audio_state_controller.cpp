/*
 * Reduces several flags about the player's place to one background state, and passes it to the
 * audio controller. Scene changes, realm changes and the two setters each update their own flags
 * and then call `UpdateBackgroundState`, which decides anew from all flags.
 */
#include "game/common/scenes/background_audio_state_controller.h"

#include "engine/data/type_registry.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {

void BackgroundAudioStateController::OnStart() {
    AddressableSceneManager::Instance().observableLoadingStates.Observe(
        {this, &BackgroundAudioStateController::OnSceneChanged});
    // Sets the flags from the scene that is already running, without waiting for a change.
    // `UpdateRealmState` below does the same for the realm.
    OnSceneChanged();

    RealmStore& realm = RealmStore::Instance();
    const ObserverCallback<> onRealmChanged{this, &BackgroundAudioStateController::UpdateRealmState};
    realm.marches.Observe(onRealmChanged);
    realm.activities.Observe(onRealmChanged);
    realm.userSites.Observe(onRealmChanged);
    UpdateRealmState();
}

void BackgroundAudioStateController::SetInStore(bool value) {
    inStore = value;
    UpdateBackgroundState();
}

void BackgroundAudioStateController::SetInMiniGame(bool value) {
    inMiniGame = value;
    UpdateBackgroundState();
}

void BackgroundAudioStateController::OnSceneChanged() {
    inHome = SceneTransitionController::IsHomeSceneRunning();
    inRealm = SceneTransitionController::IsRealmSceneRunning();
    // Once false, this stays false. A later moment with neither scene then gives `INVALID` instead
    // of `LOADING`.
    isLoading = isLoading && !inHome && !inRealm;
    UpdateBackgroundState();
}

void BackgroundAudioStateController::UpdateRealmState() {
    // Also kept up to date outside the realm, so that entering it during an attack selects the
    // battle music at once.
    realmInBattle = RealmService::IsAttackArriving();
    UpdateBackgroundState();
}

// The order of the checks is the priority, as several flags can be true together. With `inStore`,
// `inRealm` and `realmInBattle` set, the result is `STORE`; when the store closes, it becomes
// `REALM_BATTLE`.
BackgroundState BackgroundAudioStateController::DetermineState() const {
    if (inMiniGame)
        return BackgroundState::MINIGAME;
    if (inStore)
        return BackgroundState::STORE;
    if (inRealm)
        return realmInBattle ? BackgroundState::REALM_BATTLE : BackgroundState::REALM;
    if (inHome)
        return BackgroundState::HOME;
    return isLoading ? BackgroundState::LOADING : BackgroundState::INVALID;
}

void BackgroundAudioStateController::UpdateBackgroundState() const {
    BackgroundAudioController* music = BackgroundAudioController::TryInstance();
    const BackgroundState state = DetermineState();
    // Unchanged states are passed on too, for example after each change of the marches.
    if (music && state != BackgroundState::INVALID)
        music->StartBackgroundAudio(state);
}

const Registration backgroundAudioStateController([](TypeRegistry& types) {
    types.Add<BackgroundAudioStateController>();
});

} // namespace Pellory
