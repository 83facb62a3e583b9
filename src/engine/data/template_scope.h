#pragma once

#include "engine/data/kit.h"
#include "runtime/hash_set.h"

#include <optional>

namespace Engine {

class TemplateScope;

/// An XML element of a data file, together with the scope in which its parameters and references are evaluated.
struct ScopedElement {
    /// Returns the value of an XML attribute, with its parameters replaced by their values. Null if the attribute is
    /// missing, or if it consists only of empty parameters or constants.
    std::optional<std::string> EvaluateAttribute(std::string_view name) const;
    std::string Require(std::string_view name) const;

    /// Returns all XML attributes that have a value, except for "when", "unless" and "slot".
    Dictionary<std::string, std::string> Attributes() const;

    /// Throws a `DataError` whose message begins with the file and line of this element. If the element is part of a
    /// template, the message also says where the template is used.
    [[noreturn]] void Fail(const std::string& message) const;
    /// Throws a `DataError` because the XML attribute `name`, such as "when", has a special meaning and can't set a
    /// field. The message says how to set a field with this name.
    [[noreturn]] void FailAsReserved(const std::string& name) const;
    /// Returns the children whose conditions are met. Each `<Slot>` is replaced by the content that was given for it,
    /// or by the slot's own children if there is no such content. Call this only once, because it takes the content.
    std::vector<ScopedElement> ExpandChildren() const;

    const XmlElement* operator->() const { return xml; }

    const XmlElement* xml;
    TemplateScope* scope;
    /// The name of the `<Slot>` in the template that this element fills. Empty for the main slot.
    std::string targetSlot = {};
    /// Whether this element was passed to a template and is a component or an `<Apply>`. It then changes the template's
    /// root node or, if `targetSlot` isn't empty, the node that contains this slot.
    bool belongsToRootNode = false;
};

/// The scope of one data file, or of one use of a template. It contains the parameters, the ids that the file or
/// template defines, and the content that was given to the template.
class TemplateScope {
public:
    /// `number` is added to the ids in this scope, so that they stay unique when a template is used several times.
    /// `fileAndLineOfUse` is the file and line where the template is used. If another template uses it, this is where
    /// that one is used.
    TemplateScope(const Kit& kit, const XmlElement& body, int number, std::string fileAndLineOfUse = {});

    void SetParameter(std::string_view name, std::string value) { parameters.Set(name, std::move(value)); }
    void SetContent(std::vector<ScopedElement> content) { unusedContent = std::move(content); }

    /// Returns the content that was given to the template for the `<Slot>` with this name, and removes it from
    /// `UnusedContent`. The name of the main slot is empty.
    std::vector<ScopedElement> TakeForSlot(const std::string& name);
    /// Returns the content that was given to the template, but that no slot has taken.
    const std::vector<ScopedElement>& UnusedContent() const { return unusedContent; }

    std::string UniqueId(std::string_view id) const;

    /// Replaces the parameters and constants in a text by their values. Also replaces references to ids of this scope
    /// by references that are unique in the whole blueprint.
    std::string Evaluate(std::string_view text, const XmlElement& where) const;

    /// Returns the file and line of an element. For an element of a template, this also says where the template is
    /// used.
    std::string PlaceOf(const XmlElement& element) const;
    /// Returns the file and line of an element. For an element of a template, these are the file and line that use the
    /// template.
    const std::string& FileAndLineOfUse(const XmlElement& element) const {
        return fileAndLineOfUse.empty() ? element.place : fileAndLineOfUse;
    }

private:
    void CollectIds(const XmlElement& element);
    std::string Lookup(std::string_view name, const XmlElement& where) const;

    const Kit& kit;
    int number;
    std::string fileAndLineOfUse;
    Dictionary<std::string, std::string> parameters;
    HashSet<std::string> ids{"root"};
    HashSet<std::string> repeatedIds;
    std::vector<ScopedElement> unusedContent;
};

} // namespace Engine
