/*
 * Turns lists of address pairs, read from the field "entries", into one lookup table: each mapping
 * is first reduced to a map of its own, then merged into the mapper's.
 */
#include "ui/assets/addressable_mapping.h"

#include "runtime/fields.h"

namespace Nuvo {

void AddressableMappingEntry::Describe(Fields<AddressableMappingEntry>& fields) {
    fields.Add("from", &AddressableMappingEntry::fromAddress).Add("to", &AddressableMappingEntry::toAddress);
}

Dictionary<std::string, AddressableMappingEntry> AddressableMapping::GetEntryMap() const {
    Dictionary<std::string, AddressableMappingEntry> entries;
    for (const AddressableMappingEntry& entry : addressableMappingEntries)
        entries.Set(entry.fromAddress, entry);
    return entries;
}

void AddressableMapping::Describe(Fields<AddressableMapping>& fields) {
    fields.Add("entries", &AddressableMapping::addressableMappingEntries);
}

void AddressableMapper::AddMapping(const AddressableMapping& mapping) {
    // With a to b in one mapping and a to c in a later one, `Set` leaves c.
    for (const auto& [fromAddress, entry] : mapping.GetEntryMap())
        addressMap.Set(fromAddress, entry.toAddress);
}

} // namespace Nuvo
