#pragma once

#include "observation/observable.h"
#include "runtime/fields.h"

namespace Nuvo {

/// Records which observers have run, and with which arguments.
class Journal : public Object {
public:
    /// Returns an observer that writes an entry each time it runs: `name`, followed by the observer's arguments as
    /// JSON.
    template <class... Args>
    ObserverCallback<Args...> Entry(std::string name) {
        return {this, [this, name](const Args&... arguments) { Write((name + ... + (" " + ToJson(arguments)))); }};
    }

    void Write(const std::string& entry) { entries.push_back(entry); }

    /// Returns the entries since the last call of `Take`, joined by "; ".
    std::string Take() { return Join(std::exchange(entries, {}), "; "); }

private:
    std::vector<std::string> entries;
};

} // namespace Nuvo
