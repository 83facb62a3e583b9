/*
 * Compares a large packet that fills an empty realm with a small push into a realm that is already
 * full. Both go through Receive, so the measured time includes the frame after the hooks. The
 * packets are built in advance, and the number of objects in the store is checked at the end.
 */
#include "benchmarks/benchmarked_game.h"
#include "game/realm/model/realm_store.h"
#include "runtime/random.h"

#include <benchmark/benchmark.h>

// Measures how long the client needs to handle a parsed answer: it creates the records, changes the store and runs a
// frame, in which the observers are notified.

namespace Pellory {
namespace {

constexpr int worldSize = 1000;

class RealmGame : public BenchmarkedGame {
public:
    RealmGame() { EmptyTheRealm(); }

    // Sends a game state with an empty "world_state". Packet relies on this to start each
    // iteration without objects, and ExpectHeld relies on it because it compares exact counts.
    void EmptyTheRealm() {
        const DictionaryRef world{{"width", worldSize}, {"height", worldSize}, {"segment_size", 10}};
        Receive("game_state", {{"world", world}, {"world_state", DictionaryRef()}});
    }
};

DictionaryRef MakeObject(int type, int id, DictionaryRef members) {
    members.Set("object_type", type);
    members.Set("object_id", id);
    members.Set("owner_user_id", 2 + id);
    members.Set("row_version", 1);
    return members;
}

/// Creates a march. All marches go to the same site.
DictionaryRef MakeMarch(int id) {
    // The source is derived from the id, so that no two marches start at the same place: id 2'345
    // starts at (345, 2). The destination, site 0, is part of each packet that isn't empty.
    return MakeObject(220, id,
                      {{"description", "Coffee Cart,,,,,,102,,6,"},
                       {"source_x", id % worldSize},
                       {"source_y", id / worldSize},
                       {"source_site_object_type", 102},
                       {"source_site_object_id", id},
                       {"destination_site_object_type", 102},
                       {"destination_site_object_id", 0}});
}

/// Creates a "world_state" with this number of objects: sites, marches and activities in the proportion 6 : 3 : 1.
DictionaryRef MakePacket(int objectCount) {
    Random random(1);
    const DictionaryRef sites, marches, activities;
    for (int id = 0; id < objectCount; ++id) {
        const std::string key = std::to_string(id);
        // The last digit of the id selects the type: 0 to 5 is a site, 6 to 8 a march and 9 an
        // activity. An activity refers to the site nine ids before it, so 19 belongs to site 10,
        // which exists because its last digit is 0.
        if (id % 10 < 6)
            sites.Set(key, MakeObject(102, id, {{"x", random.Range(0, worldSize)}, {"y", random.Range(0, worldSize)}}));
        else if (id % 10 < 9)
            marches.Set(key, MakeMarch(id));
        else
            activities.Set(key, MakeObject(304, id, {{"site_object_type", 102}, {"site_object_id", id - 9}}));
    }
    return {{"sites", sites}, {"marches", marches}, {"activities", activities}};
}

// Compares the sum of the three collections with the argument, so both a lost object and an
// additional one are reported.
void ExpectHeld(benchmark::State& state) {
    const RealmStore& store = RealmStore::Instance();
    if (store.sites.Count() + store.marches.Count() + store.activities.Count() != state.range())
        state.SkipWithError("The store does not hold every object");
}

void Packet(benchmark::State& state) {
    RealmGame game;
    const DictionaryRef packet = MakePacket(static_cast<int>(state.range()));
    for (auto _ : state) {
        // Without emptying the realm, later iterations would only meet objects that the store
        // already holds. The timer is paused, so this is not measured.
        state.PauseTiming();
        game.EmptyTheRealm();
        state.ResumeTiming();
        game.Receive("world_state", packet);
    }
    ExpectHeld(state);
}

void Push(benchmark::State& state) {
    RealmGame game;
    game.Receive("world_state", MakePacket(static_cast<int>(state.range())));
    // Id 6 is already a march in the packet, where its key is "6". The push uses another key, and
    // ExpectHeld would fail if that added a second march.
    const DictionaryRef push{{"marches", DictionaryRef{{"(220, 6)", MakeMarch(6)}}}};
    int64_t heard = 0;
    // Observes only after the realm has been filled, so that the count starts with the first push.
    RealmStore::Instance().marches.Observe([&] { ++heard; });
    for (auto _ : state)
        game.Receive("world_state", push);
    ExpectHeld(state);
    // Requires exactly one notification for each push, even though the content is the same each
    // time.
    if (heard != state.iterations())
        state.SkipWithError("Not every push was announced");
}

BENCHMARK(Packet)->Name("Realm/Packet")->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(Push)->Name("Realm/Push")->Arg(500)->Arg(50000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory
