#include "engine/frame/scheduler.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/boot/polls/poll_controller.h"
#include "game/boot/startup/restart_helper.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/alert_popup_populator.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/api/auth_api.h"
#include "game/core/records/login_packet.h"
#include "game/core/records/startup_notice.h"
#include "game/core/stores/preference_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "net/remote_client.h"
#include "net/remote_client_utility.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/clock.h"
#include "ui/views/view_manager.h"

// Pausing, resuming and restarting.

namespace Pellory {
namespace {

constexpr double resumeRetrySeconds = 1;
/// Above the loading screen and the input blocker, which may be waiting for the very session that has ended.
constexpr const char* restartPopupLayer = "system";

/// Whether a login is still to be answered.
bool IsLoginOnItsWay() {
    return std::ranges::any_of(APIStatusManager::Instance().onGoingAPICalls,
                               [](const std::string& path) { return path.starts_with("game/auth/"); });
}

} // namespace

void PelloryApplication::OnPause() {
    Logging::Log("Base OnPause started");
    BaseApplication::OnPause();
    Logging::Log("Base OnPause finished");
}

void PelloryApplication::OnResume() {
    Logging::Log("OnResume started");
    GetRemoteClient().RemoveIdleConnections();
    GetRemoteClient().ResetRequestFlowManager();
    // The answer may have waited for the end of the pause, and be as old.
    hasMissedState = resumingConnection || IsLoginOnItsWay();
    if (!hasSession) {
        // The login is still running; but the pause is over.
        pausing = false;
    } else {
        Logging::Log("{0}: Resuming connection...", Logging::GetLogPrefix(this));
        ResumeConnection();
    }
    Logging::Log("OnResume finished");
}

void PelloryApplication::ResumeConnection() {
    if (!std::exchange(resumingConnection, true))
        ExecuteResumeConnection();
}

void PelloryApplication::ExecuteResumeConnection() {
    hasMissedState = false;
    RequestState({this, &PelloryApplication::OnConnectionResumed}, {this, &PelloryApplication::OnResumeFailed});
}

void PelloryApplication::CatchUp() {
    hasMissedState = true;
    if (!catchingUp || catchingUp->IsDone())
        catchingUp = StartRoutine(AskForMissedState());
}

void PelloryApplication::CatchUpAfterRefusal(const Value& answer) {
    if (PelloryApplication* application = TryInstance(); application && !answer.IsNull())
        application->CatchUp();
}

Routine PelloryApplication::AskForMissedState() {
    const auto onState = [this](const Ref<LoginPacket>&) {
        catchUpPause.Reset();
        CompleteState();
    };
    const auto hasEnded = [calls = Ref(&APIStatusManager::Instance())] {
        return !calls->IsAPICallOnGoing(AuthAPI::resumeConnectionPath);
    };
    // A resume under way brings the same.
    while (hasSession && !resumingConnection && std::exchange(hasMissedState, false)) {
        RequestState(onState, {this, &PelloryApplication::OnCatchUpFailed}, /*retry=*/true);
        co_await Until(hasEnded);
        co_await Seconds(catchUpPause.Current());
    }
}

void PelloryApplication::OnCatchUpFailed(const Value& data, const std::string& message) {
    catchUpPause.MoveNext();
    if (RemoteClientUtility::IsUnauthorized(data)) {
        hasSession = false;
        return ShowRestartPopup(RemoteClientUtility::GetErrorMessage(data, message));
    }
    // The next connection catches up by itself.
    if (!RemoteClientUtility::IsRefusedForGood(data) && GetRemoteClient().IsSubscribing())
        hasMissedState = true;
}

void PelloryApplication::RequestState(Resumed success, RemoteFailureCallback<> failure, bool retry) {
    const CompetitionStore& competitions = CompetitionStore::Instance();
    AuthAPI::ResumeConnection(NoticeStoreUtils::NoticesLastIdMap(), std::nullopt,
                              competitions.competitionInstances.Keys(), competitions.lastInstanceUpdatedDate,
                              std::move(success), std::move(failure), retry);
}

void PelloryApplication::OnConnectionResumed(const Ref<LoginPacket>& packet) {
    resumingConnection = false;
    // Otherwise the next connection asks for it, should the call for another one fail.
    if (!hasMissedState)
        stateTime = Clock::Current().Monotonic();
    CompleteState();
    if (packet && packet->startupNotice)
        ShowResumeNotice(*packet->startupNotice);
    BaseApplication::OnResume();
    // Another answer may have been lost meanwhile.
    if (hasMissedState)
        CatchUp();
}

void PelloryApplication::CompleteState() {
    // A newer state may be on its way, which alone shows what such a call has done.
    if (!hasMissedState && !resumingConnection)
        GetRemoteClient().ForgetUnansweredCalls();
    TechTreeStore::Instance().OnTechTreeUpdateCompleteAsync();
    if (DurationQuestStore::Instance().durationQuestPacket.Val())
        DurationQuestAPI::GetQuests({}, {}, /*retry=*/true);
    if (PollController* polls = PollController::TryInstance()) {
        polls->PollWorldAfresh();
        polls->PollMessages();
    }
}

void PelloryApplication::ShowResumeNotice(const StartupNotice& notice) {
    const LocalizedString title = "Notice";
    if (StartupNoticeExtension::IsBlocking(notice))
        Restart();
    else if (const Callback<> action = StartupNoticeExtension::GetAction(notice); !action)
        ShowAlert(title, notice.text, "Continue");
    else if (const ConfirmationPopupController* confirmations = ConfirmationPopupController::TryInstance())
        confirmations->Show(title, notice.text, action, StartupNoticeExtension::GetSafeActionText(notice),
                            LocalizedString("Close"));
}

// The flag stays set either way, so that a resume meanwhile makes no second call.
void PelloryApplication::OnResumeFailed(const Value& data, const std::string& message) {
    Logging::LogError("Resume connection failed: {0}", message);
    const std::string error = RemoteClientUtility::LogFailure(data, message);
    // An answer that made no sense would make none the next time.
    if (RemoteClientUtility::IsRefusal(data) || RemoteClientUtility::IsRefusedForGood(data) ||
        (data.IsDictionary() && message == RemoteClient::UNREADABLE_ANSWER_ERROR))
        return ShowRestartPopup(error);
    Logging::LogError("ResumeConnection will retry in 1s...");
    Scheduler::After(resumeRetrySeconds, {this, &PelloryApplication::ExecuteResumeConnection});
}

bool PelloryApplication::IsRestarting() {
    return SceneManager::FindComponent<RestartHelper>() != nullptr;
}

void PelloryApplication::Restart() {
    // Two at once would each load the first scene.
    if (IsRestarting())
        return;
    Tweens::Clear();
    PrerequisiteService::ClearObservations();
    const Handle<SceneNode> helper = SceneNode::Create("RestartHelper");
    helper->SurviveSceneLoads();
    helper->AddComponent<RestartHelper>();
}

void PelloryApplication::ClearTechTreeAndRestart() {
    PreferenceStore::Instance().SetClearTechTree(true);
    Restart();
}

void PelloryApplication::ShowRestartPopup(const std::string& error) {
    const ValueList args =
        AlertPopupPopulator::BuildArgs(LocalizedString("Error"), error, LocalizedString("Re-Login"), &Restart);
    if (ViewManager* views = ViewManager::TryInstance())
        views->PresentView(PelloryViewConstants::Instance().viewAlertPopup.viewAddress, restartPopupLayer, args);
}

} // namespace Pellory
