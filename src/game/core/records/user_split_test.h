#pragma once

#include "runtime/date_time.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// The variation of a split test that the player has been given.
struct UserSplitTest : Object {
    static constexpr int VARIATION_CONTROL = 0;

    std::string name;
    int variation = VARIATION_CONTROL;
    DateTime testStartDate;
    std::optional<DateTime> testEndDate;

    static void Describe(Fields<UserSplitTest>& fields);
};

} // namespace Pellory
