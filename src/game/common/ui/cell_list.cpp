#include "game/common/ui/cell_list.h"

#include "game/common/ui/common_widget_data_factory.h"

namespace Pellory {

ValueDictionary CellList::Add(const ValueDictionary& cell) const {
    ValueList::Add(cell);
    return cell;
}

ValueDictionary CellList::AddHeader(const std::string& title) const {
    return Add(CommonWidgetDataFactory::PopulateSectionHeaderCell({}, title));
}

void CellList::AddAll(const ValueList& cells) const {
    for (const Value& cell : cells)
        ValueList::Add(cell);
}

void CellList::AddAll(std::string_view identifier, const ValueList& cells) const {
    for (const Value& cell : cells)
        Add(identifier, cell.AsDictionary());
}

} // namespace Pellory
