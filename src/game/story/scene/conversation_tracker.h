#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

class ConversationCloseupActor;

struct AnimationConversationCommand {
    /// An `ActorAnimationType`.
    int type = 0;

    static void Describe(Fields<AnimationConversationCommand>& fields);
};

struct ExpressionConversationCommand {
    /// An `ActorExpressionType`.
    int type = 0;
    /// A weight from 0 to 100.
    float target = 100;
    float duration = 1;

    static void Describe(Fields<ExpressionConversationCommand>& fields);
};

/// Has an actor move, change its face, or both.
struct ConversationCommand {
    std::optional<AnimationConversationCommand> animation;
    std::optional<ExpressionConversationCommand> expression;

    void Execute(ConversationCloseupActor& actor) const;

    static void Describe(Fields<ConversationCommand>& fields);
};

NAMED_ENUM(ConversationTriggerType, Start, Finish, Update);

/// Says at which moment of a message its command is due.
struct ConversationTrigger {
    using TriggerType = ConversationTriggerType;

    ConversationCommand command;
    TriggerType type = TriggerType::Start;
    /// For an update: how many characters are then shown.
    int index = 0;

    static void Describe(Fields<ConversationTrigger>& fields);
};

/// Makes a character act out its mood while its message is typed.
class ConversationTracker {
public:
    /// Reads a mood, which is a JSON list of triggers. An empty text keeps the former one.
    void PopulateTriggers(const std::string& mood);
    void Clean() { triggers.clear(); }

    // A null actor does nothing.

    void Start(const Handle<ConversationCloseupActor>& actor) const { Trigger(actor, ConversationTriggerType::Start); }
    void Update(const Handle<ConversationCloseupActor>& actor, int shownCharacters) const {
        Trigger(actor, ConversationTriggerType::Update, shownCharacters);
    }
    void Finish(const Handle<ConversationCloseupActor>& actor) const {
        Trigger(actor, ConversationTriggerType::Finish);
    }

private:
    void Trigger(const Handle<ConversationCloseupActor>& actor, ConversationTriggerType type,
                 std::optional<int> index = {}) const;

    std::vector<ConversationTrigger> triggers;
};

} // namespace Pellory
