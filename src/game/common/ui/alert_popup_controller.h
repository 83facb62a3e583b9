/*
 * Gives callers two ways to open an alert, from separate texts or from a finished argument list,
 * both using the same configured view and layer.
 */
#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/ui/alert_popup_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Shows alerts: popups with a message and one button.
class AlertPopupController : public SingletonBehaviour<AlertPopupController> {
public:
    void Show(const std::string& title, const std::string& message, const std::string& buttonText,
              const Completion<>& closeAction = {}, const PopupExtras& extras = {}) const;
    // Expects the order that `AlertPopupPopulator::BuildArgs` produces: widget data first, then
    // the packed close action.
    void Show(const ListRef& args) const;

    static void Describe(Fields<AlertPopupController>& fields);

    ViewLayerPair alertViewLayerPair;
};

} // namespace Pellory
