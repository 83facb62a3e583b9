#include "game/account/ui/log_list_populator.h"

#include "game/common/ui/cell_list.h"
#include "platform/device/crash_reporter.h"

#include <ranges>

namespace Pellory {

void LogListPopulator::StartRuntimePopulating() {
    const CellList cells;
    for (const std::string& line : std::views::reverse(CrashReporter::Instance().LatestLines()))
        cells.Add({{"line_text", line}});
    widgetData["line_list"] = cells;
    SetDirty();
}

} // namespace Pellory
