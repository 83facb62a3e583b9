#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

/// An address as an asset, so that data can share it without loading what it names.
struct AddressReferenceAsset : Asset {
    std::string address;

    static void Describe(Fields<AddressReferenceAsset>& fields);
};

} // namespace Nuvo
