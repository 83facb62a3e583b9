#pragma once

#include "engine/assets/catalogue.h"

namespace Nuvo {

/// Collects the widget data keys and the callback names in the XML of a view, including cells and pages that it names.
/// `UnknownNames` then finds names that are probably misspelt. Such a name can lead to an empty label or a button that
/// does nothing.
class ViewNames {
public:
    struct Use {
        std::string name;
        /// The file and line, such as "views/shop.xml:12".
        std::string place;

        bool operator==(const Use&) const = default;
    };

    /// Whether the file contains a whole view, and not only a part of one.
    static bool IsView(const CatalogueEntry& entry);

    explicit ViewNames(const CatalogueEntry& view);

    /// Returns the places where the view uses a key or a callback name that is probably misspelt, because neither the
    /// view's preview data nor any C++ source file contains it. Returns none in an installed game, which has no source
    /// files.
    std::vector<Use> UnknownNames() const;
    const std::vector<Use>& Calls() const { return callbackNames; }
    /// Returns the files that were searched: the view's own file, and for example those of cells and pages.
    const HashSet<const CatalogueEntry*>& Files() const { return files; }

private:
    void AddFile(const CatalogueEntry& file);
    /// If the text is the address of a node, such as a cell or a page, adds its file. Ignores whole views, and
    /// addresses without a slash.
    void AddFileIfAddress(const std::string& text);
    void CollectNames(const Blueprint& node, const CatalogueEntry& file);
    void CollectPreview(const Value& data);

    HashSet<const CatalogueEntry*> files;
    std::vector<Use> widgetDataKeys;
    std::vector<Use> callbackNames;
    HashSet<std::string> previewKeys;
};

} // namespace Nuvo
