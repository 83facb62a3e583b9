#include "game/chat/model/relationship_store.h"

#include "engine/frame/routine.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/ui/social_toast_producers.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/poll_period.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/config_store.h"

namespace Pellory {

RelationshipStore::RelationshipStore() {
    storeTrx.AddAll(followers, followed, onlineFriendIds);
    // A friend is in both dictionaries, so a partial update of one can also replace the friend's relationship in the
    // other.
    AddResponseHook("followers",
                    {this, [this](const Update& update) { OnPartialUpdate(followers, followed, update); }});
    AddResponseHook("followed", {this, [this](const Update& update) { OnPartialUpdate(followed, followers, update); }});
    AddResponseHook("followers_full", {this, [this](const Update& update) { OnFullUpdate(followers, update); }});
    AddResponseHook("followed_full", {this, [this](const Update& update) { OnFullUpdate(followed, update); }});
    AddResponseHook("online_friend_ids", {this, &RelationshipStore::OnOnlineFriendIdsUpdate});

    PelloryToastManager::TryRegisterProducer(New<RelationshipToastProducer>());
}

void RelationshipStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    OnFullUpdate(followers, gameState.followersFull);
    OnFullUpdate(followed, gameState.followedFull);
}

/// Merges `update` into `target`, which is `followers` or `followed`. A null value removes the player from `target`.
/// Any other value also replaces the player's relationship in `otherSide`, if there is one.
void RelationshipStore::OnPartialUpdate(Relationships& target, Relationships& otherSide, const Update& update) {
    if (!update)
        return;
    const auto isFriend = [this](int userId) {
        const Ref<Relationship> relationship = followed.Get(userId);
        return relationship && RelationshipExtension::IsFriend(*relationship);
    };
    PrivateChatStore& conversations = PrivateChatStore::Instance();
    for (const auto& [userId, relationship] : *update) {
        const bool wasFriend = isFriend(userId);
        if (relationship) {
            target.Put(userId, relationship);
            if (otherSide.Contains(userId))
                otherSide.Put(userId, relationship);
            conversations.UpdateUser(*relationship);
        } else {
            target.Remove(userId);
        }
        // Removes the messages of a former friend immediately. An observer of `followed` would run too late: it could
        // also remove the messages of a new friendship that have arrived in the same frame.
        if (wasFriend && !isFriend(userId))
            conversations.ForgetMessages(userId);
    }
}

/// Replaces the content of `target`, which is either `followers` or `followed`, with `update`. Does nothing if `update`
/// is null.
void RelationshipStore::OnFullUpdate(Relationships& target, Update update) {
    if (!update)
        return;
    // A null removes the player from `target`.
    for (const int userId : target.Keys())
        update->TryAdd(userId, {});
    // `OnPartialUpdate` also changes `otherSide`. Passing `target` twice leaves the other dictionary unchanged.
    OnPartialUpdate(target, /*otherSide=*/target, update);
}

void RelationshipStore::OnOnlineFriendIdsUpdate(const std::vector<int>& userIds) {
    onlineFriendIds.Clear();
    onlineFriendIds.UnionWith(userIds);
}

Routine OnlineFriendStatusPollingUtils::PollOnlineStatus() {
    while (true) {
        RelationshipAPI::GetOnlineFriends(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
        co_await Seconds(PollPeriod(&GameConfig::friendOnlineStatusPollPeriod));
    }
}

} // namespace Pellory
