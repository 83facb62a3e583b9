#pragma once

#include "game/story/records/conversation.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// A conversation that the server offers to the player.
struct BaseConversationInstance : Object {
    int id = 0;
    Ref<BaseConversation> conversation;
};

/// A conversation that stays available until the server sends a list without it. Two instances are equal if they have
/// the same class and equal conversations, even if their ids differ.
struct BasePersistentConversationInstance : BaseConversationInstance {
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
};

struct UserConversation : BasePersistentConversationInstance {
    Ref<Conversation> ConcreteConversation() const { return conversation.As<Conversation>(); }

    static void Describe(Fields<UserConversation>& fields);
};

struct UserRaidConversation : BasePersistentConversationInstance {
    Ref<RaidConversation> GetRaidConversation() const { return conversation.As<RaidConversation>(); }

    static void Describe(Fields<UserRaidConversation>& fields);
};

/// A conversation that is removed after it was played once.
struct UserTransientConversation : BaseConversationInstance {
    static void Describe(Fields<UserTransientConversation>& fields);
};

} // namespace Pellory
