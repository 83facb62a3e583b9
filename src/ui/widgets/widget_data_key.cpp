/*
 * Reads widget data keys and conditions from texts or stored values, and tests conditions against
 * a model. A condition written as text goes from its codec to `Parse`, which splits it into a key,
 * a condition type and, for comparisons, a number. `GetConditionalResult` later looks up that key
 * in the model and applies the condition type to what it finds.
 */
#include "ui/widgets/widget_data_key.h"

#include "ui/widgets/widget_model.h"
#include "ui/widgets/widget_utils.h"

#include <cmath>

namespace Nuvo {
namespace {

using enum WidgetCondition;

// Two numbers that are less than this apart count as equal. The ordered comparisons ignore it, so
// 1.00005 passes both "== 1" and "> 1".
constexpr float tolerance = 0.0001f;

constexpr std::pair<std::string_view, WidgetCondition> comparisons[] = {
    {"==", EQUALS},      {"!=", NOT_EQUALS}, {">=", GREATER_THAN_OR_EQUAL}, {"<=", LESS_THAN_OR_EQUAL},
    {">", GREATER_THAN}, {"<", LESS_THAN},
};

} // namespace

// A key that is an index gives an empty name. The result points into this key's own text, so it
// must not outlive the key.
std::string_view WidgetDataKey::DictionaryKey() const {
    return keyType == WidgetDataKeyType::STRING ? keyAsString : std::string_view();
}

std::string WidgetDataKey::ToString() const {
    switch (keyType) {
    case WidgetDataKeyType::STRING: return keyAsString;
    case WidgetDataKeyType::INTEGER: return std::to_string(keyAsInt);
    }
    throw InvalidOperationError("Undefined widget data key type: " + EnumName(keyType));
}

WidgetConditionDataKey WidgetConditionDataKey::Parse(std::string_view text) {
    // `comparisons` begins with the longer signs, so ">=" isn't taken for ">".
    for (const auto& [sign, condition] : comparisons) {
        // In "count >= 5", the sign is found at position 6, so the key is "count" and the number
        // is 5.
        if (const size_t signStart = text.find(sign); signStart != std::string_view::npos)
            return {Trim(text.substr(0, signStart)), condition,
                    Engine::Parse<float>(text.substr(signStart + sign.size()))};
    }
    // Only texts without a comparison sign get this far. "!hero?" loses its "!" first and then its
    // "?", and becomes `UNDEFINED` for the key "hero".
    const bool isNegated = text.starts_with('!');
    if (isNegated)
        text.remove_prefix(1);
    if (text.ends_with('?'))
        return {Trim(text.substr(0, text.size() - 1)), isNegated ? UNDEFINED : DEFINED};
    return {Trim(text), isNegated ? INVERTED : NONE};
}

bool WidgetConditionDataKey::TestsPresence() const {
    return conditionType == DEFINED || conditionType == UNDEFINED;
}

bool WidgetConditionDataKey::GetConditionalResult(const WidgetModel& model) const {
    // Looks up the value only when a case calls it, so that the presence tests don't throw for a
    // missing key.
    const auto number = [&] { return WidgetUtils::ToFloat(model.Item(keyAsString)); };
    switch (conditionType) {
    case NONE: return WidgetUtils::ToBool(model.Item(keyAsString));
    case INVERTED: return !WidgetUtils::ToBool(model.Item(keyAsString));
    case EQUALS: return std::abs(number() - conditionValue) < tolerance;
    case NOT_EQUALS: return std::abs(number() - conditionValue) >= tolerance;
    case GREATER_THAN: return number() > conditionValue;
    case GREATER_THAN_OR_EQUAL: return number() >= conditionValue;
    case LESS_THAN: return number() < conditionValue;
    case LESS_THAN_OR_EQUAL: return number() <= conditionValue;
    // The next two conditions can't use `Item`, because it throws if the key is missing.
    case DEFINED: return !model.Data().Get(keyAsString).IsNull();
    // A key with a stored null counts as missing in both presence tests, because they only ask
    // whether `Get` returns null.
    case UNDEFINED: return model.Data().Get(keyAsString).IsNull();
    }
    throw NotImplementedError("Conditional Type Not Supported!");
}

} // namespace Nuvo

namespace Engine {

void Codec<Nuvo::WidgetDataKey>::Read(const Value& data, Nuvo::WidgetDataKey& target, ReadContext& context) {
    if (auto copy = data.TryAs<Nuvo::WidgetDataKey>()) {
        target = std::move(*copy); // `Write` stores the key itself.
    } else if (data.IsDictionary()) {
        target.keyAsString = FromValue<std::string>(data.Get("keyAsString"), context);
        target.keyAsInt = FromValue<std::optional<int>>(data.Get("keyAsInt"), context).value_or(0);
        target.keyType = FromValue<Nuvo::WidgetDataKeyType>(data.Get("keyType"), context);
    } else {
        target = FromValue<std::string>(data, context); // A text is a key in a dictionary, and never an index.
    }
}

// Takes either a finished condition or a text to parse. Unlike a plain key, a condition has no
// dictionary form here.
void Codec<Nuvo::WidgetConditionDataKey>::Read(const Value& data, Nuvo::WidgetConditionDataKey& target,
                                               ReadContext& context) {
    auto copy = data.TryAs<Nuvo::WidgetConditionDataKey>();
    target = copy ? std::move(*copy) : Nuvo::WidgetConditionDataKey::Parse(FromValue<std::string>(data, context));
}

} // namespace Engine
