#include "game/store/ui/buy_count_input_populator.h"

#include "engine/data/type_registry.h"
#include "runtime/text.h"

namespace Pellory {

DictionaryRef BuyCountInputPopulator::PopulateWidgetData(int64_t minimum, int64_t maximum) {
    return {{MIN_COUNT_DATA_KEY, minimum}, {MAX_COUNT_DATA_KEY, maximum}};
}

void BuyCountInputPopulator::RuntimeInitialize() {
    AddCallback("on_buy_amount_value_changed", &BuyCountInputPopulator::OnValueChanged);
    AddCallback("on_buy_amount_edit_ended", [this] { UpdateBuyAmount(GetBuyAmount()); });
    AddCallback("on_buy_amount_plus_clicked", [this] { UpdateBuyAmount(GetBuyAmount() + 1); });
    AddCallback("on_buy_amount_minus_clicked", [this] { UpdateBuyAmount(GetBuyAmount() - 1); });
}

void BuyCountInputPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    const int64_t minimum = dictionary.Get(MIN_COUNT_DATA_KEY).AsOr(minCount);
    const int64_t maximum = dictionary.Get(MAX_COUNT_DATA_KEY).AsOr(maxCount);
    // Ignore unchanged limits. The parent sends them with each update of its data, even while the player is typing an
    // amount.
    if (!useDesignerData && (minimum != minCount || maximum != maxCount)) {
        minCount = minimum;
        maxCount = maximum;
        // Brings the amount within the new limits.
        UpdateBuyAmount(GetBuyAmount());
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void BuyCountInputPopulator::OnValueChanged(const std::string& text) {
    const int64_t typed = TryParse<int64_t>(text).value_or(0);
    UpdateBuyAmount(typed);
    // Keep a number below the minimum in the field until the player has finished typing, because it may be the
    // beginning of a larger one.
    if (typed < minCount)
        widgetData["buy_amount_text"] = text;
}

void BuyCountInputPopulator::UpdateBuyAmount(int64_t requested) {
    const int64_t amount = std::min(std::max(requested, minCount), maxCount);
    widgetData["buy_amount_text"] = amount;
    widgetData["interactable_plus_button"] = amount < maxCount;
    widgetData["interactable_minus_button"] = minCount < amount;
    SetDirty();
    buyAmountObservable.SetVal(amount);
}

const Registration buyCountInputPopulator([](TypeRegistry& types) { types.Add<BuyCountInputPopulator>(); });

} // namespace Pellory
