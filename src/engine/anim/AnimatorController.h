#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/Clip.h"
#include "engine/anim/StateBehaviour.h"

namespace engine {

// The hash by which animators identify parameters, tags and the paths of states.
int32_t AnimHash(std::string_view name);

// A parameter of an animator.
struct AnimatorParameter {
  enum class Kind : uint8_t { Float, Int, Bool, Trigger };

  int32_t id = 0;
  Kind kind = Kind::Float;
  double value = 0;  // flags are 0 or 1
};

// The states of an animator with their clips, and the transitions between them. Layers are applied one after the other,
// each on top of the previous ones. A settings file:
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
// A layer may have a "weight" (default 1) and a "mask" (the names of objects that it moves together with all objects
// below them; default: all objects). An "additive" layer adds the changes of its clips since their start. A blend over
// two parameters has "by": ["X", "Y"] and clips [[x, y, "Clips/Left"], ...]. A condition is a trigger, a flag, "!" with
// a flag, or a number compared by < > <= >= == !=. A transition without "exitTime" doesn't wait for the clip; an
// "exitTime" of 1 means the clip's end.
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
    std::vector<BlendClip> clips;  // one clip, or several to blend
    int blendX = -1, blendY = -1;  // indices of parameters; -1: none
    float speed = 1;
    int speedBy = -1;  // the index of the parameter that multiplies the speed; -1: none
    std::vector<std::unique_ptr<StateBehaviour>> behaviours;  // templates, copied for each animator
  };
  struct Condition {
    enum class Test : uint8_t { On, Off, Less, Greater, AtMost, AtLeast, Equal, NotEqual };

    int parameter = 0;  // the parameter's index
    Test test = Test::On;
    double value = 0;
  };
  struct Transition {
    int from = -1;  // the state's index; -1: any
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

  std::unique_ptr<Reader> _reader;  // only set while the asset is loaded
  std::vector<AnimatorParameter> _parameters;
  std::vector<Layer> _layers;
};

}  // namespace engine
