/*
 * Holds the single current environment and lets enabled settings components overwrite it. The
 * components are listed in the order of enabling: the last one determines the values, and when it
 * is disabled, the one before it takes over, or the defaults if none is left.
 */
#include "engine/render/Environment.h"

#include "engine/render/OwnMaterial.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

Environment& Environment::Get() {
  static Environment environment;
  return environment;
}

Material* Environment::OwnSky() {
  return sky ? &OwnMaterial(sky, _ownSky) : nullptr;
}

void Environment::Describe(TypeBuilder<Environment>& t) {
  t.Field("hasFog", &Environment::hasFog);
  t.Field("fogColor", &Environment::fogColor);
  t.Field("fogStart", &Environment::fogStart);
  t.Field("fogEnd", &Environment::fogEnd);
  t.Field("ambient", &Environment::ambient);
  t.Field("sky", &Environment::sky);
}

void EnvironmentSettings::Describe(TypeBuilder<EnvironmentSettings>& t) {
  t.Base<Component>();
  t.Field("values", &EnvironmentSettings::_values);
}

namespace {

std::vector<const EnvironmentSettings*> enabled;

}  // namespace

void EnvironmentSettings::OnEnable() {
  enabled.push_back(this);
  // This is a copy: later changes to the current environment don't reach the component and are
  // lost when values are applied again.
  Environment::Get() = _values;
}
void EnvironmentSettings::OnDisable() {
  // Has to be checked before the removal. Disabling a component that isn't the last leaves the
  // current environment untouched.
  const bool wasLast = enabled.back() == this;
  std::erase(enabled, this);
  if (wasLast) Environment::Get() = enabled.empty() ? Environment() : enabled.back()->_values;
}

}  // namespace engine
