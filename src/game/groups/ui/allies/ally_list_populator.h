#pragma once

#include "game/groups/records/ally.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct AllyDisplaySetting;

/// Base of the pages of the ally dialog that list allies. The buttons of each cell show the details of its ally, and
/// hire or drop it.
class AllyListPopulator : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<AllyListPopulator>& fields);

protected:
    /// An override must call this function.
    void RegisterCallbacks() override;

    /// Returns one cell for each ally, in the same order. Replaces each ally in `allies` with the store's record, which
    /// may be newer. The caller must keep `allies` for the next call if they belong to other players, because
    /// `AllyStore` deletes such allies while another view hides the dialog.
    static ListRef UpdateAlliesAndBuildCells(std::vector<Ref<Ally>>& allies, bool initiallyHiredByMe = false);
    /// Writes how many allies the player has hired, and how many they can have.
    void WriteAllyCount(const DictionaryRef& data) const;

    ViewLayerPair allyView;
    Ref<AllyDisplaySetting> allyDisplaySetting;

private:
};

} // namespace Pellory
