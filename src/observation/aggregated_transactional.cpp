#include "observation/aggregated_transactional.h"

namespace Nuvo {

void AggregatedTransactional::Member::OpenTransaction() {
    if (trx->BeginTransaction())
        isOpenedByAggregate = true;
}

// Returns whether this aggregate has opened a transaction of `trx` that it must still commit.
bool AggregatedTransactional::Add(ITransactional& trx) {
    const size_t countBefore = members.size();
    Member& member = FindOrAppend(trx);
    // Opens the transaction of `trx` only if `trx` was just added. An object that was added earlier must not get a
    // second transaction: if `CommitTransaction` is running and has already committed the first, it would leave the
    // second open.
    if (inTrx && members.size() > countBefore)
        member.OpenTransaction();
    return member.isOpenedByAggregate;
}

bool AggregatedTransactional::BeginTransaction() {
    if (inTrx)
        return false;
    std::erase_if(members, [](const Member& member) { return !member.trx; });
    for (Member& member : members)
        member.OpenTransaction();
    inTrx = true;
    return true;
}

void AggregatedTransactional::CommitTransaction(bool fake) {
    // An observer may destroy this aggregate during the commit. `self` is then null.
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
    if (!trx || !members[index].isOpenedByAggregate)
        return;
    members[index].isOpenedByAggregate = false;
    const Handle<Object> self = this;
    try {
        trx->CommitTransaction(fake);
    } catch (...) {
        // The commit of `trx` has failed, so its transaction may still be open. Setting `isOpenedByAggregate` again
        // makes the next `CommitTransaction` include `trx`. This doesn't use `index`, because an observer may have
        // changed `members` during the commit. If an observer has destroyed `trx`, the reference is null now.
        if (self && trx)
            FindOrAppend(*trx).isOpenedByAggregate = true;
        throw;
    }
}

} // namespace Nuvo
