/*
 * Fills the store from the cache folder or, failing that, from assets bundled with the game, and
 * also rewrites or deletes that folder. `Load` empties the store first, tries `LoadCached`, and
 * turns to the bundled copy only if `techTree` is still null. Both sources are read into a
 * separate `TechTree`, which is handed to `ReplaceTablesIfValid` only if no field failed to read.
 * The status callback is passed down by value, because a suspended routine keeps its own copy
 * while a reference could dangle.
 */
#include "app/base_application.h"
#include "engine/assets/addressables.h"
#include "engine/assets/text_asset.h"
#include "engine/frame/worker_pool.h"
#include "foundation/localization/localization_service.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_cache.h"
#include "game/core/tables/tech_tree_field.h"
#include "game/core/tables/tech_tree_store.h"
#include "net/remote_client_configuration.h"
#include "platform/storage/device_storage.h"

namespace Pellory {
namespace {

using enum DeserializationStatus;

// Errors are logged and not thrown, so callers carry on after a failed deletion. A folder that
// doesn't exist is no error for `remove_all`.
void DeletePatchedTechTree(const std::filesystem::path& folder, const std::string& logPrefix) {
    try {
        std::filesystem::remove_all(folder);
    } catch (const std::exception& error) {
        Logging::LogException(error, "{0}: Delete failed.", logPrefix);
    }
}

/// For each field of a `TechTree`, loads the file that ships with the game. Adds the files that could be loaded to
/// `parts`, with the names of the fields as keys.
Routine FetchBundledParts(Dictionary<std::string, Ref<TextAsset>>& parts) {
    // All requests are started before the wait, so the files load side by side and not one after
    // another.
    Dictionary<std::string, Ref<AssetOperation>> requests;
    for (const TechTreeField& field : TechTreeField::All()) {
        const std::string address = Format("{0}/{1}", TechTreeStore::BUNDLED_TECH_TREE_ADDRESS, field.name);
        requests.Add(field.name, Addressables::Load<TextAsset>(address));
    }
    co_await Until([&] { return std::ranges::all_of(requests.Values(), &Task::IsDone); });
    for (const auto& [name, request] : requests) {
        // A file that didn't load is left out without an error here. `LoadBundled` notices the
        // missing name.
        if (const Ref<TextAsset> asset = request->ResultAs<TextAsset>()) {
            // `parts` keeps the asset alive, but the asset cache no longer needs it.
            parts.Add(name, asset);
            Addressables::Release(*asset);
        }
    }
}

} // namespace

// The two parts are joined as plain strings, so no separator is inserted: "/data" and "/cache"
// give "/data/cache", but "/data" and "cache" give "/datacache".
std::filesystem::path TechTreeStore::PatchedTechTreePath() {
    return DeviceStorage::DataFolder().string() + BaseApplication::Instance().ServerConfiguration()->TechTreeCache();
}

Ref<Task> TechTreeStore::Deserialize(StatusCallback onStatus) {
    return RunningRoutine::Start(this, Load(std::move(onStatus)));
}

// Loads the tables from the cache, which some names call "patched". If this fails, may load a copy that can ship with
// the build, but only in English, like the texts of that copy. If there are still no tables, the client downloads them
// after the login.
Routine TechTreeStore::Load(StatusCallback reportStatus) {
    // Must come first. Otherwise tables from an earlier load would make the check of `techTree`
    // below report success even if the cache is missing or unreadable.
    ResetTechTreeData();
    co_await LoadCached(reportStatus);
    const bool hasCachedTables = techTree != nullptr;
    if (hasCachedTables) {
        reportStatus(deserializingPatchedDataSuccess);
        co_return;
    }
    const bool isGameInEnglish = !LocalizationService::IsEnabled();
    if (isGameInEnglish && BaseApplication::Instance().ServerConfiguration()->useBundledTechtree)
        co_await LoadBundled(reportStatus);
    else
        ReportFailedLoad(reportStatus);
}

// In the names below, "patched" means cached.
Routine TechTreeStore::LoadCached(StatusCallback reportStatus) {
    const TechTreeCache cache(PatchedTechTreePath());
    // Without a cache, no status is reported for this step. The next one comes from the bundled
    // load or from `ReportFailedLoad`.
    if (!cache.Exists())
        co_return;
    Logging::Log("Start deserialize patched tech tree");
    reportStatus(deserializingPatchedData);
    const Ref<TechTreeFieldsTask> reading = cache.Read();
    co_await reading;
    // A single unreadable field discards the whole cache, so that tables from a damaged set aren't
    // used and the next start doesn't meet the same error.
    const bool hasFailures = reading->LogFailures("Error deserializing patched tech tree field ");
    if (hasFailures) {
        Logging::LogError("{0}: Error deserializing patched tech tree, deleting it.", Logging::GetLogPrefix(this));
        reportStatus(deserializingPatchedDataError);
        DeletePatchedTechTree(cache.Folder(), Logging::GetLogPrefix(this));
    } else {
        // The result isn't needed here, because `Load` looks at `techTree` and reports the success
        // itself.
        ReplaceTablesIfValid(reading->tables);
    }
    Logging::Log("End deserialize patched tech tree");
}

Routine TechTreeStore::LoadBundled(StatusCallback reportStatus) {
    Logging::Log("Start deserialize bundled tech tree");
    reportStatus(loadingBundledData);
    Dictionary<std::string, Ref<TextAsset>> parts;
    co_await FetchBundledParts(parts);
    // The bundled copy is used as a whole or not at all. The first missing file ends the load
    // before anything is parsed.
    for (const TechTreeField& field : TechTreeField::All()) {
        if (!parts.Contains(field.name)) {
            Logging::LogError("{0}: Bundled tech tree piece not found: {1}", Logging::GetLogPrefix(this), field.name);
            reportStatus(loadingBundledDataError);
            co_return;
        }
    }

    reportStatus(deserializingLoadedData);
    // The lambda copies `parts`, so its `Ref`s keep the assets alive for as long as the reading
    // needs them. `At` finds every field, because the loop above has checked them.
    const Ref<TechTreeFieldsTask> reading =
        TechTreeFieldsTask::Read([parts](const std::string& name) { return parts.At(name)->Content(); });
    co_await reading;
    const bool hasFailures = reading->LogFailures("Error deserializing bundled tech tree field ");
    if (hasFailures) {
        reportStatus(deserializingLoadedDataError);
        Logging::Log("End deserialize bundled tech tree - error deserializing");
    } else if (ReplaceTablesIfValid(reading->tables)) {
        reportStatus(deserializingLoadedDataSuccess);
        Logging::Log("End deserialize bundled tech tree - success");
    } else {
        Logging::Log("End deserialize bundled tech tree - failed validation");
        ReportFailedLoad(reportStatus);
    }
}

void TechTreeStore::ReportFailedLoad(const StatusCallback& reportStatus) const {
    reportStatus(deserializingFailed);
    Logging::LogWarning("{0}: No tech tree files could be deserialized", Logging::GetLogPrefix(this));
}

// The old folder is deleted before this method returns, so files of the previous tables don't mix
// with the new ones. The returned task covers only the writing.
Ref<Task> TechTreeStore::SerializeAsync() {
    const TechTreeCache cache(PatchedTechTreePath());
    DeletePatchedTechTree(cache.Folder(), Logging::GetLogPrefix(this));
    return cache.Write(techTreeData);
}

Ref<Task> TechTreeStore::ClearLocalTechTreeData() {
    return RunningRoutine::Start(this, Clear());
}

Routine TechTreeStore::Clear() {
    // `std::bind` copies the path and the prefix before the worker starts, so the worker doesn't
    // touch the store. The tables are removed once the deletion has ended, even if it failed.
    co_await WorkerPool::Run(std::bind(&DeletePatchedTechTree, PatchedTechTreePath(), Logging::GetLogPrefix(this)));
    ResetTechTreeData();
}

} // namespace Pellory
