/*
 * Appends cells to the list that the reference points to, which is why these functions can be
 * const.
 */
#include "game/common/ui/cell_list.h"

#include "game/common/ui/common_widget_data_factory.h"

namespace Pellory {

DictionaryRef CellList::Add(const DictionaryRef& cell) const {
    ListRef::Add(cell);
    return cell;
}

DictionaryRef CellList::AddHeader(const std::string& title) const {
    return Add(CommonWidgetDataFactory::PopulateSectionHeaderCell(/*data=*/{}, title));
}

void CellList::AddAll(const ListRef& cells) const {
    for (const Value& cell : cells)
        ListRef::Add(cell);
}

// Writes the identifier into the given dictionaries themselves, replacing an earlier one, so the
// items must be dictionaries.
void CellList::AddAll(std::string_view identifier, const ListRef& cells) const {
    for (const Value& cell : cells)
        Add(identifier, cell.AsDictionary());
}

} // namespace Pellory
