#pragma once

#include "runtime/value.h"

namespace Pellory {

/// The cells of one list. A cell's identifier chooses the `Cell` of the view that shows it; a list of one kind can do
/// without.
///
///     const CellList cells;
///     for (const Ref<UserHero>& hero : heroes)
///         cells.Add("hero", HeroWidgetDataFactory::PopulateHeroCardData({}, *hero));
///     widgetData["hero_list"] = cells;
class CellList : public ValueList {
public:
    // These return the cell, to which more can be written.
    ValueDictionary Add(const ValueDictionary& cell) const;
    template <std::convertible_to<std::string_view> Text>
    ValueDictionary Add(const Text& identifier, const ValueDictionary& cell = {}) const {
        cell["cell_identifier"] = std::string_view(identifier);
        return Add(cell);
    }
    /// The heading that lists share.
    ValueDictionary AddHeader(const std::string& title) const;

    void AddAll(const ValueList& cells) const;
    void AddAll(std::string_view identifier, const ValueList& cells) const;
};

} // namespace Pellory
