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

auto Succeed(const PollEnd& end) {
    return OnAnswer([end] { end(true); });
}

RemoteFailureCallback<> Fail(std::string_view format, const PollEnd& end) {
    return [log = LogPollFailure(format), end](const Value& data, const std::string& message) {
        log(data, message);
        end(RemoteClientUtility::IsRefusedForGood(data));
    };
}

} // namespace

void PollController::PerformNoticePoll() {
    PollAPI::PollNotices(NoticeStoreUtils::NoticesLastIdMap(), {}, LogPollFailure("Error when polling notices: {0}"),
                         true);
}

void PollController::PerformChatPoll(PollEnd onFinishCallback) {
    ChatService::PollChat(/*force=*/true, Succeed(onFinishCallback),
                          Fail("Error when polling chat: {0}", onFinishCallback));
}

void PollController::PerformPrivateChatInboxPoll(PollEnd onFinishCallback) {
    PrivateChatAPI::GetInbox({}, {}, PrivateChatStore::Instance().lastInboxTimestamp, Succeed(onFinishCallback),
                             Fail("Error when polling private chat inbox: {0}", onFinishCallback), false);
}

void PollController::PerformMailPoll(PollEnd onFinishCallback) {
    PollAPI::PollMail(MailStore::Instance().lastId, Succeed(onFinishCallback),
                      Fail("Remote call failed: {0}", onFinishCallback), true);
}

void PollController::PerformTimerHelpsPoll(PollEnd onFinishCallback) {
    TimerAPI::GetTimerHelpRequests(Succeed(onFinishCallback),
                                   Fail("Error when getting timer help requests: {0}", onFinishCallback), true);
}

void PollController::PerformUserCityPoll() {
    WorldAPI::GetUserCity({}, LogPollFailure("Error when getting user city: {0}"), false);
}

void PollController::PerformIapSubscriptionsPoll(PollEnd onFinishCallback) {
    PollAPI::PollIapSubscriptions(Succeed(onFinishCallback),
                                  Fail("Error when polling user iap subscriptions: {0}", onFinishCallback), true);
}

void PollController::PerformGroupStatusPoll(PollEnd onFinishCallback) {
    GroupAPI::GetUserGroupStatus(Succeed(onFinishCallback),
                                 Fail("Error when polling group status: {0}", onFinishCallback), true);
}

void PollController::PerformClanRealmStatePoll(PollEnd onFinishCallback) {
    NonessentialAPI::PollClanRealmState(true, Succeed(onFinishCallback),
                                        Fail("Error when polling clan realm state: {0}", onFinishCallback), false);
}

void PollController::PerformShardRealmStatePoll(PollEnd onFinishCallback) {
    NonessentialAPI::PollShardRealmState(true, Succeed(onFinishCallback),
                                         Fail("Error when polling shard realm state: {0}", onFinishCallback), false);
}

void PollController::PerformStoryQuestsPoll() {
    StoryQuestAPI::PollStoryQuests();
}

void PollController::PerformActionRecordPoll() {
    PollAPI::PollEntityActionRecords({}, &RemoteClientUtility::LogFailure, true);
}

void PollController::PerformCompetitionsPoll() {
    CompetitionService::Poll();
}

void PollController::PerformCrossPromoPoll() {
    CrossPromoAPI::GetLastCrossPromoId(BaseApplication::Instance().ChannelId());
}

void PollController::PerformClanChestRewardStatsPoll() {
    ClanRewardAPI::GetClanChestRewardStats({}, {}, true);
}

void PollController::PerformFollowedPoll(PollEnd onFinishCallback) {
    RelationshipAPI::GetFollowed({}, {}, Succeed(onFinishCallback),
                                 Fail("Error when polling followed: {0}", onFinishCallback), true);
}

void PollController::PerformFollowersPoll(PollEnd onFinishCallback) {
    RelationshipAPI::GetFollowers({}, {}, Succeed(onFinishCallback),
                                  Fail("Error when polling followers: {0}", onFinishCallback), true);
}

bool PollController::PerformWorldPoll(bool alwaysIncludeUserCity, PollEnd onFinishCallback) {
    return InternalPollWorld(RealmService::GetRelevantSegmentIds(alwaysIncludeUserCity), false, onFinishCallback);
}

bool PollController::PerformWorldPoll(const RealmRange& range, bool bypassPolledSegments) {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    if (!world || !range.IsValid())
        return false;
    return InternalPollWorld(world->GetSegmentIds(range.left, range.bottom, range.right, range.top),
                             bypassPolledSegments, {});
}

bool PollController::InternalPollWorld(HashSet<int> segmentIds, bool bypassPolledSegments, PollEnd onFinishCallback) {
    const bool shouldPoll = RealmService::ShouldPollRealm();
    const bool bypasses = bypassPolledSegments && BaseApplication::Instance().GetRemoteClient().IsSubscribing();
    if (bypasses)
        segmentIds.RemoveWhere([&](int id) { return polledSegmentIds.Contains(id) || pendingSegmentIds.Contains(id); });
    if (!shouldPoll || segmentIds.IsEmpty()) {
        onFinishCallback(true);
        return shouldPoll && !bypasses;
    }

    const auto finish = [=, this](bool hasArrived) {
        pendingSegmentIds.RemoveWhere([&](int id) { return segmentIds.Contains(id); });
        if (hasArrived)
            polledSegmentIds.AddAll(segmentIds);
        onFinishCallback(hasArrived);
    };
    pendingSegmentIds.AddAll(segmentIds);
    NonessentialAPI::PollSegmentsRealmState(
        segmentIds.ToVector(), true, true, OnAnswer({this, [finish] { finish(true); }}),
        LogPollFailure("Error when polling world state: {0}", {this, [finish] { finish(false); }}), true);
    return true;
}

void PollController::ExpirePolledSegments(const HashSet<int>& expiredSegmentIds) {
    for (const int id : expiredSegmentIds) {
        polledSegmentIds.Remove(id);
        pendingSegmentIds.Remove(id);
    }
}

void PollController::PollWorldAfresh() {
    polledSegmentIds.Clear();
    StartRoutine(PollWorldOnceSettled());
}

Routine PollController::PollWorldOnceSettled() {
    // Map segments are not polled while the camera is moving fast.
    co_await Until(&RealmService::ShouldPollRealm);
    PerformWorldPoll(true);
}

} // namespace Pellory
