/*
 * Reads and writes a JSON object as a whole file. Both ways of loading treat a missing file as
 * empty and share `TryRead`. They differ when it returns nothing: `Load` moves the file aside and
 * goes on with no values, while `LoadOrThrow` leaves it in place.
 */
#include "platform/storage/json_file.h"

#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/json.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

std::optional<DictionaryRef> TryRead(const fs::path& path) {
    try {
        // Valid JSON that isn't an object, such as a list, also counts as damaged.
        return Json::Parse(ReadFile(path)).TryAs<DictionaryRef>();
    } catch (const Error&) {
        // The error isn't logged, because its message could contain a secret.
        return std::nullopt;
    }
}

} // namespace

DictionaryRef JsonFile::Load() {
    if (!fs::exists(path))
        return {};
    if (const std::optional<DictionaryRef> values = TryRead(path))
        return *values;
    RenameDamagedFile();
    return {};
}

DictionaryRef JsonFile::LoadOrThrow() const {
    if (!fs::exists(path))
        return {};
    if (const std::optional<DictionaryRef> values = TryRead(path))
        return *values;
    throw IoError(Format("The file {0} is damaged or cannot be read.", path.string()));
}

void JsonFile::Save(const DictionaryRef& values) {
    WriteFileAtomically(path, Json::Write(values, {.indented = true}), access);
}

void JsonFile::Delete() {
    // If there is no file, `remove` just returns false.
    fs::remove(path);
}

void JsonFile::RenameDamagedFile() {
    fs::path aside = path.string() + ".damaged";
    // `rename` would replace an existing file, so this looks for a free name. If
    // "secrets.json.damaged" is taken, "secrets.json.damaged-2" is next.
    for (int number = 2; fs::exists(aside); ++number)
        aside = Format("{0}.damaged-{1}", path.string(), number);
    fs::rename(path, aside);
    Console::LogWarning(Format("{0} is damaged and was set aside as {1}", path.string(), aside.filename().string()));
}

} // namespace Engine
