/*
 * Numbers the layer names in order of first use, in one shared list that only grows, so a number
 * keeps its meaning.
 */
#include "engine/scene/layers.h"

#include "runtime/text.h"

#include <algorithm>

namespace Engine {
namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names{"Default"};
    return names;
}

} // namespace

int Layers::IndexOf(std::string_view name) {
    std::vector<std::string>& names = Names();
    const auto index = static_cast<int>(std::ranges::find(names, name) - names.begin());
    // A known name is at most 31, so 32 means a new name and a full list.
    if (index == maxCount)
        throw ArgumentError("There is no room for the layer '" + std::string(name) + "'");
    // A new name gets the next free number.
    if (index == std::ssize(names))
        names.emplace_back(name);
    return index;
}

std::string Layers::NameOf(int index) {
    return index >= 0 && index < std::ssize(Names()) ? Names()[index] : std::string();
}

// Registers unknown names too. If "UI" is the first new name, "Default, UI" gives 1 | 2 = 3.
uint32_t Layers::MaskOf(std::string_view names) {
    uint32_t mask = 0;
    for (const std::string& name : Split(names, ",", SplitOptions::RemoveEmpty))
        mask |= 1u << IndexOf(Trim(name));
    return mask;
}

} // namespace Engine
