#pragma once

#include <memory>
#include <vector>

#include "engine/entity/System.h"

namespace engine {

// Decides how often a group runs.
class IRateManager {
 public:
  virtual ~IRateManager() = default;
  // Asked before each run of the group, until it says no. It may push a world time when it says yes, and has to pop it
  // when it is asked the next time.
  virtual bool ShouldUpdate(SystemGroup& group) = 0;
};

// A system that runs other systems in order. Derived ones may run code before and after their members, or run them
// several times: override OnUpdate and call UpdateMembers. Members stop with their group.
class SystemGroup : public System {
 public:
  ENGINE_TYPE(SystemGroup)
  ~SystemGroup() override;

  // These take effect with the group's next update. A system belongs to one group at a time.
  void Append(System& system);
  // Right behind the other one, as far as the systems' own constraints allow.
  void InsertAfter(const System& other, System& system);
  void Remove(System& system);

  // In the order in which they run.
  std::vector<System*> Members();

  // Null: once in each update.
  void SetRateManager(std::unique_ptr<IRateManager> manager) { _rateManager = std::move(manager); }
  IRateManager* RateManager() const { return _rateManager.get(); }

 protected:
  void OnUpdate() override { UpdateMembers(); }
  void UpdateMembers();

 private:
  friend class SystemOrder;

  void RunUpdate() override;
  void RunStop() override;
  void Insert(size_t place, System& system);
  void Sort();

  std::vector<System*> _added;   // in order of addition
  std::vector<System*> _sorted;  // null: left during an update
  std::unique_ptr<IRateManager> _rateManager;
  bool _isSorted = true;
  int _updates = 0;  // under way
};

// The groups that every world has, in the order in which they run. Replication and physics bring those that only they
// fill.

// Reads what has come: once at the start of a frame and before each further tick, even while other groups are off.
class ReceiveGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ReceiveGroup)
};
// Once a frame, with the frame's step.
class InitializationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(InitializationGroup)
};
// On clients once a frame, on servers once for each due tick. Members without constraints run before the input group.
class SimulationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(SimulationGroup)
};
// Inside the simulation group: reads the player's input, on clients only.
class InputGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(InputGroup)
  static void Place(SystemPlace& p) { p.Yields(); }

 private:
  void OnUpdate() override;
};
// Inside the simulation group: 0 to n fixed steps, as its rate manager says.
class FixedStepGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(FixedStepGroup)
  static void Place(SystemPlace& p) { p.After("InputGroup").After("ReplicaGroup"); }
};
// Inside the simulation group: places entities in the world (Transforms.h).
class TransformGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(TransformGroup)
  static void Place(SystemPlace& p) { p.After("FixedStepGroup").Yields(); }
};
// Inside the simulation group, after the transforms.
class LateSimulationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(LateSimulationGroup)
  static void Place(SystemPlace& p) { p.After("TransformGroup").Yields(); }
};
// Once a frame, on full clients.
class PresentationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(PresentationGroup)
};

}  // namespace engine
