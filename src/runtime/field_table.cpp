#include "runtime/field_table.h"

namespace Engine {
namespace {

void* AddressAt(const void* record, std::ptrdiff_t offset) {
    return const_cast<char*>(static_cast<const char*>(record)) + offset;
}

} // namespace

void Field::Read(const Value& data, void* record, ReadContext& context) const {
    if (!data.IsNull() || canBeNull)
        read(data, AddressAt(record, offset), context);
}

Value Field::Write(const void* record, WriteContext& context) const {
    return write ? write(AddressAt(record, offset), context) : Value();
}

bool Field::IsWritten(const void* record) const {
    return write && !(isAbsent && isAbsent(AddressAt(record, offset)));
}

const Field* FieldTable::Find(std::string_view key) const {
    const size_t* position = indicesByKey.Find(key);
    return position ? &fields[*position] : nullptr;
}

void FieldTable::Read(const Value& data, void* record, ReadContext& context) const {
    if (customRead)
        customRead(data, record, context);
    else
        ReadMembers(data, record, context);
    RunAfterRead(record);
}

bool FieldTable::TryReadJson(JsonReader& reader, void* record, ReadContext& context) const {
    // `customRead` needs the whole record as a `Value`, so it can't read directly from the text.
    if (customRead || !reader.TryEnterObject())
        return false;
    size_t expectedIndex = 0;
    std::string keyBuffer;
    for (std::string_view key; reader.NextMember(key, keyBuffer);) {
        const ReadContext::Step errorPathStep(context, key);
        const Field* field = FindAndAdvance(key, expectedIndex);
        if (!field)
            context.OnUnknownMember();
        const bool isRead =
            field && field->tryReadJson && field->tryReadJson(reader, AddressAt(record, field->offset), context);
        if (isRead)
            continue;
        // `tryReadJson` reads nothing if it returns false. The value of an unknown member must be read, too, so that
        // the reader gets to the next member.
        const Value member = reader.ReadValue();
        if (field)
            field->Read(member, record, context);
    }
    RunAfterRead(record);
    return true;
}

const Field* FieldTable::FindAndAdvance(std::string_view key, size_t& expectedIndex) const {
    // Tries the field after the previous one first, because data usually has its members in the order of the table.
    const Field* field =
        expectedIndex < fields.size() && fields[expectedIndex].key == key ? &fields[expectedIndex] : Find(key);
    if (field)
        expectedIndex = static_cast<size_t>(field - fields.data()) + 1;
    return field;
}

void FieldTable::RunAfterRead(void* record) const {
    for (const AfterReadStep& step : afterRead)
        step.run(AddressAt(record, step.offset));
}

void FieldTable::ReadMembers(const Value& data, void* record, ReadContext& context) const {
    if (!data.IsDictionary())
        context.FailExpected("a dictionary", data);
    // `FindAndAdvance` sets this to the field that usually comes next.
    size_t expectedIndex = 0;
    for (const auto& [key, member] : data.AsDictionary()) {
        const ReadContext::Step errorPathStep(context, key);
        if (const Field* field = FindAndAdvance(key, expectedIndex))
            field->Read(member, record, context);
        else
            context.OnUnknownMember();
    }
}

Value FieldTable::Write(const void* record, WriteContext& context) const {
    return customWrite ? customWrite(record, context) : WriteMembers(record, context);
}

DictionaryRef FieldTable::WriteMembers(const void* record, WriteContext& context) const {
    const DictionaryRef members;
    members.Entries().Reserve(fields.size());
    for (const Field& field : fields) {
        if (field.IsWritten(record))
            members.Set(field.key, field.Write(record, context));
    }
    return members;
}

Ref<Object> FieldTable::ChooseSubclass(const Value& data, ReadContext& context) const {
    return chooseSubclass ? chooseSubclass(Detail::ReadDictionary(data, context), context) : nullptr;
}

const FieldTable* FieldTable::FindSubclass(const std::type_info& type) const {
    for (const Subclass& subclass : subclasses) {
        if (*subclass.type == type)
            return &subclass.table();
    }
    return nullptr;
}

Field& FieldTable::FindOrAdd(std::string_view key) {
    if (indicesByKey.TryAdd(key, fields.size()))
        fields.emplace_back();
    return fields[indicesByKey.At(key)];
}

Field& FieldTable::Add(std::string_view key, const std::type_info& type, std::ptrdiff_t offset) {
    Field& field = FindOrAdd(key);
    // The key may belong to an inherited field, which the new one replaces.
    field = Field();
    field.key = key;
    field.type = &type;
    field.offset = offset;
    return field;
}

void FieldTable::Inherit(const FieldTable& base, std::ptrdiff_t baseOffset) {
    // An inherited field replaces one that was added before with the same key. So records inherit first, and then add
    // their own fields.
    for (const Field& inherited : base.fields) {
        Field& field = FindOrAdd(inherited.key);
        field = inherited;
        field.offset += baseOffset;
    }
    for (const AfterReadStep& step : base.afterRead)
        afterRead.push_back({step.offset + baseOffset, step.run});
}

} // namespace Engine
