#include "ui/widgets/view_names.h"

#include "engine/data/type_registry.h"
#include "runtime/files.h"
#include "ui/views/view_controller.h"
#include "ui/widgets/abstract_widget_populator.h"
#include "ui/widgets/widget_data_path.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Makes the conversion accept the short forms that are allowed in the XML of views.
struct ViewXmlContext : ReadContext {
    bool IsHandWritten() const override { return true; }
};

/// Whether the components of this type are populators. `TypeInfo` doesn't contain the base classes, so this creates a
/// component to find out.
bool IsPopulator(const TypeInfo& type) {
    return type.create().Is<AbstractWidgetPopulator>();
}

/// Returns the widget data keys that the XML value of a component's field contains, such as "count" in the condition
/// "count > 0". Returns none if fields of this type can't contain keys.
std::vector<std::string> WidgetDataKeysIn(const Field& field, const Value& data) {
    ViewXmlContext context;
    std::vector<std::string> names;
    const auto addAll = [&](const auto& keys) {
        for (const WidgetDataKey& key : keys)
            names.emplace_back(key.DictionaryKey());
    };
    if (field.Type() == typeid(WidgetDataKey))
        addAll(std::vector{FromValue<WidgetDataKey>(data, context)});
    else if (field.Type() == typeid(WidgetConditionDataKey))
        addAll(std::vector{FromValue<WidgetConditionDataKey>(data, context)});
    else if (field.Type() == typeid(std::vector<WidgetDataKey>))
        addAll(FromValue<std::vector<WidgetDataKey>>(data, context));
    else if (field.Type() == typeid(std::vector<WidgetConditionDataKey>))
        addAll(FromValue<std::vector<WidgetConditionDataKey>>(data, context));
    else if (field.Type() == typeid(WidgetDataPath))
        addAll(FromValue<WidgetDataPath>(data, context));
    std::erase(names, ""); // For example, the key of a list's item is an index, and has no name.
    return names;
}

/// Returns all single words in quotation marks in the files under `src`. The result is empty in an installed game,
/// which has no source files.
const HashSet<std::string>& WordsInSources() {
    static const HashSet<std::string> words = [] {
        HashSet<std::string> found;
        const std::filesystem::path folder = ShippedDataFolder().parent_path() / "src";
        if (!std::filesystem::exists(folder))
            return found;
        const auto isNameCharacter = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (!file.is_regular_file())
                continue;
            // Some pieces are the code between two texts. It isn't a single word, so the condition leaves it out.
            for (const std::string& piece : Split(ReadFile(file), "\"")) {
                if (!piece.empty() && std::ranges::all_of(piece, isNameCharacter))
                    found.Add(piece);
            }
        }
        return found;
    }();
    return words;
}

/// Returns the XML element to report for a misspelt name: the first one with an attribute that contains the name. If
/// the view passes the name to a template, this is the element in the view, and not the one in the template.
const XmlElement* FindElementUsing(const std::string& name, const XmlElement& element) {
    const auto usesName = [&](const auto& attribute) {
        const bool containsName = attribute.value.find(name) != std::string::npos;
        // The sample data of a preview also contains names, but doesn't use them.
        return containsName && attribute.key != "preview" && attribute.key != "designerData";
    };
    if (std::ranges::any_of(element.attributes, usesName))
        return &element;
    for (const XmlElement& child : element.children) {
        if (const XmlElement* found = FindElementUsing(name, child))
            return found;
    }
    return nullptr;
}

} // namespace

bool ViewNames::IsView(const CatalogueEntry& entry) {
    return entry.kind == EntryKind::Node &&
           std::ranges::any_of(Catalogue::Current().BlueprintOf(entry).components, [](const ComponentBlueprint& each) {
               return *each.type->type == typeid(ViewController);
           });
}

ViewNames::ViewNames(const CatalogueEntry& view) {
    AddFile(view);
}

std::vector<ViewNames::Use> ViewNames::UnknownNames() const {
    const HashSet<std::string>& sourceWords = WordsInSources();
    std::vector<Use> unknown;
    // Without the source files, no name can be checked.
    if (sourceWords.IsEmpty())
        return unknown;
    for (const std::vector<Use>* uses : {&widgetDataKeys, &callbackNames}) {
        for (const Use& use : *uses) {
            // Some functions put keys together, for example from "charm" and "_text". The source files may not contain
            // such a key as a whole, but the view's preview data can.
            const bool isKnown = sourceWords.Contains(use.name) || previewKeys.Contains(use.name);
            if (!isKnown && std::ranges::count(unknown, use) == 0)
                unknown.push_back(use);
        }
    }
    return unknown;
}

void ViewNames::AddFile(const CatalogueEntry& file) {
    if (files.Add(&file))
        CollectNames(Catalogue::Current().BlueprintOf(file), file);
}

void ViewNames::AddFileIfAddress(const std::string& text) {
    const Catalogue& catalogue = Catalogue::Current();
    const CatalogueEntry* entry =
        text.find('/') == std::string::npos ? nullptr : catalogue.FindOfKind(text, EntryKind::Node);
    if (entry && !IsView(*entry))
        AddFile(*entry);
}

void ViewNames::CollectNames(const Blueprint& node, const CatalogueEntry& file) {
    // `node` also contains nodes from templates. If `file` passes the name to a template, the place in `file` is
    // reported.
    const auto useOf = [&](const std::string& name, const FieldData& field) {
        const XmlElement* element = FindElementUsing(name, file.root);
        return Use{name, element ? element->place : field.place};
    };
    for (const ComponentBlueprint& component : node.components) {
        const bool isPopulator = IsPopulator(*component.type);
        for (const auto& [fieldName, data] : component.fields) {
            const Field* field = component.type->fields().Find(fieldName);
            if (!field)
                continue;
            const std::string text = data.value.AsOrDefault<std::string>();
            for (const std::string& key : WidgetDataKeysIn(*field, data.value))
                widgetDataKeys.push_back(useOf(key, data));
            if (isPopulator && fieldName == "designerData")
                CollectPreview(Json::Parse(text, data.place));
            else if (!text.empty() && (fieldName == "call" || fieldName.ends_with("Call")))
                callbackNames.push_back(useOf(text, data));
            else
                AddFileIfAddress(text); // If this is the address of a cell or a page, collects its names, too.
        }
    }
    for (const Blueprint& child : node.children)
        CollectNames(child, file);
}

void ViewNames::CollectPreview(const Value& data) {
    if (data.IsText())
        AddFileIfAddress(data.AsText()); // The data may contain the address of a cell or a page.
    if (data.IsList()) {
        for (const Value& item : data.AsList())
            CollectPreview(item);
    }
    if (data.IsDictionary()) {
        for (const auto& [key, member] : data.AsDictionary()) {
            previewKeys.Add(key);
            CollectPreview(member);
        }
    }
}

} // namespace Nuvo
