#include "app/stores/base_ally_store.h"

namespace Nuvo {

BaseAllyStore::BaseAllyStore() {
    MirrorMember("ally_stats_info", observableAllyStatsInfo);
}

} // namespace Nuvo
