#pragma once

namespace items {
class IReadOnlyAttributeHost;
class PowerGeneratorComponent;
}  // namespace items

// The power generator of a shelter: a module whose durability is its fuel.
namespace meta::PowerGeneratorUtils {

struct Run {
  float BoostCoefficient = 1;  // speed of connected modules, averaged over the time
  bool RanOutOfFuel = false;   // within the time
};
// Uses up the fuel for `deltaTime` seconds, which mustn't be negative. The generator may be null.
Run RunDuringTime(float deltaTime, const items::IReadOnlyAttributeHost& attributeHost,
                  const items::PowerGeneratorComponent* powerGenerator);

}  // namespace meta::PowerGeneratorUtils
