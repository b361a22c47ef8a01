#pragma once

namespace battle {
struct IsDeadEvent;
struct RemoteDamageEvent;
}  // namespace battle

namespace ui {

// Hears of the hits and kills by the player's character, each once.
class IDamageEventProcessor {
 public:
  virtual ~IDamageEventProcessor() = default;
  virtual void AddRegisteredHit(const battle::RemoteDamageEvent& registeredHit) = 0;
  virtual void AddRegisteredKill(const battle::IsDeadEvent& registeredKill) = 0;
};

}  // namespace ui
