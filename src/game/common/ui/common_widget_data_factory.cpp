/*
 * Fills in the keys that list cells share, directly in the caller's dictionaries, and computes
 * fractions for progress bars.
 */
#include "game/common/ui/common_widget_data_factory.h"

namespace Pellory {

DictionaryRef CommonWidgetDataFactory::PopulateSectionHeaderCell(const DictionaryRef& data, const std::string& contents,
                                                                 const std::string& cellIdentifier) {
    data["cell_identifier"] = cellIdentifier;
    data["section_title_text"] = contents;
    return data;
}

void CommonWidgetDataFactory::InjectCellIdentifier(const ListRef& dataList, const std::string& cellIdentifier) {
    for (const Value& item : dataList) {
        if (item.IsDictionary())
            item.AsDictionary()["cell_identifier"] = cellIdentifier;
    }
}

float CommonWidgetDataFactory::Progress(int64_t reached, int64_t goal) {
    // Both numbers become floats before the division, so 3 of 4 gives 0.75 instead of 0. The
    // result isn't capped: 6 of 4 gives 1.5.
    return goal > 0 ? static_cast<float>(reached) / static_cast<float>(goal) : 1.0f;
}

} // namespace Pellory
