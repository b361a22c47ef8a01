#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace core {
class IEventPublisher;
}

namespace ui {

// On windows and buttons that quests and scripts wait for: tells of them under the id by which the design data knows
// them. A window is told of when its object is shown or hidden, a button when it is pressed.
class ViewInteractionTracker final : public engine::Component {
 public:
  ENGINE_TYPE(ViewInteractionTracker)

  // Where all trackers tell it: the client that was started last. It has to take itself back before it ends, which does
  // nothing once there is another one.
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
