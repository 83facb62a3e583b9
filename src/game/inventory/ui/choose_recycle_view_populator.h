#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct UserEquipmentInstance;

/// The pieces that the player has chosen, by instance id. The screens that choose and recycle them share it.
struct RecycleSelection : Object {
    Dictionary<int64_t, Ref<UserEquipmentInstance>> pieces;
};

/// Lists the player's furniture of one type, to choose what to recycle.
class ChooseRecycleViewPopulator final : public ViewWidgetPopulator {
public:
    static constexpr int EQUIPMENT_SELECTION_CAP = 200;

    /// The type is "land" or "hero". Without a slot, the list has the pieces of all slots.
    static ValueList BuildArgs(const std::string& equipmentType, const std::optional<std::string>& slotType = {}) {
        return {equipmentType, slotType};
    }

    static void Describe(Fields<ChooseRecycleViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    using Piece = Ref<UserEquipmentInstance>;

    void Refill();
    ValueDictionary CellOf(const Piece& piece);

    void OnFurnitureSelected(const Value& argument);
    void SetSelected(const Piece& piece, bool isSelected);
    void OnRecycle();

    ViewLayerPair massRecycleConfirmationViewPair;
    LocalizedString razezeTitleText;
    LocalizedString homeTitleText;
    LocalizedString confirmationTitleText;
    LocalizedString confirmationMessageText;

    std::string equipmentType;
    std::optional<std::string> slotType;
    Ref<RecycleSelection> selectedEquipment = New<RecycleSelection>();
    /// The cells that are shown.
    Dictionary<int64_t, ValueDictionary> equipmentInstanceIdToWidgetDictionary;
};

} // namespace Pellory
