#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace core {
class IEventPublisher;
}

namespace ui {

// Belongs on windows and buttons that quests and scripts wait for: publishes an event with the element's id in the
// design data when a window is shown or hidden, or a button is pressed.
class ViewInteractionTracker final : public engine::Component {
 public:
  ENGINE_TYPE(ViewInteractionTracker)

  // Sets where all trackers publish their events: at the client that was started last. A client has to remove its event
  // manager before it ends, which does nothing if another client has replaced it.
  static void SetEventManager(core::IEventPublisher& eventManager) { _eventManager = &eventManager; }
  static void RemoveEventManager(const core::IEventPublisher& eventManager);

  void OnEnable() override;
  void OnDisable() override;

 private:
  static inline core::IEventPublisher* _eventManager = nullptr;

  int32_t _uiElementId = 0;
  bool _trackOnOpen = false;
  bool _trackOnClose = false;
  bool _trackOnClick = false;
};

}  // namespace ui
