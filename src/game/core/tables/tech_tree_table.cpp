#include "game/core/tables/tech_tree_table.h"

#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_update.h"
#include "net/response_hook.h"
#include "runtime/json.h"

namespace Pellory {
namespace {

/// A table from an answer, or the error if it could not be read. The error isn't thrown, because the hook must still
/// run to note that the table is missing.
struct ReceivedTable {
    /// Contains only the received table.
    Ref<TechTree> singleTableTree = New<TechTree>();
    std::optional<std::string> error;
};

template <class K, class V>
int CountOf(const Dictionary<K, V>& table) {
    return table.Count();
}

template <class T>
int CountOf(const std::vector<T>& table) {
    return static_cast<int>(table.size());
}

int CountOf(const StringsTechTree& table) {
    return table.generic.Count();
}

} // namespace

const std::vector<TechTreeTable>& TechTreeTable::All() {
    using enum MergeRule;
    static const std::vector<TechTreeTable> all{
// Each element has the table's member, the member's name, the key in answers, the `TreeCode` of the `TechTreeView`
// through which the game reads the table, and the merge rule. The first one is {Member::attributeCurves,
// "attributeCurves", "attribute_curves", "attribute_curve", RemoveNullOrEmpty}.
#define TABLE(member, key, treeCode, viewName, rule, ...) {Member::member, #member, key, treeCode, rule},
#include "game/core/tables/tech_tree_tables.def"
    };
    return all;
}

bool TechTreeTable::IsPresent(const TechTree& tables) const {
    return CallWithThisTable([](const auto& table) { return table != nullptr; }, tables);
}

int TechTreeTable::Count(const TechTree& tables) const {
    return CallWithThisTable([](const auto& table) { return table ? CountOf(*table) : 0; }, tables);
}

void TechTreeTable::CreateIfAbsent(TechTree& tables) const {
    const auto create = []<class Content>(std::shared_ptr<Content>& table) {
        if (!table)
            table = std::make_shared<Content>();
    };
    CallWithThisTable(create, tables);
}

ResponseHookCallback TechTreeTable::MakeHook(const Object& owner, TechTreeUpdate& update) const {
    const auto readTable = [this](const Value& data, const std::string& path) {
        ReceivedTable received;
        try {
            // `ReadJson` reads only this table. It needs a text, because it also reads the tables in the cache, which
            // are text.
            ReadContext context(path);
            ReadJson(Json::Write(data), *received.singleTableTree, context);
        } catch (const std::exception& failure) {
            received.error = failure.what();
        }
        return std::any(received);
    };
    const auto storeTable = [this, &update](const ReceivedTable& received) {
        const auto copyTable = [](const auto& source, auto& target) { target = source; };
        // After an error, the received tree is empty, so this also drops the table of an earlier answer.
        CallWithThisTable(copyTable, *received.singleTableTree, *update.tables);
        update.NoteOutcome(name, received.error);
    };
    return {&owner, readTable, storeTable};
}

} // namespace Pellory
