#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct HeroRoster;

/// All heroes, grouped by what they are to the player. A tap hires one who is ready, and shows any other.
class RazezeInventoryDialogPopulator : public ViewWidgetPopulator {
public:
    /// A hero's card, hired or not.
    static ValueDictionary AddHeroCell(const CellList& cells, int heroType);

    static void Describe(Fields<RazezeInventoryDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    virtual void PopulateData(const HeroRoster& roster);
    void PopulateSection(const LocalizedString& title, const std::vector<int>& section);

    /// For a hero who cannot be hired.
    virtual void SelectHero(int index, int heroType);

    LocalizedString unlockableTitle = "Ready to meet you";
    LocalizedString postedTitle = "Roommates";
    LocalizedString unlockedTitle = "In your contacts";
    LocalizedString lockedTitle = "No contact details";

private:
    void Refill();
    void RuntimeOnHeroItemSelect(int index);

    ViewLayerPair infoView;
    ViewLayerPair razezeDetailView;

    CellList cells;
    /// By cell; -1 for a heading.
    std::vector<int> allHeroTypes;
};

} // namespace Pellory
