#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "core/scripting/Blackboard.h"

// Parameters by which design data passes values to nodes and scripts.
namespace core {

// A parameter that is either a constant or a variable of the blackboard. `T` is the expected type;
// BlackboardPropertyParam<> accepts any type.
template <class T = IBlackboardProperty>
struct BlackboardPropertyParam {
  ENGINE_RECORD(BlackboardPropertyParam)

  struct ReadonlyData {
    ENGINE_RECORD(ReadonlyData)
    std::shared_ptr<const T> PropertyValue;
    bool UseValueFromBlackboard = false;
    UniqueId PropertyId;
  };

  ReadonlyData _data;

  // Searches the blackboard: call it once, in OnInitialize. Null when there is no value.
  const IBlackboardProperty* GetProperty(const IBlackboard& blackboard) const {
    return _data.UseValueFromBlackboard ? blackboard.Get(_data.PropertyId) : _data.PropertyValue.get();
  }
  // Null when there is no value, or when it has another type.
  const T* GetExactProperty(const IBlackboard& blackboard) const {
    return engine::As<const T>(GetProperty(blackboard));
  }
};

template <class T>
void BlackboardPropertyParam<T>::Describe(engine::TypeBuilder<BlackboardPropertyParam>& t) {
  if constexpr (std::is_same_v<T, IBlackboardProperty>) t.TypeId("BlackboardPropertyParam");
  t.Field("_data", &BlackboardPropertyParam::_data);
}
template <class T>
void BlackboardPropertyParam<T>::ReadonlyData::Describe(engine::TypeBuilder<ReadonlyData>& t) {
  t.Field("PropertyValue", &ReadonlyData::PropertyValue);
  t.Field("UseValueFromBlackboard", &ReadonlyData::UseValueFromBlackboard);
  t.Field("PropertyId", &ReadonlyData::PropertyId);
}

extern template struct BlackboardPropertyParam<>;

enum class PlayerSelectionType : int32_t {
  Nobody = 0,
  SpecificPlayer = 1,  // the player whose id is in a variable
  AnyHumanPlayer = 2,
  AnyAiPlayer = 3,
  Anyone = 4
};
void Describe(engine::TypeBuilder<PlayerSelectionType>& t);

// Selects the players for a node. ScriptingUtils in `battle` finds them.
struct PlayerPropertyParam {
  ENGINE_RECORD(PlayerPropertyParam)

  struct ReadonlyData {
    ENGINE_RECORD(ReadonlyData)
    PlayerSelectionType PlayerType = PlayerSelectionType::Nobody;
    UniqueId PropertyId;

    bool IsPlayerSpecified() const { return PlayerType == PlayerSelectionType::SpecificPlayer; }
  };

  ReadonlyData _data;

  PlayerSelectionType PlayerType() const { return _data.PlayerType; }
  bool IsPlayerSpecified() const { return _data.IsPlayerSpecified(); }
  // The variable with the player's id. Null, without a search, unless the parameter is for a specified player.
  const IBlackboardProperty* GetProperty(const IBlackboard& blackboard) const {
    return IsPlayerSpecified() ? blackboard.Get(_data.PropertyId) : nullptr;
  }
};

// Sets a variable of a script when the script is started.
class IBlackboardPropertySettings {
 public:
  ENGINE_INTERFACE(IBlackboardPropertySettings)
  virtual UniqueId GetPropertyId() const = 0;
  // False when the blackboard has no such variable.
  virtual bool ConfigureProperty(const IBlackboard& blackboard) const = 0;
};

class BlackboardPropertySettings final : public IBlackboardPropertySettings {
 public:
  ENGINE_TYPE(BlackboardPropertySettings)

  struct ReadonlyData {
    ENGINE_RECORD(ReadonlyData)
    UniqueId PropertyId;
    std::shared_ptr<const IBlackboardProperty> PropertyValue;
  };

  BlackboardPropertySettings() = default;
  BlackboardPropertySettings(const UniqueId& propertyId, std::shared_ptr<const IBlackboardProperty> propertyValue);

  UniqueId GetPropertyId() const override { return _data.PropertyId; }
  // A value of another type has no effect, but still returns true.
  bool ConfigureProperty(const IBlackboard& blackboard) const override;

 private:
  ReadonlyData _data;
};

}  // namespace core
