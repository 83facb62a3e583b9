#pragma once

#include "game/story/records/conversation.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// One conversation offered to the player.
struct BaseConversationInstance : Object {
    int id = 0;
    Ref<BaseConversation> conversation;
};

/// An instance that the server keeps. Equal to one of the same class and conversation, whatever its id.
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

/// An instance that is dropped once it has been played.
struct UserTransientConversation : BaseConversationInstance {
    static void Describe(Fields<UserTransientConversation>& fields);
};

} // namespace Pellory
