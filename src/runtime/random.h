#pragma once

#include "runtime/namespaces.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

namespace Engine {

/// A pseudo-random generator, safe on any thread. Not for secrets.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}
    virtual ~Random() = default;

    /// The program's generator: seeded afresh at each launch, unless a `ScopedRandom` exists.
    static Random& Shared();

    /// From 0 up to but not including 1. Everything else is made from this.
    virtual double NextDouble();

    /// From `least` up to but not including `limit`; `least` when that range is empty.
    int Range(int least, int limit);
    float Range(float least, float greatest);
    double Range(double least, double greatest);

    /// A version 4 identifier, as in "1b4e28ba-2fa1-41d2-883f-0016d3cca427".
    std::string NextUuid();

private:
    std::atomic<uint64_t> state;
};

/// The shared generator for as long as it lives: a seeded one, or one that draws from a function.
class ScopedRandom final : public Random {
public:
    explicit ScopedRandom(uint64_t seed);
    explicit ScopedRandom(std::function<double()> draw);
    ~ScopedRandom() override;

    double NextDouble() override { return draw ? draw() : Random::NextDouble(); }

private:
    std::function<double()> draw;
    Random* previous;
};

} // namespace Engine
