#pragma once

#include "runtime/value.h"

namespace Pellory {

/// The cells of one list. If a list has several kinds of cells, each cell needs an identifier that says which `Cell`
/// tag of the view shows it.
///
///     const CellList cells;
///     for (const Ref<UserHero>& hero : heroes)
///         cells.Add("hero", HeroWidgetDataFactory::PopulateHeroCardData({}, *hero));
///     widgetData["hero_list"] = cells;
class CellList : public ValueList {
public:
    // The functions that add a single cell return this cell, so that the caller can add more values to it.
    ValueDictionary Add(const ValueDictionary& cell) const;
    template <std::convertible_to<std::string_view> Text>
    ValueDictionary Add(const Text& identifier, const ValueDictionary& cell = {}) const {
        cell["cell_identifier"] = std::string_view(identifier);
        return Add(cell);
    }
    /// Adds a heading to the list.
    ValueDictionary AddHeader(const std::string& title) const;

    void AddAll(const ValueList& cells) const;
    void AddAll(std::string_view identifier, const ValueList& cells) const;
};

} // namespace Pellory
