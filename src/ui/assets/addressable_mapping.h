#pragma once

#include "engine/assets/asset.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

struct AddressableMappingEntry {
    std::string fromAddress;
    std::string toAddress;

    static void Describe(Fields<AddressableMappingEntry>& fields);
};

/// A list of addresses that are replaced by other addresses, either for all players or for one variation of a split
/// test.
struct AddressableMapping : Asset {
    std::vector<AddressableMappingEntry> addressableMappingEntries;

    /// The keys are the addresses to be replaced. If an address has several entries, the last one counts.
    Dictionary<std::string, AddressableMappingEntry> GetEntryMap() const;

    static void Describe(Fields<AddressableMapping>& fields);
};

/// Replaces addresses according to the mappings that were added. If several mappings contain the same address, the one
/// that was added last counts.
class AddressableMapper {
public:
    void AddMapping(const AddressableMapping& mapping);
    /// Returns the address that replaces this one, or the address itself if no mapping contains it. The new address
    /// isn't looked up again.
    std::string GetMappedAddress(const std::string& address) const { return addressMap.Get(address, address); }

private:
    Dictionary<std::string, std::string> addressMap;
};

} // namespace Nuvo
