#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Camera;
}

namespace Nuvo {
class IOperationHandle;
} // namespace Nuvo

namespace Pellory {

class LoadingController;
class LoadingDisplaySetting;
class NoticeController;

/// Finishes the start-up in the scene that stays from the login until a restart: it opens the first views,
/// then loads the home, for as many attempts as that takes.
class PersistentSceneController final : public Component {
public:
    /// The share of the last stage that the first views fill.
    static constexpr float LOAD_VIEWS_PROGRESS_TARGET = 0.2f;
    /// Seconds.
    static constexpr float MAXIMUM_MAIN_SCENE_RELOAD_DELAY = 300;

    void SetUICameraRenderType(bool asBase);

    static void Describe(Fields<PersistentSceneController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    void OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& cameraStack);

    void LoadViews();
    void ShowViewProgress(const std::string& current, const std::string& total);
    void OnViewWillTransition();
    void OnViewUnavailable(const Ref<IOperationHandle>&);

    void AttemptMainSceneLoad(const std::string& sceneName, float retryDelay);
    Routine RetryMainSceneLoad(std::string sceneName, float retryDelay);
    void OnMainSceneLoaded();
    void ShowFailedDownloadNotice();

    Handle<Camera> persistentUICamera;
    Handle<NoticeController> noticeController;
    Handle<LoadingController> loadingController;
    Ref<LoadingDisplaySetting> loadingDisplaySetting;
    std::vector<ViewLayerPair> viewsToBoot;
    LocalizedString failedDownloadNoticeTitle;
    LocalizedString failedDownloadNoticeMessage;
    LocalizedString failedDownloadNoticeAction;

    /// Held so that its failures are heard.
    Ref<IOperationHandle> viewLoads;
    Ref<RunningRoutine> loadProgressRoutine;
    bool hasLoadFailed = false;
    size_t viewsDownloaded = 0;
};

} // namespace Pellory
