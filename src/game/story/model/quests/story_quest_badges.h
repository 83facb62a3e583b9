#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/story/model/quests/story_quest_store_utils.h"

namespace Pellory {

/// Counts the available quests, and the running quests whose current stage the player can complete. Besides the total,
/// there is a count for each tab of the quest list. To get it, pass the tab's id to `GetTypedCount`.
class AbstractQuestBadgeDataSource : public AbstractTypedBadgeDataSource {
protected:
    using UIViews = StoryQuestStoreUtils::UIViews;

    virtual const UIViews& GetUiViews() const = 0;

private:
    bool CanObserve() const final;
    void Observe() final;
    void UpdateBadgeCount() final;
    void IncrementTabCount(std::optional<int> tabId);

    /// The number on the badge of each tab. The keys are the ids of the tabs. If a number drops to 0, the tab stays in
    /// the dictionary.
    Dictionary<int, int> tabCounts;
};

class StoryQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
public:
    static void Describe(Fields<StoryQuestBadgeDataSource>& fields);

private:
    const UIViews& GetUiViews() const override { return overrideUIViews.IsEmpty() ? defaultUIViews : overrideUIViews; }

    const UIViews defaultUIViews{UIView::STORY_QUEST, UIView::DAILY, UIView::GROWTH};
    UIViews overrideUIViews;
};

} // namespace Pellory
