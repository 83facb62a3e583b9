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

/// Redirects addresses, for everybody or for one variation of a split test.
struct AddressableMapping : Asset {
    std::vector<AddressableMappingEntry> addressableMappingEntries;

    /// By source address; the last entry for one wins.
    Dictionary<std::string, AddressableMappingEntry> GetEntryMap() const;

    static void Describe(Fields<AddressableMapping>& fields);
};

/// The redirections in force. A later mapping overrides earlier ones, address by address.
class AddressableMapper {
public:
    void AddMapping(const AddressableMapping& mapping);
    /// Follows one redirection, never a chain.
    std::string GetMappedAddress(const std::string& address) const { return addressMap.Get(address, address); }

private:
    Dictionary<std::string, std::string> addressMap;
};

} // namespace Nuvo
