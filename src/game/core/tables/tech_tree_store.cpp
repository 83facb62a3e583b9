#include "game/core/tables/tech_tree_store.h"

#include "foundation/localization/localization_service.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/core/records/pellory_config.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"

namespace Pellory {

int TechTreeStore::VersionToUpdateFrom() {
    const AccessibleTechTree* tables = TryTables();
    return tables && tables->TechTreeLanguage() == LocalizationService::CurrentLanguageCode() ? tables->Version() : 0;
}

void TechTreeStore::Initialize() {
    AddResponseHook("tech_tree.version", {this, &TechTreeStore::OnTechTreeVersionUpdate});
    AddResponseHook("tech_tree.is_partial", {this, &TechTreeStore::OnTechTreeIsPartialUpdate});
    AddResponseHook("tech_tree.tech_tree_language", {this, &TechTreeStore::OnTechTreeLanguageUpdate});
    for (const TechTreeTable& table : TechTreeTable::All()) {
        if (table.IsInAnswers())
            AddResponseHook("tech_tree." + table.Key(), table.MakeHook(*this, pendingUpdate));
    }
}

// If several answers contain a version, keeps the lowest one. The server may leave out tables that aren't newer than
// the client's version, so with a higher version, the client could miss changes.
void TechTreeStore::OnTechTreeVersionUpdate(int version) {
    int& pendingVersion = pendingUpdate.tables->version;
    pendingVersion = pendingVersion == 0 ? version : std::min(pendingVersion, version);
}

void TechTreeStore::OnTechTreeIsPartialUpdate(bool isPartial) {
    pendingUpdate.tables->isPartial |= isPartial;
}

void TechTreeStore::OnTechTreeLanguageUpdate(const std::optional<std::string>& code) {
    pendingUpdate.tables->techTreeLanguage = code;
}

// Begins to apply the tables that have arrived.
Ref<Task> TechTreeStore::OnTechTreeUpdateCompleteAsync() {
    // Together with tables, the server usually sends their version and their language.
    const bool hasNewTables = pendingUpdate.tables->version != 0 || pendingUpdate.tables->techTreeLanguage;
    // If the last task is still waiting, it will handle these tables, too.
    if (hasNewTables && !isUpdateTaskWaiting) {
        isUpdateTaskWaiting = true;
        lastUpdateTask = RunningRoutine::Start(this, ApplyPendingTables(lastUpdateTask));
    }
    return lastUpdateTask;
}

Routine TechTreeStore::ApplyPendingTables(Ref<Task> earlierUpdateTask) {
    // The tables must not change while the earlier update writes them to the cache. The language decides whether the
    // new tables are merged into the old ones or replace them.
    co_await Until([&] { return earlierUpdateTask->IsDone(); });
    co_await AwaitLanguageOrTimeout();
    isUpdateTaskWaiting = false;
    if (!pendingUpdate.tables->techTreeLanguage) {
        Logging::LogError("Max delay exceeded before updated tech tree had fields populated.");
        PelloryApplication::ShowRestartPopup("An error has occurred updating the tech tree. Please restart.");
        co_return;
    }

    const TechTreeUpdate update = std::exchange(pendingUpdate, {});
    if (!ShouldApply(*update.tables))
        co_return;
    // The server may leave out tables that aren't newer than the client's version, unless this version is 0. So if a
    // table could not be read, the version stays as it was, or is 0 if no old tables remain. For the same reason, a
    // partial update, which lacks some tables, isn't written to the cache.
    if (!update.unreadTables.IsEmpty())
        update.tables->version = CanMerge(*update.tables) ? techTreeData->version : 0;
    UpdateTechTree(update.tables);
    if (!update.tables->isPartial)
        co_await SerializeAsync();
    InvokeTechTreeUpdatedEvent();
}

Routine TechTreeStore::AwaitLanguageOrTimeout() {
    for (int waits = 0; !pendingUpdate.tables->techTreeLanguage && waits < MAX_TECH_TREE_UPDATE_DELAY_COUNT; ++waits) {
        if (waits == 0)
            Logging::LogError("Updated tech tree language set to null.");
        co_await RealSeconds(0.05);
    }
}

bool TechTreeStore::ShouldApply(const TechTree& update) const {
    return PelloryConfig::Instance().alwaysApplyTechTreeUpdates || !CanMerge(update) ||
           update.version > techTreeData->version ||
           (update.version == techTreeData->version && techTreeData->isPartial);
}

bool TechTreeStore::DoesUpdateLanguageMatch(const TechTree& update) const {
    if (!techTreeData->techTreeLanguage)
        return LocalizationService::IsDefault(update.techTreeLanguage.value_or(""));
    return update.techTreeLanguage == techTreeData->techTreeLanguage;
}

void TechTreeStore::UpdateTechTree(const Ref<TechTree>& update) {
    if (!CanMerge(*update)) {
        // The server doesn't send this version, because it belongs to the client's records.
        update->dataModelVersion = PelloryConfig::Instance().techTreeDataModelVersion;
        ReplaceTables(update);
        return;
    }
    for (const TechTreeTable& table : TechTreeTable::All())
        table.Merge(*techTreeData, *update);
    techTreeData->version = update->version;
}

void TechTreeStore::ReplaceTables(const Ref<TechTree>& tables) {
    tables->Validate();
    techTree = New<AccessibleTechTree>(tables);
    techTreeData = tables;
}

// Replaces the store's tables if the new ones are valid, and returns whether they are.
bool TechTreeStore::ReplaceTablesIfValid(const Ref<TechTree>& tables) {
    try {
        ReplaceTables(tables);
        return true;
    } catch (const Error& error) {
        Logging::LogException(error, "{0}: Tech tree validation failed: {1}", Logging::GetLogPrefix(this),
                              error.what());
        return false;
    }
}

void TechTreeStore::ResetTechTreeData() {
    techTreeData = nullptr;
    techTree = nullptr;
}

} // namespace Pellory
