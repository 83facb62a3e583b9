#pragma once

#include "engine/text/input_field.h"

namespace Nuvo {

/// A field whose `onEndEdit` calls from data run only when the text is submitted. Listeners that code
/// adds still hear the end of every edit.
class InputFieldSubmitOnly : public InputField {
public:
    static void Describe(Fields<InputFieldSubmitOnly>& fields);

    bool clearOnSubmit = true;

protected:
    void OnStart() override;

private:
    void RelayIfSubmitted(std::string submitted);

    SceneEvent<std::string> boundEndEdit{this};
};

} // namespace Nuvo
