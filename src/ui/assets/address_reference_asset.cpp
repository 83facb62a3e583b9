#include "ui/assets/address_reference_asset.h"

#include "runtime/fields.h"

namespace Nuvo {

void AddressReferenceAsset::Describe(Fields<AddressReferenceAsset>& fields) {
    // On a file's root, "address" is the file's own.
    fields.Add("target", &AddressReferenceAsset::address);
}

} // namespace Nuvo
