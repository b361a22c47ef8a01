#pragma once

#include "ui/SharedControllers.h"

namespace app {

// What the screens of the lobby, the shelter and a raid have in common. The UiManager and the pool of objects are the
// place's own, and what acts on items needs its operations. In the lobby nobody does, nor do quests speak there.
void AddScreenServices(engine::ScopeBuilder& b, ui::SharedControllers& sharedControllers,
                       ui::SharedControllers::RegistrationMode mode);

}  // namespace app
