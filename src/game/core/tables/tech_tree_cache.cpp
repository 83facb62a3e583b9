#include "game/core/tables/tech_tree_cache.h"

#include "engine/frame/worker_pool.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_field.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "runtime/files.h"

namespace Pellory {
namespace {

using Checksums = Dictionary<std::string, uint64_t>;

// The hash depends on the standard library. If a build uses another library, the checksums don't match, and the tables
// are downloaded again.
uint64_t ChecksumOf(std::string_view json) {
    return std::hash<std::string_view>()(json);
}

/// Reads the checksums of the cached files. If this fails, returns an empty dictionary. All cached files then count as
/// damaged.
Checksums ReadChecksums(const std::filesystem::path& file) {
    try {
        return FromJson<Checksums>(ReadFile(file), file);
    } catch (const Error& error) {
        Logging::LogWarning(error.what());
        return {};
    }
}

} // namespace

bool TechTreeCache::Exists() const {
    std::error_code countsAsAbsent;
    return std::filesystem::exists(folder, countsAsAbsent);
}

Ref<TechTreeFieldsTask> TechTreeCache::Read() const {
    // Runs on worker threads. They need copies, because this object may not exist as long as they run.
    const auto readField = [cache = *this, checksums = ReadChecksums(ChecksumFile())](const std::string& name) {
        std::string json = ReadFile(cache.FileOf(name));
        if (const uint64_t* expected = checksums.Find(name); !expected || *expected != ChecksumOf(json))
            throw DataError(cache.FileOf(name).string() + ": the checksum does not match");
        return json;
    };
    return TechTreeFieldsTask::Read(readField);
}

Ref<Task> TechTreeCache::Write(Ref<TechTree> tables) const {
    // All keys are added here, so that the worker threads only set values. If a field can't be written, the 0 remains,
    // and an older file of this field would count as damaged.
    const auto checksums = std::make_shared<Checksums>();
    for (const TechTreeField& field : TechTreeField::All())
        checksums->Add(field.name, 0);

    const auto writeField = [cache = *this, checksums](const TechTreeField& field, const TechTree& source) {
        const std::string json = field.write(source);
        WriteFileAtomically(cache.FileOf(field.name), json);
        checksums->At(field.name) = ChecksumOf(json);
    };
    const auto writeChecksums = [file = ChecksumFile(), checksums] {
        RunAndLogErrors(/*context=*/nullptr, [&] { WriteFileAtomically(file, ToJson(*checksums)); });
    };

    const Ref<Task> completion = New<Task>();
    const Ref<TechTreeFieldsTask> fieldWrites = TechTreeFieldsTask::Start(std::move(tables), writeField);
    // The callback has only a `Handle` to the task that owns it. With a `Ref`, the two would keep each other alive if
    // the task never ended. The work itself keeps the task alive until the callback has run.
    fieldWrites->Then([writes = Handle(fieldWrites.Get()), writeChecksums, completion] {
        writes->LogFailures("Error serializing tech tree field ");
        WorkerPool::Run(writeChecksums)->Then({completion, &Task::Complete});
    });
    return completion;
}

} // namespace Pellory
