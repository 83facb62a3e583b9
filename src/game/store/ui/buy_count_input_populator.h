#pragma once

#include "observation/observable_object.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// Fills an input field for an amount, which has a plus and a minus button. The kit's template `CountInput` contains
/// this populator.
class BuyCountInputPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* MIN_COUNT_DATA_KEY = "min_count";
    static constexpr const char* MAX_COUNT_DATA_KEY = "max_count";

    /// Returns widget data with the smallest and the largest amount that the player can enter. The parent populator
    /// stores it under the key of this input. If `maximum` is below `minimum`, the amount is always `maximum`.
    static DictionaryRef PopulateWidgetData(int64_t minimum, int64_t maximum);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;

    int64_t GetBuyAmount() const { return buyAmountObservable; }

    ObservableObject<int64_t> buyAmountObservable{1};

protected:
    void RuntimeInitialize() override;

private:
    void OnValueChanged(const std::string& text);
    void UpdateBuyAmount(int64_t requested);

    int64_t minCount = 0;
    int64_t maxCount = 0;
};

} // namespace Pellory
