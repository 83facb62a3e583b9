/*
 * Parses a message's mood into a list of triggers, then executes the matching ones as the message
 * starts, is typed and finishes. The list is the only state: populating replaces it, while the
 * start, update and finish calls only read it. A message's mood therefore has to be populated
 * before its start is reported.
 */
#include "game/story/scene/conversation_tracker.h"

#include "foundation/logging/logging.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "runtime/fields.h"

namespace Pellory {

// Animation and expression are independent. With neither set, the command does nothing.
void ConversationCommand::Execute(ConversationCloseupActor& actor) const {
    if (animation)
        actor.SetAnimation(animation->type);
    if (expression)
        actor.SetExpression(expression->type, expression->target, expression->duration);
}

void ConversationTracker::PopulateTriggers(const std::string& moodJson) {
    // Without a mood, the previous triggers stay.
    if (moodJson.empty())
        return;
    // Clearing before parsing means that a mood that can't be read leaves no triggers, rather than
    // those of the previous message.
    Clean();
    try {
        // The mood is a list of triggers. Each can have an animation and an expression.
        const auto moodTriggers = FromJson<std::optional<std::vector<ConversationTrigger>>>(moodJson);
        if (moodTriggers)
            triggers = *moodTriggers;
    } catch (const std::exception& error) {
        // The error ends here, so the caller carries on with an empty list.
        Logging::LogException(error,
                              "{0}: Error deserializing conversation mood. Someone is out of blue crisps dash eight!",
                              "ConversationTracker");
    }
}

void ConversationTracker::Trigger(const Handle<ConversationCloseupActor>& actor, ConversationTriggerType type,
                                  std::optional<int> visibleLetterCount) const {
    if (!actor)
        return;
    // All matching triggers run, in list order. Start and finish pass no count, so only the type
    // decides. For updates the count must match exactly: at 12 visible characters, a trigger with
    // index 12 runs, but not one with 11. Reporting 12 again would run it again.
    for (const ConversationTrigger& trigger : triggers) {
        // `index` is only for the type `Update`: the number of visible characters at which the trigger is due.
        const bool isItsTurn = !visibleLetterCount || trigger.index == *visibleLetterCount;
        if (trigger.type == type && isItsTurn)
            trigger.command.Execute(*actor);
    }
}

void AnimationConversationCommand::Describe(Fields<AnimationConversationCommand>& fields) {
    fields.Add("type", &AnimationConversationCommand::type);
}

void ExpressionConversationCommand::Describe(Fields<ExpressionConversationCommand>& fields) {
    fields.Add("type", &ExpressionConversationCommand::type)
        .Add("target", &ExpressionConversationCommand::target)
        .Add("duration", &ExpressionConversationCommand::duration);
}

void ConversationCommand::Describe(Fields<ConversationCommand>& fields) {
    fields.Add("animation", &ConversationCommand::animation).Add("expression", &ConversationCommand::expression);
}

// The trigger's "type" is the moment, while the "type" inside "animation" or "expression" is the
// number handed to the actor.
void ConversationTrigger::Describe(Fields<ConversationTrigger>& fields) {
    fields.Add("command", &ConversationTrigger::command)
        .Add("type", &ConversationTrigger::type)
        .Add("index", &ConversationTrigger::index);
}

} // namespace Pellory
