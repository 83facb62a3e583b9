#pragma once

#include "game/common/ui/sliding_interface.h"
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// Base of the tabs in `RazezeMainLevelUpPopulator`. All tabs stay active, because each must be notified when another
/// one is selected. The controls of the selected tab slide in, and those of the others slide out.
class RazezeUpgradeLevelBasePopulator : public ChildWidgetPopulator {
public:
    /// The view passes this data to its tabs whenever something that they show may have changed.
    static ValueDictionary BuildSelection(int heroType, int tabIndex, const Callback<void(bool)>& playMaxCelebration);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& selection) override;
    void ClosingAnimation() { content->Close(); }

    static void Describe(Fields<RazezeUpgradeLevelBasePopulator>& fields);

protected:
    RazezeUpgradeLevelBasePopulator(int tabIndex, RazezeMaxedAttributeType attribute)
        : tabIndex(tabIndex), attribute(attribute) {}

    void RuntimeInitialize() override;

    /// Fills `widgetData`. Runs only while the tab is selected. Returns true if the hero has reached the highest level,
    /// tier or rank. The view celebrates that.
    virtual bool UpdateData(const UserHero& hero) = 0;

    Ref<RazezeDetailData> detail;
    int heroType = 0;

private:
    int tabIndex;
    RazezeMaxedAttributeType attribute;
    bool isMaxed = false;
    ViewLayerPair maxedAttributeViewPair;
    Handle<SlidingInterface> content;
};

} // namespace Pellory
