#pragma once

namespace items {
class IReadOnlyAttributeHost;
class PowerGeneratorComponent;
}  // namespace items

// The generator of a shelter: a module whose durability is its fuel.
namespace meta::PowerGeneratorUtils {

struct Run {
  float BoostCoefficient = 1;  // how much faster connected modules craft, over the whole time
  bool RanOutOfFuel = false;   // just now
};
// Burns the fuel of so many seconds, which mustn't be negative. The generator may be null.
Run RunDuringTime(float deltaTime, const items::IReadOnlyAttributeHost& attributeHost,
                  const items::PowerGeneratorComponent* powerGenerator);

}  // namespace meta::PowerGeneratorUtils
