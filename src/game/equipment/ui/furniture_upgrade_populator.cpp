/*
 * Fills the widget data of a popup that raises one track of one piece by one step. The arguments
 * choose the piece and the track; the texts of the track are written once, and everything that
 * depends on the piece is written again whenever the store reports a change of it. A change of the
 * player's balances only rewrites the costs. Pressing the button hands the upgrade to
 * `furnitureActions`, and the new values reach the popup through the observed store, not through
 * the callback of the upgrade.
 */
#include "game/equipment/ui/furniture_upgrade_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/equipment/model/equipment_progression_type_extension.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/ui/furniture_care.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/progression_vector_config.h"
#include "game/inventory/model/player_balances.h"
#include "runtime/fields.h"

namespace Pellory {

void FurnitureUpgradePopulator::Describe(Fields<FurnitureUpgradePopulator>& fields) {
    using Self = FurnitureUpgradePopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("care", &Self::furnitureActions)
        .Add("tracks", &Self::progressionVectorConfig)
        .Add("capName", &Self::capNameFormat);
}

void FurnitureUpgradePopulator::RuntimeInitialize() {
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    AddCallback("upgrade_selected", &FurnitureUpgradePopulator::OnUpgradeSelected);
}

void FurnitureUpgradePopulator::RuntimeSetup(const ListRef& args) {
    // -1 stands for a missing id, and `StartRuntimePopulating` then stops before it observes
    // anything.
    ReadArguments(args, Optional(equipmentInstanceId, -1), progressionType, onUpgraded);
}

void FurnitureUpgradePopulator::StartRuntimePopulating() {
    if (equipmentInstanceId < 0)
        return Logging::LogError("Invalid Equipment Instance ID");
    PopulateTrack();
    EquipmentStore& store = EquipmentStore::Instance();
    observations.ObserveKey(store.userEquipmentInstances, equipmentInstanceId,
                            {this, &FurnitureUpgradePopulator::OnPieceChanged});
    // The first fill is made by hand. It has no earlier piece, so the attributes have nothing to
    // count up from.
    OnPieceChanged(/*pieceBeforeChange=*/nullptr, store.userEquipmentInstances.Get(equipmentInstanceId));
    CallNowAndOnChange(&FurnitureUpgradePopulator::RefreshCosts, PlayerBalances);
}

// A "progression vector" is a track. Its action, such as "Tier Up", is the title of the popup.
void FurnitureUpgradePopulator::PopulateTrack() {
    // Relies on the config having an entry for the track, since the result is dereferenced at
    // once.
    const ProgressionVectorProperties& track =
        *progressionVectorConfig->GetProgressionVectorProperties(progressionType);
    widgetData["progression_name"] = track.progressionVectorName.ToString();
    widgetData["progression_action"] = track.progressionVectorAction.ToString();
    widgetData["tutorial_ui_trigger_name"] = "EquipmentUpgrade-" + track.progressionVectorName.SourceText();
    widgetData["is_tier_up"] = progressionType == EquipmentProgressionType::B;
}

void FurnitureUpgradePopulator::OnPieceChanged(const PieceRef& pieceBeforeChange, const PieceRef& piece) {
    // Once the piece is gone from the store, the popup keeps the last values that it showed.
    if (!piece)
        return;
    // The preview of the next tier has a row with this name, which compares the highest allowed levels.
    const std::string levelCapName =
        Format(capNameFormat, EquipmentProgressionTypeExtension::DisplayName(EquipmentProgressionType::A).ToString());
    // `PopulateUpgradePreview` doesn't set the attributes if the track is at its maximum.
    widgetData["attributes"] = ListRef();
    FurnitureWidgetDataFactory::PopulateEquipmentDisplayData(widgetData, piece);
    FurnitureWidgetDataFactory::PopulateUpgradePreview(widgetData, pieceBeforeChange, piece, progressionType,
                                                       /*enableCountUpAnimation=*/furnitureActions->IsUpgrading(),
                                                       levelCapName);
    // Must follow `PopulateUpgradePreview`, which sets `enable_costs` to false. In the reverse
    // order, the costs would stay hidden.
    RefreshCosts();
}

void FurnitureUpgradePopulator::RefreshCosts() {
    // Reads the piece from the store again, because a change of the balances arrives without one.
    if (const PieceRef piece = EquipmentStore::Instance().userEquipmentInstances.Get(equipmentInstanceId))
        FurnitureWidgetDataFactory::PopulateUpgradeCosts(widgetData, *piece, progressionType);
    SetDirty();
}

void FurnitureUpgradePopulator::OnUpgradeSelected() {
    // Copies the callback and the track instead of capturing `this`, so the report doesn't need
    // the popup to exist when the upgrade ends.
    const auto reportStatusGain = [onUpgraded = onUpgraded, track = progressionType](int statusGained) {
        if (statusGained > 0)
            onUpgraded.InvokeIfSet(track, statusGained);
    };
    furnitureActions->Upgrade(equipmentInstanceId, progressionType, reportStatusGain);
}

const Registration furnitureUpgradePopulator([](TypeRegistry& types) { types.Add<FurnitureUpgradePopulator>(); });

} // namespace Pellory
