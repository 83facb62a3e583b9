#pragma once

#include "engine/assets/catalogue.h"
#include "runtime/namespaces.h"

namespace Pellory {

/// Collects the widget data keys and the callback names in the XML of a view, including cells and pages that it names.
class ViewNames {
public:
    struct Use {
        std::string name;
        /// The file and line, such as "views/shop.xml:12". If the name is used by a template, this is the place in the
        /// template, followed by that in the view.
        std::string place;
    };

    /// Whether the file contains a whole view, and not only a part of one.
    static bool IsView(const CatalogueEntry& entry);

    explicit ViewNames(const CatalogueEntry& view);

    /// Returns the file and line where the view contains the key, or else the place in a template that the view uses.
    /// Returns an empty text if there is neither.
    std::string PlaceOf(const std::string& widgetDataKey) const;
    const std::vector<Use>& Calls() const { return callbackNames; }
    /// Returns the files that were searched: the view's own file, and for example those of cells and pages.
    const HashSet<const CatalogueEntry*>& Files() const { return files; }

private:
    void AddFile(const CatalogueEntry& file);
    /// If the text is the address of a node, such as a cell or a page, adds its file. Ignores whole views, and
    /// addresses without a slash.
    void AddFileIfAddress(const std::string& text);
    void CollectNames(const Blueprint& node);
    void CollectAddresses(const Value& previewData);

    HashSet<const CatalogueEntry*> files;
    std::vector<Use> widgetDataKeys;
    std::vector<Use> callbackNames;
};

} // namespace Pellory
