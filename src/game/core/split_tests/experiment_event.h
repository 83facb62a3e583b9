#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

NAMED_ENUM(ExperimentDataType, None, Int, Float, Str, Json);

/// Something that the player did, as the server's analysis of split tests hears of it.
struct ExperimentEvent : Object {
    using DataType = ExperimentDataType;

    /// At the server's present time.
    explicit ExperimentEvent(std::string eventName, DataType dataType = DataType::None,
                             const Value& additionalData = {});

    static void Describe(Fields<ExperimentEvent>& fields);
    std::string ToString() const override;

    std::string eventName;
    DataType dataType;
    /// JSON text.
    std::optional<std::string> data;
    int64_t timestamp;
};

} // namespace Pellory
