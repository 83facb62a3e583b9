#pragma once

#include "engine/text/input_field.h"

namespace Nuvo {

/// An input field that runs the `onEndEdit` from the XML only when the player submits the text. Listeners that code
/// adds to `onEndEdit` also run when the player cancels the edit or leaves the field.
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
