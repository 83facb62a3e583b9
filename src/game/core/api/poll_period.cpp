/*
 * Reads the given field of the current configuration: 300 stays 300, but 0 and negative values
 * become 60.
 */
#include "game/core/api/poll_period.h"

#include "game/core/stores/config_store.h"

namespace Pellory {

int PollPeriod(int GameConfig::* periodField) {
    constexpr int defaultPeriod = 60;
    const int configuredPeriod = ConfigStore::Config().*periodField;
    return configuredPeriod > 0 ? configuredPeriod : defaultPeriod;
}

} // namespace Pellory
