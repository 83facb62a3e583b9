#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

class ConversationCloseupActor;

struct AnimationConversationCommand {
    /// One of the numbers in `ActorAnimationType`.
    int type = 0;

    static void Describe(Fields<AnimationConversationCommand>& fields);
};

struct ExpressionConversationCommand {
    /// One of the numbers in `ActorExpressionType`.
    int type = 0;
    /// The strength of the expression, from 0 to 100.
    float target = 100;
    float duration = 1;

    static void Describe(Fields<ExpressionConversationCommand>& fields);
};

/// Makes an actor play an animation, change its expression, or both.
struct ConversationCommand {
    std::optional<AnimationConversationCommand> animation;
    std::optional<ExpressionConversationCommand> expression;

    void Execute(ConversationCloseupActor& actor) const;

    static void Describe(Fields<ConversationCommand>& fields);
};

NAMED_ENUM(ConversationTriggerType, Start, Finish, Update);

/// A command, and the moment of a message at which it is executed.
struct ConversationTrigger {
    using TriggerType = ConversationTriggerType;

    ConversationCommand command;
    TriggerType type = TriggerType::Start;
    /// Only for the type `Update`: the number of visible characters at which the command is executed.
    int index = 0;

    static void Describe(Fields<ConversationTrigger>& fields);
};

/// Changes a character's animation and expression while its message is typed.
class ConversationTracker {
public:
    /// Reads which animations and expressions the character shows during a message, and when. `moodJson` is a JSON list
    /// of `ConversationTrigger`. If the text is empty, the previous triggers are kept.
    void PopulateTriggers(const std::string& moodJson);
    void Clean() { triggers.clear(); }

    // The next three functions do nothing if `actor` is null.

    void Start(const Handle<ConversationCloseupActor>& actor) const { Trigger(actor, ConversationTriggerType::Start); }
    void Update(const Handle<ConversationCloseupActor>& actor, int visibleLetterCount) const {
        Trigger(actor, ConversationTriggerType::Update, visibleLetterCount);
    }
    void Finish(const Handle<ConversationCloseupActor>& actor) const {
        Trigger(actor, ConversationTriggerType::Finish);
    }

private:
    void Trigger(const Handle<ConversationCloseupActor>& actor, ConversationTriggerType type,
                 std::optional<int> visibleLetterCount = {}) const;

    std::vector<ConversationTrigger> triggers;
};

} // namespace Pellory
