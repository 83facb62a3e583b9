/*
 * Draws doubles from one atomic counter and derives ranges and UUID digits from them through the
 * virtual `NextDouble`, so an override also steers those. Scoped generators form a stack through
 * `scopedGenerator`: each saves its predecessor and restores it when destroyed, so they must be
 * destroyed in reverse order of creation.
 */
#include "runtime/random.h"

#include <algorithm>
#include <random>
#include <string_view>

namespace Engine {
namespace {

constinit std::atomic<Random*> scopedGenerator = nullptr;

uint64_t FreshSeed() {
    std::random_device device;
    return uint64_t{device()} << 32 | device();
}

} // namespace

Random& Random::Shared() {
    static Random generator(FreshSeed());
    Random* replacement = scopedGenerator;
    return replacement ? *replacement : generator;
}

double Random::NextDouble() {
    // This is the SplitMix64 algorithm. Its whole state is one counter, so an atomic integer makes it safe on any
    // thread.
    uint64_t bits = state += 0x9E3779B97F4A7C15;
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
    // Keeps the top 53 bits, which a double holds exactly, so the largest result is 1 - 2^-53.
    return static_cast<double>((bits ^ (bits >> 31)) >> 11) * 0x1p-53;
}

int Random::Range(int least, int limit) {
    // In 64 bits, because the distance between two ints can exceed an int.
    const int64_t count = int64_t{limit} - least;
    if (count <= 0)
        return least;
    const auto drawn = static_cast<int64_t>(NextDouble() * static_cast<double>(count));
    // A `draw` function may return 1.0. For Range(0, 16), `drawn` is then 16 and is lowered to 15.
    return static_cast<int>(least + std::min(drawn, count - 1));
}

float Random::Range(float least, float greatest) {
    return static_cast<float>(Range(double{least}, double{greatest}));
}

double Random::Range(double least, double greatest) {
    return least + NextDouble() * (greatest - least);
}

std::string Random::NextUuid() {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string uuid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : uuid) {
        // The y digit is 8, 9, a or b, as UUID version 4 requires.
        if (c == 'x' || c == 'y')
            c = digits[c == 'x' ? Range(0, 16) : Range(8, 12)];
    }
    return uuid;
}

ScopedRandom::ScopedRandom(uint64_t seed) : Random(seed) {
    previousGenerator = scopedGenerator.exchange(this);
}

ScopedRandom::ScopedRandom(std::function<double()> draw) : Random(0), draw(std::move(draw)) {
    previousGenerator = scopedGenerator.exchange(this);
}

ScopedRandom::~ScopedRandom() {
    scopedGenerator = previousGenerator;
}

} // namespace Engine
