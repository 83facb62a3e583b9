#include "game/common/ui/pellory_button_child_widget_populator.h"

#include "engine/data/type_registry.h"

#include <algorithm>

namespace Pellory {
namespace {

struct ButtonLook {
    std::string_view stateName;
    bool enabled;
    bool actionable;
    bool highlighted;
};

/// One look for each value of `ButtonState`, in the same order.
constexpr std::array<ButtonLook, 5> looks{{
    {"default", true, true, false},
    {"highlighted", true, true, true},
    {"unactionable", true, false, false},
    {"disabled", false, false, false},
    {"highlighted_unactionable", true, false, true},
}};

const ButtonLook& LookNamed(std::string_view stateName) {
    const auto found = std::ranges::find(looks, stateName, &ButtonLook::stateName);
    return found != looks.end() ? *found : looks.front();
}

} // namespace

DictionaryRef PelloryButtonChildWidgetPopulator::PopulateWidgetData(ButtonState buttonState,
                                                                    const DictionaryRef& buttonParams) {
    return {{BUTTON_STATE_KEY, looks.at(static_cast<size_t>(buttonState)).stateName},
            {BUTTON_PARAMS_KEY, buttonParams}};
}

void PelloryButtonChildWidgetPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // Previews have their own sample data.
    if (!useDesignerData) {
        const ButtonLook& look = LookNamed(dictionary.Get(BUTTON_STATE_KEY).AsOrDefault<std::string>());
        // A button that is enabled but not actionable is grey, and can still be tapped.
        widgetData["actionable"] = look.actionable;
        widgetData["highlighted"] = look.highlighted;
        widgetData["enabled"] = look.enabled;
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

const Registration pelloryButtonChildWidgetPopulator([](TypeRegistry& types) {
    types.Add<PelloryButtonChildWidgetPopulator>();
});

} // namespace Pellory
