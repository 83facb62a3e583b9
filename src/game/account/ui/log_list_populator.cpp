#include "engine/data/type_registry.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "platform/device/crash_reporter.h"

#include <ranges>

namespace Pellory {
namespace {

/// Shows developers the latest lines of the log, the newest first.
class LogListPopulator final : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

} // namespace

void LogListPopulator::StartRuntimePopulating() {
    const CellList cells;
    for (const std::string& line : std::views::reverse(CrashReporter::Instance().LatestLines()))
        cells.Add({{"line_text", line}});
    widgetData["line_list"] = cells;
    SetDirty();
}

const Registration logListPopulator([](TypeRegistry& types) { types.Add<LogListPopulator>(); });

} // namespace Pellory
