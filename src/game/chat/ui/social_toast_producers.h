#pragma once

#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct PrivateMessage;
struct PrivateMessageKey;
struct Relationship;
struct TransientNotice;

/// Toasts private messages as they arrive.
class PrivateChatToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Keys = std::vector<PrivateMessageKey>;

    void UpdateLastIds();
    void ProduceToastsForMessages(const Keys& added, const Keys& removed);
    static void ProduceToastForMessage(const PrivateMessage& message);

    /// By sender: the id below which nothing is toasted.
    Dictionary<int, int> producedLastIdsByUser;
};

/// Toasts new friends and friend requests.
class RelationshipToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceToastsForFollowed(const Dictionary<int, Ref<Relationship>>& diff);
    void ProduceToastsForFollowers(const Dictionary<int, Ref<Relationship>>& diff);
    static void ProduceToastForNewFriend(const Ref<Relationship>& other);
    static void ProduceToastForNewFriendRequest(const Ref<Relationship>& other);
};

/// Toasts the help that members of the group have given with a timer.
class TransientNoticeToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Notices = std::vector<Ref<TransientNotice>>;

    void ProduceToastForTransientNotice(const Notices& added, const Notices& removed);
};

} // namespace Pellory
