#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {

/// An asset that only contains the address of another asset. Loading it doesn't load the other asset.
struct AddressReferenceAsset : Asset {
    std::string address;

    static void Describe(Fields<AddressReferenceAsset>& fields);
};

} // namespace Nuvo
