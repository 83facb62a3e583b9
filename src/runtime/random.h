#pragma once

#include "runtime/namespaces.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

namespace Engine {

/// A generator of pseudo-random numbers. Safe to use on any thread. Do not use it for secrets, because its numbers can
/// be predicted.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}
    virtual ~Random() = default;

    /// Returns the generator that the whole program uses. It has a new seed at each launch. While a `ScopedRandom`
    /// exists, returns the `ScopedRandom` instead.
    static Random& Shared();

    /// Returns a number from 0 up to, but not including, 1. All other functions are based on this one.
    virtual double NextDouble();

    /// Returns a number from `least` up to, but not including, `limit`. Returns `least` if there is no such number.
    int Range(int least, int limit);
    float Range(float least, float greatest);
    double Range(double least, double greatest);

    /// Returns a random UUID of version 4, such as "1b4e28ba-2fa1-41d2-883f-0016d3cca427".
    std::string NextUuid();

private:
    std::atomic<uint64_t> state;
};

/// Replaces the shared generator for as long as this object exists. Tests use it to get the same numbers each time,
/// from a fixed seed or from a function.
class ScopedRandom final : public Random {
public:
    explicit ScopedRandom(uint64_t seed);
    explicit ScopedRandom(std::function<double()> draw);
    ~ScopedRandom() override;

    double NextDouble() override { return draw ? draw() : Random::NextDouble(); }

private:
    std::function<double()> draw;
    Random* previousGenerator;
};

} // namespace Engine
