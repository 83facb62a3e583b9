#include "game/home/model/building_extension.h"

#include "foundation/localization/localized_string.h"
#include "game/home/model/building.h"
#include "runtime/format.h"

namespace Pellory {

std::string BuildingExtension::GetName(const Building& building, int level) {
    return Format(LocalizedString("Lv. {1} {0}"), building.name, level);
}

} // namespace Pellory
