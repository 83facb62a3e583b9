#include "game/story/model/conversations/review_conversation.h"

#include "game/story/model/conversations/conversation_store.h"

namespace Pellory {

// In these names, "review" means that the player is asked what they think of the game.

void ReviewConversationAdapter::PopulateWidgetData(const DictionaryRef& widgetData) {
    const ListRef choices;
    for (const auto& [description, onSelected] : reviewStage->choices)
        choices.Add(DictionaryRef{{"choice_text", description},
                                  {"can_choose", true},
                                  {"has_cost", false},
                                  {"cost", DictionaryRef()},
                                  {"cost_list", ListRef()},
                                  {"choose_params", ListRef{Value::Box(onSelected)}}});
    widgetData["has_choices"] = !choices.IsEmpty();
    widgetData["choice_list"] = choices;
}

void ReviewConversationAdapter::PreComplete(const Handle<Component>&, const ListRef& args, Completion<> complete,
                                            Completion<> /*cancel*/) {
    // `args` contains the "choose_params" of the pressed button. Without them, the conversation stays open.
    if (args.IsEmpty())
        return;
    const auto onSelected = args[0].AsOrDefault<Completion<>>();
    onSelected();
    complete();
}

void ReviewConversationAdapter::PostComplete(const Handle<Component>&) {
    ConversationStore::Instance().RemoveReviewConversation(this);
}

} // namespace Pellory
