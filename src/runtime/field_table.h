#pragma once

#include "runtime/codec.h"

#include <functional>

namespace Engine {

/// One member of a record, with functions that read and write it without knowing the record's type at compile time.
/// `record` must point to an object of the type whose `FieldTable` contains this field.
class Field {
public:
    const std::string& Key() const { return key; }
    const std::type_info& Type() const { return *type; }

    void Read(const Value& data, void* record, ReadContext& context) const;
    Value Write(const void* record, WriteContext& context) const;

    /// Whether the member is written when its record is written. Additional keys from `Fields::Alias` are never
    /// written. An empty optional is written as null. But if the optional's value can be null, too, as in an optional
    /// `Ref`, an empty optional is left out.
    bool IsWritten(const void* record) const;

private:
    template <class>
    friend class Fields;
    friend class FieldTable;

    std::string key;
    const std::type_info* type = nullptr;
    /// The offset in bytes from the start of the record to the member. If the member has a getter and a setter, this is
    /// the offset to the base class that declares them, or 0 if the record's own class does.
    std::ptrdiff_t offset = 0;
    /// Whether the member can be set to null. If not, as for numbers, `bool` and enumerations, null in the data is
    /// ignored, as if the member was missing.
    bool canBeNull = true;
    std::function<void(const Value&, void*, ReadContext&)> read;
    std::function<Value(const void*, WriteContext&)> write;
    /// Reads the member directly from JSON text, which is faster. If this isn't possible, the pointer is null or the
    /// function returns false.
    bool (*tryReadJson)(JsonReader&, void*, ReadContext&) = nullptr;
    bool (*isAbsent)(const void*) = nullptr;
};

/// The members of one type, as its function `Describe` lists them. `FieldsOf<T>()` returns this table.
class FieldTable {
public:
    const std::vector<Field>& All() const { return fields; }
    const Field* Find(std::string_view key) const;

    /// Reads `data` into a record, and then runs the functions that `Fields::AfterRead` has added. Members that are
    /// missing in `data` stay unchanged, unless the type has its own function for reading.
    void Read(const Value& data, void* record, ReadContext& context) const;
    Value Write(const void* record, WriteContext& context) const;

    /// Like `Read`, but reads directly from JSON text, which is faster. Returns false and reads nothing if this is not
    /// possible.
    bool TryReadJson(JsonReader& reader, void* record, ReadContext& context) const;

    bool HasCustomRead() const { return static_cast<bool>(customRead); }

    /// This function and `WriteMembers` read or write the members one by one. They don't use the functions for the
    /// whole record that the type may have set with `Fields::ReadWith` and `Fields::WriteWith`.
    void ReadMembers(const Value& data, void* record, ReadContext& context) const;
    DictionaryRef WriteMembers(const void* record, WriteContext& context) const;

    /// Creates the record into which `data` will be read. Its class is chosen by the function that the type has passed
    /// to `Fields::ChooseAmong`. Returns null if there is no such function, or if it returns null.
    Ref<Object> ChooseSubclass(const Value& data, ReadContext& context) const;
    bool ChoosesSubclass() const { return static_cast<bool>(chooseSubclass); }

    /// Returns the table of a subclass that was given to `Fields::ChooseAmong`. Returns null for any other type.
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

    Field& FindOrAdd(std::string_view key);
    /// Adds a field. It replaces an earlier field with the same key.
    Field& Add(std::string_view key, const std::type_info& type, std::ptrdiff_t offset);
    void Inherit(const FieldTable& base, std::ptrdiff_t baseOffset);
    const Field* FindAndAdvance(std::string_view key, size_t& expectedIndex) const;
    void RunAfterRead(void* record) const;

    std::vector<Field> fields;
    Dictionary<std::string, size_t> indicesByKey;
    std::vector<AfterReadStep> afterRead;
    std::vector<Subclass> subclasses;
    std::function<Ref<Object>(const DictionaryRef&, ReadContext&)> chooseSubclass;
    std::function<void(const Value&, void*, ReadContext&)> customRead;
    std::function<Value(const void*, WriteContext&)> customWrite;
};

} // namespace Engine
