#include "engine/assets/catalogue.h"

#include "engine/data/expander.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "runtime/files.h"
#include "runtime/sort.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

struct CatalogueState {
    CatalogueState() {
        FrameLoop::OnShutdown().Add([this] {
            catalogue.reset();
            addedFolders.clear();
        });
    }

    std::vector<fs::path> addedFolders;
    std::unique_ptr<Catalogue> catalogue;
};

CatalogueState& TheCatalogueState() {
    static CatalogueState state;
    return state;
}

/// Returns the form in which addresses are compared, because case and underscores don't matter.
std::string Normalize(std::string_view address) {
    std::string key;
    for (const unsigned char c : address) {
        if (c != '_')
            key += static_cast<char>(std::tolower(c));
    }
    return key;
}

EntryKind KindOf(const XmlElement& root) {
    if (root.tag == "Kit" || root.tag == "Addresses")
        return EntryKind::Definitions;
    if (root.tag == "Scene")
        return EntryKind::Scene;
    // A node's file can begin with a template of the kit. This template may not have been read yet, and may have the
    // same name as a component. So an unknown tag and a component's name both mean a node.
    const TypeInfo* type = TypeRegistry::Instance().Find(root.tag);
    return type && !type->isComponent ? EntryKind::Settings : EntryKind::Node;
}

} // namespace

const Catalogue& Catalogue::Current() {
    CatalogueState& state = TheCatalogueState();
    if (!state.catalogue) {
        // The folder that was added last comes first, because its files take precedence.
        std::vector<fs::path> folders(state.addedFolders.rbegin(), state.addedFolders.rend());
        folders.push_back(ShippedDataFolder());
        state.catalogue.reset(new Catalogue(folders));
    }
    return *state.catalogue;
}

void Catalogue::AddFolder(fs::path folder) {
    std::erase(TheCatalogueState().addedFolders, folder);
    TheCatalogueState().addedFolders.push_back(std::move(folder));
    TheCatalogueState().catalogue.reset();
}

Catalogue::Catalogue(const std::vector<fs::path>& folders) {
    for (const fs::path& folder : folders) {
        std::vector<fs::path> paths;
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder)) {
            if (file.is_regular_file())
                paths.push_back(file.path());
        }
        Sort(paths);
        for (const fs::path& path : paths)
            AddFile(folder, path);
    }
}

void Catalogue::AddFile(const fs::path& folder, const fs::path& path) {
    CatalogueEntry& entry = entries.emplace_back(CatalogueEntry{path, path.stem()});
    const fs::path relative = path.lexically_relative(folder);
    if (path.extension() == ".xml")
        ReadXml(entry, relative);

    // For example, "views/research/ongoing_cell.xml" also has the address "research/ongoing_cell".
    const std::string fullAddress = fs::path(relative).replace_extension();
    const std::string withoutTopFolder = fullAddress.substr(fullAddress.find('/') + 1);
    HashSet<std::string> addresses{Normalize(fullAddress), Normalize(withoutTopFolder)};
    if (const std::string* givenAddress = entry.root.attributes.Find("address")) {
        addresses.Add(Normalize(*givenAddress));
        entry.name = givenAddress->substr(givenAddress->rfind('/') + 1);
    }
    // The pointer stays valid, because `entries` is a deque.
    for (const std::string& address : addresses)
        byAddress[address].push_back(&entry);
}

void Catalogue::ReadXml(CatalogueEntry& entry, const std::string& fileName) {
    // If the file can't be parsed, it counts as a node, and loading this node throws the error.
    entry.kind = EntryKind::Node;
    try {
        entry.root = XmlElement::Parse(ReadFile(entry.path), fileName);
        entry.kind = KindOf(entry.root);
        for (const std::string& label : Split(entry.root.attributes.Get("labels"), ",", SplitOptions::RemoveEmpty))
            entry.labels.Add(Trim(label));
        if (entry.kind == EntryKind::Scene)
            entry.sceneIndex = FromValue<int>(entry.root.attributes.Get("index", "-1"), entry.root.place);
        else if (entry.root.tag == "Kit")
            kit.Add(entry.root);
        else if (entry.root.tag == "Addresses")
            ReadAddressTable(entry.root);
    } catch (const Error& error) {
        // Logs the error immediately, because a `<Kit>` or `<Addresses>` file is never loaded as an asset. For other
        // files, the error is also thrown when they are loaded.
        entry.fault = error.what();
        Console::LogError(entry.fault);
    }
}

void Catalogue::ReadAddressTable(const XmlElement& root) {
    for (const XmlElement& rule : root.children) {
        if (rule.tag == "Address")
            replacements.TryAdd(Normalize(rule.Require("name")), rule.Require("to"));
        else if (rule.tag == "Fallback")
            fallbacks.TryAdd(Normalize(rule.Require("prefix")), rule.Require("to"));
        else
            rule.Fail("an address table cannot hold <" + rule.tag + ">");
    }
}

std::vector<const CatalogueEntry*> Catalogue::Find(std::string_view address) const {
    if (const auto* exactMatches = byAddress.Find(Normalize(address)))
        return *exactMatches;
    const std::string_view withoutExtension = address.substr(0, address.rfind('.'));
    return byAddress.Get(Normalize(withoutExtension));
}

const CatalogueEntry* Catalogue::FindOfKind(std::string_view address, EntryKind kind) const {
    // An `<Addresses>` file may define another address as a replacement for this one.
    for (const CatalogueEntry* entry : Find(ReplacementFor(address))) {
        if (!entry->fault.empty())
            throw DataError(entry->fault);
        if (entry->kind == kind)
            return entry;
    }
    return nullptr;
}

const CatalogueEntry* Catalogue::FindScene(int index) const {
    for (const CatalogueEntry& entry : entries) {
        if (index >= 0 && entry.sceneIndex == index)
            return &entry;
    }
    return nullptr;
}

std::string Catalogue::ReplacementFor(std::string_view address) const {
    return replacements.Get(Normalize(address), std::string(address));
}

std::vector<std::string> Catalogue::FallbacksFor(std::string_view address) const {
    const std::string normalized = Normalize(address);
    std::vector<std::string> prefixes = fallbacks.Keys();
    std::erase_if(prefixes, [&](const std::string& prefix) { return !normalized.starts_with(prefix); });
    // The longest prefix comes first.
    SortBy(prefixes, [](const std::string& prefix) { return -std::ssize(prefix); });
    std::vector<std::string> addresses;
    for (const std::string& prefix : prefixes)
        addresses.push_back(fallbacks.At(prefix));
    return addresses;
}

const Blueprint& Catalogue::BlueprintOf(const CatalogueEntry& entry) const {
    if (!entry.fault.empty())
        throw DataError(entry.fault);
    if (!entry.blueprint)
        entry.blueprint = Expander(*this).ExpandNode(entry.root, entry.name);
    return *entry.blueprint;
}

} // namespace Engine
