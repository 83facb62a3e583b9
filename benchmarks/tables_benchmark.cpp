/*
 * Compares loading the cached game tables through TechTreeCache with parsing the same kind of
 * files by nlohmann::json. The shipped tables are first enlarged by repeating their rows and then
 * written to a cache in a temporary folder. Both benchmarks read such a cache from the disk in
 * every iteration, so file access is part of the result.
 */
#include "engine/frame/frame_loop.h"
#include "engine/frame/worker_pool.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_cache.h"
#include "game/core/tables/tech_tree_field.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/codec.h"
#include "runtime/console.h"
#include "runtime/files.h"
#include "runtime/json.h"
#include "runtime/random.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace Pellory {
namespace {

namespace fs = std::filesystem;

// Blocks until the task is done. It alternates between waiting for the workers and running a
// frame, so that steps on either side can follow each other. There is no time limit, so the task
// must be one that finishes.
void Finish(const Task& task) {
    while (!task.IsDone()) {
        WorkerPool::WaitUntilIdle();
        FrameLoop::RunFrame();
    }
}

/// Repeats the rows of a table under new ids, until its JSON text has about `bytes` bytes.
std::string Inflate(const std::string& json, size_t bytes) {
    const std::vector<Value> entries = Json::Parse(json).AsDictionary().Entries().Values();
    const DictionaryRef table;
    // If 10 rows take 2000 bytes and 10,000 bytes are wanted, this writes 50 rows, so each
    // original row appears five times. A table without rows stays empty.
    for (size_t i = 0; i < entries.size() * bytes / json.size(); ++i)
        table.Set(std::to_string(i), entries[i % entries.size()]);
    return Json::Write(table);
}

/// Returns the tables of `data/world/`, with so many additional rows that all tables together have 20 MB.
Ref<TechTree> MakeLargeTables() {
    // The keys are table names, not file names, and a kilobyte is 1000 bytes here. Tables that
    // aren't listed keep their shipped rows.
    const Dictionary<std::string, size_t> kilobytes{
        {"requirements", 5600},  {"competitions", 5150},  {"items", 1750},      {"heroAbilities", 1400},
        {"heroTiers", 1400},     {"buildings", 1200},     {"tutorials", 1150},  {"heroRanks", 700},
        {"pves", 500},           {"resourceNodes", 400},  {"landDetails", 270}, {"clanChests", 240},
        {"attributeCurves", 95}, {"heroLevelCurves", 90}, {"groupRoles", 85},
    };
    const Ref<TechTree> tables = New<TechTree>();
    for (const TechTreeTable& table : TechTreeTable::All()) {
        ReadContext context(table.Name());
        const std::string file = (table.Key().empty() ? table.Code() : table.Key()) + ".json";
        table.ReadJson(ReadFile(ShippedDataFolder() / "world" / file), *tables, context);
        // WriteJson needs the rows that were just read, so the shipped file must be read first.
        if (const size_t* size = kilobytes.Find(table.Name()))
            table.ReadJson(Inflate(table.WriteJson(*tables), *size * 1000), *tables, context);
    }
    return tables;
}

// A cache in a folder of its own, which is filled on construction and deleted on destruction. The
// random name keeps several caches apart.
struct LargeCache : TechTreeCache {
    LargeCache() : TechTreeCache(fs::temp_directory_path() / ("pellory-bench-" + Random::Shared().NextUuid())) {
        Console::SetFilter(LogType::Warning);
        Finish(*Write(MakeLargeTables()));
        // The sizes can only be read once Finish has returned, because Write does its work in a
        // task.
        for (const TechTreeField& field : TechTreeField::All())
            bytes += fs::file_size(FileOf(field.name));
    }
    ~LargeCache() { fs::remove_all(Folder()); }

    size_t bytes = 0;
};

/// Measures how long `read` takes to read the cached tables. Destroying its result isn't included.
template <class Read>
void MeasureReading(benchmark::State& state, Read read) {
    // Each instantiation of this template has its own static variable, so Load and NlohmannParse
    // each build a cache when they first run. It is built before the timed loop and lasts until
    // the program ends.
    static const LargeCache cache;
    for (auto _ : state) {
        auto result = std::make_optional(read(cache));
        state.PauseTiming();
        result.reset();
        state.ResumeTiming();
    }
    state.counters["MB"] = static_cast<double>(cache.bytes) / 1e6;
}

void Load(benchmark::State& state) {
    MeasureReading(state, [&](const TechTreeCache& cache) {
        const Ref<TechTreeFieldsTask> run = cache.Read();
        Finish(*run);
        if (run->LogFailures("Could not load "))
            state.SkipWithError("The cache did not load");
        // Returning the task keeps the loaded tables alive until the timer is paused.
        return run;
    });
}

void NlohmannParse(benchmark::State& state) {
    MeasureReading(state, [](const TechTreeCache& cache) {
        std::vector<nlohmann::json> trees;
        for (const TechTreeField& field : TechTreeField::All())
            trees.push_back(nlohmann::json::parse(ReadFile(cache.FileOf(field.name))));
        return trees;
    });
}

// Uses real time, because the CPU time of the calling thread would leave out the work of the
// worker pool.
BENCHMARK(Load)->Name("Tables/Load")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(NlohmannParse)->Name("Tables/NlohmannParse")->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
} // namespace Pellory
