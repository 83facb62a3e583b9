#include "engine/data/template_scope.h"

#include "runtime/text_notes.h"

#include <algorithm>

namespace Engine {
namespace {

/// The greatest length of a text after its parameters were replaced, in bytes. This stops a template that uses itself
/// with a longer parameter each time.
constexpr size_t maxTextLength = 1 << 20;

/// Removes the letters, digits and underscores at the beginning of `text`, and returns them.
std::string_view TakeName(std::string_view& text) {
    const auto isPart = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    const std::string_view name(text.begin(), std::ranges::find_if_not(text, isPart));
    text.remove_prefix(name.size());
    return name;
}

/// Removes everything up to the closing brace from the beginning of `text`. Returns the part before the brace.
std::string_view TakeBraced(std::string_view& text, const XmlElement& where) {
    constexpr int maxDepth = 20;
    int depth = 1;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '{' && ++depth > maxDepth)
            where.Fail("'${' is nested too deeply");
        if (text[i] == '}' && --depth == 0) {
            const std::string_view inside = text.substr(0, i);
            text.remove_prefix(i + 1);
            return inside;
        }
    }
    where.Fail("'${' is not closed");
}

bool IsTrue(const std::optional<std::string>& condition) {
    return condition && !condition->empty() && *condition != "false";
}

bool IsIncluded(const ScopedElement& element) {
    // The attributes "when" and "unless" are conditions, so they need a parameter or a constant, such as "$name". If
    // there is none, the author of the file probably wanted to set a field that is called "when" or "unless". The error
    // says how to do this.
    for (const char* name : {"when", "unless"}) {
        if (const std::string* textInFile = element->attributes.Find(name);
            textInFile && textInFile->find('$') == std::string::npos)
            element.FailAsReserved(name);
    }
    const bool isWanted = !element->attributes.Contains("when") || IsTrue(element.EvaluateAttribute("when"));
    return isWanted && !IsTrue(element.EvaluateAttribute("unless"));
}

} // namespace

std::optional<std::string> ScopedElement::EvaluateAttribute(std::string_view name) const {
    const std::string* textInFile = xml->attributes.Find(name);
    if (!textInFile)
        return std::nullopt;
    std::string value = scope->Evaluate(*textInFile, *xml);
    // If the attribute consists only of empty parameters or constants, it counts as missing.
    const bool hasEmptyParameters = value.empty() && !textInFile->empty();
    return hasEmptyParameters ? std::nullopt : std::optional(std::move(value));
}

std::string ScopedElement::Require(std::string_view name) const {
    return scope->Evaluate(xml->Require(name), *xml);
}

Dictionary<std::string, std::string> ScopedElement::Attributes() const {
    Dictionary<std::string, std::string> values;
    for (const auto& [name, textInFile] : xml->attributes) {
        if (Kit::IsReserved(name))
            continue;
        if (std::optional<std::string> value = EvaluateAttribute(name))
            values.Add(name, std::move(*value));
    }
    return values;
}

void ScopedElement::Fail(const std::string& message) const {
    throw DataError(scope->PlaceOf(*xml) + ": " + message);
}

void ScopedElement::FailAsReserved(const std::string& name) const {
    Fail("the attribute '" + name + "' is reserved; write a field of that name as <" + name + ">");
}

std::vector<ScopedElement> ScopedElement::ExpandChildren() const {
    std::vector<ScopedElement> result;
    for (const XmlElement& xmlChild : xml->children) {
        ScopedElement child{&xmlChild, scope};
        if (!IsIncluded(child))
            continue;
        child.targetSlot = child.EvaluateAttribute("slot").value_or("");
        if (xmlChild.tag != "Slot") {
            result.push_back(child);
            continue;
        }
        // `<Slot name="x"/>` stands for the elements with `slot="x"` that were written where the template is used.
        std::vector<ScopedElement> content = scope->TakeForSlot(child.EvaluateAttribute("name").value_or(""));
        if (content.empty())
            content = child.ExpandChildren();
        for (ScopedElement& filling : content) {
            // The `<Slot>` may itself be meant for a slot of another template.
            filling.targetSlot = child.targetSlot;
            result.push_back(std::move(filling));
        }
    }
    return result;
}

TemplateScope::TemplateScope(const Kit& kit, const XmlElement& body, int number, std::string fileAndLineOfUse)
    : kit(kit), number(number), fileAndLineOfUse(std::move(fileAndLineOfUse)) {
    CollectIds(body);
}

void TemplateScope::CollectIds(const XmlElement& element) {
    // Several elements can have the same id if they have conditions, because only one of them is then used.
    const bool isConditional = element.attributes.Contains("when") || element.attributes.Contains("unless");
    if (const std::string* id = element.attributes.Find("id")) {
        const bool isRepeated = !ids.Add(*id);
        if (isRepeated && !isConditional)
            repeatedIds.Add(*id);
    }
    for (const XmlElement& child : element.children)
        CollectIds(child);
}

std::vector<ScopedElement> TemplateScope::TakeForSlot(const std::string& name) {
    const bool isMainSlot = name.empty();
    std::vector<ScopedElement> slotContent;
    for (ScopedElement& each : std::exchange(unusedContent, {})) {
        // An element that belongs to the template's root node, such as a component, never fills the main slot.
        const bool isForSlot = each.targetSlot == name && !(isMainSlot && each.belongsToRootNode);
        (isForSlot ? slotContent : unusedContent).push_back(std::move(each));
    }
    return slotContent;
}

std::string TemplateScope::PlaceOf(const XmlElement& element) const {
    return fileAndLineOfUse.empty() ? element.place : element.place + ", for " + fileAndLineOfUse;
}

std::string TemplateScope::UniqueId(std::string_view id) const {
    return std::string(id) + noteMark + std::to_string(number) + noteMark;
}

std::string TemplateScope::Evaluate(std::string_view text, const XmlElement& where) const {
    const auto takeIfNext = [&](char c) {
        const bool isNext = text.starts_with(c);
        if (isNext)
            text.remove_prefix(1);
        return isNext;
    };
    std::string result;
    while (!text.empty()) {
        if (takeIfNext('@')) {
            const std::string_view id = TakeName(text);
            if (repeatedIds.Contains(id))
                where.Fail("more than one element has the id '" + std::string(id) + "'");
            // Other names after an "@", such as "self", stay as they are.
            result += "@" + (ids.Contains(id) ? UniqueId(id) : std::string(id));
        } else if (!takeIfNext('$')) {
            result += text.front();
            text.remove_prefix(1);
        } else if (takeIfNext('$')) {
            result += '$';
        } else {
            // A name in braces can itself contain parameters, such as "${fit_${value}_x}".
            const std::string name =
                takeIfNext('{') ? Evaluate(TakeBraced(text, where), where) : std::string(TakeName(text));
            result += Lookup(name, where);
            if (result.size() > maxTextLength)
                where.Fail("this expands without end");
        }
    }
    return result;
}

std::string TemplateScope::Lookup(std::string_view name, const XmlElement& where) const {
    const std::string* value = parameters.Contains(name) ? parameters.Find(name) : kit.constants.Find(name);
    if (!value)
        throw DataError(PlaceOf(where) + ": there is no parameter or constant '$" + std::string(name) + "'");
    return *value;
}

} // namespace Engine
