#pragma once

#include <cstdint>

namespace items {

class IReadOnlyAttributeHost;

// A player's attributes, and the weight that the player's character carries, in kilograms.
class IAttributesDataProvider {
 public:
  virtual ~IAttributesDataProvider() = default;

  virtual const IReadOnlyAttributeHost& GetAttributeHost() const = 0;
  virtual float GetCarryingWeightLimit() const = 0;
  virtual float GetCarryingWeight() const = 0;
  virtual int32_t GetOverweightLevel() const = 0;
};

}  // namespace items
