#pragma once

#include "observation/transactional.h"

#include <vector>

namespace Nuvo {

/// Begins and commits the transactions of several observables together, in the order in which they were added. An
/// aggregate can also contain other aggregates. It doesn't own the objects that were added, and drops those that no
/// longer exist.
class AggregatedTransactional : public Object, public ITransactional {
public:
    template <std::derived_from<ITransactional>... Members>
    explicit AggregatedTransactional(Members&... targets) {
        AddAll(targets...);
    }
    AggregatedTransactional(const AggregatedTransactional&) = delete;
    AggregatedTransactional& operator=(const AggregatedTransactional&) = delete;

    /// Adds an observable or another aggregate, if it wasn't added before. If this aggregate's transaction is open,
    /// also opens the transaction of a newly added object. Returns true if this aggregate has opened a transaction of
    /// `target`, now or earlier, and hasn't committed it yet.
    bool Add(ITransactional& target);

    template <class... Members>
    void AddAll(Members&... targets) {
        (Add(targets), ...);
    }

    bool BeginTransaction() override;

    /// Commits the transactions that this aggregate has opened. If one of these commits throws, the aggregate's
    /// transaction stays open, and the next commit continues with the remaining ones.
    void CommitTransaction(bool fake = false) override;

    /// The number of completed commits, including those without any changes.
    uint32_t TransactionCount() const { return transactionCount; }

private:
    struct Member {
        Handle<ITransactional> target;
        bool isOpenedByAggregate = false;

        void OpenTransaction();
    };

    Member& FindOrAppend(ITransactional& target);
    void CommitMember(size_t index, bool fake);

    std::vector<Member> members;
    bool inTrx = false;
    uint32_t transactionCount = 0;
};

} // namespace Nuvo
