/*
 * Turns the first visitors of a building into widget dictionaries and counts the rest. With 7
 * visitors and a `maxCount` of 5, `Create` returns 5 pins and `CountHidden` returns 2.
 */
#include "game/realm/ui/buildings/visitor_pins.h"

#include "game/heroes/model/hero_extension.h"
#include "game/realm/model/marches/march_extension.h"

namespace Pellory {

ListRef VisitorPins::Create(const std::vector<Ref<March>>& visitors, int maxCount) {
    const ListRef pins;
    for (const Ref<March>& visitor : visitors) {
        if (pins.Count() == maxCount)
            break;
        pins.Add(
            DictionaryRef{{"razeze_icon", HeroExtension::GetPinOrDefault(MarchExtension::GetPrimaryHero(*visitor))},
                          {"is_own_razeze", visitor->OwnedByMe()},
                          {"owner_name", visitor->ownerUsername}});
    }
    return pins;
}

int VisitorPins::CountHidden(const std::vector<Ref<March>>& visitors, int maxCount) {
    // The cast comes before the subtraction because an unsigned difference would wrap: 3 visitors
    // with a `maxCount` of 5 must give max(0, -2), which is 0.
    return std::max(0, static_cast<int>(visitors.size()) - maxCount);
}

} // namespace Pellory
