#pragma once

#include "core/events/GameEventArgs.h"

// What screens tell each other and the client's services. Those that quests know of stand in meta/events and
// meta/guidance.
namespace ui {

// The last message box, or other modal screen, is gone.
class AllPopupMessageClosedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AllPopupMessageClosedEventArgs)
};

}  // namespace ui
