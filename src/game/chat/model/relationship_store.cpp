#include "game/chat/model/relationship_store.h"

#include "engine/frame/routine.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/ui/social_toast_producers.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/poll_period.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/config_store.h"
#include "game/core/util/store_updates.h"

namespace Pellory {

RelationshipStore::RelationshipStore() {
    storeTrx.AddAll(followers, followed, onlineFriendIds);
    AddResponseHook("followers",
                    {this, [this](const Update& update) { OnPartialUpdate(followers, followed, update); }});
    AddResponseHook("followed", {this, [this](const Update& update) { OnPartialUpdate(followed, followers, update); }});
    AddResponseHook("followers_full", {this, [this](const Update& update) { OnFullUpdate(followers, update); }});
    AddResponseHook("followed_full", {this, [this](const Update& update) { OnFullUpdate(followed, update); }});
    AddResponseHook("online_friend_ids", {this, &RelationshipStore::OnOnlineFriendIdsUpdate});
    followed.ObserveDiff(&RelationshipStore::UpdateConversations);

    PelloryToastManager::TryRegisterProducer(New<RelationshipToastProducer>());
}

void RelationshipStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    OnFullUpdate(followers, gameState.followersFull);
    OnFullUpdate(followed, gameState.followedFull);
}

/// An answer may name only the side that has changed, and whoever is on both has one relationship.
void RelationshipStore::OnPartialUpdate(Relationships& target, Relationships& otherSide, const Update& update) {
    if (!update)
        return;
    ApplyPartialUpdate(target, *update);
    for (const auto& [userId, relationship] : *update) {
        if (relationship && otherSide.Contains(userId))
            otherSide.Put(userId, relationship);
    }
}

void RelationshipStore::OnFullUpdate(Relationships& target, const Update& update) {
    if (update)
        ApplyFullUpdate(target, *update);
}

/// They end with the friendship, and show friends as they are by now. `changed` holds the relationships from before.
void RelationshipStore::UpdateConversations(const Relationships::Map& changed) {
    const auto isFriend = [](const Ref<Relationship>& other) {
        return other && RelationshipExtension::IsFriend(*other);
    };
    for (const auto& [userId, previous] : changed) {
        const Ref<Relationship> current = Instance().followed.Get(userId);
        if (isFriend(previous) && !isFriend(current))
            PrivateChatStore::Instance().ForgetMessages(userId);
        if (current)
            PrivateChatStore::Instance().UpdateUser(*current);
    }
}

void RelationshipStore::OnOnlineFriendIdsUpdate(const std::vector<int>& userIds) {
    onlineFriendIds.Clear();
    onlineFriendIds.UnionWith(userIds);
}

Routine OnlineFriendStatusPollingUtils::PollOnlineStatus() {
    while (true) {
        RelationshipAPI::GetOnlineFriends({}, {}, true);
        co_await Seconds(PollPeriod(&GameConfig::friendOnlineStatusPollPeriod));
    }
}

} // namespace Pellory
