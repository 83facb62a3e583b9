#include "tests/journeys/view_names.h"

#include "engine/data/type_registry.h"
#include "ui/views/view_controller.h"
#include "ui/widgets/abstract_widget_populator.h"
#include "ui/widgets/widget_data_path.h"

#include <algorithm>

namespace Pellory {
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

bool ContainsWord(const std::string& text, const std::string& word) {
    const auto isPartOfWord = [&](size_t index) {
        return index < text.size() && (std::isalnum(static_cast<unsigned char>(text[index])) || text[index] == '_');
    };
    for (size_t start = text.find(word); start != std::string::npos; start = text.find(word, start + 1)) {
        if (!isPartOfWord(start - 1) && !isPartOfWord(start + word.size()))
            return true;
    }
    return false;
}

/// Returns the first XML element with an attribute that contains the name, or null if there is none.
const XmlElement* FindElementUsing(const std::string& name, const XmlElement& element) {
    const auto usesName = [&](const auto& attribute) {
        // The sample data of a preview also contains names, but doesn't use them.
        return attribute.key != "preview" && attribute.key != "designerData" && ContainsWord(attribute.value, name);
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

std::string ViewNames::PlaceOf(const std::string& widgetDataKey) const {
    for (const CatalogueEntry* file : files) {
        if (const XmlElement* element = FindElementUsing(widgetDataKey, file->root))
            return element->place;
    }
    const auto use = std::ranges::find(widgetDataKeys, widgetDataKey, &Use::name);
    return use == widgetDataKeys.end() ? "" : use->place;
}

void ViewNames::AddFile(const CatalogueEntry& file) {
    if (files.Add(&file))
        CollectNames(Catalogue::Current().BlueprintOf(file));
}

void ViewNames::AddFileIfAddress(const std::string& text) {
    const Catalogue& catalogue = Catalogue::Current();
    const CatalogueEntry* entry =
        text.find('/') == std::string::npos ? nullptr : catalogue.FindOfKind(text, EntryKind::Node);
    if (entry && !IsView(*entry))
        AddFile(*entry);
}

void ViewNames::CollectNames(const Blueprint& node) {
    for (const ComponentBlueprint& component : node.components) {
        for (const auto& [fieldName, data] : component.fields) {
            const Field* field = component.type->fields().Find(fieldName);
            if (!field)
                continue;
            const std::string text = data.value.AsOrDefault<std::string>();
            for (const std::string& key : WidgetDataKeysIn(*field, data.value))
                widgetDataKeys.push_back({key, data.place});
            if (fieldName == "designerData" && IsPopulator(*component.type))
                CollectAddresses(Json::Parse(text, data.place));
            else if (!text.empty() && (fieldName == "call" || fieldName.ends_with("Call")))
                callbackNames.push_back({text, data.place});
            else
                AddFileIfAddress(text); // If this is the address of a cell or a page, collects its names, too.
        }
    }
    for (const Blueprint& child : node.children)
        CollectNames(child);
}

void ViewNames::CollectAddresses(const Value& previewData) {
    if (previewData.IsText())
        AddFileIfAddress(previewData.AsText());
    if (previewData.IsList()) {
        for (const Value& item : previewData.AsList())
            CollectAddresses(item);
    }
    if (previewData.IsDictionary()) {
        for (const auto& [_, member] : previewData.AsDictionary())
            CollectAddresses(member);
    }
}

} // namespace Pellory
