#pragma once

#include "observation/observable.h"
#include "runtime/fields.h"

namespace Nuvo {

/// Makes observers that write down what they hear.
class Journal : public Object {
public:
    /// An observer whose entry is `name`, followed by each argument as JSON.
    template <class... Args>
    ObserverCallback<Args...> Entry(std::string name) {
        return {this, [this, name](const Args&... arguments) { Write((name + ... + (" " + ToJson(arguments)))); }};
    }

    void Write(const std::string& entry) { entries.push_back(entry); }

    /// The entries since the last call, joined by "; ".
    std::string Take() { return Join(std::exchange(entries, {}), "; "); }

private:
    std::vector<std::string> entries;
};

} // namespace Nuvo
