#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Creates the widget data of cells that many lists use. The "cell_identifier" of a cell selects the template that
/// shows it.
class CommonWidgetDataFactory {
public:
    static constexpr const char* DEFAULT_HEADER_CELL = "section_header";

    /// Writes the data of a heading into `data`, which may be a new `{}`, and returns it.
    static DictionaryRef PopulateSectionHeaderCell(const DictionaryRef& data, const std::string& contents,
                                                   const std::string& cellIdentifier = DEFAULT_HEADER_CELL);
    /// Writes the identifier into all dictionaries of the list. Ignores items that are not dictionaries.
    static void InjectCellIdentifier(const ListRef& dataList, const std::string& cellIdentifier);

    /// Returns `reached` as a fraction of `goal`, for a progress bar. Returns 1 if there is no goal.
    static float Progress(int64_t reached, int64_t goal);
};

} // namespace Pellory
