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

/// Finishes the start-up in the persistent scene, which exists from the login until a restart. Opens the first views
/// and then loads the home.
class PersistentSceneController final : public Component {
public:
    /// The progress of the last loading stage when the first views are open, from 0 to 1.
    static constexpr float LOAD_VIEWS_PROGRESS_TARGET = 0.2f;
    /// In seconds.
    static constexpr float MAXIMUM_MAIN_SCENE_RELOAD_DELAY = 300;

    void SetUICameraRenderType(bool asBase);

    static void Describe(Fields<PersistentSceneController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    void OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& cameraStack);

    void LoadViewsThenMainScene();
    void ShowViewProgress(const std::string& current, const std::string& total);
    void OnViewLoaded();
    void OnViewUnavailable(const Ref<IOperationHandle>&);

    void AttemptMainSceneLoad(const std::string& sceneName, float retryDelay);
    Routine RetryMainSceneLoad(std::string sceneName, float retryDelay);
    void OnMainSceneLoaded();
    void ShowRestartNotice();

    Handle<Camera> persistentUICamera;
    Handle<NoticeController> noticeController;
    Handle<LoadingController> loadingController;
    Ref<LoadingDisplaySetting> loadingDisplaySetting;
    std::vector<ViewLayerPair> viewsToBoot;
    LocalizedString failedDownloadNoticeTitle;
    LocalizedString failedDownloadNoticeMessage;
    LocalizedString failedDownloadNoticeAction;

    /// The operation that loads `viewsToBoot`. This member keeps it alive, so that `OnViewUnavailable` runs if a view
    /// can't be loaded.
    Ref<IOperationHandle> viewLoads;
    Ref<RunningRoutine> loadProgressRoutine;
    bool hasLoadFailed = false;
    size_t viewsDownloaded = 0;
};

} // namespace Pellory
