#include "observation/aggregated_transactional.h"

namespace Nuvo {

void AggregatedTransactional::Member::Begin() {
    if (trx->BeginTransaction())
        openedHere = true;
}

bool AggregatedTransactional::Add(ITransactional& trx) {
    const size_t countBefore = members.size();
    Member& member = FindOrAppend(trx);
    // Opens the transaction only if the member is new. An observer may call this during a commit, after an existing
    // member has been committed. If that member's transaction were opened again, it would stay open.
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
    // Loops by index, because an observer may add a member during the commit. `Add` opens the new member's transaction,
    // so this loop has to commit it too.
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
        // If the member is itself an aggregate, its transaction is still open after the exception. This makes the next
        // commit finish it.
        if (self && trx)
            FindOrAppend(*trx).openedHere = true;
        throw;
    }
}

} // namespace Nuvo
