/*
 * Reads integers leniently, and reads dates strictly, from numbers only.
 */
#include "net/json_utility.h"

#include "foundation/logging/logging.h"
#include "runtime/codec.h"

namespace Nuvo {

int32_t JsonUtility::GetInt(const Value& token) {
    // `AsOr` turns null into false, so null gives 0, as false does, and true gives 1.
    if (token.IsNull() || token.IsBool())
        return token.AsOr(false) ? 1 : 0;
    try {
        return FromValue<int32_t>(token);
    } catch (const DataError&) {
        Logging::LogError("Casting Error: could not convert JToken to Int");
        return 0;
    }
}

void TimestampJsonConverter::Read(const Value& data, DateTime& target, ReadContext& context) {
    if (data.IsNull())
        context.Fail("Cannot convert null value to DateTime.");
    // The check comes before the conversion because `FromValue` would also accept a text as a
    // date.
    if (!data.IsNumber())
        context.Fail(Format("Unexpected token parsing date. Expected number, got {0}.", data.KindName()));
    target = FromValue<DateTime>(data, context);
}

void TimestampJsonConverter::Read(const Value& data, std::optional<DateTime>& target, ReadContext& context) {
    // Null means "no date" here, whereas the overload above reports it as an error. Any other
    // value goes through that overload's checks.
    if (data.IsNull())
        target.reset();
    else
        Read(data, target.emplace(), context);
}

Value TimestampJsonConverter::Write(const std::optional<DateTime>& source, WriteContext& context) {
    return ToValue(source, context);
}

} // namespace Nuvo
