#pragma once

#include "game/common/ui/sliding_interface.h"
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// Base of the tabs in `RazezeMainLevelUpPopulator`. All tabs stay active, so that each can slide its controls in or
/// out when the player selects a tab.
class RazezeUpgradeLevelBasePopulator : public ChildWidgetPopulator {
public:
    /// Returns the data that the view passes to its tabs whenever something that they show may have changed.
    static DictionaryRef BuildSelection(int heroType, int tabIndex, const Callback<void(bool)>& playMaxCelebration);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& selection) override;
    void ClosingAnimation() { content->Close(); }

    static void Describe(Fields<RazezeUpgradeLevelBasePopulator>& fields);

protected:
    RazezeUpgradeLevelBasePopulator(int tabIndex, RazezeMaxedAttributeType progressionType)
        : tabIndex(tabIndex), progressionType(progressionType) {}

    void RuntimeInitialize() override;

    /// Fills the widget data of the selected tab. Returns true if the hero has reached the highest level, tier or rank,
    /// which the view then celebrates.
    virtual bool UpdateData(const UserHero& hero) = 0;

    Ref<RazezeDetailData> detailData;
    int heroType = 0;

private:
    int tabIndex;
    RazezeMaxedAttributeType progressionType;
    bool isAtMaximum = false;
    ViewLayerPair maxedAttributeViewPair;
    Handle<SlidingInterface> content;
};

} // namespace Pellory
