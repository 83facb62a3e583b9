#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/boot/pellory_game_state_observer.h"
#include "game/boot/startup/login_controller.h"
#include "game/boot/startup/splash_controller.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/version_api.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/records/game_state.h"
#include "game/core/records/login_packet.h"
#include "game/core/split_tests/split_test_asset_manager.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/story/model/tutorial/tutorial_api.h"
#include "net/remote_client.h"
#include "net/remote_client_utility.h"
#include "platform/build_info.h"
#include "ui/assets/asset_manager.h"
#include "ui/utility/sprite_atlas_loader.h"
#include "ui/views/view_manager.h"

// The functions of `LoginController` that load data: the cached tables before the login, and everything else after it.

namespace Pellory {
namespace {

using Display = LoadingDisplaySetting;

std::string TextFor(DeserializationStatus status, const Display& display) {
    using enum DeserializationStatus;
    // The functions that are called here only return texts.
    switch (status) {
    case deserializingPatchedData:
    case deserializingLoadedData: return display.DeserializeTechTreeText();
    case deserializingPatchedDataSuccess:
    case deserializingLoadedDataSuccess: return display.DeserializeTechTreeSuccess();
    case loadingBundledData: return display.loadingBundledTechTree;
    default: return display.DeserializeTechTreeError();
    }
}

void CleanSplashViews() {
    if (ViewManager* views = ViewManager::TryInstance()) {
        views->PreSingletonInstanceClear();
        views->ClearSingletonInstance();
    }
}

// Logs a change of the engine's version, and remembers the new version. The engine is part of the application, and has
// the same version.
void LogEngineVersionChange() {
    PreferenceStore& preferences = PreferenceStore::Instance();
    const std::string currentVersion = ApplicationVersion();
    if (preferences.LastEngineVersion() == currentVersion)
        return;
    Logging::LogWarning("The engine's version has changed from \"{0}\" to \"{1}\"", preferences.LastEngineVersion(),
                        currentVersion);
    preferences.SetLastEngineVersion(currentVersion);
}

} // namespace

Routine LoginController::Begin() {
    narrativeIntro->SetActive(false);
    splashController->SetState(SplashController::SplashState::NORMAL);
    // Chooses one of the sequences of texts that are shown while the game loads.
    loadingDisplaySetting->RandomizeCurrentSequence();
    splashController->SetLoadingBarValue(
        /*startValue=*/0, /*targetValue=*/loadingDisplaySetting->stageInitializeTechTreeCompletedPercentage);

    const bool mustClearTables = PreferenceStore::Instance().MustClearTechTree();
    if (mustClearTables) {
        PreferenceStore::Instance().SetClearTechTree(false);
        SetLoadingText(loadingDisplaySetting->clearLocalTechTree, Display::STAGE_INITIALIZE_TECH_TREE);
        Logging::Log("Start clearing local tech tree data");
        co_await TechTreeStore::Instance().ClearLocalTechTreeData();
        Logging::Log("End clearing local tech tree data");
    }

    Logging::Log("Start tech tree deserialization");
    co_await LoadTables();
    TechTreeStore::Instance().InvokeTechTreeUpdatedEvent();
    Logging::Log("End tech tree deserialization");
    co_await AttemptLogin();
}

Routine LoginController::LoadTables() {
    const auto showStatus = [this](DeserializationStatus status) {
        if (!IsDestroyed())
            SetLoadingText(TextFor(status, *loadingDisplaySetting), Display::STAGE_INITIALIZE_TECH_TREE);
    };
    co_await TechTreeStore::Instance().Deserialize({this, showStatus});
    splashController->SetLoadingBarValue(
        /*startValue=*/loadingDisplaySetting->stageInitializeTechTreeCompletedPercentage,
        /*targetValue=*/loadingDisplaySetting->stageLoginCompletedPercentage);
}

void LoginController::OnLoginPacketProcessed() {
    // Ignores further requests for sprites, because the splash screen usually needs no more after a login.
    if (SpriteAtlasLoader* atlases = SpriteAtlasLoader::TryInstance())
        atlases->ResetLoader();
    StartRoutine(PreloadHome());
    if (isNewAccount)
        narrativeIntro->SetActive(true);
    StartRoutine(CompleteLogin());
}

Routine LoginController::CompleteLogin() {
    try {
        co_await DownloadTables();
        co_await UpdateAssets();
        FinishLoginProcess();
        co_return;
    } catch (const std::exception& error) {
        Logging::LogException(error, "The login could not be completed: {0}", error);
    }
    // The login succeeded, which reset `loginBackoff`, but a later step failed. So the delay before the next try comes
    // from `completionBackoff`, which grows with each such failure.
    completionBackoff.MoveNext();
    loginBackoff = completionBackoff;
    // The player sees the same message for all these failures. The log has the real reason.
    RetryLoginAfterCountdown(loadingDisplaySetting->retryLogin, std::string(RemoteClient::UNREADABLE_ANSWER_ERROR));
}

Routine LoginController::PreloadHome() {
    co_await NextFrame();
    SceneTransitionController::Instance().PreloadSceneItemAssets(SceneTransitionController::HomeSceneItemName);
}

Routine LoginController::DownloadTables() {
    const float start = loadingDisplaySetting->stageLoginCompletedPercentage;
    splashController->SetLoadingBarValue(/*startValue=*/start, /*targetValue=*/start);
    const std::string downloadText = loadingDisplaySetting->FetchTechTreeText();
    SetLoadingText(downloadText, Display::STAGE_FETCH_TECH_TREE);
    for (int index = 0; index < std::ssize(loginPacket->techTreeBranchInfo); ++index)
        co_await FetchTechTreeBranch(index);

    // Begins to apply the downloaded tables. Continues as soon as there are any tables, even if they are still the old
    // ones.
    const Ref<Task> update = TechTreeStore::Instance().OnTechTreeUpdateCompleteAsync();
    co_await Until([&] { return TechTreeStore::TryTables() || update->IsDone(); });
    if (TechTreeStore::TryTables())
        co_return;
    if (!loginPacket->techTreeBranchInfo.empty())
        throw UnreadableAnswerError("The server has sent no usable tables");
    // Some servers have no tables. The game can be played there with empty ones.
    TechTreeStore::Instance().UpdateTechTree(New<TechTree>());
}

Routine LoginController::FetchTechTreeBranch(int index) {
    const Display& display = *loadingDisplaySetting;
    const int total = static_cast<int>(loginPacket->techTreeBranchInfo.size());
    const auto progressAfter = [&](int branchCount) {
        return std::lerp(display.stageLoginCompletedPercentage, display.stageDownloadTechTreeCompletedPercentage,
                         static_cast<float>(branchCount) / static_cast<float>(total));
    };
    branchFetchBackoff.Reset();
    for (int attempt = 1;; ++attempt) {
        co_await Seconds(branchFetchBackoff.Current());
        splashController->SetLoadingBarValue(/*startValue=*/progressAfter(index),
                                             /*targetValue=*/progressAfter(index + 1));
        SetLoadingText(Format(display.FetchTechTreeProgress(), index, total), Display::STAGE_FETCH_TECH_TREE);

        // A cancelled download is tried again. A failed one ends this function with an exception.
        const Ref<Task> download = New<Task>();
        // If the client has tables, it can go on with them, even if the answer contains none. Otherwise, such an answer
        // only counts from the third attempt on. Then `DownloadTables` checks whether another download has brought
        // tables.
        const bool acceptsEmptyAnswer = TechTreeStore::TryTables() || attempt >= 3;
        const auto onAnswer = [download, acceptsEmptyAnswer](const Value& answer) {
            if (acceptsEmptyAnswer || answer.Get("tech_tree").IsDictionary())
                download->Complete();
            else
                download->Cancel();
        };
        const auto onFailure = [download](const Value& data, const std::string& message) {
            // If the session has ended, repeating the download would never succeed.
            if (RemoteClientUtility::IsUnauthorized(data))
                download->Fail(std::make_exception_ptr(Error(message)));
            else
                download->Cancel();
        };
        VersionAPI::GetTechTreeBranch(loginPacket->techTreeBranchInfo[index], TechTreeStore::VersionToUpdateFrom(),
                                      onAnswer, onFailure);
        co_await Until([&] { return download->IsDone(); });
        download->RethrowIfFailed();
        if (download->Succeeded())
            co_return;
        branchFetchBackoff.MoveNext();
    }
}

Routine LoginController::UpdateAssets() {
    // Reports the beginning of the download. `PersistentSceneController` reports its end.
    TutorialAPI::ReportDownloadStep(/*finished=*/false, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    LogEngineVersionChange();
    splashController->SetLoadingBarValue(
        /*startValue=*/loadingDisplaySetting->stageDownloadTechTreeCompletedPercentage,
        /*targetValue=*/loadingDisplaySetting->stageUpdateAssetsCompletedPercentage);
    // In the loading text, downloading the tables and updating the assets are one stage.
    SetLoadingText(loadingDisplaySetting->checkAssetUpdates, Display::STAGE_FETCH_TECH_TREE);
    co_await AssetManager::UpdateCatalogs();
    co_await AssetManager::LoadAddressableMappings(ADDRESSABLE_MAPPING_LABEL);
    co_await SplitTestAssetManager::LoadEffectiveAddressableMappings(splitTestAddressableConfig);
    if (SpriteAtlasLoader* atlases = SpriteAtlasLoader::TryInstance())
        atlases->OnAssetSystemInitialized();
}

void LoginController::FinishLoginProcess() {
    splashController->SetLoadingBarValue(
        /*startValue=*/loadingDisplaySetting->stageUpdateAssetsCompletedPercentage,
        /*targetValue=*/loadingDisplaySetting->stageLoadPersistentSceneCompletedPercentage);
    const Ref<LoginPacket> packet = std::exchange(loginPacket, nullptr);
    if (UserStore::Instance().UserId() != packet->user->userId)
        throw UnreadableAnswerError("The login answer's user could not be read");
    AudioController::Instance().LoadEventMap();

    PelloryApplication& application = PelloryApplication::Instance();
    application.StartSubscription();
    PelloryGameStateObserver::OnGameStateUpdate(*(packet->gameState ? packet->gameState : New<GameState>()));
    application.OnLogin();
    // The views of the splash screen are removed only now. If the login could not be completed, the player might have
    // needed them again.
    CleanSplashViews();
    PelloryToastManager::Instance().StartProducers();
    // If the player has changed to another account, the login for it has been stored by now.
    AuthStore::overrideLogin = nullptr;

    const std::string sceneLoadText = loadingDisplaySetting->LoadPersistentSceneText();
    SetLoadingText(sceneLoadText, Display::STAGE_LOAD_PESISTENT_SCENE);
    SceneTransitionController::LoadPersistentScene()->Then(
        [] { SceneTransitionController::Instance().LoadNarrativeScene(); });
}

void LoginController::LogUserState() {
    Logging::LogWarning("{0}", TechTreeStore::Instance().techTree);
    InventoryService::LogUserItems();
}

} // namespace Pellory
