#pragma once

#include "game/story/model/conversations/scripted_conversation.h"

namespace Pellory {

struct ReviewStageChoice {
    std::string description;
    Completion<> onSelected;
};

struct ReviewStage : ScriptedStage {
    void AddChoice(std::string description, Completion<> onSelected) {
        choices.push_back({std::move(description), std::move(onSelected)});
    }

    std::vector<ReviewStageChoice> choices;
};

/// Plays one of the questions of `ConversationReviewController`. A tap after the message doesn't end the conversation,
/// because the player has to choose an answer.
class ReviewConversationAdapter : public ScriptedConversationAdapter {
public:
    explicit ReviewConversationAdapter(const Ref<ReviewStage>& stage)
        : ScriptedConversationAdapter(New<ScriptedConversation>(stage)), reviewStage(stage) {}

    void PopulateWidgetData(const DictionaryRef& widgetData) override;
    bool CanAutoEndConversation() const override { return false; }
    void PreComplete(const Handle<Component>& caller, const ListRef& args, Completion<> complete,
                     Completion<> cancel) override;
    void PostComplete(const Handle<Component>& caller) override;

private:
    Ref<ReviewStage> reviewStage;
};

} // namespace Pellory
