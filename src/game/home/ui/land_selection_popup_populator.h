#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/home/records/user_land_state.h"

namespace Pellory {

/// Lets the player pick one of the rooms that can take a hero.
class LandSelectionPopupPopulator final : public ViewWidgetPopulator {
public:
    using SelectAction = Callback<void(const Ref<UserLandState>&)>;

    /// `currentLandId` is where somebody who moves lives already.
    static ValueList BuildArgs(const std::string& title, const std::string& itemButtonText,
                               const SelectAction& onSelectUserLand, int currentLandId = 0) {
        return {title, itemButtonText, onSelectUserLand, currentLandId};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Populate();
    void OnLandSelect(const ValueList& args);

    std::string title;
    std::string itemButtonText;
    SelectAction selectUserLandAction;
    int currentLandId = 0;
    /// Those of the cells, in their order.
    std::vector<int> landIds;
};

} // namespace Pellory
