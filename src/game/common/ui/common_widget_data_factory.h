#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Makes the cells that many lists share. A cell's "cell_identifier" chooses its template.
class CommonWidgetDataFactory {
public:
    static constexpr const char* DEFAULT_HEADER_CELL = "section_header";

    /// Fills `data`, which may be a new `{}`, and returns it.
    static ValueDictionary PopulateSectionHeaderCell(const ValueDictionary& data, const std::string& contents,
                                                     const std::string& cellIdentifier = DEFAULT_HEADER_CELL);
    /// Skips the items that are not dictionaries.
    static void InjectCellIdentifier(const ValueList& dataList, const std::string& cellIdentifier);

    /// For a bar. It may exceed 1, and is 1 when there is nothing to reach.
    static float Progress(int64_t reached, int64_t goal);
};

} // namespace Pellory
