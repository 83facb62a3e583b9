/*
 * Builds the form in which a streamer level is edited in place, out of fields spawned from an
 * object pool. Each bound field holds a reference to its record and writes an edit straight into
 * it, without touching the rest of the form. Buttons that change lists or copy schedules change
 * the data first and then clear and rebuild the whole form, so that labels, sections and fields
 * match it again. Two things outlive an editor and are shared by all of them: the folding state of
 * the sections, and the default schedule.
 */
#include "game/minigame/ui/editor/streamer_level_editor.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/pools/object_pool.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/text.h"

#include <algorithm>

namespace Pellory {

using namespace Streamer;
using Form = MiniGameForm;

namespace {

constexpr Color yellow{1, 0.92156863f, 0.015686275f, 1};
constexpr Color green{0, 1, 0, 1};
constexpr Color red{1, 0, 0, 1};

/// Spaces before the labels of fields. The fields for the schedule of a bonus item are indented further.
constexpr const char* indent = "  ";
constexpr const char* bonusIndent = "     ";
constexpr size_t maxRequiredItems = 3;

/// Maps the key of each section to whether the section is folded.
Dictionary<std::string, bool> foldoutPreferences;

/// The schedule of the "Default Item", which belongs to no level. The user copies values to it, and pastes them into
/// other schedules.
const Ref<ScheduledItem>& DefaultSchedule() {
    // Created at the first call and kept until the program ends. Every editor gets this same
    // object, so values copied in one level can be pasted in another.
    static const Ref<ScheduledItem> item = New<ScheduledItem>();
    return item;
}

/// Copies all values of a schedule, except its link to an item of the level.
void CopySchedule(ScheduledItem& target, const ScheduledItem& source) {
    // The assignment below overwrites the link as well, so the link is kept here and put back
    // afterwards. Without this, a paste would also point the target to the source's item.
    const Ref<Item> item = target.item;
    target = source;
    target.item = item;
}

// Returns null for a value outside the listed ones, which `AddTrigger` checks. The three kinds of
// first spawn share one class, so their triggers start out alike, whichever of them was chosen.
Ref<BaseTrigger> NewTrigger(TutorialStoryType type) {
    switch (type) {
    case TutorialStoryType::INACTIVITY: return New<InactivityTrigger>();
    case TutorialStoryType::FIRST_BONUS: return New<FirstBonusTrigger>();
    case TutorialStoryType::FIRST_NEGATIVE_SCORE: return New<FirstNegativeScoreTrigger>();
    case TutorialStoryType::FIRST_SPAWN_NEGATIVE:
    case TutorialStoryType::FIRST_SPAWN_POSITIVE:
    case TutorialStoryType::FIRST_SPAWN_SPECIAL:
        // The user chooses the category of the item afterwards, in the trigger's field "type".
        return New<FirstSpawnTrigger>();
    }
    return nullptr;
}

} // namespace

Handle<MiniGameEditorField> Form::Create(SceneNode& parent, const std::string& type) const {
    const Handle<MiniGameEditorField> field = pool->Spawn<MiniGameEditorField>(type);
    field->Node().SetParent(&parent, Keep::Local);
    return field;
}

void Form::AddButton(SceneNode& parent, const std::string& label, const Callback<>& onTriggered) const {
    const Handle<MiniGameButton> button = CreateField<MiniGameButton>(parent);
    button->Setup(label);
    button->OnTriggered = onTriggered;
}

void Form::Bind(SceneNode& parent, const std::string& label, float value, std::function<void(float)> write) const {
    const Handle<MiniGameFloatField> field = CreateField<MiniGameFloatField>(parent);
    field->Setup(label, ToText(value));
    field->OnUpdated = {field.Get(), std::move(write)};
}

void Form::Bind(SceneNode& parent, const std::string& label, int value, const std::function<void(int)>& write) const {
    const Handle<MiniGameFloatField> field = CreateField<MiniGameFloatField>(parent);
    field->Setup(label, ToText(value));
    // Whole numbers use the same field as fractions, and it reports a float. Halves go to the even
    // neighbour, so 2.5 gives 2 and 3.5 gives 4. A number too large for an int, such as 3e9, ends
    // at the largest int, where a plain cast would be undefined.
    field->OnUpdated = {field.Get(), [write](float number) { write(SaturatingCast<int>(RoundHalfToEven(number))); }};
}

void Form::Bind(SceneNode& parent, const std::string& label, Vector2 value, std::function<void(Vector2)> write) const {
    const Handle<MiniGameVector2Field> field = CreateField<MiniGameVector2Field>(parent);
    field->Setup(label, value);
    field->OnPairUpdated = {field.Get(), std::move(write)};
}

// A member without a value is shown as an empty text. Each edit passes on a text, so after the
// first one the member has a value, and no edit in this field takes it away again.
void Form::Bind(SceneNode& parent, const std::string& label, const std::optional<std::string>& value,
                std::function<void(std::optional<std::string>)> write) const {
    const Handle<MiniGameTextField> field = CreateField<MiniGameTextField>(parent);
    field->Setup(label, value.value_or(""));
    field->OnUpdated = {field.Get(), [write](const std::string& text) { write(text); }};
}

void Form::Remove(const SceneNode& node) {
    // Despawns children before their parents. Otherwise, a section of the form would return to the pool with its fields
    // still inside.
    auto fields = node.GetComponentsInChildren<BasePoolableObject>(Inactive::Include);
    std::ranges::reverse(fields);
    for (const Handle<BasePoolableObject>& field : fields)
        field->Despawn();
}

// Walks over a copy of the list of children, because despawning may take nodes out of `parent`
// during the loop.
void Form::Clear(const SceneNode& parent) {
    const std::vector<Ref<SceneNode>> children = parent.Children();
    for (const Ref<SceneNode>& child : children)
        Remove(*child);
}

void StreamerItemEditor::Describe(Fields<StreamerItemEditor>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("container", &StreamerItemEditor::parentContainer);
}

void StreamerItemEditor::Setup(const Handle<ObjectPool>& editorPool, const Ref<Item>& item, int index) {
    Setup(Format("Item {0}", index));
    const Form form(editorPool);
    form.BindField(*parentContainer, "type", item, &Item::type);
    form.BindField(*parentContainer, "size", item, &Item::size);
    form.BindField(*parentContainer, "points", item, &Item::points);
}

void StreamerLevelEditor::Describe(Fields<StreamerLevelEditor>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("container", &StreamerLevelEditor::parentContainer);
}

// Sets the pool and the level before `SetupEditor`, which reads both. Nothing is cleared here, so
// the container must be empty: fields left from another level would go on writing to that level.
void StreamerLevelEditor::Setup(const Handle<ObjectPool>& editorPool, const Ref<Level>& editedLevel, int index) {
    Setup(Format("Level {0}", index));
    pool = editorPool;
    level = editedLevel;
    SetupEditor();
}

void StreamerLevelEditor::SetupEditor() {
    SceneNode& body = *parentContainer;
    const Form form(pool);
    form.BindField(body, "durationInSeconds", level, &Level::durationInSeconds);
    form.BindField(body, "targetPoints", level, &Level::targetPoints);
    CreateTutorial(body);
    // The default item doesn't belong to the level. Each scheduled item has buttons to copy its values there or to take
    // over the default ones. The default item has the index 0, like the first scheduled item, so the editor remembers
    // for both together whether they are folded.
    CreateScheduledItem(CreateFoldout("scheduled_item_foldout_0", body, "Default Item: 0", green), DefaultSchedule(),
                        indent);
    CreateItems(body);
    CreateScheduledItems(body);
    CreateRequiredItems(body);
}

// The old fields go first, or the form would appear twice. `Initialize` comes before the new
// fields, because they read the level's values when they are created and would miss any change it
// makes.
void StreamerLevelEditor::RebuildForm() {
    Form::Clear(*parentContainer);
    level->Initialize();
    SetupEditor();
}

// The key is separate from the label, because labels contain counts: when "Scheduled Items: 3"
// becomes "Scheduled Items: 4", the state stays under "scheduled_items_foldout". The keys don't
// name the level, so all levels share these states.
SceneNode& StreamerLevelEditor::CreateFoldout(const std::string& key, SceneNode& parent, const std::string& label,
                                              Color color) const {
    const Handle<MiniGameFoldoutField> foldout = Form(pool).CreateField<MiniGameFoldoutField>(parent);
    foldout->Setup(label, color);
    // The call of `Toggle` below doesn't come from the user. So it must not reach the callback that a field from the
    // pool may still have.
    foldout->onUpdated = nullptr;
    // A section seen for the first time starts folded. `TryAdd` leaves an existing entry alone, so
    // a rebuild keeps the user's choice.
    foldoutPreferences.TryAdd(key, true);
    const bool isFolded = foldoutPreferences.At(key);
    // `Setup` has unfolded the section.
    if (isFolded)
        foldout->Toggle();
    // The map stores whether the section is folded, hence the negation. The key is captured by
    // value, since the caller's string may be a temporary.
    foldout->onUpdated = {foldout.Get(),
                          [key, field = foldout.Get()] { foldoutPreferences.Set(key, !field->IsUnfolded()); }};
    return foldout->Body();
}

void StreamerLevelEditor::AddButtonThatRebuildsForm(SceneNode& parent, const std::string& label,
                                                    const std::function<void()>& change) {
    // `change` runs first, so that the new form shows its result. `RebuildForm` has to stay last,
    // because it despawns the very button whose callback is running. `change` is captured by
    // value, as the caller's function object may be gone by the time of the press.
    Form(pool).AddButton(parent, label, {this, [this, change] {
                                             change();
                                             RebuildForm();
                                         }});
}

void StreamerLevelEditor::CreateTutorial(SceneNode& parent) {
    const std::vector<Ref<BaseTrigger>>& triggers = level->tutorial->triggers;
    SceneNode& body = CreateFoldout("tutorial_foldout", parent, Format("Tutorials: {0}", triggers.size()), yellow);
    // The user chooses the type of the next trigger here.
    const Handle<MiniGameDropdownField> typeField = Form(pool).CreateField<MiniGameDropdownField>(body);
    // `tutorialStoryType` belongs to the editor and not to the level, so the dropdown shows the
    // last choice again after a rebuild.
    typeField->Setup("Trigger", tutorialStoryType);
    typeField->OnUpdated = {this, [this](int chosen) { tutorialStoryType = static_cast<TutorialStoryType>(chosen); }};
    AddButtonThatRebuildsForm(body, "Add New Trigger", [this] { AddTrigger(); });
    for (const Ref<BaseTrigger>& trigger : triggers)
        CreateTriggerFields(body, trigger);
}

void StreamerLevelEditor::AddTrigger() {
    if (const Ref<BaseTrigger> trigger = NewTrigger(tutorialStoryType))
        level->tutorial->triggers.push_back(trigger);
}

void StreamerLevelEditor::CreateTriggerFields(SceneNode& parent, const Ref<BaseTrigger>& trigger) {
    const Form form(pool);
    // The compiler warns about `typeid(*trigger)`.
    const BaseTrigger& triggerObject = *trigger;
    form.CreateField<MiniGameLabelField>(parent)->Setup(Format("Trigger: `{0}`", ShortTypeName(typeid(triggerObject))));
    // A trigger that matches none of these casts gets only its label and the button that deletes
    // it.
    if (const auto inactivity = trigger.As<InactivityTrigger>()) {
        form.BindField(parent, "delay", inactivity, &InactivityTrigger::delay);
    } else if (const auto bonus = trigger.As<FirstBonusTrigger>()) {
        form.BindField(parent, "delay", bonus, &FirstBonusTrigger::delay);
    } else if (const auto spawn = trigger.As<FirstSpawnTrigger>()) {
        form.BindField(parent, "delay", spawn, &FirstSpawnTrigger::delay);
        form.BindField(parent, "type", spawn, &FirstSpawnTrigger::type);
    }
    // The lambda needs its own copy of the reference. `trigger` refers to an element of the very
    // list from which `std::erase` removes it, and shifting the elements would change what is
    // being compared.
    AddButtonThatRebuildsForm(parent, "Delete", [this, trigger] { std::erase(level->tutorial->triggers, trigger); });
}

void StreamerLevelEditor::CreateItems(SceneNode& parent) {
    SceneNode& body = CreateFoldout("items_foldout", parent, Format("Items: {0}", level->items.size()), yellow);
    for (int index = 0; const Ref<Item>& item : level->items)
        Form(pool).CreateField<StreamerItemEditor>(body)->Setup(pool, item, index++);
}

void StreamerLevelEditor::CreateScheduledItems(SceneNode& parent) {
    std::vector<Ref<ScheduledItem>>& items = level->scheduledItems;
    SceneNode& body =
        CreateFoldout("scheduled_items_foldout", parent, Format("Scheduled Items: {0}", items.size()), yellow);
    // The lambdas for these buttons capture the list itself by reference. It lies inside the
    // level, so that level has to stay alive as long as the buttons can be pressed.
    AddButtonThatRebuildsForm(body, "Add New Scheduled Item", [&items] { items.push_back(New<ScheduledItem>()); });
    for (int index = 0; const Ref<ScheduledItem>& item : items) {
        AddButtonThatRebuildsForm(body, Format("Remove #{0}", index), [&items, item] { std::erase(items, item); });
        CreateCopyAndPasteButtons(body, item);
        // The folding state follows the position, not the item. When #1 of three is removed, the
        // former #2 becomes #1 and takes over the state under "scheduled_item_foldout_1". The
        // buttons above are created outside this section, so folding it doesn't fold them.
        CreateScheduledItem(CreateFoldout(Format("scheduled_item_foldout_{0}", index), body, ToText(index), green),
                            item, indent);
        ++index;
    }
}

// Both directions rebuild the form, since the fields read their record only when they are created
// and would go on showing the old values.
void StreamerLevelEditor::CreateCopyAndPasteButtons(SceneNode& parent, const Ref<ScheduledItem>& schedule) {
    AddButtonThatRebuildsForm(parent, "Paste Default", [schedule] { CopySchedule(*schedule, *DefaultSchedule()); });
    AddButtonThatRebuildsForm(parent, "Copy To Default", [schedule] { CopySchedule(*DefaultSchedule(), *schedule); });
}

/// Creates the form fields with which `schedule` is edited.
void StreamerLevelEditor::CreateScheduledItem(SceneNode& parent, const Ref<ScheduledItem>& schedule,
                                              const std::string& prefix) const {
    const Form form(pool);
    // Generic, because the members differ in type, and each call picks the `Bind` overload for its
    // member. The schedule's link to an item gets no field.
    const auto bind = [&](const char* name, auto member) { form.BindField(parent, prefix + name, schedule, member); };
    bind("type", &ScheduledItem::type);
    bind("horizontalLoopDuration", &ScheduledItem::horizontalLoopDuration);
    bind("horizontalOffsetRange", &ScheduledItem::horizontalOffsetRange);
    bind("horizontalStartPositionRange", &ScheduledItem::horizontalStartPositionRange);
    bind("verticalStartPositionRange", &ScheduledItem::verticalStartPositionRange);
    bind("verticalTargetType", &ScheduledItem::verticalTargetType);
    bind("verticalTargetRange", &ScheduledItem::verticalTargetRange);
    bind("delayTimeline", &ScheduledItem::delayTimeline);
    bind("startDelay", &ScheduledItem::startDelay);
    bind("durationRange", &ScheduledItem::durationRange);
    bind("spawnRateRange", &ScheduledItem::spawnRateRange);
    bind("totalItems", &ScheduledItem::totalItems);
    bind("preWarmupCount", &ScheduledItem::preWarmupCount);
}

void StreamerLevelEditor::CreateRequiredItems(SceneNode& parent) {
    std::vector<Ref<RequiredItem>>& items = level->requiredItems;
    SceneNode& body =
        CreateFoldout("required_items_foldout", parent, Format("Required Items: {0}", items.size()), yellow);
    // With two items the button still adds a third, and the rebuild that follows leaves the button
    // out. It returns once fewer than three remain. A level that already has more is still listed
    // in full.
    if (items.size() < maxRequiredItems)
        AddButtonThatRebuildsForm(body, "Add New Required Item", [&items] { items.push_back(New<RequiredItem>()); });
    for (int index = 0; const Ref<RequiredItem>& item : items) {
        AddButtonThatRebuildsForm(body, Format("Remove #{0}", index), [&items, item] { std::erase(items, item); });
        CreateRequiredItem(body, item, index++);
    }
}

void StreamerLevelEditor::CreateRequiredItem(SceneNode& parent, const Ref<RequiredItem>& required, int index) {
    SceneNode& body =
        CreateFoldout(Format("required_item_foldout_{0}", index), parent, Format("Required Item: {0}", index), red);
    const Form form(pool);
    const auto bind = [&](const char* name, auto member) {
        form.BindField(body, std::string(indent) + name, required, member);
    };
    bind("type", &RequiredItem::type);
    bind("count", &RequiredItem::count);
    bind("bonusCount", &RequiredItem::bonusCount);
    bind("bonusPoints", &RequiredItem::bonusPoints);
    bind("bonusSize", &RequiredItem::bonusSize);
    // `bonusItem` must be set by now, as its members are read right away. Its fields share the
    // section of the required item, and only the wider indent sets them apart.
    CreateCopyAndPasteButtons(body, required->bonusItem);
    CreateScheduledItem(body, required->bonusItem, bonusIndent);
}

const Registration streamerLevelEditor([](TypeRegistry& types) {
    types.Add<StreamerLevelEditor>().Add<StreamerItemEditor>();
});

} // namespace Pellory
