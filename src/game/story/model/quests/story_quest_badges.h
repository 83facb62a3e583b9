#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/story/model/quests/story_quest_store_utils.h"

namespace Pellory {

/// Counts the quests of some views that wait for the player: to be started, to be played on or to be collected. Its
/// types are the tabs of the quest list.
class AbstractQuestBadgeDataSource : public AbstractTypedBadgeDataSource {
protected:
    using UIViews = StoryQuestStoreUtils::UIViews;

    virtual const UIViews& GetUiViews() const = 0;

private:
    bool CanObserve() const final;
    void Observe() final;
    void UpdateBadgeCount() final;
    void IncrementTabCount(std::optional<int> tabId);

    /// A tab that was counted once stays, with 0.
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
