#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct HeroRoster;

/// Lists the heroes in the groups of `HeroRoster`. A tap on a hero whom the player can get now adds this hero to the
/// player's own. A tap on any other hero opens the hero's page.
class RazezeInventoryDialogPopulator : public ViewWidgetPopulator {
public:
    /// Adds the card of a hero, whom the player need not own.
    static DictionaryRef AddHeroCell(const CellList& cells, int heroType);

    static void Describe(Fields<RazezeInventoryDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    virtual void PopulateData(const HeroRoster& roster);
    void PopulateSection(const LocalizedString& title, const std::vector<int>& section);

    /// Handles a tap on any hero except those whom the player can get now.
    virtual void SelectHero(int index, int heroType);

    LocalizedString unlockableTitle = "Ready to meet you";
    LocalizedString postedTitle = "Roommates";
    LocalizedString unlockedTitle = "In your contacts";
    LocalizedString lockedTitle = "No contact details";

private:
    static constexpr int HEADING = -1;

    void Refill();
    void RuntimeOnHeroItemSelect(int index);

    ViewLayerPair infoView;
    ViewLayerPair razezeDetailView;

    CellList cells;
    /// The hero type of each cell, or `HEADING` for a heading.
    std::vector<int> heroTypeOfCell;
};

} // namespace Pellory
