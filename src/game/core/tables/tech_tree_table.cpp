#include "game/core/tables/tech_tree_table.h"

#include "foundation/localization/localized_string.h"
#include "game/core/tables/tech_tree_table_access.h"
#include "game/core/tables/tech_tree_update.h"
#include "net/response_hook.h"

namespace Pellory {
namespace {

/// A table of an answer. Reading one never throws, since the hook would then not hear that it is missing.
struct ReceivedTable {
    /// Holds only this table.
    Ref<TechTree> tables = New<TechTree>();
    std::optional<std::string> error;
};

} // namespace

bool TechTreeTable::IsPresent(const TechTree& tables) const {
    return access->Count(tables).has_value();
}

int TechTreeTable::Count(const TechTree& tables) const {
    return access->Count(tables).value_or(0);
}

void TechTreeTable::CreateIfAbsent(TechTree& tables) const {
    if (!IsPresent(tables))
        access->Create(tables);
}

void TechTreeTable::ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const {
    access->Read(text, tables, context);
}

std::string TechTreeTable::WriteJson(const TechTree& tables) const {
    return Json::Write(access->Write(tables));
}

void TechTreeTable::MakeView(const TechTree& tables, AccessibleTechTree& views) const {
    if (!IsPresent(tables))
        throw InvalidOperationError("The table " + name + " is absent: validate the tables first");
    access->MakeView(tables, views, code, LocalizedString(displayName));
}

ResponseHookCallback TechTreeTable::MakeHook(const Object& owner, TechTreeUpdate& update) const {
    const auto read = [this](const Value& data, const std::string& path) {
        ReceivedTable received;
        try {
            // By way of text, so that answers and the cache share one reader.
            ReadContext context(path);
            ReadJson(Json::Write(data), *received.tables, context);
        } catch (const std::exception& failure) {
            received.error = failure.what();
        }
        return std::any(received);
    };
    return {&owner, read, [this, &update](const ReceivedTable& received) {
                access->Share(*received.tables, *update.tables);
                update.NoteOutcome(name, received.error);
            }};
}

void TechTreeTable::Merge(TechTree& current, const TechTree& update) const {
    if (key.empty() || !IsPresent(update))
        return;
    CreateIfAbsent(current);
    access->Merge(current, update, mergeRule);
}

const std::vector<TechTreeTable>& TechTreeTable::All() {
    static const std::vector<TechTreeTable> all = [] {
        std::vector<TechTreeTable> tables;
        // Each list is a file of its own, since all in one would take a minute to compile.
        for (const auto list : {&WorldTables, &EquipmentTables, &HeroTables, &PlaceTables, &RewardTables, &StoryTables})
            std::ranges::move(list(), std::back_inserter(tables));
        return tables;
    }();
    return all;
}

} // namespace Pellory
