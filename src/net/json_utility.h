#pragma once

#include "runtime/date_time.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Nuvo {

class JsonUtility {
public:
    /// A number, a numeric text or a truth value as an integer. Null is 0; so is anything else, with an error line.
    static int32_t GetInt(const Value& token);
};

/// A converter for a date as seconds since 1970, which unlike the usual reading takes nothing but a number.
struct TimestampJsonConverter {
    static void Read(const Value& data, DateTime& target, ReadContext& context);
    static void Read(const Value& data, std::optional<DateTime>& target, ReadContext& context);
    static Value Write(const std::optional<DateTime>& source, WriteContext& context);
};

} // namespace Nuvo
