/*
 * Declares a view that shows one category of research as a tree. The setup stores the category,
 * and the layout, the cells and the connecting lines are then derived from it and from
 * `columnCount`.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class RecyclingScroller;
}

namespace Pellory {

class ResearchTreeConnectionMapper;
// A forward declaration is enough for `Layout` to return this by value. Code that defines or calls
// `Layout` needs the full type.
class ResearchTreeLayout;

/// One category of research as a tree. Its argument is the category's number.
class ResearchDetailPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, category); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    ResearchTreeLayout Layout() const;
    void OnDataUpdate();
    void OnResearchUpgradeClick(int researchId);

    int columnCount = 7;
    std::string headerCellIdentifier = "top";
    std::string tileCellIdentifier = "tree";
    Handle<RecyclingScroller> scroller;
    Ref<ResearchTreeConnectionMapper> connectionMapper;

    int category = 0;
};

} // namespace Pellory
