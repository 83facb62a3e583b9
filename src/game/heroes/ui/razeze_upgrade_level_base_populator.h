#pragma once

#include "game/common/ui/sliding_interface.h"
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// A tab of the view in which a hero improves. All of them stay active, to hear which one is selected: its controls
/// slide in, and those of the others out.
class RazezeUpgradeLevelBasePopulator : public ChildWidgetPopulator {
public:
    /// What the view hands to its tabs, again whenever something that they show may have changed.
    static ValueDictionary BuildSelection(int heroType, int tabIndex, const Callback<void(bool)>& playMaxCelebration);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& selection) override;
    void ClosingAnimation() { content->Close(); }

    static void Describe(Fields<RazezeUpgradeLevelBasePopulator>& fields);

protected:
    RazezeUpgradeLevelBasePopulator(int tabIndex, RazezeMaxedAttributeType attribute)
        : tabIndex(tabIndex), attribute(attribute) {}

    void RuntimeInitialize() override;

    /// Fills `widgetData` for a hired hero, while the tab is selected. Returns whether the hero has no further to go
    /// here, which the view celebrates.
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
