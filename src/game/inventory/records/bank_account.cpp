/*
 * Maps an account's two amounts and its version to their keys in the data.
 */
#include "game/inventory/records/bank_account.h"

#include "runtime/fields.h"

namespace Pellory {

void BankAccount::Describe(Fields<BankAccount>& fields) {
    fields.Add("balance", &BankAccount::balance)
        .Add("points", &BankAccount::points)
        .Add("version", &BankAccount::version);
}

} // namespace Pellory
