#pragma once

namespace ai {

// As much of the navigation mesh as the agents need: they start once it is there.
class INavmeshState {
 public:
  virtual ~INavmeshState() = default;
  virtual bool Initialized() const = 0;
  virtual void Initialize() = 0;
};

}  // namespace ai
