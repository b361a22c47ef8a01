#pragma once

#include "ui/SharedControllers.h"

namespace app {

// Adds the services that the screens of the lobby, the shelter and a raid share. Each place adds its own UiManager and
// pool of objects and, except for the lobby, its operations for items. The lobby has no quest dialogues either.
void AddScreenServices(engine::ScopeBuilder& b, ui::SharedControllers& sharedControllers,
                       ui::SharedControllers::RegistrationMode mode);

}  // namespace app
