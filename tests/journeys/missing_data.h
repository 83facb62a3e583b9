#pragma once

namespace Pellory {

/// Logs an error for each key that a visible widget needs, but that is missing in the widget data. The view or its
/// populator may have misspelt the key, so the player sees nothing there.
void ReportMissingData();

} // namespace Pellory
