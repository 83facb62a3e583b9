#pragma once

#include "observation/observable_object.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// A field with a plus and a minus in which the player chooses an amount; the kit's `CountInput` brings one.
class BuyCountInputPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* MIN_COUNT_DATA_KEY = "min_count";
    static constexpr const char* MAX_COUNT_DATA_KEY = "max_count";

    /// What a parent puts under the key that the input listens to. The maximum wins over the minimum.
    static ValueDictionary PopulateWidgetData(int64_t minimum, int64_t maximum);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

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
