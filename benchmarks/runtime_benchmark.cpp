/*
 * Compares two ways to read the same large JSON text, into typed records and into the generic tree
 * of nlohmann::json, and separately measures filling and emptying a Dictionary. Both readers pass
 * through MeasureReading, which fetches the text before the timed loop starts.
 */
#include "runtime/fields.h"
#include "runtime/format.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace Engine {
namespace {

struct Prize : Object {
    // Ties the JSON keys to the members. The keys must match those that TableText writes.
    static void Describe(Fields<Prize>& fields) {
        fields.Add("reward_type", &Prize::type).Add("reward_id", &Prize::id).Add("amount", &Prize::amount);
    }

    int type = 0;
    int id = 0;
    int64_t amount = 0;
};

struct Quest : Object {
    static void Describe(Fields<Quest>& fields) {
        fields.Add("id", &Quest::id)
            .Add("name", &Quest::name)
            .Add("description", &Quest::description)
            .Add("weight", &Quest::weight)
            .Add("is_hidden", &Quest::isHidden)
            .Add("costs", &Quest::costs)
            .Add("rewards", &Quest::rewards);
    }

    int id = 0;
    std::string name;
    std::string description;
    float weight = 0;
    bool isHidden = false;
    // The keys are numbers here, but text such as "4" in the JSON.
    Dictionary<int, int> costs;
    std::vector<Ref<Prize>> rewards;
};

/// The JSON of a table with 30,000 records. It has about 9 MB.
const std::string& TableText() {
    // Built on the first call only, so both readers get the same text.
    static const std::string text = [] {
        const DictionaryRef table;
        for (int id = 0; id < 30'000; ++id) {
            const auto prize = [&](int type) {
                return DictionaryRef{{"reward_type", type}, {"reward_id", id % 977}, {"amount", id * 13}};
            };
            // Record 1000, for example, has the weight 125, isn't hidden, costs 3000 and 0, and
            // has two prizes with the id 23 and the amount 13,000.
            table[std::to_string(id)] = DictionaryRef{
                {"id", id},
                {"name", Format("Errand number {0}", id)},
                {"description", Format("Carry {0} crates of lanterns to the harbour by dusk.", id % 50)},
                {"weight", id / 8.0},
                {"is_hidden", id % 3 == 0},
                {"costs", DictionaryRef{{"1", id * 3}, {"4", id % 100}}},
                {"rewards", ListRef{prize(1), prize(2)}},
            };
        }
        return Json::Write(table);
    }();
    return text;
}

/// Measures how long `read` takes. Destroying its result isn't included.
template <class Read>
void MeasureReading(benchmark::State& state, Read read) {
    const std::string& text = TableText();
    for (auto _ : state) {
        // The optional allows the result to be destroyed while the timer is paused. A plain local
        // variable would be destroyed after the timer has resumed.
        auto result = std::make_optional(read(text));
        state.PauseTiming();
        result.reset();
        state.ResumeTiming();
    }
    state.counters["MB"] = static_cast<double>(text.size()) / 1e6;
}

void ToRecords(benchmark::State& state) {
    MeasureReading(state, [](const std::string& text) { return FromJson<Dictionary<int, Ref<Quest>>>(text); });
}

void NlohmannParse(benchmark::State& state) {
    MeasureReading(state, [](const std::string& text) { return nlohmann::json::parse(text); });
}

void Churn(benchmark::State& state) {
    for (auto _ : state) {
        Dictionary<int64_t, int64_t> dictionary;
        // The factor spreads the keys out as 0, 7919, 15,838 and so on. They are all different, so
        // no key is added twice.
        for (int64_t key = 0; key < state.range(0); ++key)
            dictionary.Add(key * 7919, key);
        // Removes whichever entry comes first in the iteration. The key is copied, so that Remove
        // doesn't work with a reference into the entry that it removes.
        while (!dictionary.IsEmpty())
            dictionary.Remove(int64_t{dictionary.begin()->key});
        benchmark::DoNotOptimize(dictionary);
    }
}

BENCHMARK(ToRecords)->Name("Json/ToRecords")->Unit(benchmark::kMillisecond);
BENCHMARK(NlohmannParse)->Name("Json/NlohmannParse")->Unit(benchmark::kMillisecond);
BENCHMARK(Churn)->Name("Dictionary/Churn")->Arg(20'000)->Arg(200'000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Engine
