#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "foundation/pools/poolable_object.h"
#include "runtime/enum_names.h"

namespace Engine {
class Button;
class Dropdown;
class InputField;
class Text;
} // namespace Engine

namespace Pellory {

/// The base of all elements in a mini game's editor. The object pool finds an element's prefab by the full name of its
/// class.
class MiniGameEditorField : public PoolableObject {};

class MiniGameLabelField : public MiniGameEditorField {
public:
    using PoolableObject::Setup;
    void Setup(const std::string& text, std::optional<Color> color = std::nullopt);

    static void Describe(Fields<MiniGameLabelField>& fields);

private:
    Handle<Text> label;
};

class MiniGameButton final : public MiniGameLabelField {
public:
    static void Describe(Fields<MiniGameButton>& fields);

    Callback<> OnTriggered;

protected:
    void OnCreate() override;

private:
    Handle<Button> button;
};

/// A dropdown with the members of an enumeration.
class MiniGameDropdownField final : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    template <NamedEnum E>
    void Setup(const std::string& text, E value) {
        SetupEnum(text, NamesOf(value), static_cast<int>(value));
    }

    static void Describe(Fields<MiniGameDropdownField>& fields);

    /// Receives the numeric value of the chosen enumeration member.
    Callback<void(int)> OnUpdated;

protected:
    void OnCreate() override;

private:
    void SetupEnum(const std::string& text, const EnumNames& names, int value);
    int GetEnumId(int index) const { return values.at(index); }
    void OnDropdownUpdated(int index) { OnUpdated.InvokeIfSet(GetEnumId(index)); }

    Handle<Dropdown> dropdown;
    std::vector<int> values;
};

class MiniGameTextField final : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    void Setup(const std::string& text, const std::string& inputText);
    void SetInput(const std::string& text);

    static void Describe(Fields<MiniGameTextField>& fields);

    Callback<void(const std::string&)> OnUpdated;

protected:
    void OnCreate() override;

private:
    Handle<InputField> input;
};

/// A text field for a number. It calls `OnUpdated` only if the input is a finite number.
class MiniGameFloatField : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    void Setup(const std::string& text, const std::string& inputText);
    void SetInput(const std::string& text);

    static void Describe(Fields<MiniGameFloatField>& fields);

    Callback<void(float)> OnUpdated;

protected:
    void OnCreate() override;
    virtual void OnTextSubmitted();

    static std::optional<float> NumberIn(const InputField& field);

    Handle<InputField> input;
};

class MiniGameVector2Field final : public MiniGameFloatField {
public:
    void Setup(const std::string& text, Vector2 value);

    static void Describe(Fields<MiniGameVector2Field>& fields);

    Callback<void(Vector2)> OnPairUpdated;

protected:
    void OnCreate() override;
    /// Calls `OnPairUpdated` only if both inputs are finite numbers.
    void OnTextSubmitted() override;

private:
    Handle<InputField> secondInput;
};

/// A section of a form, which the user can fold and unfold.
class MiniGameFoldoutField final : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    /// Sets the section's title, and unfolds the section.
    void Setup(const std::string& text, std::optional<Color> color = std::nullopt);
    void Toggle();
    bool IsUnfolded() const { return container->IsActiveSelf(); }
    SceneNode& Body() const { return *container; }

    static void Describe(Fields<MiniGameFoldoutField>& fields);

    Callback<> onUpdated;

protected:
    void OnCreate() override;

private:
    void Show(bool isShown);

    Handle<Button> header;
    Handle<SceneNode> icon;
    Handle<SceneNode> container;
};

} // namespace Pellory
