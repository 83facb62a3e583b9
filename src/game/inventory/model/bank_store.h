#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/bank_account.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's account. It contains their points, which players call Gems. It also contains a balance, which the game
/// doesn't use.
class BankStore : public BaseStore<BankStore> {
public:
    BankStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The player's points, which are the premium currency. Returns 0 until the server has sent the account.
    int Points() const { return bankAccountAmounts.Get(BankAccountType::POINTS); }

    ObservableDictionary<BankAccountType, int> bankAccountAmounts;

private:
    /// Updates the amounts from `account`. Ignores an account that is null, or not newer than the last one.
    void ProcessBankAccount(const Ref<BankAccount>& account);

    uint64_t lastBankUpdateVersion = 0;
};

/// Returns the texts and the picture with which screens show points. A text that the tables lack is empty.
class BankUtility {
public:
    static std::string GetPointName();
    static std::string GetPointDescription();
    static std::string GetPointAssetName();
};

} // namespace Pellory
