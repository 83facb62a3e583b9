#include "observation/aggregated_transactional.h"

namespace Nuvo {

void AggregatedTransactional::Member::Begin() {
    if (trx->BeginTransaction())
        openedHere = true;
}

bool AggregatedTransactional::Add(ITransactional& trx) {
    const size_t countBefore = members.size();
    Member& member = FindOrAppend(trx);
    // Opens the transaction of `trx` only if `trx` was just added. An object that was added earlier must not get a
    // second transaction: if `CommitTransaction` is running and has already committed the first, it would leave the
    // second open.
    if (inTrx && members.size() > countBefore)
        member.Begin();
    return member.openedHere;
}

bool AggregatedTransactional::BeginTransaction() {
    if (inTrx)
        return false;
    std::erase_if(members, [](const Member& member) { return !member.trx; });
    for (Member& member : members)
        member.Begin();
    inTrx = true;
    return true;
}

void AggregatedTransactional::CommitTransaction(bool fake) {
    const Handle<Object> self = this;
    // Loops by index, because an observer may add another observable during the commit. `Add` opens the transaction of
    // that observable, so this loop has to commit it too.
    for (size_t index = 0; index < members.size(); ++index) {
        CommitMember(index, fake);
        if (!self)
            return;
    }
    inTrx = false;
    ++transactionCount;
}

AggregatedTransactional::Member& AggregatedTransactional::FindOrAppend(ITransactional& trx) {
    for (Member& member : members) {
        if (member.trx.Get() == &trx)
            return member;
    }
    return members.emplace_back(&trx);
}

void AggregatedTransactional::CommitMember(size_t index, bool fake) {
    const Ref<ITransactional> trx = members[index].trx;
    if (!trx || !std::exchange(members[index].openedHere, false))
        return;
    const Handle<Object> self = this;
    try {
        trx->CommitTransaction(fake);
    } catch (...) {
        // The commit of `trx` has failed, so its transaction may still be open. Setting `openedHere` again makes the
        // next `CommitTransaction` include `trx`.
        if (self && trx)
            FindOrAppend(*trx).openedHere = true;
        throw;
    }
}

} // namespace Nuvo
