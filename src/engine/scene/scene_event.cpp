#include "engine/scene/scene_event.h"

#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "runtime/regex.h"

namespace Engine {
namespace {

/// Returns the object that has the method. If `target` is a node, that may be one of its components.
Ref<Object> ComponentOrNodeWithMethod(const Ref<Object>& target, const std::string& method) {
    const TypeRegistry& registry = TypeRegistry::Instance();
    if (registry.FindMethod(*target, method))
        return target;
    if (const Ref<SceneNode> node = target.As<SceneNode>()) {
        for (const Ref<Component>& component : node->Components()) {
            if (registry.FindMethod(*component, method))
                return component;
        }
    }
    throw ArgumentError(target->ToString() + " has no method '" + method + "'");
}

/// Parses the arguments of a method. Each is a 'text', an @reference or a JSON value.
ListRef ParseArguments(const std::string& text, ReadContext& context) {
    static const Regex argument(R"('([^']*)'|[^,\s]+)");
    const ListRef arguments;
    for (const RegexMatch& match : argument.Matches(text)) {
        if (match.groups[1]) {
            // If "door" is an id, `TemplateScope` has added a number to it even in a text such as 'Ask @door'.
            // `FromValue` removes this number.
            arguments.Add(FromValue<std::string>(match.Group(1), context));
        } else if (match.Text().starts_with('@')) {
            arguments.Add(context.Resolve(match.Text(), WantedType::Of<Object>()));
        } else {
            arguments.Add(Json::Parse(match.Text()));
        }
    }
    return arguments;
}

std::vector<EventBinding> ParseCalls(const std::string& text, ReadContext& context) {
    // A call looks like "@door.Open('north')". Several calls are separated by semicolons. Because of `\G`, each match
    // begins where the previous one has ended, so the text is valid up to `end`. The groups are the target, the method
    // and the arguments, in which a quoted text may contain a closing bracket.
    static const Regex call(R"(\G\s*(@[^.;]+)\.(\w+)(?:\(((?:'[^']*'|[^')])*)\))?\s*(?:;\s*|$))");
    std::vector<EventBinding> calls;
    size_t end = 0;
    for (const RegexMatch& match : call.Matches(text)) {
        calls.push_back({context.Resolve(match.Group(1), WantedType::Of<Object>()), match.Group(2),
                         ParseArguments(match.Group(3), context)});
        end = match.position + match.length;
    }
    if (end != text.size())
        context.Fail("expected calls such as \"@door.Open('north'); @self.SetActive(false)\"");
    return calls;
}

/// Parses the list that `Write` returns. This is needed when a component is cloned.
std::vector<EventBinding> ReadCopiedCalls(const ListRef& data, ReadContext& context) {
    std::vector<EventBinding> calls;
    for (const Value& each : data) {
        const ListRef arguments;
        for (const Value& argument : each.Get("arguments").AsList()) {
            // A reference to a cloned object must lead to its clone.
            if (argument.IsObject())
                arguments.Add(context.Resolve(argument, WantedType::Of<Object>()));
            else
                arguments.Add(argument);
        }
        calls.push_back(
            {FromValue<Handle<Object>>(each.Get("target"), context), each.Get("method").AsText(), arguments});
    }
    return calls;
}

} // namespace

SceneEventBase::SceneEventBase(Component& owner) {
    owner.events.push_back(this);
}

void SceneEventBase::Bind(EventBinding binding) {
    binding.target = ComponentOrNodeWithMethod(binding.target, binding.method);
    const auto call = TypeRegistry::Instance().FindMethod(*binding.target, binding.method)->call;
    AddListener({binding.target, [binding, call](const ListRef& eventArguments) {
                     call(*binding.target, binding.arguments.IsEmpty() ? eventArguments : binding.arguments);
                 }});
    // Cloning a component writes its fields as data, and reads them into the copy. The listener is a function, which
    // can't be written, so `Write` uses the binding.
    bindings.push_back(std::move(binding));
}

void SceneEventBase::Reset() {
    RemoveListeners();
    bindings.clear();
}

void SceneEventBase::Read(const Value& data, SceneEventBase& target, ReadContext& context) {
    for (EventBinding& binding :
         data.IsText() ? ParseCalls(data.AsText(), context) : ReadCopiedCalls(data.AsList(), context))
        target.Bind(std::move(binding));
}

Value SceneEventBase::Write(const SceneEventBase& source, WriteContext&) {
    const ListRef calls;
    for (const auto& [target, method, arguments] : source.bindings) {
        if (target)
            calls.Add(DictionaryRef{{"target", target}, {"method", method}, {"arguments", arguments}});
    }
    return calls;
}

} // namespace Engine
