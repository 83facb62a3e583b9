#pragma once

#include "engine/assets/catalogue.h"

namespace Nuvo {

/// The names by which a view's data, with the cells and pages that it is made of, reaches for a populator's data and
/// callbacks. One that is misspelt leaves an empty label or a dead button, and nothing else tells of it.
class ViewNames {
public:
    struct Use {
        std::string name;
        /// As in "views/shop.xml:12".
        std::string place;

        bool operator==(const Use&) const = default;
    };

    /// Whether it is a file with a view, and not a part of some.
    static bool IsView(const CatalogueEntry& entry);

    explicit ViewNames(const CatalogueEntry& view);

    /// The keys, conditions and calls that stand neither in its preview data nor in any source. None where there are
    /// no sources.
    std::vector<Use> Unknown() const;
    const std::vector<Use>& Calls() const { return calls; }
    /// The view's own file, and those of its cells and pages.
    const HashSet<const CatalogueEntry*>& Parts() const { return parts; }

private:
    void AddPart(const CatalogueEntry& part);
    void AddPartAt(const std::string& address);
    void Collect(const Blueprint& node, const CatalogueEntry& part);
    void CollectPreview(const Value& data);

    HashSet<const CatalogueEntry*> parts;
    std::vector<Use> keys;
    std::vector<Use> calls;
    HashSet<std::string> previewed;
};

} // namespace Nuvo
