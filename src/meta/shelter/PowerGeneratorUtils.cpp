/*
 * Computes how much a stretch of time gains from the generator, and burns the fuel for it. Time
 * with fuel counts at the boosted value, the rest at the attribute's base value, and the result is
 * their average weighted by time.
 */
#include "meta/shelter/PowerGeneratorUtils.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/model/Item.h"

namespace meta::PowerGeneratorUtils {

using items::AttributeId;

static bool HasFuel(const items::DurabilityComponent& tank) {
  return tank.Durability() >= engine::kSmallestFloat;
}

Run RunDuringTime(float deltaTime, const items::IReadOnlyAttributeHost& attributeHost,
                  const items::PowerGeneratorComponent* powerGenerator) {
  if (deltaTime < 0) throw engine::Argument("deltaTime");
  const float unpowered = attributeHost.TryGetFloatBaseValue(AttributeId::PowerGenerator_BoostCoeficient).value_or(1);
  auto* tank = powerGenerator && powerGenerator->ModulesCount() > 0
                   ? powerGenerator->Owner().GetComponent<items::DurabilityComponent>()
                   : nullptr;
  // A tank that is already empty reports false, as it didn't run out within this time. Zero time
  // has to leave here, because the average divides by deltaTime.
  if (!tank || !HasFuel(*tank) || deltaTime == 0) return {unpowered, false};

  const float powered = attributeHost.TryGetFloatValue(AttributeId::PowerGenerator_BoostCoeficient).value_or(unpowered);
  const float consumption = attributeHost.TryGetFloatValue(AttributeId::PowerGenerator_FuelConsumption).value_or(1) *
                            static_cast<float>(powerGenerator->ModulesCount());
  // With 10 fuel, 2 modules and a rate of 1, consumption is 2, so 10 seconds have 5 powered ones.
  // Factors of 1.5 and 1 then average to 1.25.
  const float poweredTime = consumption > 0 ? std::min(tank->Durability() / consumption, deltaTime) : deltaTime;
  tank->Decrease(consumption * deltaTime);
  return {(poweredTime * powered + (deltaTime - poweredTime) * unpowered) / deltaTime, !HasFuel(*tank)};
}

}  // namespace meta::PowerGeneratorUtils
