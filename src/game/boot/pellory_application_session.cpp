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
#include "net/remote_client.h"
#include "net/remote_client_utility.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/clock.h"
#include "ui/views/view_manager.h"

// The functions of `PelloryApplication` that pause, resume and restart the game.

namespace Pellory {
namespace {

constexpr double resumeRetrySeconds = 1;
/// The view layer for the message of `ShowRestartPopup`. It is above the loading screen and the input blocker, because
/// these stay open if they wait for a session that has ended.
constexpr const char* restartPopupLayer = "system";

/// Whether a call for logging in or resuming is still under way.
bool IsLoginUnderWay() {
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
    // A request may still be waiting for an identical one from before the pause. This ends the waiting, so that the
    // request is sent.
    GetRemoteClient().ResetRequestFlowManager();
    // If a login or a resume is still under way from before the pause, the game state in its answer may be outdated.
    // The client must then request the game state again.
    needsNewerState = resumingConnection || IsLoginUnderWay();
    if (!hasSession) {
        isPausedOrResuming = false;
    } else {
        Logging::Log("{0}: Resuming connection...", Logging::GetLogPrefix(this));
        ResumeConnection();
    }
    Logging::Log("OnResume finished");
}

void PelloryApplication::ResumeConnection() {
    const bool wasResuming = std::exchange(resumingConnection, true);
    if (!wasResuming)
        ExecuteResumeConnection();
}

void PelloryApplication::ExecuteResumeConnection() {
    needsNewerState = false;
    RequestState({this, &PelloryApplication::OnConnectionResumed}, {this, &PelloryApplication::OnResumeFailed});
}

void PelloryApplication::CatchUp() {
    needsNewerState = true;
    if (!catchUpRoutine || catchUpRoutine->IsDone())
        catchUpRoutine = StartRoutine(RequestStateWhileNeeded());
}

void PelloryApplication::CatchUpAfterRefusal(const Value& answer) {
    // Without an answer, the server hasn't refused anything.
    if (PelloryApplication* application = TryInstance(); application && !answer.IsNull())
        application->CatchUp();
}

Routine PelloryApplication::RequestStateWhileNeeded() {
    const auto onStateArrived = [this](const Ref<LoginPacket>&) {
        catchUpBackoff.Reset();
        FinishGameStateUpdate();
    };
    // `RequestState` makes the same call as a resume, because the server answers it with the whole game state.
    const auto hasRequestEnded = [calls = Ref(&APIStatusManager::Instance())] {
        return !calls->IsAPICallOnGoing(AuthAPI::resumeConnectionPath);
    };
    while (needsNewerState && hasSession && !resumingConnection) {
        // `CatchUp` and `OnCatchUpFailed` can set this again, so that another request follows after the pause below.
        // The pause is longer after failures.
        needsNewerState = false;
        RequestState(onStateArrived, {this, &PelloryApplication::OnCatchUpFailed}, /*retry=*/true);
        co_await Until(hasRequestEnded);
        co_await Seconds(catchUpBackoff.Current());
    }
}

void PelloryApplication::OnCatchUpFailed(const Value& data, const std::string& message) {
    catchUpBackoff.MoveNext();
    if (RemoteClientUtility::IsUnauthorized(data)) {
        hasSession = false;
        return ShowRestartPopup(RemoteClientUtility::GetErrorMessage(data, message));
    }
    // Requests the game state again later if the WebSocket is connected. If it isn't, the client requests the game
    // state anyway when it connects again.
    if (!RemoteClientUtility::IsRefusedForGood(data) && GetRemoteClient().IsSubscribing())
        needsNewerState = true;
}

void PelloryApplication::RequestState(ResumeCallback success, RemoteFailureCallback<> failure, bool retry) {
    const CompetitionStore& competitions = CompetitionStore::Instance();
    AuthAPI::ResumeConnection(NoticeStoreUtils::NoticesLastIdMap(), /*questLastUpdateDate=*/std::nullopt,
                              competitions.competitionInstances.Keys(), competitions.lastInstanceUpdatedDate,
                              std::move(success), std::move(failure), retry);
}

void PelloryApplication::OnConnectionResumed(const Ref<LoginPacket>& packet) {
    resumingConnection = false;
    // Doesn't set the time of a game state that may be outdated. Otherwise `OnSubscriptionConnected` might not request
    // a newer one.
    if (!needsNewerState)
        gameStateTime = Clock::Current().Monotonic();
    FinishGameStateUpdate();
    if (packet && packet->startupNotice)
        ShowResumeNotice(*packet->startupNotice);
    // This also opens the WebSocket again.
    BaseApplication::OnResume();
    if (needsNewerState)
        CatchUp();
}

// Runs when an answer has brought the whole game state, and perhaps new tables.
void PelloryApplication::FinishGameStateUpdate() {
    // Forgets the calls that ended without a valid answer, because the game state that has just arrived shows whether
    // they have taken effect. Doesn't do so if this game state may be outdated. The client then requests another one.
    const bool willNewerStateFollow = needsNewerState || resumingConnection;
    if (!willNewerStateFollow)
        GetRemoteClient().ForgetUnansweredCalls();
    TechTreeStore::Instance().OnTechTreeUpdateCompleteAsync();
    // The game state contains no duration quests, no messages, and only a part of the city.
    DurationQuestAPI::GetQuests(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
    if (PollController* polls = PollController::TryInstance()) {
        polls->PollWorldAfresh();
        polls->PollMessages();
    }
}

void PelloryApplication::ShowResumeNotice(const StartupNotice& notice) {
    const LocalizedString title = "Notice";
    const Callback<> action = StartupNoticeExtension::GetAction(notice);
    // The login after the restart shows the notice, if the server still sends it.
    if (StartupNoticeExtension::IsBlocking(notice))
        Restart();
    else if (!action)
        ShowAlert(title, notice.text, "Continue");
    else if (const ConfirmationPopupController* confirmations = ConfirmationPopupController::TryInstance())
        // `GetSafeActionText` returns a default if the notice has no text for the button.
        confirmations->Show(title, notice.text, action,
                            /*confirmText=*/StartupNoticeExtension::GetSafeActionText(notice),
                            /*cancelText=*/LocalizedString("Close"));
}

// Tries again after a second, or asks the player to restart the game. In both cases, `resumingConnection` stays true,
// so that another resume doesn't make a second call.
void PelloryApplication::OnResumeFailed(const Value& data, const std::string& message) {
    Logging::LogError("Resume connection failed: {0}", message);
    const std::string textForPlayer = RemoteClientUtility::LogFailure(data, message);
    // The answer is a JSON object, but the client can't read its content.
    const bool isUnreadable = data.IsDictionary() && message == RemoteClient::UNREADABLE_ANSWER_ERROR;
    // The server itself has refused the call, or the HTTP status says that trying again is useless.
    const bool isRefused = RemoteClientUtility::IsRefusal(data) || RemoteClientUtility::IsRefusedForGood(data);
    const bool wouldFailAgain = isUnreadable || isRefused;
    if (wouldFailAgain)
        return ShowRestartPopup(textForPlayer);
    Logging::LogError("ResumeConnection will retry in 1s...");
    Scheduler::After(resumeRetrySeconds, {this, &PelloryApplication::ExecuteResumeConnection});
}

bool PelloryApplication::IsRestarting() {
    return SceneManager::FindComponent<RestartHelper>() != nullptr;
}

void PelloryApplication::Restart() {
    // Two restarts at the same time would both load the first scene.
    if (IsRestarting())
        return;
    Tweens::Clear();
    PrerequisiteService::ClearObservations();
    // The component `RestartHelper` unloads the scenes, and loads the first one again.
    const Handle<SceneNode> restartNode = SceneNode::Create("RestartHelper");
    restartNode->SurviveSceneLoads();
    restartNode->AddComponent<RestartHelper>();
}

void PelloryApplication::ClearTechTreeAndRestart() {
    PreferenceStore::Instance().SetClearTechTree(true);
    Restart();
}

void PelloryApplication::ShowRestartPopup(const std::string& error) {
    const ListRef args =
        AlertPopupPopulator::BuildArgs(LocalizedString("Error"), error, LocalizedString("Re-Login"), &Restart);
    if (ViewManager* views = ViewManager::TryInstance())
        views->PresentView(PelloryViewConstants::Instance().viewAlertPopup.viewAddress, restartPopupLayer, args);
}

} // namespace Pellory
