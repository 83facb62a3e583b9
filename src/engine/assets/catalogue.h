#pragma once

#include "engine/data/blueprint.h"
#include "engine/data/kit.h"
#include "runtime/hash_set.h"

#include <deque>
#include <filesystem>

namespace Engine {

enum class EntryKind {
    /// Any file that is not XML, such as a picture. A registered loader reads it.
    File,
    Node,
    Scene,
    Settings,
    /// A `<Kit>` or `<Addresses>` file, which defines something for all other data files. The catalogue itself reads
    /// it.
    Definitions,
};

struct CatalogueEntry {
    std::filesystem::path path;
    /// The file name without its extension. If the file's attribute "address" gives it another address, this is the
    /// last part of that address.
    std::string name;
    EntryKind kind = EntryKind::File;
    XmlElement root = {};
    /// The error message if the XML is invalid, otherwise empty. An attempt to load the file throws it.
    std::string fault = {};
    HashSet<std::string> labels = {};
    int sceneIndex = -1;
    mutable std::optional<Blueprint> blueprint = {};
};

/// The index of the data folders. A file's address is its path without the extension. The top folder may be left out,
/// and case and underscores don't matter: "Research/OngoingCell" finds `views/research/ongoing_cell.xml`. An XML file
/// can give itself one more address, with the attribute "address".
class Catalogue {
public:
    /// The index of the shipped data and of the folders that `AddFolder` has added. It is created when it is first
    /// needed.
    static const Catalogue& Current();
    /// Adds a folder with the data of a test, until the engine shuts down. Its files take precedence over those of
    /// earlier folders and over the shipped data.
    static void AddFolder(std::filesystem::path folder);

    const Kit& GetKit() const { return kit; }
    const std::deque<CatalogueEntry>& Entries() const { return entries; }

    /// Returns all files with this address. There may be several, such as a view and its picture.
    std::vector<const CatalogueEntry*> Find(std::string_view address) const;
    const CatalogueEntry* FindOfKind(std::string_view address, EntryKind kind) const;
    const CatalogueEntry* FindScene(int index) const;

    /// Returns the address that the `<Addresses>` files define as a replacement for this one. If there is none, returns
    /// the address unchanged.
    std::string ReplacementFor(std::string_view address) const;
    /// Returns the fallbacks to try if nothing exists at this address. The `<Addresses>` files define a fallback for
    /// all addresses with a certain prefix. The one for the longest prefix comes first.
    std::vector<std::string> FallbacksFor(std::string_view address) const;

    const Blueprint& BlueprintOf(const CatalogueEntry& entry) const;

private:
    explicit Catalogue(const std::vector<std::filesystem::path>& folders);

    void AddFile(const std::filesystem::path& folder, const std::filesystem::path& path);
    void ReadXml(CatalogueEntry& entry, const std::string& fileName);
    void ReadAddressTable(const XmlElement& root);

    std::deque<CatalogueEntry> entries;
    Dictionary<std::string, std::vector<const CatalogueEntry*>> byAddress;
    Dictionary<std::string, std::string> replacements;
    Dictionary<std::string, std::string> fallbacks;
    Kit kit;
};

} // namespace Engine
