#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/bank_account.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's balance and points.
class BankStore : public BaseStore<BankStore> {
public:
    BankStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The premium currency; 0 before the first report.
    int Points() const { return bankAccountAmounts.Get(BankAccountType::POINTS); }

    ObservableDictionary<BankAccountType, int> bankAccountAmounts;

private:
    /// Ignores an account that is no newer than the last.
    void ProcessBankAccount(const Ref<BankAccount>& account);

    uint64_t lastBankUpdateVersion = 0;
};

/// How the premium currency is shown. A text that the tables lack is empty.
class BankUtility {
public:
    static std::string GetPointName();
    static std::string GetPointDescription();
    static std::string GetPointAssetName();
};

} // namespace Pellory
