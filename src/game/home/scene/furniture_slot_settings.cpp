/*
 * Turns a room's slot settings into a lookup by slot id. `Wire` fills a missing list from the
 * shared settings, and `OnCreate` copies the list into the dictionary, so the list must be
 * complete by then.
 */
#include "game/home/scene/furniture_slot_settings.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/home/scene/furniture_slot_controller.h"
#include "runtime/fields.h"

namespace Pellory {

void FurnitureSlotConfig::Describe(Fields<FurnitureSlotConfig>& fields) {
    fields.Add("slotId", &FurnitureSlotConfig::slotId)
        .Add("fallback", &FurnitureSlotConfig::fallbackPrefabAddress)
        .Add("locked", &FurnitureSlotConfig::lockedPrefabAddress);
}

void FurnitureSlotSettings::OnCreate() {
    if (!slotConfigs)
        return Logging::LogError("[FurnitureSlotSettings] _slotConfigs is null");
    for (const FurnitureSlotConfig& config : *slotConfigs)
        slotConfigBySlotId.Set(config.slotId, config);
}

void FurnitureSlotSettings::Describe(Fields<FurnitureSlotSettings>& fields) {
    fields.Add("slotConfigs", &FurnitureSlotSettings::slotConfigs)
        .Add("sharedConfig", &FurnitureSlotSettings::sharedConfig);
}

void FurnitureSlotSettings::Wire(FurnitureSlotSettings& settings) {
    // A list that is present but empty also counts, and keeps the shared settings from being used.
    // With neither of them, the list stays unset and `OnCreate` logs an error.
    if (settings.slotConfigs || !settings.sharedConfig)
        return;
    std::vector<FurnitureSlotConfig>& configs = settings.slotConfigs.emplace();
    // Inactive slots get settings too. Each copy differs from `sharedConfig` only in its id.
    for (const auto& slot : settings.Node().GetComponentsInChildren<FurnitureSlotController>(Inactive::Include))
        configs.emplace_back(*settings.sharedConfig).slotId = slot->SlotKey();
}

const Registration furnitureSlotSettings([](TypeRegistry& types) {
    types.Add<FurnitureSlotSettings>().Wire(&FurnitureSlotSettings::Wire);
});

} // namespace Pellory
