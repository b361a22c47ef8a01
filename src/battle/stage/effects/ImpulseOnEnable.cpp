/*
 * Generates an impulse at the start and at later enables; the flag keeps an enable that comes
 * before OnStart from adding another.
 */
#include "battle/stage/effects/ImpulseOnEnable.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void ImpulseOnEnable::Describe(engine::TypeBuilder<ImpulseOnEnable>& t) {
  t.Base<engine::Component>();
  t.Field("_source", &ImpulseOnEnable::_source);
}

void ImpulseOnEnable::OnStart() {
  _started = true;
  _source->Generate();
}

void ImpulseOnEnable::OnEnable() {
  if (_started) _source->Generate();
}

}  // namespace battle
