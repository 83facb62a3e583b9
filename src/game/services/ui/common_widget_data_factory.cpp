/*
 * Writes the keys that list cells need into existing widget data.
 */
#include "game/services/ui/common_widget_data_factory.h"

namespace Pellory {

ValueDictionary CommonWidgetDataFactory::PopulateSectionHeaderCell(const ValueDictionary& data,
                                                                   const std::string& contents,
                                                                   const std::string& cellIdentifier) {
    // The entries go into the dictionary that the caller passed, and the same data is returned for
    // chaining.
    data["cell_identifier"] = cellIdentifier;
    data["section_title_text"] = contents;
    return data;
}

void CommonWidgetDataFactory::InjectCellIdentifier(const ValueList& dataList, const std::string& cellIdentifier) {
    for (const Value& item : dataList) {
        // Items that aren't dictionaries can't hold the key and stay as they are. An identifier
        // that is already present is overwritten.
        if (item.IsDictionary())
            item.AsDictionary()["cell_identifier"] = cellIdentifier;
    }
}

} // namespace Pellory
