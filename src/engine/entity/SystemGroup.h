#pragma once

#include <memory>
#include <vector>

#include "engine/entity/System.h"

namespace engine {

// Decides how often a group runs in an update.
class IRateManager {
 public:
  virtual ~IRateManager() = default;
  // Called before each run of the group, until it returns false. It may push a world time when it returns true, and has
  // to pop that time at the next call.
  virtual bool ShouldUpdate(SystemGroup& group) = 0;
};

// A system that runs other systems in order. Derived groups can run code before and after their members, or run them
// several times: override OnUpdate and call UpdateMembers. Members stop together with their group.
class SystemGroup : public System {
 public:
  ENGINE_TYPE(SystemGroup)
  ~SystemGroup() override;

  // Changes take effect at the group's next update. A system can only be in one group.
  void Append(System& system);
  // Adds the system directly after the other one, as far as the rules of the systems allow.
  void InsertAfter(const System& other, System& system);
  void Remove(System& system);

  // Returns the members in the order in which they run.
  std::vector<System*> Members();

  // Null: the group runs once in each update.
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
  std::vector<System*> _sorted;  // null: removed during an update
  std::unique_ptr<IRateManager> _rateManager;
  bool _isSorted = true;
  int _updates = 0;  // the number of nested updates
};

// The groups of every world, in the order in which they run. Replication and physics add their own groups. Here, frames
// of a server are only those with a due tick: it rests in the others.

// Reads received data: at the start of a frame and before each further tick, even while other groups are disabled.
class ReceiveGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ReceiveGroup)
};
// Runs once a frame, before the ticks of a server.
class InitializationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(InitializationGroup)
};
// Runs once a frame on clients, once for each due tick on servers. Members without rules run before the input group.
class SimulationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(SimulationGroup)
};
// A part of the simulation group on clients: reads the player's input.
class InputGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(InputGroup)
  static void Place(SystemPlace& p) { p.Yields(); }

 private:
  void OnUpdate() override;
};
// A part of the simulation group: runs any number of fixed steps, decided by its rate manager.
class FixedStepGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(FixedStepGroup)
  static void Place(SystemPlace& p) { p.After("InputGroup").After("ReplicaGroup"); }
};
// A part of the simulation group: calculates the places of entities in the world (Transforms.h).
class TransformGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(TransformGroup)
  static void Place(SystemPlace& p) { p.After("FixedStepGroup").Yields(); }
};
// A part of the simulation group, after the transform group.
class LateSimulationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(LateSimulationGroup)
  static void Place(SystemPlace& p) { p.After("TransformGroup").Yields(); }
};
// Runs once a frame on full clients.
class PresentationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(PresentationGroup)
};

}  // namespace engine
