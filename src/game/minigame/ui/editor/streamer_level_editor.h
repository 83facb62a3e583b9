#pragma once

#include "game/minigame/model/level.h"
#include "game/minigame/ui/editor/editor_fields.h"

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

/// Creates the fields of a form. A field from `BindField` shows one member of a record, and writes the member when the
/// player edits the field.
class MiniGameForm {
public:
    explicit MiniGameForm(Handle<ObjectPool> pool) : pool(std::move(pool)) {}

    template <class Field>
    Handle<Field> CreateField(SceneNode& parent) const {
        return Create(parent, TypeName(typeid(Field))).template As<Field>();
    }
    void AddButton(SceneNode& parent, const std::string& label, const Callback<>& onTriggered) const;

    /// Creates a field that fits the member's type, and binds it to that member.
    template <class Record, class Member>
    void BindField(SceneNode& parent, const std::string& label, const Ref<Record>& record,
                   Member Record::* member) const {
        Bind(parent, label, (*record).*member, [record, member](const Member& value) { (*record).*member = value; });
    }

    /// Despawns a field of the form, and all fields inside it.
    static void Remove(const SceneNode& node);
    /// Despawns all fields of the form inside `parent`, but not `parent` itself.
    static void Clear(const SceneNode& parent);

private:
    Handle<MiniGameEditorField> Create(SceneNode& parent, const std::string& type) const;

    void Bind(SceneNode& parent, const std::string& label, float value, std::function<void(float)> write) const;
    void Bind(SceneNode& parent, const std::string& label, int value, const std::function<void(int)>& write) const;
    void Bind(SceneNode& parent, const std::string& label, Vector2 value, std::function<void(Vector2)> write) const;
    void Bind(SceneNode& parent, const std::string& label, const std::optional<std::string>& value,
              std::function<void(std::optional<std::string>)> write) const;

    template <NamedEnum E>
    void Bind(SceneNode& parent, const std::string& label, E value,
              const std::function<void(std::type_identity_t<E>)>& write) const {
        const Handle<MiniGameDropdownField> field = CreateField<MiniGameDropdownField>(parent);
        field->Setup(label, value);
        field->OnUpdated = {field.Get(), [write](int chosen) { write(static_cast<E>(chosen)); }};
    }

    Handle<ObjectPool> pool;
};

/// The form for one type of item. Its colour and its picture can't be edited.
class StreamerItemEditor final : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    void Setup(const Handle<ObjectPool>& editorPool, const Ref<Streamer::Item>& item, int index);

    static void Describe(Fields<StreamerItemEditor>& fields);

private:
    Handle<SceneNode> parentContainer;
};

/// The form for one level. It changes the level directly, without a copy.
class StreamerLevelEditor final : public MiniGameLabelField {
public:
    using MiniGameLabelField::Setup;
    void Setup(const Handle<ObjectPool>& editorPool, const Ref<Streamer::Level>& editedLevel, int index);

    static void Describe(Fields<StreamerLevelEditor>& fields);

private:
    void SetupEditor();
    /// Creates the whole form again, after a button has changed the level.
    void RebuildForm();

    /// Creates a section and returns the node for its contents. Whether a section is folded is remembered until the
    /// program ends.
    SceneNode& CreateFoldout(const std::string& key, SceneNode& parent, const std::string& label, Color color) const;
    void CreateTutorial(SceneNode& parent);
    void AddTrigger();
    void CreateTriggerFields(SceneNode& parent, const Ref<Streamer::BaseTrigger>& trigger);
    void CreateItems(SceneNode& parent);
    void CreateScheduledItems(SceneNode& parent);
    void CreateRequiredItems(SceneNode& parent);
    void CreateRequiredItem(SceneNode& parent, const Ref<Streamer::RequiredItem>& required, int index);
    void CreateScheduledItem(SceneNode& parent, const Ref<Streamer::ScheduledItem>& schedule,
                             const std::string& prefix) const;
    /// Creates two buttons. One copies this schedule to the default item of the editor, which serves as a clipboard.
    /// The other copies the default item to this schedule.
    void CreateCopyAndPasteButtons(SceneNode& parent, const Ref<Streamer::ScheduledItem>& schedule);
    void AddButtonThatRebuildsForm(SceneNode& parent, const std::string& label, const std::function<void()>& change);

    Handle<SceneNode> parentContainer;
    Handle<ObjectPool> pool;
    Ref<Streamer::Level> level;
    Streamer::TutorialStoryType tutorialStoryType = Streamer::TutorialStoryType::INACTIVITY;
};

} // namespace Pellory
