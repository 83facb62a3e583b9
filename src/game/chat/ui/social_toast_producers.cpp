#include "game/chat/ui/social_toast_producers.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/player_text.h"
#include "game/core/stores/user_store.h"

namespace Pellory {
namespace {

void ShowToastAbout(const Ref<Relationship>& relationship, const char* message, const ViewLayerPair& view,
                    const ListRef& viewArgs = {}, const Callback<bool()>& isOutdated = {}) {
    PelloryToastManager::Instance().Enqueue(
        ToastType::RelationshipAdded,
        {{"title", relationship->username},
         {"message", message},
         {"avatar", AvatarWidgetPopulator::PopulateWidgetData(relationship->avatarId, /*context=*/relationship)},
         {"present_view_params", ViewLayerPairExtension::ToViewParams(view, viewArgs)}},
        isOutdated);
}

bool IsFriend(const Ref<Relationship>& relationship) {
    return relationship && RelationshipExtension::IsFriend(*relationship);
}

/// Escapes all braces in the server's text, except those of the placeholder {0} for the count. The text may contain the
/// name of a player, and so any braces.
std::string EscapeBracesExceptCount(std::string_view text) {
    const std::string literal = ReplaceAll(ReplaceAll(text, "{", "{{"), "}", "}}");
    return ReplaceAll(literal, "{{0}}", "{0}");
}

} // namespace

void PrivateChatToastProducer::StartProducing() {
    PrivateChatStore& store = PrivateChatStore::Instance();
    observations.Observe(store.lastPrivateMessageIdsByUser,
                         {this, &PrivateChatToastProducer::InitializeOrResetLastToastIds});
    observations.ObserveDiff(store.privateMessageIdList, {this, &PrivateChatToastProducer::ProduceToastsForMessages});
}

// Runs when the last message ids in the store change. If new messages have arrived, `ProduceToastsForMessages` runs
// first, and stores for each sender the highest id of the messages that get a toast.
void PrivateChatToastProducer::InitializeOrResetLastToastIds() {
    const Dictionary<int, int>& lastIds = PrivateChatStore::Instance().lastPrivateMessageIdsByUser.BackingDictionary();
    // While this is empty, there have been no toasts. Messages with lower ids than in `lastIds` then get none if they
    // arrive later.
    if (lastToastedMessageIds.IsEmpty())
        lastToastedMessageIds = lastIds;
    // Sets the last message ids of former friends to 0, as the store has done. If the two players become friends again,
    // a server may number their new messages from 1 again. The first ones would otherwise get no toasts.
    for (const int userId : lastToastedMessageIds.Keys()) {
        if (lastIds.Get(userId) == 0)
            lastToastedMessageIds[userId] = 0;
    }
}

void PrivateChatToastProducer::ProduceToastsForMessages(const Keys& added, const Keys&) {
    // The loop compares with the ids from before it began. So a message gets a toast even if it comes after a newer one
    // in `added`.
    const Dictionary<int, int> lastToastedMessageIdsBefore = lastToastedMessageIds;
    for (const PrivateMessageKey& key : added) {
        const Ref<PrivateMessage> message =
            PrivateChatStore::Instance().privateMessagesByUser.At(key.otherUserId).Get(key.messageId);
        if (!message)
            continue;
        const bool isOwn = message->fromUserId == UserStore::Instance().UserId();
        // Old messages can arrive when the player opens a conversation. `lastInboxTimestamp` is the time of the newest
        // message that `GetInbox` has returned.
        const bool isOld = message->timestamp <= PrivateChatStore::Instance().lastInboxTimestamp ||
                           message->id < lastToastedMessageIdsBefore.Get(message->fromUserId);
        if (isOwn || isOld || BlockStoreUtils::IsBlockedUser(message->fromUserId))
            continue;
        ProduceToastForMessage(*message);
        int& lastToastedMessageId = lastToastedMessageIds[message->fromUserId];
        lastToastedMessageId = std::max(lastToastedMessageId, message->id);
    }
}

void PrivateChatToastProducer::ProduceToastForMessage(const PrivateMessage& message) {
    const Ref<User> sender = PrivateChatStore::Instance().users.Get(message.fromUserId);
    const std::string title = sender ? UserExtension::GetFormattedUsername(*sender) : std::string();
    const Value avatar =
        sender ? AvatarWidgetPopulator::PopulateWidgetData(sender->avatarId, /*context=*/sender) : Value();
    PelloryToastManager::Instance().Enqueue(
        ToastType::PrivateMessageReceived,
        {{"title", title},
         {"message", PlayerText::WithoutTags(message.message)},
         {"avatar", avatar},
         {"from_user_id", message.fromUserId},
         {"present_view_params", ViewLayerPairExtension::ToViewParams(
                                     PelloryViewConstants::Instance().viewPrivateChatDialog, {message.fromUserId})}});
}

void RelationshipToastProducer::StartProducing() {
    RelationshipStore& store = RelationshipStore::Instance();
    observations.ObserveDiff(store.followed, {this, &RelationshipToastProducer::ProduceToastsForFollowed});
    observations.ObserveDiff(store.followers, {this, &RelationshipToastProducer::ProduceToastsForFollowers});
}

void RelationshipToastProducer::ProduceToastsForFollowed(const Dictionary<int, Ref<Relationship>>& diff) {
    for (const auto& [userId, previous] : diff) {
        const Ref<Relationship> current = RelationshipStore::Instance().followed.Get(userId);
        if (IsFriend(current) && !IsFriend(previous))
            ProduceToastForNewFriend(current);
    }
}

void RelationshipToastProducer::ProduceToastsForFollowers(const Dictionary<int, Ref<Relationship>>& diff) {
    // `diff` contains the previous value of each changed follower, which is null for a new one.
    for (const auto& [userId, previous] : diff) {
        const Ref<Relationship> current = RelationshipStore::Instance().followers.Get(userId);
        // A new follower who is already a friend isn't waiting for an answer, so there is no toast about a request.
        if (current && !previous && !IsFriend(current) && !RelationshipExtension::IsBlocked(*current))
            ProduceToastForNewFriendRequest(current);
    }
}

void RelationshipToastProducer::ProduceToastForNewFriend(const Ref<Relationship>& relationship) {
    ShowToastAbout(relationship, "is now your friend!", PelloryViewConstants::Instance().viewPrivateChatDialog,
                   {relationship->userId});
}

void RelationshipToastProducer::ProduceToastForNewFriendRequest(const Ref<Relationship>& relationship) {
    // The player may answer the request while its toast waits behind others.
    const auto isAnswered = [userId = relationship->userId] {
        const Ref<Relationship> current = RelationshipStore::Instance().followers.Get(userId);
        return !current || IsFriend(current);
    };
    ShowToastAbout(relationship, "has sent you a friend request.", PelloryViewConstants::Instance().viewFriendsDialog,
                   /*viewArgs=*/{}, isAnswered);
}

void TransientNoticeToastProducer::StartProducing() {
    observations.ObserveDiff(TransientNoticeStore::Instance().transientNotices,
                             {this, &TransientNoticeToastProducer::ProduceToastForTransientNotice});
}

void TransientNoticeToastProducer::ProduceToastForTransientNotice(const Notices& added, const Notices&) {
    // If several such toasts are waiting, they are merged into one. In the plural texts, {0} stands for their number.
    for (const Ref<TransientNotice>& notice : added) {
        if (notice->type != TransientNoticeType::CLAN_TIMER_HELP_RECEIVED)
            continue;
        PelloryToastManager::Instance().Enqueue(ToastType::ClanTimerHelpReceived,
                                                {{"title", notice->title},
                                                 {"title_plural", EscapeBracesExceptCount(notice->titlePlural)},
                                                 {"message", notice->message},
                                                 {"message_plural", EscapeBracesExceptCount(notice->messagePlural)}});
    }
}

} // namespace Pellory
