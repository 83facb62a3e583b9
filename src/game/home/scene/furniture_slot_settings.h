#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// What a slot shows in place of a piece of furniture.
struct FurnitureSlotConfig {
    static void Describe(Fields<FurnitureSlotConfig>& fields);

    std::string slotId;
    std::string fallbackPrefabAddress;
    std::string lockedPrefabAddress;
};

/// The slots of a room.
class FurnitureSlotSettings final : public Component {
public:
    static void Describe(Fields<FurnitureSlotSettings>& fields);
    /// Unless data lists the slots, gives each one beneath it the `sharedConfig`.
    static void Wire(FurnitureSlotSettings& settings);

    /// Filled at its creation.
    Dictionary<std::string, FurnitureSlotConfig> slotConfigBySlotId;

protected:
    void OnCreate() override;

private:
    std::optional<std::vector<FurnitureSlotConfig>> slotConfigs;
    std::optional<FurnitureSlotConfig> sharedConfig;
};

} // namespace Pellory
