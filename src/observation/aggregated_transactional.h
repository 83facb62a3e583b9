#pragma once

#include "observation/transactional.h"

#include <vector>

namespace Nuvo {

/// Begins and commits the transactions of its members together, in the order in which they were added. A member may be
/// an aggregate too. The members aren't owned, and those that no longer exist are dropped.
class AggregatedTransactional : public Object, public ITransactional {
public:
    template <std::derived_from<ITransactional>... Members>
    explicit AggregatedTransactional(Members&... trxs) {
        AddAll(trxs...);
    }
    AggregatedTransactional(const AggregatedTransactional&) = delete;
    AggregatedTransactional& operator=(const AggregatedTransactional&) = delete;

    /// Adds a member, and opens its transaction if the aggregate's own is open. Returns whether the aggregate has
    /// opened a transaction of this member that it still has to commit.
    bool Add(ITransactional& trx);

    template <class... Members>
    void AddAll(Members&... trxs) {
        (Add(trxs), ...);
    }

    bool BeginTransaction() override;

    /// Commits the members whose transactions this aggregate opened. If one throws, the aggregate stays open, and the
    /// next commit continues with the rest.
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
