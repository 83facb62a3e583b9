#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Ally;

/// The data of an ally's cell, and of the body of its detail view.
class AllyWidgetDataFactory {
public:
    /// Of the latest state that the store knows. `initiallyHiredByMe` is whether the player had hired the ally when the
    /// screen got it.
    static void PopulateAllyData(const ValueDictionary& data, const Ref<Ally>& ally, bool initiallyHiredByMe);

    /// "+12.5%" for basis points.
    static std::string FormatMultiplier(float basisPoints);
};

} // namespace Pellory
