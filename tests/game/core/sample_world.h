#pragma once

#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/tech_tree.h"

#include <filesystem>

namespace Pellory {

class TechTreeTable;

std::filesystem::path SampleWorldFile(const TechTreeTable& table);

/// Loads and validates the tables in `data/world/`.
Ref<TechTree> LoadSampleWorld();

} // namespace Pellory
