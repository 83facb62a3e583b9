#pragma once

#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

/// An asset, and the address by which other data refers to it.
struct AssetReferenceAddressPair {
    AssetReference assetReference;
    std::string address;

    static void Describe(Fields<AssetReferenceAddressPair>& fields) {
        using Self = AssetReferenceAddressPair;
        fields.Add("address", &Self::address)
            .Property(
                "asset", [](const Self& self) { return self.assetReference.address; },
                [](Self& self, std::string to) { self.assetReference = {std::move(to)}; });
    }
};

} // namespace Pellory
