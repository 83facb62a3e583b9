#include "engine/assets/assets.h"

#include "engine/assets/asset.h"
#include "engine/assets/catalogue.h"
#include "engine/data/builder.h"
#include "engine/data/expander.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"

namespace Engine {
namespace {

struct Cache {
    Cache() {
        FrameLoop::OnShutdown().Add([this] {
            loaded.Clear();
            reportedMissing.Clear();
        });
    }

    Dictionary<std::string, Ref<Object>> loaded;
    HashSet<std::string> reportedMissing;
};

Cache& TheCache() {
    static Cache cache;
    return cache;
}

Ref<Object> AddToCache(const std::string& key, const std::string& name, Ref<Object> object) {
    if (const Ref<Asset> asset = object.As<Asset>(); asset && asset->Name().empty())
        asset->SetName(name);
    if (object)
        TheCache().loaded.Set(key, object);
    return object;
}

/// Returns an asset from the cache, or creates it with the registered loader. `kind` is a file extension such as
/// ".svg", or the scheme of an address such as "emoji:". `source` is the file's path, or the address without the
/// scheme. A new `Asset` without a name gets `name`. Returns null if no loader is registered for this kind and type, or
/// if the loader returns null.
Ref<Object> RunLoader(std::string_view kind, const std::string& source, const std::string& name,
                      const WantedType& wanted) {
    const TypeRegistry::AssetLoader* load = TypeRegistry::Instance().FindLoader(kind, wanted.type);
    if (!load)
        return nullptr;
    const std::string key = std::string(kind) + source + "|" + wanted.type.name();
    const Ref<Object> cached = TheCache().loaded.Get(key);
    return cached ? cached : AddToCache(key, name, (*load)(source));
}

Ref<Object> LoadXml(const CatalogueEntry& entry) {
    if (const Ref<Object> cached = TheCache().loaded.Get(entry.path.native()))
        return cached;
    Builder builder;
    // The builder reads the settings in `SetFields`, so they must exist until then.
    FieldSet settings;
    Ref<Object> object;
    if (entry.kind == EntryKind::Settings) {
        const TypeInfo& type = *TypeRegistry::Instance().Find(entry.root.tag);
        settings = Expander(Catalogue::Current()).ExpandSettings(entry.root, type);
        object = type.create();
        builder.Add(object, type, settings);
    } else {
        object = builder.Create(Catalogue::Current().BlueprintOf(entry));
    }
    // The asset is put into the cache before its fields are set, so that two assets can refer to each other.
    AddToCache(entry.path, entry.name, object);
    try {
        builder.SetFields();
    } catch (const std::exception&) {
        Assets::Forget(*object);
        throw;
    }
    return object;
}

Ref<Object> LoadEntry(const CatalogueEntry& entry, const WantedType& wanted) {
    if (entry.kind == EntryKind::File)
        return RunLoader(entry.path.extension().native(), entry.path, entry.name, wanted);
    const bool isLoadable = entry.kind == EntryKind::Node || entry.kind == EntryKind::Settings;
    return isLoadable ? FindWantedIn(LoadXml(entry), wanted) : nullptr;
}

} // namespace

Ref<Object> Assets::Find(std::string_view address, const WantedType& wanted) {
    const Catalogue& catalogue = Catalogue::Current();
    const std::string usedAddress = catalogue.ReplacementFor(address);
    // The scheme of an address, such as "emoji:", decides which loader creates the asset.
    if (const size_t colon = usedAddress.find(':'); colon != std::string::npos)
        return RunLoader(usedAddress.substr(0, colon + 1), usedAddress.substr(colon + 1), std::string(address), wanted);
    // Several files can have the same address. Uses the first one that contains a wanted asset.
    for (const CatalogueEntry* entry : catalogue.Find(usedAddress)) {
        if (Ref<Object> found = LoadEntry(*entry, wanted))
            return found;
    }
    return nullptr;
}

Ref<Object> Assets::Get(std::string_view address, const WantedType& wanted) {
    if (Ref<Object> found = Find(address, wanted))
        return found;
    const std::string missing = "There is no " + ShortTypeName(wanted.type) + " at '" + std::string(address) + "'";
    for (const std::string& fallback : Catalogue::Current().FallbacksFor(address)) {
        if (Ref<Object> found = Find(fallback, wanted)) {
            if (TheCache().reportedMissing.Add(address))
                Console::LogWarning(missing + "; using '" + fallback + "'");
            return found;
        }
    }
    throw KeyNotFoundError(missing);
}

std::vector<Ref<Object>> Assets::FindAll(const std::vector<std::string>& keys, const WantedType& wanted) {
    const Catalogue& catalogue = Catalogue::Current();
    std::vector<const CatalogueEntry*> entries;
    for (const CatalogueEntry& entry : catalogue.Entries())
        entries.push_back(&entry);
    for (const std::string& key : keys) {
        // Removes the entries that don't match this key. If it is an address, an `<Addresses>` file may replace it.
        const HashSet<const CatalogueEntry*> entriesAtAddress(catalogue.Find(catalogue.ReplacementFor(key)));
        std::erase_if(entries, [&](const auto* entry) {
            return !entry->labels.Contains(key) && !entriesAtAddress.Contains(entry);
        });
    }
    std::vector<Ref<Object>> found;
    for (const CatalogueEntry* entry : entries) {
        if (Ref<Object> asset = LoadEntry(*entry, wanted))
            found.push_back(std::move(asset));
    }
    return found;
}

std::vector<Ref<Object>> Assets::AllSettings(const WantedType& wanted) {
    std::vector<Ref<Object>> found;
    for (const CatalogueEntry& entry : Catalogue::Current().Entries()) {
        // Creates an empty object to find out whether the type is wanted, so that settings of other types need not be
        // loaded.
        if (entry.kind == EntryKind::Settings &&
            wanted.matches(*TypeRegistry::Instance().Find(entry.root.tag)->create()))
            found.push_back(LoadXml(entry));
    }
    return found;
}

std::vector<Ref<Object>> Assets::AllLoaded() {
    return TheCache().loaded.Values();
}

Handle<SceneNode> Assets::Instantiate(std::string_view address, Handle<SceneNode> parent, Keep keptTransform) {
    return Prepare(address)(std::move(parent), keptTransform);
}

Assets::Prepared Assets::Prepare(std::string_view address) {
    const CatalogueEntry* entry = Catalogue::Current().FindOfKind(address, EntryKind::Node);
    if (!entry) {
        // Lets a loader create the template if no XML file describes a node at this address. For example, the loader of
        // the scheme "standee:" does this.
        const Ref<SceneNode> nodeTemplate = Find<SceneNode>(address);
        if (!nodeTemplate)
            throw KeyNotFoundError("There is nothing to instantiate at '" + std::string(address) + "'");
        return [nodeTemplate](Handle<SceneNode> parent, Keep keptTransform) {
            return Engine::Instantiate(*nodeTemplate, std::move(parent), keptTransform);
        };
    }
    Builder builder;
    const Ref<SceneNode> tree = builder.Create(Catalogue::Current().BlueprintOf(*entry));
    builder.SetFields();
    // The tree itself goes into the scene, and not a copy, so the returned function must be called only once.
    return [tree](Handle<SceneNode> parent, Keep keptTransform) {
        return AddToScene(tree, std::move(parent), keptTransform);
    };
}

void Assets::Forget(const Object& asset) {
    TheCache().loaded.RemoveWhere([&](const std::string&, const Ref<Object>& each) { return each == &asset; });
}

std::vector<std::string> Assets::CheckAll() {
    std::vector<std::string> faults;
    for (const CatalogueEntry& entry : Catalogue::Current().Entries()) {
        try {
            // The catalogue has already read the definitions. If this failed, `fault` says so.
            if (!entry.fault.empty())
                faults.push_back(entry.fault);
            else if (entry.kind != EntryKind::File && entry.kind != EntryKind::Definitions)
                LoadXml(entry);
        } catch (const std::exception& error) {
            faults.emplace_back(error.what());
        }
    }
    return faults;
}

} // namespace Engine
