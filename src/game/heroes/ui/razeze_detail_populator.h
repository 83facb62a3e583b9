#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"

namespace Pellory {

/// The page of one hero, whom the player need not own.
class RazezeDetailPopulator final : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. If `progression` is set and the player owns the hero, the player is guided
    /// to the button that raises the hero's level, tier or rank.
    static ListRef BuildArgs(int heroType, std::optional<UserHeroExtension::ProgressionType> progression = {}) {
        return progression ? ListRef{heroType, *progression} : ListRef{heroType};
    }

    static void Describe(Fields<RazezeDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void PopulateShards();
    void ViewUpgradeOrMaxedMessage(bool isMaxed, RazezeMaxedAttributeType type, const ViewLayerPair& view) const;

    Ref<RazezeDetailData> detailData;
    ViewLayerPair levelUpViewPair;
    ViewLayerPair tierUpViewPair;
    ViewLayerPair rankUpViewPair;
    ViewLayerPair maxedAttributeViewPair;

    int heroType = 0;
    Ref<UserHero> userHero;
};

} // namespace Pellory
