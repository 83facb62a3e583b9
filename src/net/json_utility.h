#pragma once

#include "runtime/date_time.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Nuvo {

class JsonUtility {
public:
    /// Converts a number, a numeric text or a boolean to an integer. Null becomes 0. Any other value also becomes 0,
    /// and an error is logged.
    static int32_t GetInt(const Value& token);
};

/// Converts between a date and seconds since 1970. Unlike the usual conversion, it doesn't accept a text as a date.
struct TimestampJsonConverter {
    static void Read(const Value& data, DateTime& target, ReadContext& context);
    static void Read(const Value& data, std::optional<DateTime>& target, ReadContext& context);
    static Value Write(const std::optional<DateTime>& source, WriteContext& context);
};

} // namespace Nuvo
