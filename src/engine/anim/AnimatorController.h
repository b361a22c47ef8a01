#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/Clip.h"
#include "engine/anim/StateBehaviour.h"

namespace engine {

// Animators know parameters, tags and the paths of states by this number.
int32_t AnimHash(std::string_view name);

// The value of an animator's parameter.
struct AnimatorParameter {
  enum class Kind : uint8_t { Float, Int, Bool, Trigger };

  int32_t id = 0;
  Kind kind = Kind::Float;
  double value = 0;  // flags are 0 or 1
};

// What an animator can do: states with clips, and when one leads to another. Layers pose one after the other, each on
// top of those before. A settings file:
//
//   { "format": 1, "type": "AnimatorController",
//     "parameters": {"IsArmed": false, "Reload": "trigger", "VelocityMagnitude": 0.0, "WeaponType": 0},
//     "layers": [ { "name": "Base", "ik": true, "start": "Idle",
//       "states": [
//         { "name": "Idle", "blend": {"by": "VelocityMagnitude", "clips": [[0, "Clips/Idle"], [1, "Clips/Run"]]} },
//         { "name": "Reload", "tag": "Busy", "clip": "Clips/Reload", "speed": 1, "speedBy": "ReloadSpeed" } ],
//       "transitions": [
//         { "from": "*", "to": "Reload", "when": ["Reload", "IsArmed", "WeaponType != 2"], "duration": 0.25 },
//         { "from": "Reload", "to": "Idle", "exitTime": 1.0, "duration": 0.25 } ] } ] }
//
// A layer may have a "weight" (1), a "mask" (the names of the objects that it moves, with all below them; none: all)
// and be "additive": it adds what its clips change since their start. A blend over two floats has "by": ["X", "Y"] and
// clips [[x, y, "Clips/Left"], ...]. Conditions are a trigger, a flag, "!" and a flag, or a number compared by < > <=
// >=
// == !=. A transition without "exitTime" doesn't wait for the clip; 1 is its end.
class AnimatorController final : public Asset {
 public:
  ENGINE_TYPE(AnimatorController)

  struct BlendClip {
    Vec2 position;
    AssetRef<Clip> clip;
  };
  struct State {
    std::string name;
    int32_t path = 0;
    int32_t tag = 0;
    std::vector<BlendClip> clips;  // one, or some to mix
    int blendX = -1, blendY = -1;  // places of parameters, -1 for none
    float speed = 1;
    int speedBy = -1;                                         // place of the parameter that multiplies it, -1 for none
    std::vector<std::unique_ptr<StateBehaviour>> behaviours;  // to be copied
  };
  struct Condition {
    enum class Test : uint8_t { On, Off, Less, Greater, AtMost, AtLeast, Equal, NotEqual };

    int parameter = 0;  // its place
    Test test = Test::On;
    double value = 0;
  };
  struct Transition {
    int from = -1;  // the state's place, -1 for any
    int to = 0;
    std::vector<Condition> conditions;
    std::optional<float> exitTime;
    float duration = 0;  // seconds
  };
  struct Layer {
    std::string name;
    float weight = 1;
    std::vector<std::string> mask;
    bool isAdditive = false;
    bool hasIk = false;
    int start = 0;
    std::vector<State> states;
    std::vector<Transition> transitions;
  };

  AnimatorController();
  ~AnimatorController() override;

  const std::vector<AnimatorParameter>& Parameters() const { return _parameters; }
  const std::vector<Layer>& Layers() const { return _layers; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  class Reader;

  std::unique_ptr<Reader> _reader;  // while it is loaded
  std::vector<AnimatorParameter> _parameters;
  std::vector<Layer> _layers;
};

}  // namespace engine
