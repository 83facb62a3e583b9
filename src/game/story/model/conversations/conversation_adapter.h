#pragma once

#include "game/story/model/conversations/conversation_stage_adapter.h"
#include "game/story/records/conversation_instance.h"
#include "runtime/hash_set.h"

namespace Engine {
class Component;
}

namespace Pellory {

/// A whole conversation as the conversation player sees it, whatever its source.
class AbstractConversationInstanceAdapter : public Object {
public:
    using Stages = std::vector<Ref<AbstractConversationStageAdapter>>;
    using Categories = HashSet<Conversation::TriggerCategory>;

    /// Lower plays first; the name decides among equals.
    virtual int GetSortRank() const = 0;
    virtual std::string GetConversationName() const = 0;
    virtual const Stages& GetStageAdapters() = 0;
    /// Its first stage is about to be shown.
    virtual void Begin() {}
    /// Runs before each stage is shown.
    virtual void PopulateWidgetData(const ValueDictionary& /*widgetData*/) {}
    virtual bool CanStart(const Categories& /*active*/) const { return true; }
    /// Otherwise only a choice ends it.
    virtual bool CanAutoEndConversation() const { return true; }
    /// Does what must be done before the end. `complete` lets it end, and `cancel` gives the buttons back.
    virtual void PreComplete(const Handle<Component>& caller, const ValueList& args, Completion<> complete,
                             Completion<> cancel);
    virtual void PostComplete(const Handle<Component>& caller) = 0;
};

/// Plays a `BaseConversation` as it is defined.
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

/// A conversation that the server has offered. It may stay listed for a while after it was played.
class BaseConversationInstanceAdapter : public DefinedConversationAdapter {
public:
    explicit BaseConversationInstanceAdapter(const Ref<BaseConversationInstance>& instance)
        : DefinedConversationAdapter(instance->conversation), conversationInstance(instance) {}

    bool CanStart(const Categories& active) const override {
        return !wasPlayed && DefinedConversationAdapter::CanStart(active);
    }
    void Begin() override { hasBegun = true; }
    void PostComplete(const Handle<Component>&) override { wasPlayed = true; }

    /// Also once it was played.
    bool HasBegun() const { return hasBegun || wasPlayed; }

    const Ref<BaseConversationInstance> conversationInstance;

private:
    bool hasBegun = false;
    bool wasPlayed = false;
};

/// Its end is reported to the server, whose answer takes it off the list.
class UserConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;

    void PostComplete(const Handle<Component>& caller) override;
};

/// Stays listed until the server's next list.
class UserRaidConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;
};

/// Leaves the store once played; the server is not told.
class UserTransientConversationAdapter : public BaseConversationInstanceAdapter {
public:
    using BaseConversationInstanceAdapter::BaseConversationInstanceAdapter;

    void PostComplete(const Handle<Component>& caller) override;
};

} // namespace Pellory
