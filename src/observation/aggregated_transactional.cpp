#include "observation/aggregated_transactional.h"

namespace Nuvo {

void AggregatedTransactional::Member::OpenTransaction() {
    if (target->BeginTransaction())
        isOpenedByAggregate = true;
}

// Returns whether this aggregate has to commit a transaction of `target`.
bool AggregatedTransactional::Add(ITransactional& target) {
    const size_t countBefore = members.size();
    Member& member = FindOrAppend(target);
    const bool isNew = members.size() > countBefore;
    // An observer can call this while `CommitTransaction` runs. That goes through the members once, including those
    // that are added meanwhile. An old member may already be committed, so another transaction of it would stay open.
    if (inTrx && isNew)
        member.OpenTransaction();
    return member.isOpenedByAggregate;
}

bool AggregatedTransactional::BeginTransaction() {
    if (inTrx)
        return false;
    std::erase_if(members, [](const Member& member) { return !member.target; });
    for (Member& member : members)
        member.OpenTransaction();
    inTrx = true;
    return true;
}

void AggregatedTransactional::CommitTransaction(bool fake) {
    const Handle<Object> self = this;
    // Loops by index, because an observer may add another observable during the commit. `Add` opens the transaction of
    // that observable, so this loop has to commit it too.
    for (size_t index = 0; index < members.size(); ++index) {
        CommitMember(index, fake);
        const bool hasObserverDestroyedThis = !self;
        if (hasObserverDestroyedThis)
            return;
    }
    inTrx = false;
    // Other code compares this number with an earlier value, to find out whether anything may have changed.
    ++transactionCount;
}

AggregatedTransactional::Member& AggregatedTransactional::FindOrAppend(ITransactional& target) {
    for (Member& member : members) {
        if (member.target.Get() == &target)
            return member;
    }
    return members.emplace_back(&target);
}

void AggregatedTransactional::CommitMember(size_t index, bool fake) {
    const Ref<ITransactional> target = members[index].target;
    if (!target || !members[index].isOpenedByAggregate)
        return;
    // This comes first, because `index` may be wrong after the commit. An observer may end this transaction and begin a
    // new one, and `BeginTransaction` removes members that no longer exist.
    members[index].isOpenedByAggregate = false;
    const Handle<Object> self = this;
    try {
        target->CommitTransaction(fake);
    } catch (...) {
        // The transaction of `target` may still be open, so the next `CommitTransaction` must include it. But an
        // observer may have destroyed `target`, which makes each `Ref` to it null.
        if (self && target)
            FindOrAppend(*target).isOpenedByAggregate = true;
        throw;
    }
}

} // namespace Nuvo
