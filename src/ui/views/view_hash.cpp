#include "ui/views/view_hash.h"

#include "runtime/format.h"

namespace Nuvo {
namespace {

/// Mixes the bits like the random number generator SplitMix64, so that similar numbers get very different results.
uint64_t Scramble(uint64_t bits) {
    bits += 0x9e3779b97f4a7c15;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
    return bits ^ (bits >> 31);
}

ViewHash Append(ViewHash hash, uint64_t code) {
    hash.low = Scramble(hash.low ^ code) + hash.high;
    hash.high = Scramble(hash.high ^ hash.low);
    return hash;
}

/// A list or dictionary is represented by its memory address. So two of them with equal content have different codes.
uint64_t CodeOf(const Value& argument) {
    if (argument.IsList())
        return reinterpret_cast<uintptr_t>(&argument.AsList().Items());
    if (argument.IsDictionary())
        return reinterpret_cast<uintptr_t>(&argument.AsDictionary().Entries());
    return HashOf(argument);
}

} // namespace

ViewHash ViewHash::OfType(std::string_view viewAddress, std::string_view layerKey) {
    return Append(Append({}, HashOf(viewAddress)), HashOf(layerKey));
}

ViewHash ViewHash::OfView(std::string_view viewAddress, std::string_view layerKey, const ListRef& args) {
    ViewHash hash = Append(OfType(viewAddress, layerKey), args.Count());
    for (const Value& argument : args)
        hash = Append(hash, CodeOf(argument));
    return hash;
}

std::string ViewHash::ToString() const {
    return Format("{0:x16}{1:x16}", high, low);
}

} // namespace Nuvo
