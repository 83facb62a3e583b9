/*
 * Turns loosely typed `Value` data into numbers, texts, dates and containers, and reports failures
 * together with their place in the data. The `Read` functions first try the type that fits
 * exactly, then the accepted substitutes, and finally call `FailExpected`, which does not return.
 * Numbers in all forms pass through `ToNumber`, so enumerations, dates and time spans accept
 * numeric texts too. Errors of the parsers and time types are caught here and raised again through
 * `Fail`, which adds the path.
 */
#include "runtime/codec.h"

#include "runtime/console.h"
#include "runtime/json.h"
#include "runtime/text_notes.h"

#include <cmath>

namespace Engine {

std::string ReadContext::Path() const {
    std::vector<std::string> keys;
    // The steps are linked from the innermost outwards, so each key goes to the front. With the
    // root "heroes", "rarity" is inserted first, then "12" before it, then the root. A negative
    // index marks a step that has a key.
    for (const Step* each = step; each; each = each->outer)
        keys.insert(keys.begin(), each->index < 0 ? std::string(each->key) : std::to_string(each->index));
    if (!root.empty())
        keys.insert(keys.begin(), root);
    return Join(keys, ".");
}

void ReadContext::Fail(const std::string& message) const {
    const std::string path = Path();
    throw DataError(path.empty() ? message : path + ": " + message);
}

void ReadContext::FailExpected(std::string_view expected, const Value& found) const {
    Fail("expected " + std::string(expected) + ", found " + found.KindName());
}

Ref<Object> ReadContext::Resolve(const Value& reference, const WantedType& wanted) {
    Ref<Object> object = reference.AsOrDefault<Ref<Object>>();
    // The null check must come first, because `matches` takes a reference.
    if (!object || !wanted.matches(*object))
        FailExpected(ShortTypeName(wanted.type), reference);
    return object;
}

bool ReadContext::DropsNull() const {
    Console::LogWarning("Left out of its list, since it is null: " + Path());
    return true;
}

// Inner steps have already been removed while the exception left them, so `Path` names the whole
// row here. A message made by `Fail` still contains the full path to the wrong value.
void ReadContext::LogLeftOutRow(const std::exception& error) const {
    Console::LogError("Left out " + Path() + ", since it cannot be read. " + error.what());
}

namespace Detail {
namespace {

/// Returns `data` as a number. `data` may also be a text such as "12".
Value ToNumber(const Value& data, const ReadContext& context) {
    if (data.IsNumber())
        return data;
    if (data.IsText()) {
        // Integers are tried before `double`, which would round large ones: "9007199254740993"
        // would become 9007199254740992. The unsigned attempt is for values above the `int64_t`
        // range.
        if (const auto number = TryParse<int64_t>(data.AsText()))
            return *number;
        if (const auto number = TryParse<uint64_t>(data.AsText()))
            return *number;
        if (const auto number = TryParse<double>(data.AsText()))
            return *number;
    }
    context.FailExpected("a number", data);
}

template <class T>
T ReadInteger(const Value& data, T least, T greatest, const ReadContext& context) {
    std::optional<T> result = data.TryAs<T>();
    // `TryAs` returns nothing for a text such as "12" or a fraction such as 2.7.
    if (!result) {
        const Value number = ToNumber(data, context);
        // In the default rounding mode, halves go to the even neighbour: 2.5 becomes 2, and 3.5
        // becomes 4. The text "2.7" becomes 3.
        const Value rounded = number.IsReal() ? std::nearbyint(number.As<double>()) : number;
        result = rounded.TryAs<T>();
    }
    // `T` has 64 bits here, so narrower types depend on `least` and `greatest`. For an `int8_t`,
    // 300 fits `T` but exceeds 127 and fails.
    if (!result || *result < least || *result > greatest)
        context.Fail("the number is out of range");
    return *result;
}

Value ParseJsonText(const std::string& text, const ReadContext& context) {
    try {
        return Json::Parse(text);
    } catch (const DataError& error) {
        context.Fail(error.what());
    }
}

Value ParseHandWrittenList(const std::string& text, const ReadContext& context) {
    if (text.starts_with('['))
        return ParseJsonText(text, context);
    // The items stay texts, and the codec of the item type converts them later. For a list of
    // integers, "3, 5" first becomes "3" and "5", then 3 and 5.
    std::vector<std::string> items = Split(Trim(text), ",", SplitOptions::RemoveEmpty);
    for (std::string& item : items)
        item = Trim(item);
    return items;
}

} // namespace

bool ReadBool(const Value& data, const ReadContext& context) {
    if (data.IsBool())
        return data.As<bool>();
    if (data.IsNumber())
        return data.As<double>() != 0;
    if (const std::optional<bool> parsed = data.IsText() ? TryParse<bool>(data.AsText()) : std::nullopt)
        return *parsed;
    context.FailExpected("true or false", data);
}

int64_t ReadSigned(const Value& data, int64_t least, int64_t greatest, const ReadContext& context) {
    return ReadInteger(data, least, greatest, context);
}

uint64_t ReadUnsigned(const Value& data, const ReadContext& context) {
    return ReadInteger<uint64_t>(data, 0, UINT64_MAX, context);
}

double ReadReal(const Value& data, const ReadContext& context) {
    return ToNumber(data, context).As<double>();
}

std::string ReadText(const Value& data, const ReadContext& context) {
    // The loader of hand-written data adds notes to some texts, to distinguish objects with the same id. This returns
    // the text without these notes.
    if (data.IsText())
        return context.IsHandWritten() ? WithoutNotes(data.AsText()) : data.AsText();
    // This relies on the order of `ValueKind`: each kind up to `Text` counts as a scalar. A new
    // container kind must come after `Text`.
    const bool isScalar = data.Kind() <= ValueKind::Text;
    if (!isScalar)
        context.FailExpected("a text", data);
    return ScalarToText(data);
}

int32_t ReadEnum(const Value& data, const EnumNames& names, const ReadContext& context) {
    // A text with an integer, such as "3", counts as a number and not as a name.
    const bool isName = data.IsText() && !TryParse<int64_t>(data.AsText());
    if (!isName)
        return static_cast<int32_t>(ReadSigned(data, INT32_MIN, INT32_MAX, context));
    const std::optional<int32_t> value = names.ValueOf(data.AsText());
    if (!value)
        context.Fail("'" + data.AsText() + "' is not a " + names.TypeName());
    return *value;
}

DateTime ReadDate(const Value& data, const ReadContext& context) {
    if (const std::optional<DateTime> date = data.IsText() ? DateTime::TryParse(data.AsText()) : std::nullopt)
        return *date;
    // A text that is not a date may still be a number of seconds, since `ReadReal` accepts numeric
    // texts.
    const double seconds = ReadReal(data, context);
    // As a `double`, the latest date is rounded up to a date that is out of range.
    if (seconds == DateTime::MaxValue().ToUnixSeconds())
        return DateTime::MaxValue();
    try {
        return DateTime::FromUnixSeconds(seconds);
    } catch (const ArgumentOutOfRangeError&) {
        context.Fail("the date is out of range");
    }
}

TimeSpan ReadSpan(const Value& data, const ReadContext& context) {
    // `ReadReal` throws its own `DataError`, which passes through. Only an overflow in the
    // conversion is translated, so that its message names the place too.
    try {
        return TimeSpan::FromSeconds(ReadReal(data, context));
    } catch (const OverflowError&) {
        context.Fail("the time is out of range");
    }
}

ListRef ReadList(const Value& data, const ReadContext& context) {
    if (data.IsList())
        return data.AsList();
    if (data.IsNull())
        return {};
    // The recursion ends after one step, because the parsed result is a list and no longer a text.
    if (data.IsText() && context.IsHandWritten())
        return ReadList(ParseHandWrittenList(data.AsText(), context), context);
    context.FailExpected("a list", data);
}

DictionaryRef ReadDictionary(const Value& data, const ReadContext& context) {
    if (data.IsDictionary())
        return data.AsDictionary();
    if (data.IsNull())
        return {};
    if (data.IsText() && context.IsHandWritten()) {
        // People may write a dictionary as a text with JSON, or leave the text empty.
        const std::string& text = data.AsText();
        if (text.empty())
            return {};
        // Valid JSON that starts with a brace is an object, so `AsDictionary` fits. Other texts
        // that are not empty reach the error below.
        if (text.starts_with('{'))
            return ParseJsonText(text, context).AsDictionary();
    }
    context.FailExpected("a dictionary", data);
}

// Writes a `bool` as in JSON, and a real number with enough digits to read exactly the same number again. In contrast,
// `ToString` writes "True", and rounds real numbers.
std::string ScalarToText(const Value& scalar) {
    // Dictionary keys are written with this function and must be readable again by `ReadKey`.
    switch (scalar.Kind()) {
    case ValueKind::Bool: return scalar.As<bool>() ? "true" : "false";
    // A `float` has its own case because, widened to `double`, 0.1 would need the digits
    // 0.10000000149011612.
    case ValueKind::Float: return RoundTripText(scalar.As<float>());
    case ValueKind::Double: return RoundTripText(scalar.As<double>());
    default: return scalar.ToString();
    }
}

} // namespace Detail
} // namespace Engine
