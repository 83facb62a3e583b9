#pragma once

#include "engine/frame/task.h"
#include "game/core/tables/tech_tree.h"

namespace Pellory {

struct TechTreeField;

/// Work on every field of one `TechTree`, side by side on the worker pool. A field that fails does
/// not stop the others, and the task succeeds all the same.
class TechTreeRun : public Task {
public:
    using Work = std::function<void(const TechTreeField& field, TechTree& tables)>;
    /// Gives a field's JSON, on a worker thread.
    using Source = std::function<std::string(const std::string& fieldName)>;

    /// Nothing else may change `tables` until the run is done.
    static Ref<TechTreeRun> Start(Ref<TechTree> tables, Work work);
    /// Into fresh tables.
    static Ref<TechTreeRun> Read(Source source);

    explicit TechTreeRun(Ref<TechTree> tables) : tables(std::move(tables)) {}

    /// Once done: logs each failure as `text` and the field's name, and says whether there was any.
    bool LogFailures(const std::string& text) const;

    const Ref<TechTree> tables;

private:
    /// One place for each field, so that the workers share nothing.
    std::vector<std::exception_ptr> failures;
};

} // namespace Pellory
