#include "ui/assets/address_reference_asset.h"

#include "runtime/fields.h"

namespace Nuvo {

void AddressReferenceAsset::Describe(Fields<AddressReferenceAsset>& fields) {
    // In XML, this field is called "target". The attribute "address" has another meaning: in the root element of a
    // file, it is the address of the file itself.
    fields.Add("target", &AddressReferenceAsset::address);
}

} // namespace Nuvo
