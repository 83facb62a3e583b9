#pragma once

#include "runtime/date_time.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// A split test in which the player takes part, with the variation that the server has chosen for them.
struct UserSplitTest : Object {
    static constexpr int VARIATION_CONTROL = 0;

    std::string name;
    int variation = VARIATION_CONTROL;
    DateTime testStartDate;
    std::optional<DateTime> testEndDate;

    static void Describe(Fields<UserSplitTest>& fields);
};

} // namespace Pellory
