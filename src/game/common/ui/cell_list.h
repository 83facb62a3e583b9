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
class CellList : public ListRef {
public:
    // The functions that add a single cell return this cell, so that the caller can add more values to it.
    DictionaryRef Add(const DictionaryRef& cell) const;
    template <std::convertible_to<std::string_view> Text>
    DictionaryRef Add(const Text& identifier, const DictionaryRef& cell = {}) const {
        cell["cell_identifier"] = std::string_view(identifier);
        return Add(cell);
    }
    /// Adds a heading to the list.
    DictionaryRef AddHeader(const std::string& title) const;

    void AddAll(const ListRef& cells) const;
    void AddAll(std::string_view identifier, const ListRef& cells) const;
};

} // namespace Pellory
