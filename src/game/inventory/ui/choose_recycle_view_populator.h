#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct UserEquipmentInstance;

/// The pieces of furniture that the player has chosen to recycle. The keys are instance ids. The view for choosing and
/// the view for confirming share one selection.
struct RecycleSelection : Object {
    Dictionary<int64_t, Ref<UserEquipmentInstance>> pieces;
};

/// Lists the player's furniture of one type, so that the player can choose what to recycle.
class ChooseRecycleViewPopulator final : public ViewWidgetPopulator {
public:
    static constexpr int EQUIPMENT_SELECTION_CAP = 200;

    /// Returns the arguments of this view. `equipmentType` is "land" or "hero". If `slotId` is set, the list only
    /// contains furniture for this slot.
    static ListRef BuildArgs(const std::string& equipmentType, const std::optional<std::string>& slotId = {}) {
        return {equipmentType, slotId};
    }

    static void Describe(Fields<ChooseRecycleViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using PieceRef = Ref<UserEquipmentInstance>;

    void Refill();
    DictionaryRef CellOf(const PieceRef& piece);

    void OnFurnitureSelected(const Value& argument);
    void SetSelected(const PieceRef& piece, bool isSelected);
    void OnRecycle();

    ViewLayerPair massRecycleConfirmationView;
    LocalizedString razezeTitleText;
    LocalizedString homeTitleText;
    LocalizedString inUseTitleText;
    LocalizedString inUseMessageText;

    std::string equipmentType;
    std::optional<std::string> slotId;
    Ref<RecycleSelection> selectedEquipment = New<RecycleSelection>();
    /// The widget data of the cells that are shown. The keys are instance ids.
    Dictionary<int64_t, DictionaryRef> equipmentInstanceIdToWidgetDictionary;
};

} // namespace Pellory
