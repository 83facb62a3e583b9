#pragma once

#include "observation/transactional.h"

#include <vector>

namespace Nuvo {

/// Begins and commits the transactions of its members together, in the order in which the members were added. A member
/// is an observable or another aggregate. The aggregate doesn't own its members, and drops those that no longer exist.
class AggregatedTransactional : public Object, public ITransactional {
public:
    template <std::derived_from<ITransactional>... Members>
    explicit AggregatedTransactional(Members&... trxs) {
        AddAll(trxs...);
    }
    AggregatedTransactional(const AggregatedTransactional&) = delete;
    AggregatedTransactional& operator=(const AggregatedTransactional&) = delete;

    /// Adds a member. If the aggregate's transaction is open, this also opens the member's. Returns whether the
    /// aggregate still has to commit a transaction of this member.
    bool Add(ITransactional& trx);

    template <class... Members>
    void AddAll(Members&... trxs) {
        (Add(trxs), ...);
    }

    bool BeginTransaction() override;

    /// Commits the transactions that this aggregate has opened. If a member throws, the aggregate's transaction stays
    /// open, and the next commit continues with the remaining members.
    void CommitTransaction(bool fake = false) override;

    /// The number of completed commits, including those without any changes.
    uint32_t TransactionCount() const { return transactionCount; }

private:
    struct Member {
        Handle<ITransactional> trx;
        bool openedHere = false;

        void Begin();
    };

    Member& FindOrAppend(ITransactional& trx);
    void CommitMember(size_t index, bool fake);

    std::vector<Member> members;
    bool inTrx = false;
    uint32_t transactionCount = 0;
};

} // namespace Nuvo
