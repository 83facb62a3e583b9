/*
 * Works on the fields of a `TechTree` in parallel and collects the exceptions by field. `Read` is
 * `Start` with new tables and with work that fetches a field's JSON and parses it. Once the task
 * is complete, `LogFailures` reports what was caught.
 */
#include "game/core/tables/tech_tree_fields_task.h"

#include "engine/frame/worker_pool.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_field.h"

namespace Pellory {

Ref<TechTreeFieldsTask> TechTreeFieldsTask::Start(Ref<TechTree> tables, Work work) {
    const Ref<TechTreeFieldsTask> run = New<TechTreeFieldsTask>(std::move(tables));
    const std::vector<TechTreeField>& fields = TechTreeField::All();
    // Sized before the workers start, because growing the vector later would move elements that
    // other threads write to.
    run->failures.resize(fields.size());
    // The copy of `run` keeps the task, its tables and `failures` alive while the workers use
    // them.
    const auto workOnField = [run, work = std::move(work), &fields](int index) {
        try {
            work(fields[index], *run->tables);
        } catch (const std::exception&) {
            run->failures[index] = std::current_exception();
        }
    };
    WorkerPool::ForEach(static_cast<int>(fields.size()), workOnField)->Then({run, &Task::Complete});
    return run;
}

Ref<TechTreeFieldsTask> TechTreeFieldsTask::Read(Source source) {
    return Start(New<TechTree>(), [source = std::move(source)](const TechTreeField& field, TechTree& tables) {
        Logging::Log("Executing work on FieldInfo: {0}", field.name);
        try {
            field.read(source(field.name), tables);
        } catch (const std::exception&) {
            // The exception is passed on after this message, so that `Start` stores it in
            // `failures`.
            Logging::Log("Caught exception deserializing {0}", field.name);
            throw;
        }
        Logging::Log("Finished deserializing {0}", field.name);
    });
}

bool TechTreeFieldsTask::LogFailures(const std::string& text) const {
    bool anyFailed = false;
    for (size_t i = 0; i < failures.size(); ++i) {
        try {
            // Rethrowing turns the stored pointer back into an exception whose message can be
            // logged.
            if (failures[i])
                std::rethrow_exception(failures[i]);
        } catch (const std::exception& error) {
            Logging::LogException(error, text + TechTreeField::All()[i].name);
            anyFailed = true;
        }
    }
    return anyFailed;
}

} // namespace Pellory
