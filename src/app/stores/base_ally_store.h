#pragma once

#include "app/stores/base_records.h"
#include "app/stores/base_store.h"

namespace Nuvo {

/// How many allies the player has, how many the player can have, and how much the allies cost together.
class BaseAllyStore : public BaseStore<BaseAllyStore> {
public:
    BaseAllyStore();

    ObservableObject<Ref<BaseAllyStatsInfo>> observableAllyStatsInfo;
};

} // namespace Nuvo
