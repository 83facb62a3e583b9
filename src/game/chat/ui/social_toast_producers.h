#pragma once

#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct PrivateMessage;
struct PrivateMessageKey;
struct Relationship;
struct TransientNotice;

/// Shows toasts for new private messages from other players.
class PrivateChatToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Keys = std::vector<PrivateMessageKey>;

    void InitializeOrResetLastToastIds();
    void ProduceToastsForMessages(const Keys& added, const Keys& removed);
    static void ProduceToastForMessage(const PrivateMessage& message);

    /// Maps the id of each sender to a message id. Messages with lower ids that arrive later get no toasts.
    Dictionary<int, int> lastToastedMessageIds;
};

/// Shows toasts for new friends and new friend requests.
class RelationshipToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceToastsForFollowed(const Dictionary<int, Ref<Relationship>>& diff);
    void ProduceToastsForFollowers(const Dictionary<int, Ref<Relationship>>& diff);
    static void ProduceToastForNewFriend(const Ref<Relationship>& relationship);
    static void ProduceToastForNewFriendRequest(const Ref<Relationship>& relationship);
};

/// Shows toasts for the help that crew members have given with the player's timers.
class TransientNoticeToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Notices = std::vector<Ref<TransientNotice>>;

    void ProduceToastForTransientNotice(const Notices& added, const Notices& removed);
};

} // namespace Pellory
