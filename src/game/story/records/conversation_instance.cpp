#include "game/story/records/conversation_instance.h"

#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Reads and writes the `conversation` member of a conversation instance. The JSON doesn't say which class the
/// conversation has, so the template parameter `Definition` specifies it.
template <class Definition>
struct DefinedAs {
    static void Read(const Value& data, Ref<BaseConversation>& target, ReadContext& context) {
        target = FromValue<Ref<Definition>>(data, context);
    }

    static Value Write(const Ref<BaseConversation>& source, WriteContext& context) {
        return ToValue(source.Cast<Definition>(), context);
    }
};

template <class Definition, class Instance>
void DescribeInstance(Fields<Instance>& fields) {
    fields.Add("id", &Instance::id).template Add<DefinedAs<Definition>>("conversation", &Instance::conversation);
}

} // namespace

bool BasePersistentConversationInstance::Equals(const Object& other) const {
    return typeid(*this) == typeid(other) &&
           AreEqual(conversation, static_cast<const BaseConversationInstance&>(other).conversation);
}

int32_t BasePersistentConversationInstance::GetHashCode() const {
    return CombineHashes(conversation);
}

void UserConversation::Describe(Fields<UserConversation>& fields) {
    DescribeInstance<Conversation>(fields);
}

void UserRaidConversation::Describe(Fields<UserRaidConversation>& fields) {
    DescribeInstance<RaidConversation>(fields);
}

void UserTransientConversation::Describe(Fields<UserTransientConversation>& fields) {
    DescribeInstance<Conversation>(fields);
}

} // namespace Pellory
