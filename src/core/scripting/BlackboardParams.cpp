/*
 * Describes the parameter types to the type system, and applies the settings that give a script's
 * variables their start values. Where a type wraps its fields in ReadonlyData, the outer
 * description registers just `_data`, and the nested one registers the fields themselves.
 */
#include "core/scripting/BlackboardParams.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace core {

// Matches the `extern template` in the header, which keeps other source files from instantiating
// the untyped parameter themselves. The Describe functions need the complete TypeBuilder, hence
// the include above.
template struct BlackboardPropertyParam<>;

void Describe(engine::TypeBuilder<PlayerSelectionType>& t) {
  using Type = PlayerSelectionType;
  t.Value("Nobody", Type::Nobody).Value("SpecificPlayer", Type::SpecificPlayer);
  t.Value("AnyHumanPlayer", Type::AnyHumanPlayer).Value("AnyAiPlayer", Type::AnyAiPlayer);
  t.Value("Anyone", Type::Anyone);
}

void PlayerPropertyParam::Describe(engine::TypeBuilder<PlayerPropertyParam>& t) {
  t.TypeId("PlayerPropertyParam");
  t.Field("_data", &PlayerPropertyParam::_data);
}

void PlayerPropertyParam::ReadonlyData::Describe(engine::TypeBuilder<ReadonlyData>& t) {
  t.Field("PlayerType", &ReadonlyData::PlayerType);
  t.Field("PropertyId", &ReadonlyData::PropertyId);
}

BlackboardPropertySettings::BlackboardPropertySettings(const UniqueId& propertyId,
                                                       std::shared_ptr<const IBlackboardProperty> propertyValue)
    : _data{propertyId, std::move(propertyValue)} {}

void BlackboardPropertySettings::Describe(engine::TypeBuilder<BlackboardPropertySettings>& t) {
  t.TypeId("BlackboardPropertySettings").Implements<IBlackboardPropertySettings>();
  t.Field("_data", &BlackboardPropertySettings::_data);
}

void BlackboardPropertySettings::ReadonlyData::Describe(engine::TypeBuilder<ReadonlyData>& t) {
  t.Field("PropertyId", &ReadonlyData::PropertyId);
  t.Field("PropertyValue", &ReadonlyData::PropertyValue);
}

// The blackboard is const, but its variable isn't. Get also searches the parents, so a setting can
// change a variable that other scripts share.
bool BlackboardPropertySettings::ConfigureProperty(const IBlackboard& blackboard) const {
  IBlackboardProperty* property = blackboard.Get(_data.PropertyId);
  if (!property) return false;
  // Sets a clone, because lists would share their elements with the data.
  if (_data.PropertyValue) property->Set(_data.PropertyValue->Clone().get());
  // Also reached when the setting has no value: the variable then keeps its content.
  return true;
}

}  // namespace core
