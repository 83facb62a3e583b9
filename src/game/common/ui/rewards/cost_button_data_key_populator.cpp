#include "game/common/ui/rewards/cost_button_data_key_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/cloneable_reward_extensions.h"

namespace Pellory {

CostButtonDataKeyPopulator::CostButtonDataKeyPopulator(const DictionaryRef& widgetData, std::string_view path,
                                                       const std::string& key, Handle<SceneNode> context,
                                                       Callback<> dirtyAction, State state)
    : WidgetDataKeyPopulator(widgetData, path, key, std::move(context), std::move(dirtyAction)),
      state(std::move(state)) {}

Value CostButtonDataKeyPopulator::PopulateKeyData() {
    const bool hasCost = state.cost != nullptr;
    const auto detail = hasCost ? ICloneableRewardInfoExtensions::GetDetail(*state.cost) : std::nullopt;
    // The button is hidden unless it is `enabled`, and can't be tapped unless it is `interactable`. If it isn't
    // `actionable`, it is grey. Without a cost, it shows `disabledButtonText` in place of the amount.
    const DictionaryRef data{{"cost_button_enabled", state.enabled},
                             {"cost_button_interactable", state.interactable},
                             {"actionable", state.actionable},
                             {"show_cost", hasCost},
                             {"show_cost_icon", hasCost},
                             {"cost_icon", detail ? Value(detail->assetName) : Value()},
                             {"cost_amount", hasCost ? LocalizationUtility::FormatDecimal(state.cost->Amount(),
                                                                                          /*shortenDecimal=*/true)
                                                     : state.disabledButtonText}};
    if (state.buttonText)
        data["button_text"] = *state.buttonText;
    return data;
}

} // namespace Pellory
