/*
 * Sends the requests behind the polls and reports how they ended. A poll with a `PollEnd` is over
 * once the server answers. After a failure it also counts as answered if the server has refused it
 * for good, except for the world polls, which report every failed request as unanswered. Both
 * kinds of world poll end in one function, which can leave out segments that are known or under
 * way. It marks the others as pending and moves them to the polled set when the answer arrives.
 */
#include "app/base_application.h"
#include "game/boot/polls/poll_callbacks.h"
#include "game/boot/polls/poll_controller.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/common/timers/timer_api.h"
#include "game/core/api/poll_api.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/competitions/competition_service.h"
#include "game/groups/model/group_api.h"
#include "game/realm/model/calls/nonessential_api.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/store/model/cross_promo/cross_promo_api.h"
#include "game/story/model/quests/story_quest_api.h"
#include "net/remote_client.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

auto SuccessCallbackOf(const PollEnd& end) {
    return OnAnswer([end] { end(/*isAnswered=*/true); });
}

RemoteFailureCallback<> FailureCallbackOf(std::string_view format, const PollEnd& end) {
    // `end` isn't passed to `CreatePollFailureCallback` as its `then`, because that takes no
    // arguments, and `data` is needed here to tell a final refusal from a failure worth repeating.
    return [logFailure = CreatePollFailureCallback(format), end](const Value& data, const std::string& message) {
        logFailure(data, message);
        // A poll that the server has refused for good counts as answered, so that it isn't repeated.
        end(/*isAnswered=*/RemoteClientUtility::IsRefusedForGood(data));
    };
}

} // namespace

void PollController::PerformNoticePoll() {
    PollAPI::PollNotices(NoticeStoreUtils::NoticesLastIdMap(), /*success=*/{},
                         CreatePollFailureCallback("Error when polling notices: {0}"), /*retry=*/true);
}

void PollController::PerformChatPoll(PollEnd onFinishCallback) {
    ChatService::PollChat(/*force=*/true, SuccessCallbackOf(onFinishCallback),
                          FailureCallbackOf("Error when polling chat: {0}", onFinishCallback));
}

void PollController::PerformPrivateChatInboxPoll(PollEnd onFinishCallback) {
    PrivateChatAPI::GetInbox(/*limit=*/{}, /*offset=*/{}, PrivateChatStore::Instance().lastInboxTimestamp,
                             SuccessCallbackOf(onFinishCallback),
                             FailureCallbackOf("Error when polling private chat inbox: {0}", onFinishCallback),
                             /*retry=*/false);
}

void PollController::PerformMailPoll(PollEnd onFinishCallback) {
    PollAPI::PollMail(MailStore::Instance().lastId, SuccessCallbackOf(onFinishCallback),
                      FailureCallbackOf("Remote call failed: {0}", onFinishCallback), /*retry=*/true);
}

void PollController::PerformTimerHelpsPoll(PollEnd onFinishCallback) {
    TimerAPI::GetTimerHelpRequests(SuccessCallbackOf(onFinishCallback),
                                   FailureCallbackOf("Error when getting timer help requests: {0}", onFinishCallback),
                                   /*retry=*/true);
}

void PollController::PerformUserCityPoll() {
    WorldAPI::GetUserCity(/*success=*/{}, CreatePollFailureCallback("Error when getting user city: {0}"),
                          /*retry=*/false);
}

void PollController::PerformIapSubscriptionsPoll(PollEnd onFinishCallback) {
    PollAPI::PollIapSubscriptions(SuccessCallbackOf(onFinishCallback),
                                  FailureCallbackOf("Error when polling user iap subscriptions: {0}", onFinishCallback),
                                  /*retry=*/true);
}

void PollController::PerformGroupStatusPoll(PollEnd onFinishCallback) {
    GroupAPI::GetUserGroupStatus(SuccessCallbackOf(onFinishCallback),
                                 FailureCallbackOf("Error when polling group status: {0}", onFinishCallback),
                                 /*retry=*/true);
}

void PollController::PerformClanRealmStatePoll(PollEnd onFinishCallback) {
    NonessentialAPI::PollClanRealmState(/*includeFutureObjects=*/true, SuccessCallbackOf(onFinishCallback),
                                        FailureCallbackOf("Error when polling clan realm state: {0}", onFinishCallback),
                                        /*retry=*/false);
}

void PollController::PerformShardRealmStatePoll(PollEnd onFinishCallback) {
    NonessentialAPI::PollShardRealmState(
        /*includeSubWonders=*/true, SuccessCallbackOf(onFinishCallback),
        FailureCallbackOf("Error when polling shard realm state: {0}", onFinishCallback), /*retry=*/false);
}

void PollController::PerformStoryQuestsPoll() {
    StoryQuestAPI::PollStoryQuests();
}

void PollController::PerformActionRecordPoll() {
    PollAPI::PollEntityActionRecords(/*success=*/{}, &RemoteClientUtility::LogFailure, /*retry=*/true);
}

void PollController::PerformCompetitionsPoll() {
    CompetitionService::Poll();
}

void PollController::PerformCrossPromoPoll() {
    CrossPromoAPI::GetLastCrossPromoId(BaseApplication::Instance().ChannelId());
}

