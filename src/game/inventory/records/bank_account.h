#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

enum class BankAccountType { BALANCE = 1, POINTS = 2 };

struct BankAccount : Object {
    int balance = 0;
    /// The premium currency.
    int points = 0;
    /// The account with the higher version is the newer one.
    uint64_t version = 0;

    static void Describe(Fields<BankAccount>& fields);
};

} // namespace Pellory
