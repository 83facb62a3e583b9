#pragma once

#include "runtime/codec.h"

#include <functional>

namespace Engine {

/// One member of a described type, with the type erased. `record` points at that type.
class Field {
public:
    const std::string& Key() const { return key; }
    const std::type_info& Type() const { return *type; }

    void Read(const Value& data, void* record, ReadContext& context) const;
    Value Write(const void* record, WriteContext& context) const;

    /// False for an alias, and for a member that is absent rather than null.
    bool IsWritten(const void* record) const;

private:
    template <class>
    friend class Fields;
    friend class FieldTable;

    std::string key;
    const std::type_info* type = nullptr;
    /// From the record to the member; for a property, to the class that declares it.
    std::ptrdiff_t offset = 0;
    /// Of a number, a truth value or an enumeration, null says no more than leaving it out.
    bool canBeNull = true;
    std::function<void(const Value&, void*, ReadContext&)> read;
    std::function<Value(const void*, WriteContext&)> write;
    /// The codec's `TryStream`, if there is one.
    bool (*tryStream)(JsonReader&, void*, ReadContext&) = nullptr;
    bool (*isAbsent)(const void*) = nullptr;
};

/// The members of one type, as its `Describe` listed them. `FieldsOf<T>()` gives it.
class FieldTable {
public:
    const std::vector<Field>& All() const { return fields; }
    const Field* Find(std::string_view key) const;

    /// Sets the members that `data` names and leaves the others, then runs the after-read steps.
    void Read(const Value& data, void* record, ReadContext& context) const;
    Value Write(const void* record, WriteContext& context) const;

    /// `Read` straight from the text; false, with nothing read, where that cannot be done.
    bool TryStream(JsonReader& reader, void* record, ReadContext& context) const;

    bool HasCustomRead() const { return static_cast<bool>(customRead); }

    /// The same, member by member even where the type has a reader or writer of its own.
    void ReadMembers(const Value& data, void* record, ReadContext& context) const;
    ValueDictionary WriteMembers(const void* record, WriteContext& context) const;

    /// The empty record that `data` is to be read into; null unless the type chooses a subclass.
    Ref<Object> ChooseSubclass(const Value& data, ReadContext& context) const;
    bool ChoosesSubclass() const { return static_cast<bool>(choose); }

    /// The table of a listed subclass, or null.
    const FieldTable* FindSubclass(const std::type_info& type) const;

private:
    template <class>
    friend class Fields;

    struct Subclass {
        const std::type_info* type;
        const FieldTable& (*table)();
    };

    struct AfterReadStep {
        std::ptrdiff_t offset;
        std::function<void(void*)> run;
    };

    /// A key that is listed again replaces the earlier field.
    Field& Add(std::string_view key, const std::type_info& type, std::ptrdiff_t offset);
    void Inherit(const FieldTable& base, std::ptrdiff_t baseOffset);
    const Field* FindNext(std::string_view key, size_t& expected, ReadContext& context) const;
    void RunAfterRead(void* record) const;

    std::vector<Field> fields;
    Dictionary<std::string, size_t> positions;
    std::vector<AfterReadStep> afterRead;
    std::vector<Subclass> subclasses;
    std::function<Ref<Object>(const ValueDictionary&, ReadContext&)> choose;
    std::function<void(const Value&, void*, ReadContext&)> customRead;
    std::function<Value(const void*, WriteContext&)> customWrite;
};

} // namespace Engine
