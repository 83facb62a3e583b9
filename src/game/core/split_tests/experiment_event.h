#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

NAMED_ENUM(ExperimentDataType, None, Int, Float, Str, Json);

/// Something that the player has done. The server evaluates split tests with such events.
struct ExperimentEvent : Object {
    using DataType = ExperimentDataType;

    /// Sets `timestamp` to the server's current time.
    explicit ExperimentEvent(std::string eventName, DataType dataType = DataType::None,
                             const Value& additionalData = {});

    static void Describe(Fields<ExperimentEvent>& fields);
    std::string ToString() const override;

    std::string eventName;
    DataType dataType;
    /// More about the event, as JSON text.
    std::optional<std::string> data;
    int64_t timestamp;
};

} // namespace Pellory
