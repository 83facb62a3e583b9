/*
 * Keeps the player's balance and points in an observable dictionary. Account records arrive by two
 * routes, the whole game state and the "bank_account" part of a response. Both end in the same
 * version check, so a late record can't overwrite a newer one. The text helpers read the string
 * tables at the time of the call.
 */
#include "game/inventory/model/bank_store.h"

#include "game/common/rewards/reward_service.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"

namespace Pellory {

BankStore::BankStore() {
    storeTrx.Add(bankAccountAmounts);
    AddResponseHook("bank_account", {this, &BankStore::ProcessBankAccount});
    RewardService::RegisterRewardTypeDetailFactory(PremiumRewardDetailFactory::PREMIUM_REWARD_TYPE,
                                                   New<PremiumRewardDetailFactory>());
}

void BankStore::OnGameStateUpdate(const GameState& gameState) {
    ProcessBankAccount(gameState.bankAccount);
}

void BankStore::ProcessBankAccount(const Ref<BankAccount>& account) {
    // The last version starts at 0, so only versions from 1 up are applied. After version 5, a
    // record with version 4 or 5 changes nothing.
    if (!account || account->version <= lastBankUpdateVersion)
        return;
    lastBankUpdateVersion = account->version;
    bankAccountAmounts.Put(BankAccountType::BALANCE, account->balance);
    bankAccountAmounts.Put(BankAccountType::POINTS, account->points);
}

std::string BankUtility::GetPointName() {
    return TechTreeStore::Tables().strings.generic["name_points"];
}

std::string BankUtility::GetPointDescription() {
    return TechTreeStore::Tables().strings.generic["reward_description_points"];
}

std::string BankUtility::GetPointAssetName() {
    return TechTreeStore::Tables().strings.generic["asset_name_points"];
}

} // namespace Pellory
