#pragma once

#include "game/groups/records/ally.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct AllyDisplaySetting;

/// The base of the ally dialog's pages that list allies. The cells' buttons view, hire and drop theirs.
class AllyListPopulator : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<AllyListPopulator>& fields);

protected:
    /// An override calls this one.
    void RegisterCallbacks() override;

    /// A cell for each, in their order. Updates them, since the store forgets them while the dialog is covered.
    static ValueList CellsOf(std::vector<Ref<Ally>>& allies, bool initiallyHiredByMe = false);
    /// How many the player has hired, and how many they may.
    void WriteAllyCount(const ValueDictionary& data) const;

    ViewLayerPair allyView;
    Ref<AllyDisplaySetting> allyDisplaySetting;

private:
};

} // namespace Pellory
