#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// The addresses of two models for a furniture slot: one for a locked slot, and one that replaces a missing model.
struct FurnitureSlotConfig {
    static void Describe(Fields<FurnitureSlotConfig>& fields);

    std::string slotId;
    std::string fallbackPrefabAddress;
    std::string lockedPrefabAddress;
};

/// Contains the settings of all furniture slots in a room.
class FurnitureSlotSettings final : public Component {
public:
    static void Describe(Fields<FurnitureSlotSettings>& fields);
    /// If the component's XML has no `slotConfigs`, uses `sharedConfig` for each furniture slot below the component's
    /// node.
    static void Wire(FurnitureSlotSettings& settings);

    /// Maps slot ids to the settings of the slots. Empty until the component is created.
    Dictionary<std::string, FurnitureSlotConfig> slotConfigBySlotId;

protected:
    void OnCreate() override;

private:
    std::optional<std::vector<FurnitureSlotConfig>> slotConfigs;
    std::optional<FurnitureSlotConfig> sharedConfig;
};

} // namespace Pellory
