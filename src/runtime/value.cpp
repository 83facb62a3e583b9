/*
 * Implements a value of changing type, and the lists and dictionaries it can contain. The members
 * for the content share their memory, and `kind` tells which of them exists, so copying, moving
 * and `Reset` must choose the same member for each kind. Lists and dictionaries are held by shared
 * pointers: copies of a value, and the `ListRef` or `DictionaryRef` made from it, refer to the
 * same items. `DeepClone` separates them.
 */
#include "runtime/value.h"

#include "runtime/json.h"
#include "runtime/number_format.h"

#include <cmath>
#include <ostream>

namespace Engine {
namespace {

// `INT64_MAX` has no exact `double` and would be rounded up to this number. Range checks therefore
// use it as a limit that is itself excluded.
constexpr double twoToThe63 = 9223372036854775808.0;

/// Whether a value of this kind has its content in `Value::integer`, which is 0 for null.
bool IsNullBoolOrInteger(ValueKind kind) {
    // This and the next function depend on the order of the kinds in `ValueKind`. A new kind must
    // be placed to suit both.
    return kind < ValueKind::Text && kind != ValueKind::Float && kind != ValueKind::Double;
}

/// Whether a value of this kind has its content in `Value::object`.
bool IsStoredAsObject(ValueKind kind) {
    return kind > ValueKind::Dictionary;
}

// `limit` itself is not allowed.
void CheckIndex(int index, int limit) {
    if (index < 0 || index >= limit)
        throw ArgumentOutOfRangeError("Index " + std::to_string(index) + " is outside the list");
}

} // namespace

Value::Value(ListRef source) : kind(ValueKind::List), list(std::move(source.items)) {}

Value::Value(DictionaryRef source) : kind(ValueKind::Dictionary), dictionary(std::move(source.entries)) {}

// A null target sets neither the kind nor `object`, so the value keeps its defaults.
Value::Value(ValueKind kindUnlessNull, Ref<Object> target) {
    if (target) {
        kind = kindUnlessNull;
        std::construct_at(&object, std::move(target));
    }
}

// A text, pointer or reference must be constructed in place. An assignment would use a member that
// doesn't exist yet.
Value::Value(const Value& other) : kind(other.kind) {
    if (IsReal())
        real = other.real;
    else if (IsNullBoolOrInteger(kind))
        integer = other.integer;
    else if (IsText())
        std::construct_at(&text, other.text);
    else if (IsList())
        std::construct_at(&list, other.list);
    else if (IsDictionary())
        std::construct_at(&dictionary, other.dictionary);
    else
        std::construct_at(&object, other.object);
}

// The parameter is a copy, made before this value changes. If copying throws, this value stays as
// it was, and assigning a value to itself works.
Value& Value::operator=(Value other) noexcept {
    // The previous content is destroyed last, because its destructor may read this value.
    const Value previous(std::move(*this));
    TakeFrom(other);
    return *this;
}

// This value must be null, because its previous content isn't destroyed.
void Value::TakeFrom(Value& other) noexcept {
    kind = other.kind;
    if (IsReal())
        real = other.real;
    else if (IsNullBoolOrInteger(kind))
        integer = other.integer;
    else if (IsText())
        std::construct_at(&text, std::move(other.text));
    else if (IsList())
        std::construct_at(&list, std::move(other.list));
    else if (IsDictionary())
        std::construct_at(&dictionary, std::move(other.dictionary));
    else
        std::construct_at(&object, std::move(other.object));
    // A member that was moved from still exists and must be destroyed. This also makes the other
    // value null.
    other.Reset();
}

void Value::Reset() noexcept {
    if (IsText())
        std::destroy_at(&text);
    else if (IsList())
        std::destroy_at(&list);
    else if (IsDictionary())
        std::destroy_at(&dictionary);
    else if (IsStoredAsObject(kind))
        std::destroy_at(&object);
    kind = ValueKind::Null;
    // Null counts as a kind with an integer, so copies and the hash read this 0.
    integer = 0;
}

// Gives functions that return a reference something to refer to when an entry is missing. It
// exists until the program ends.
const Value& Value::Null() {
    static const Value null;
    return null;
}

std::string Value::KindName() const {
    switch (kind) {
    case ValueKind::Null: return "null";
    case ValueKind::Bool: return "a truth value";
    case ValueKind::Text: return "a text";
    case ValueKind::List: return "a list";
    case ValueKind::Dictionary: return "a dictionary";
    case ValueKind::Callback: return "a callback";
    case ValueKind::Object:
    case ValueKind::Struct: {
        // `typeid` of the object itself gives its actual class, not just `Object`.
        const Object* target = object.Get();
        return target ? TypeName(typeid(*target)) : "null";
    }
    default: return "a number";
    }
}

std::optional<int64_t> Value::TryAsInt64() const {
    // A `UInt64` is stored with the same bits in the signed `integer`. A negative one is really
    // above `INT64_MAX`, so it doesn't fit.
    if (IsInteger())
        return kind == ValueKind::UInt64 && integer < 0 ? std::nullopt : std::optional(integer);
    // 2.0 gives 2, and 2.5 gives null. Not-a-number fails because it isn't equal to itself, and
    // infinity fails the range check.
    if (IsReal() && real == std::trunc(real) && real >= -twoToThe63 && real < twoToThe63)
        return static_cast<int64_t>(real);
    return std::nullopt;
}

std::optional<uint64_t> Value::TryAsUInt64() const {
    // An `integer` of -1 gives null for a signed kind, but 18446744073709551615 for `UInt64`.
    if (IsInteger() && (kind == ValueKind::UInt64 || integer >= 0))
        return static_cast<uint64_t>(integer);
    if (IsReal() && real == std::trunc(real) && real >= 0 && real < 2 * twoToThe63)
        return static_cast<uint64_t>(real);
    return std::nullopt;
}

std::optional<double> Value::TryAsDouble() const {
    if (IsReal())
        return real;
    // Without the inner cast, numbers above `INT64_MAX` would become negative.
    if (kind == ValueKind::UInt64)
        return static_cast<double>(static_cast<uint64_t>(integer));
    return IsInteger() ? std::optional(static_cast<double>(integer)) : std::nullopt;
}

void Value::ThrowNotA(const std::type_info& wanted) const {
    const std::string name = wanted == typeid(std::string) ? "a text" : TypeName(wanted);
    throw InvalidCastError("Expected " + name + ", found " + KindName());
}

const std::string& Value::AsText() const {
    if (!IsText())
        ThrowNotA(typeid(std::string));
    return text;
}

ListRef Value::AsList() const {
    if (!IsList())
        ThrowNotA(typeid(ListRef));
    // `Share` makes a handle to the same items, so changes made through it also appear in this
    // value.
    return ListRef(ListRef::Share(), list);
}

DictionaryRef Value::AsDictionary() const {
    if (!IsDictionary())
        ThrowNotA(typeid(DictionaryRef));
    return DictionaryRef(DictionaryRef::Share(), dictionary);
}

const Value& Value::Get(std::string_view key) const {
    // Any other kind gives null instead of an error, so calls can be chained, as in
    // `Get("a").Get("b")`, without checking each step.
    const Value* member = IsDictionary() ? dictionary->Find(key) : nullptr;
    return member ? *member : Null();
}

Value Value::DeepClone() const {
    if (IsList()) {
        const ListRef copy = AsList().Clone();
        // The cloned list still shares its nested lists and dictionaries, so each item is replaced
        // by its own deep clone.
        for (Value& item : copy)
            item = item.DeepClone();
        return copy;
    }
    if (IsDictionary()) {
        const DictionaryRef copy = AsDictionary().Clone();
        for (auto& [key, value] : copy)
            value = value.DeepClone();
        return copy;
    }
    // The other kinds are simply copied, so an object inside a cloned list is still the same
    // object.
    return *this;
}

std::string Value::ToString() const {
    if (IsNull())
        return {};
    if (IsBool())
        return integer ? "True" : "False";
    if (IsNumber())
        return FormatNumber(*this, "");
    if (IsText())
        return text;
    if (IsList() || IsDictionary())
        return Json::Write(*this, {.objectsAsText = true});
    return object ? object->ToString() : std::string();
}

// `AreEqual` compares objects with `Equals`, and treats not-a-number as equal to itself.
bool Value::operator==(const Value& other) const {
    // The second comparison distinguishes -1 from the largest `uint64_t`, which has the same bits.
    if (IsInteger() && other.IsInteger())
        return integer == other.integer && TryAsInt64() == other.TryAsInt64();
    // An integer and a real number are compared as `double`, so 2 equals 2.0.
    if (IsNumber() && other.IsNumber())
        return AreEqual(TryAsDouble(), other.TryAsDouble());
    // Apart from numbers, values of different kinds are never equal. Null, for example, isn't
    // equal to an empty text.
    if (kind != other.kind)
        return false;
    switch (kind) {
    case ValueKind::Null: return true;
    case ValueKind::Bool: return integer == other.integer;
    case ValueKind::Text: return text == other.text;
    case ValueKind::List: return AsList() == other.AsList();
    case ValueKind::Dictionary: return AsDictionary() == other.AsDictionary();
    default: return AreEqual(object, other.object);
    }
}

// Equal numbers need the same hash, even if one is an integer and the other a real number. `CombineHashes` also turns a
// 64-bit hash into one of 32 bits, so that all its bits count.
int32_t Value::GetHashCode() const {
    if (IsNumber())
        return CombineHashes(*TryAsDouble());
    switch (kind) {
    case ValueKind::Null:
    case ValueKind::Bool: return static_cast<int32_t>(integer);
    case ValueKind::Text: return CombineHashes(text);
    // Equal lists and dictionaries have the same size. This is a weak hash, but fast.
    case ValueKind::List: return static_cast<int32_t>(list->size());
    case ValueKind::Dictionary: return dictionary->Count();
    case ValueKind::Struct: {
        const int32_t ownHash = object->GetHashCode(); // 0 if the struct doesn't define a hash.
        // Naming the class calls the function of `Object` even if the struct overrides it.
        const int32_t hashOfAddress = object->Object::GetHashCode();
        return CombineHashes(ownHash != 0 ? ownHash : hashOfAddress);
    }
    default: return CombineHashes(object);
    }
}

void PrintTo(const Value& value, std::ostream* stream) {
    *stream << Json::Write(value, {.objectsAsText = true});
}

// Even an empty list gets its own storage, so the other methods can use `items` without a check.
ListRef::ListRef() : items(std::make_shared<std::vector<Value>>()) {}

ListRef::ListRef(std::initializer_list<Value> values) : items(std::make_shared<std::vector<Value>>(values)) {}

ListRef::ListRef(std::vector<Value> values) : items(std::make_shared<std::vector<Value>>(std::move(values))) {}

Value& ListRef::operator[](int index) const {
    CheckIndex(index, Count());
    return (*items)[index];
}

// Unlike `operator[]`, this gives null for an index outside the list.
const Value& ListRef::Get(int index) const {
    return index >= 0 && index < Count() ? (*items)[index] : Value::Null();
}

// This and the other changing methods are `const`, because they change the shared items and not
// the handle.
void ListRef::Add(Value value) const {
    items->push_back(std::move(value));
}

void ListRef::Insert(int index, Value value) const {
    // The index may be equal to the count, which adds the value at the end. A list of 3 items
    // accepts 0 to 3.
    CheckIndex(index, Count() + 1);
    items->insert(begin() + index, std::move(value));
}

void ListRef::RemoveAt(int index) const {
    // The item is destroyed last, because its destructor may use this list.
    const Value removed = std::move((*this)[index]);
    // `operator[]` has already checked the index.
    items->erase(begin() + index);
}

void ListRef::Clear() const {
    // The items are destroyed after the list is empty, because their destructors may use it.
    std::vector<Value>().swap(*items);
}

bool ListRef::operator==(const ListRef& other) const {
    // The same storage is equal without comparing the items one by one.
    return IsSameAs(other) || *items == *other.items;
}

DictionaryRef::DictionaryRef() : entries(std::make_shared<Storage>()) {}

DictionaryRef::DictionaryRef(std::initializer_list<Storage::Entry> members)
    : entries(std::make_shared<Storage>(members)) {}

Value* DictionaryRef::Find(std::string_view key) const {
    return entries->Find(key);
}

const Value& DictionaryRef::Get(std::string_view key) const {
    const Value* member = Find(key);
    // The result is the same for a missing key and a stored null. `Find` can distinguish them.
    return member ? *member : Value::Null();
}

Value& DictionaryRef::At(std::string_view key) const {
    return entries->At(key);
}

Value& DictionaryRef::operator[](std::string_view key) const {
    return (*entries)[key];
}

void DictionaryRef::Set(std::string_view key, Value value) const {
    entries->Set(key, std::move(value));
}

void DictionaryRef::Add(std::string_view key, Value value) const {
    entries->Add(key, std::move(value));
}

bool DictionaryRef::Remove(std::string_view key) const {
    return entries->Remove(key);
}

void DictionaryRef::Clear() const {
    entries->Clear();
}

std::vector<std::string> DictionaryRef::Keys() const {
    return entries->Keys();
}

DictionaryRef DictionaryRef::Clone() const {
    // The new storage has its own entries, but lists and dictionaries inside them are still
    // shared.
    return DictionaryRef(Share(), std::make_shared<Storage>(*entries));
}

bool DictionaryRef::operator==(const DictionaryRef& other) const {
    return IsSameAs(other) || *entries == *other.entries;
}

} // namespace Engine
