#pragma once

#include "engine/data/blueprint.h"
#include "engine/data/kit.h"
#include "runtime/hash_set.h"

#include <deque>
#include <filesystem>

namespace Engine {

enum class EntryKind {
    /// Anything but XML; a registered loader reads it.
    File,
    Node,
    Scene,
    Settings,
    /// A kit or an address table, which the catalogue reads itself.
    Definitions,
};

struct CatalogueEntry {
    std::filesystem::path path;
    /// The file's name without its extension, or the last part of the address that it gives itself.
    std::string name;
    EntryKind kind = EntryKind::File;
    XmlElement root = {};
    /// Why the XML could not be read; thrown at whoever loads it.
    std::string fault = {};
    HashSet<std::string> labels = {};
    int sceneIndex = -1;
    mutable std::optional<Blueprint> blueprint = {};
};

/// The index of the data folders. A file's address is its path without the extension, with or without
/// its top folder, and whatever the case and underscores: "Research/OngoingCell" finds
/// `views/research/ongoing_cell.xml`.
class Catalogue {
public:
    /// The shipped data and what `AddFolder` added, indexed on first use.
    static const Catalogue& Current();
    /// For tests. Its files come before those of earlier folders. Lasts until the engine shuts down.
    static void AddFolder(std::filesystem::path folder);

    const Kit& GetKit() const { return kit; }
    const std::deque<CatalogueEntry>& Entries() const { return entries; }

    /// Several files may share an address, such as a view and its picture.
    std::vector<const CatalogueEntry*> Find(std::string_view address) const;
    const CatalogueEntry* FindOfKind(std::string_view address, EntryKind kind) const;
    const CatalogueEntry* FindScene(int index) const;

    /// What the address tables map an address to; itself when they do not.
    std::string Map(std::string_view address) const;
    /// What the tables offer for an address that leads nowhere, the longest prefix first.
    std::vector<std::string> FallbacksFor(std::string_view address) const;

    const Blueprint& BlueprintOf(const CatalogueEntry& entry) const;

private:
    explicit Catalogue(const std::vector<std::filesystem::path>& folders);

    void AddFile(const std::filesystem::path& folder, const std::filesystem::path& path);
    void ReadXml(CatalogueEntry& entry, const std::string& fileName);
    void ReadAddressTable(const XmlElement& root);

    std::deque<CatalogueEntry> entries;
    Dictionary<std::string, std::vector<const CatalogueEntry*>> byAddress;
    Dictionary<std::string, std::string> mappings;
    Dictionary<std::string, std::string> fallbacks;
    Kit kit;
};

} // namespace Engine
