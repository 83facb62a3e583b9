#pragma once

#include "game/story/model/conversations/conversation_stage_adapter.h"
#include "game/story/records/conversation_instance.h"
#include "runtime/hash_set.h"

namespace Engine {
class Component;
}

namespace Pellory {

/// Gives `ConversationOverlayController` access to one conversation, whatever its source. Each source has its own
/// subclass.
class AbstractConversationInstanceAdapter : public Object {
public:
    using Stages = std::vector<Ref<AbstractConversationStageAdapter>>;
    using Categories = HashSet<Conversation::TriggerCategory>;

    /// Returns the rank by which waiting conversations are sorted. The lowest rank comes first. Conversations with the
    /// same rank are sorted by name.
    virtual int GetSortRank() const = 0;
    virtual std::string GetConversationName() const = 0;
    virtual const Stages& GetStageAdapters() = 0;
    /// Runs just before the first message of the conversation is shown.
    virtual void Begin() {}
    /// Adds the conversation's own widget data, such as its choices. Called before each message is shown.
    virtual void PopulateWidgetData(const DictionaryRef& /*widgetData*/) {}
    virtual bool CanStart(const Categories& /*active*/) const { return true; }
    /// Whether a tap after the last message ends the conversation. If false, the player has to make a choice.
    virtual bool CanAutoEndConversation() const { return true; }
    /// Does what must happen before the conversation ends, such as a call to the server. Then calls `complete` to end
    /// the conversation, or `cancel` to show the buttons for the player's choices again, for example if the call has
    /// failed.
    virtual void PreComplete(const Handle<Component>& caller, const ListRef& args, Completion<> complete,
                             Completion<> cancel);
    virtual void PostComplete(const Handle<Component>& caller) = 0;
};

/// Plays a conversation that is defined by a `BaseConversation`.
class DefinedConversationAdapter : public AbstractConversationInstanceAdapter {
public:
    int GetSortRank() const override { return conversation->sortRank; }
    std::string GetConversationName() const override { return conversation->conversationName; }
    const Stages& GetStageAdapters() override;
    bool CanStart(const Categories& active) const override;

protected:
    explicit DefinedConversationAdapter(Ref<BaseConversation> conversation) : conversation(std::move(conversation)) {}

    const Ref<BaseConversation> conversation;

private:
    Stages stages;
};

/// Plays a conversation that the server has offered. After it was played, it may stay in the store's list for a while,
/// but it isn't played again.
class BaseConversationInstanceAdapter : public DefinedConversationAdapter {
public:
    explicit BaseConversationInstanceAdapter(const Ref<BaseConversationInstance>& instance)
        : DefinedConversationAdapter(instance->conversation), conversationInstance(instance) {}

    bool CanStart(const Categories& active) const override {
        return !wasPlayed && DefinedConversationAdapter::CanStart(active);
    }
    void Begin() override { hasBegun = true; }
    void PostComplete(const Handle<Component>&) override { wasPlayed = true; }

    /// Whether the conversation is being played or has been played.
    bool HasBegun() const { return hasBegun || wasPlayed; }

    const Ref<BaseConversationInstance> conversationInstance;

private:
    bool hasBegun = false;
    bool wasPlayed = false;
};

/// Reports the end of the conversation to the server. The server's answer then removes the conversation from the
/// store's list.
class UserConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;

    void PostComplete(const Handle<Component>& caller) override;
};

/// A conversation from the server's list "raid_conversations". After it was played, it stays in the store until the
/// server sends a list without it.
class UserRaidConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;
};

/// Removes the conversation from the store after it was played, without reporting that to the server.
class UserTransientConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;

    void PostComplete(const Handle<Component>& caller) override;
};

} // namespace Pellory
