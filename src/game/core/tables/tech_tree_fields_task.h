#pragma once

#include "engine/frame/task.h"
#include "game/core/tables/tech_tree.h"

namespace Pellory {

struct TechTreeField;

/// Runs a function for each field of a `TechTree`, in parallel on the worker pool. If the function throws for one
/// field, it still runs for the others, and the task succeeds.
class TechTreeFieldsTask : public Task {
public:
    using Work = std::function<void(const TechTreeField& field, TechTree& tables)>;
    /// Returns the JSON text of one field of a `TechTree`, such as a table. Runs on a worker thread.
    using Source = std::function<std::string(const std::string& fieldName)>;

    /// Runs `work` for each field of `tables`. Nothing else may change the tables until the run is done.
    static Ref<TechTreeFieldsTask> Start(Ref<TechTree> tables, Work work);
    /// Creates a new `TechTree` from the JSON texts that `source` returns.
    static Ref<TechTreeFieldsTask> Read(Source source);

    explicit TechTreeFieldsTask(Ref<TechTree> tables) : tables(std::move(tables)) {}

    /// Logs an error for each field of the `TechTree` for which the run has failed. The message is `text`, followed by
    /// the field's name. Returns whether any field has failed. Call this when the run is done.
    bool LogFailures(const std::string& text) const;

    const Ref<TechTree> tables;

private:
    /// The exceptions that the run has caught: one element for each field of the `TechTree`, which is null if there was
    /// none. No two threads write to the same element.
    std::vector<std::exception_ptr> failures;
};

} // namespace Pellory