void PollController::PerformClanChestRewardStatsPoll() {
    ClanRewardAPI::GetClanChestRewardStats(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
}

void PollController::PerformFollowedPoll(PollEnd onFinishCallback) {
    RelationshipAPI::GetFollowed(/*limit=*/{}, /*offset=*/{}, SuccessCallbackOf(onFinishCallback),
                                 FailureCallbackOf("Error when polling followed: {0}", onFinishCallback),
                                 /*retry=*/true);
}

void PollController::PerformFollowersPoll(PollEnd onFinishCallback) {
    RelationshipAPI::GetFollowers(/*limit=*/{}, /*offset=*/{}, SuccessCallbackOf(onFinishCallback),
                                  FailureCallbackOf("Error when polling followers: {0}", onFinishCallback),
                                  /*retry=*/true);
}

// Requests all the relevant segments, even those in `polledSegmentIds`. The callers use it to
// catch up on changes that may have been missed, so the record of earlier polls must not hold it
// back.
bool PollController::PerformWorldPoll(bool alwaysIncludeUserCity, PollEnd onFinishCallback) {
    return InternalPollWorld(RealmService::GetRelevantSegmentIds(alwaysIncludeUserCity), /*bypassPolledSegments=*/false,
                             onFinishCallback);
}

bool PollController::PerformWorldPoll(const RealmRange& range, bool bypassPolledSegments) {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    // The range can only be turned into segment ids by a world, so without one there is nothing to
    // request.
    if (!world || !range.IsValid())
        return false;
    return InternalPollWorld(world->GetSegmentIds(range.left, range.bottom, range.right, range.top),
                             bypassPolledSegments, /*onFinishCallback=*/{});
}

// If `bypassPolledSegments` is true and the WebSocket is open, leaves out the segments that are up to date or being
// polled, and returns false if none remains. Also returns false if the camera moves too fast. `PollWorldRepeatedly`
// then soon tries again.
bool PollController::InternalPollWorld(HashSet<int> segmentIds, bool bypassPolledSegments, PollEnd onFinishCallback) {
    const bool isCameraTooFast = !RealmService::ShouldPollRealm();
    // Segments only stay up to date while the WebSocket is open.
    const bool omitsPolledSegments =
        bypassPolledSegments && BaseApplication::Instance().GetRemoteClient().IsSubscribing();
    // For example, if 1, 2 and 3 are wanted, 1 has been polled and 2 is pending, only 3 is left.
    // `segmentIds` is a copy, so the caller's set doesn't change.
    if (omitsPolledSegments)
        segmentIds.RemoveWhere([&](int id) { return polledSegmentIds.Contains(id) || pendingSegmentIds.Contains(id); });
    if (isCameraTooFast || segmentIds.IsEmpty()) {
        // Ends the poll without a request. With `isAnswered`, it doesn't count as failed.
        onFinishCallback(/*isAnswered=*/true);
        // A fast camera gives false, and so does a set that is empty when polled segments are
        // omitted. If the camera is slow and nothing was to be omitted, the result is true
        // although no request was sent, so that `PollWorldRepeatedly` waits for its normal period.
        return !isCameraTooFast && !omitsPolledSegments;
    }

    // Holds copies of the remaining ids and of the callback, because the answer can arrive after
    // this function has returned.
    const auto finish = [=, this](bool hasArrived) {
        // This happens after a failure too. Otherwise the segments would stay pending, and polls
        // that bypass such segments would go on skipping them while the WebSocket is connected.
        pendingSegmentIds.RemoveWhere([&](int id) { return segmentIds.Contains(id); });
        // Suppose that 4 and 5 were requested and have arrived. While the WebSocket is connected,
        // a later poll of 4, 5 and 6 that bypasses polled segments then requests only 6. After a
        // failure, 4 and 5 are requested again.
        if (hasArrived)
            polledSegmentIds.AddAll(segmentIds);
        onFinishCallback(hasArrived);
    };
    // Comes before the request, so that a poll of an overlapping range can leave these segments
    // out from now on, and so that `finish` finds them in the set whenever it runs.
    pendingSegmentIds.AddAll(segmentIds);
    NonessentialAPI::PollSegmentsRealmState(
        segmentIds.ToVector(), /*includeFutureObjects=*/true, /*includeServerDeterminedSegments=*/true,
        OnAnswer({this, [finish] { finish(/*hasArrived=*/true); }}),
        CreatePollFailureCallback("Error when polling world state: {0}",
                                  {this, [finish] { finish(/*hasArrived=*/false); }}),
        /*retry=*/true);
    // This means that a request was made, not that it has succeeded. The outcome is only reported
    // through `onFinishCallback`.
    return true;
}

void PollController::ExpirePolledSegments(const HashSet<int>& expiredSegmentIds) {
    // Removes the ids from both sets, because an id in either one is enough for a segment to be
    // skipped. Ids that are in neither set have no effect.
    for (const int id : expiredSegmentIds) {
        polledSegmentIds.Remove(id);
        pendingSegmentIds.Remove(id);
    }
}

void PollController::PollWorldAfresh() {
    polledSegmentIds.Clear();
    // Needs a routine, because a direct poll during a fast camera movement would end without a
    // request and wouldn't be repeated.
    StartRoutine(PollWorldWhenCameraIsSlow());
}

Routine PollController::PollWorldWhenCameraIsSlow() {
    // Map segments are not polled while the camera is moving fast.
    co_await Until(&RealmService::ShouldPollRealm);
    // Includes the city wherever the camera is, because the game state that leads to this poll
    // contains only a part of it. Segments that are already pending are requested as well.
    PerformWorldPoll(/*alwaysIncludeUserCity=*/true);
}

} // namespace Pellory
