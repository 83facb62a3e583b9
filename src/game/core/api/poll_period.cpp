#include "game/core/api/poll_period.h"

#include "game/core/stores/config_store.h"

namespace Pellory {

int PollPeriod(int GameConfig::* period) {
    constexpr int unconfigured = 60;
    const int configured = ConfigStore::Config().*period;
    return configured > 0 ? configured : unconfigured;
}

} // namespace Pellory
