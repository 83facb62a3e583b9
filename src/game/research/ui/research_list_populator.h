#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/hash_set.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class CellList;
class ResearchCellAnimationBehaviour;

/// The way into research: what is running, what the free slots could do, and the categories.
class ResearchListPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnDataUpdate();
    /// One for each slot that is in use or could be.
    void AddSlotCells(const CellList& cells) const;
    void AddCategoryCells(const CellList& cells) const;

    void OnResearchCategoryClick(int category);
    void OnResearchUpgradeClick(int researchId);
    void OnSpeedupButtonClick(int researchId, const Handle<SceneNode>& button);
    void OnCompleteClicked(int researchId, const Handle<ResearchCellAnimationBehaviour>& animation,
                           const Handle<SceneNode>& button);
    void OnRequestHelpClicked(int researchId);
    void OnBuyClicked();
    Routine WaitToCompleteResearch(int researchId, Handle<ResearchCellAnimationBehaviour> animation,
                                   Handle<SceneNode> button);

    LocalizedString pageTitle;
    std::string recommendedCellIdentifier = "recommended";
    std::string ongoingCellIdentifier = "ongoing";
    std::string categoryCellIdentifier = "category";
    std::string buySecondResearchSlotCellIdentifier = "buy_slot";
    ViewLayerPair researchDetailsPair;

    /// The researches whose cells are leaving.
    HashSet<int> completing;
};

} // namespace Pellory
