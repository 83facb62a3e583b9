/*
 * Links the members of a split test record to the field names under which the data holds them.
 */
#include "game/core/records/user_split_test.h"

#include "runtime/fields.h"

namespace Pellory {

void UserSplitTest::Describe(Fields<UserSplitTest>& fields) {
    fields.Add("name", &UserSplitTest::name)
        .Add("variation", &UserSplitTest::variation)
        .Add("test_start_date", &UserSplitTest::testStartDate)
        .Add("test_end_date", &UserSplitTest::testEndDate);
}

} // namespace Pellory
