#pragma once

#include "engine/data/kit.h"
#include "runtime/hash_set.h"

#include <optional>

namespace Engine {

class TemplateScope;

/// An element together with the scope that gives its "$" and "@" their meaning.
struct ScopedElement {
    /// An attribute's value, or nothing when it is missing or only names an empty parameter.
    std::optional<std::string> Attribute(std::string_view name) const;
    std::string Require(std::string_view name) const;

    /// The attributes with a value, less those that steer the expansion.
    Dictionary<std::string, std::string> Attributes() const;

    /// Throws a `DataError` that begins with its place, and that of the use if it stands in a template.
    [[noreturn]] void Fail(const std::string& message) const;
    /// Fails for an attribute that steers the expansion where a field seems to be meant.
    [[noreturn]] void RefuseAsField(const std::string& name) const;
    /// The children whose conditions hold, with each `<Slot>` replaced by what fills it.
    std::vector<ScopedElement> Children() const;

    const XmlElement* operator->() const { return element; }

    const XmlElement* element;
    TemplateScope* scope;
    /// The slot that it asks for.
    std::string slot = {};
    /// A component stays with the template's own node unless it asks for a slot.
    bool isComponent = false;
};

/// One use of a template, or one file: its parameters, the ids written in it, and the content that it was given.
class TemplateScope {
public:
    /// `number` tells this scope's ids from those of every other, and `use` is where a file uses the template.
    TemplateScope(const Kit& kit, const XmlElement& body, int number, std::string use = {});

    void SetParameter(std::string_view name, std::string value) { parameters.Set(name, std::move(value)); }
    void Give(std::vector<ScopedElement> content) { given = std::move(content); }

    /// Removes and returns the given content that belongs in a slot; "" is the main one.
    std::vector<ScopedElement> TakeForSlot(const std::string& name);
    /// What no slot took.
    const std::vector<ScopedElement>& Leftovers() const { return given; }

    std::string QualifiedId(std::string_view id) const;

    /// Fills in parameters and constants, and qualifies references to this scope's ids.
    std::string Evaluate(std::string_view text, const XmlElement& where) const;

    /// Where `element` was written, and for which use of the template.
    std::string PlaceOf(const XmlElement& element) const;
    /// Where a file asks for `element`, in its own words or through a template.
    const std::string& UseOf(const XmlElement& element) const { return use.empty() ? element.place : use; }

private:
    void CollectIds(const XmlElement& element);
    std::string Lookup(std::string_view name, const XmlElement& where) const;

    const Kit& kit;
    int number;
    std::string use;
    Dictionary<std::string, std::string> parameters;
    HashSet<std::string> ids{"root"};
    HashSet<std::string> repeatedIds;
    std::vector<ScopedElement> given;
};

} // namespace Engine
