#pragma once

namespace ai {

// The state of the navigation mesh, for the agents: they start when the mesh is initialized.
class INavmeshState {
 public:
  virtual ~INavmeshState() = default;
  virtual bool Initialized() const = 0;
  virtual void Initialize() = 0;
};

}  // namespace ai
