/*
 * Builds a controller from a JSON file in two stages. Read makes a Reader, whose constructor turns
 * the whole file into parameters, layers, states and transitions, with names resolved to list
 * indices or hashes. Clips and the assets of behaviours stay open; each call of Finish fills in
 * what has been loaded by then, and the Reader is dropped once nothing is left to wait for.
 * Parameters are read before layers, and a layer's states before its transitions, because names
 * are looked up among what has been read so far.
 */
#include "engine/anim/AnimatorController.h"

#include <algorithm>
#include <array>

#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/scene/TemplateValues.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

// Computes the common CRC-32 of the bytes, bit by bit, as a signed number: "123456789" gives
// 0xCBF43926, which is -873187034. Upper and lower case differ, and an empty name gives 0.
int32_t AnimHash(std::string_view name) {
  uint32_t crc = ~0u;
  for (const char c : name) {
    // Without the cast, a char above 127 could be negative and would flip the upper bits of crc as
    // well.
    crc ^= static_cast<uint8_t>(c);
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320 : 0);
  }
  const auto hash = static_cast<int32_t>(~crc);
  // Keeps -1 out of the results; a name that would hash to it shares the 1.
  return hash == -1 ? 1 : hash;
}

void AnimatorController::Describe(TypeBuilder<AnimatorController>& t) {
  t.Base<Asset>();
}

AnimatorController::AnimatorController() = default;
AnimatorController::~AnimatorController() = default;

namespace {

using Test = AnimatorController::Condition::Test;

// A value that isn't text reads as empty text, so a wrong kind shows up later as an unknown name.
std::string TextOf(const JsonNode& node) {
  return std::string(node.AsText().value_or(""));
}
float NumberOf(const JsonNode& node) {
  return static_cast<float>(node.AsDouble().value_or(0));
}

}  // namespace

// Builds the controller from its file. Clips and the assets that behaviours refer to follow when they are loaded; what
// doesn't fit is logged and left out, as in templates.
class AnimatorController::Reader {
 public:
  Reader(AnimatorController& controller, AssetFile& file)
      : _controller(controller), _tree(file.Text()), _members(file.Address()) {
    const JsonNode root = _tree.Root();
    const std::optional<JsonNode> format = root.Find("format");
    // A wrong format is the one mistake that this constructor reports by throwing; the readers
    // below log theirs and go on.
    if (!format || format->AsInt64() != 1) throw JsonError("no animator controller of format 1");
    if (const auto parameters = root.Find("parameters"))
      for (const JsonMember& member : parameters->Members()) ReadParameter(member);
    if (const auto layers = root.Find("layers"))
      for (const JsonNode& layer : layers->Elements()) ReadLayer(layer);
  }

  // Sets the clips and assets that are loaded by now. Returns true when none is left to wait for.
  bool Finish(AssetNeeds& needs) {
    // The result is kept rather than tested at once, so that clips are also set while behaviours
    // still wait for assets.
    bool isDone = _members.Set(needs, {});
    std::erase_if(_wanted, [&](const WantedClip& wanted) {
      const AssetRef<Clip> clip = needs.Get<Clip>(wanted.address);
      // A clip that is neither loaded nor failed stays on the list for the next call. A failed one
      // is logged once and leaves the list, with an empty reference in its place.
      if (!clip && !needs.IsFailed(wanted.address, Clip::StaticType())) return false;
      if (!clip) _members.LogError(nullptr, wanted.where, "there is no clip " + wanted.address);
      _controller._layers[wanted.layer].states[wanted.state].clips[wanted.clip].clip = clip;
      return true;
    });
    return isDone && _wanted.empty();
  }

 private:
  // Indices instead of pointers, because the vectors of layers, states and clips move their
  // elements as they grow. The second clip of the third state in the first layer is 0, 2, 1.
  struct WantedClip {
    size_t layer, state, clip;
    std::string where;
    std::string address;
  };

  void LogError(std::string_view field, std::string_view reason) const {
    _members.LogError(nullptr, _where + std::string(field), reason);
  }

  void ReadParameter(const JsonMember& member) {
    using Kind = AnimatorParameter::Kind;
    AnimatorParameter parameter{AnimHash(member.name)};
    if (const std::optional<bool> flag = member.value.AsBool()) {
      parameter.kind = Kind::Bool;
      parameter.value = *flag;
    } else if (member.value.AsText() == "trigger") {
      parameter.kind = Kind::Trigger;
    } else if (const std::optional<double> number = member.value.AsDouble()) {
      // How the number is written decides the kind: 1 makes an Int and 1.5 a Float. Since
      // parameters are found by id and kind, SetFloat has no effect on one that was written as 1.
      parameter.kind = member.value.GetKind() == JsonNode::Kind::Int ? Kind::Int : Kind::Float;
      parameter.value = *number;
    } else {
      return LogError(member.name, "a parameter is a number, true, false or \"trigger\"");
    }
    _controller._parameters.push_back(parameter);
  }

  int FindParameter(std::string_view name, std::string_view field) const {
    const auto& parameters = _controller._parameters;
    // Compares hashes, as Animator does with its ids; of two parameters with the same hash, the
    // first is found. The index stays right because the list is complete before any layer is read.
    const auto found = std::ranges::find(parameters, AnimHash(name), &AnimatorParameter::id);
    if (found != parameters.end()) return static_cast<int>(found - parameters.begin());
    LogError(field, "there is no parameter " + std::string(name));
    return -1;
  }

  void ReadLayer(const JsonNode& node) {
    Layer& layer = _controller._layers.emplace_back();
    if (const auto name = node.Find("name")) layer.name = TextOf(*name);
    _where = layer.name + '.';
    // Reads the states first, because transitions name them.
    if (const auto states = node.Find("states"))
      for (const JsonNode& state : states->Elements()) ReadState(state, layer);
    // ReadState has left the path of the last state here.
    _where = layer.name + '.';
    for (const JsonMember& member : node.Members()) {
      const auto& [name, value] = member;
      if (name == "weight") {
        layer.weight = NumberOf(value);
      } else if (name == "mask") {
        for (const JsonNode& each : value.Elements()) layer.mask.push_back(TextOf(each));
      } else if (name == "additive") {
        layer.isAdditive = value.AsBool().value_or(false);
      } else if (name == "ik") {
        layer.hasIk = value.AsBool().value_or(false);
      } else if (name == "start") {
        // An unknown state gives -1, which becomes 0, so the layer starts in its first state.
        layer.start = std::max(FindState(layer, TextOf(value), name), 0);
      } else if (name == "transitions") {
        for (const JsonNode& transition : value.Elements()) ReadTransition(transition, layer);
      } else if (name != "name" && name != "states") {
        LogError(name, "there is no such field");
      }
    }
  }

  int FindState(const Layer& layer, std::string_view name, std::string_view field) const {
    const auto found = std::ranges::find(layer.states, name, &State::name);
    if (found != layer.states.end()) return static_cast<int>(found - layer.states.begin());
    LogError(field, "there is no state " + std::string(name));
    return -1;
  }

  void ReadState(const JsonNode& node, Layer& layer) {
    State& state = layer.states.emplace_back();
    if (const auto name = node.Find("name")) state.name = TextOf(*name);
    const std::string path = layer.name + '.' + state.name;
    // The hash covers layer and state, so states of the same name in two layers differ:
    // "Base.Idle" and "Arms.Idle".
    state.path = AnimHash(path);
    _where = path + '.';
    for (const JsonMember& member : node.Members()) {
      const auto& [name, value] = member;
      if (name == "tag") {
        state.tag = AnimHash(TextOf(value));
      } else if (name == "clip") {
        AddClip(state, {}, value);
      } else if (name == "blend") {
        ReadBlend(value, state);
      } else if (name == "speed") {
        state.speed = NumberOf(value);
      } else if (name == "speedBy") {
        state.speedBy = FindParameter(TextOf(value), name);
      } else if (name == "behaviours") {
        for (const JsonNode& behaviour : value.Elements()) ReadBehaviour(behaviour, state);
      } else if (name != "name") {
        LogError(name, "there is no such field");
      }
    }
  }

  void AddClip(State& state, Vec2 position, const JsonNode& address) {
    const size_t layer = _controller._layers.size() - 1;
    // Works on the last layer and the last state, so it may be called only while that state is
    // being read. The entry is made before the clip is added, when the size of the list is still
    // the new clip's index. The path for messages is stored too, since _where has moved on by the
    // time Finish needs it.
    _wanted.push_back(
        {layer, _controller._layers[layer].states.size() - 1, state.clips.size(), _where + "clip", TextOf(address)});
    state.clips.push_back({position, {}});
  }

  // Reads a blend of clips, by one parameter or by two:
  // {"by": "Speed", "clips": [[0, "Clips/Idle"], ...]} or {"by": ["X", "Y"], "clips": [[0, 1, "Clips/Walk"], ...]}
  void ReadBlend(const JsonNode& node, State& state) {
    const std::optional<JsonNode> by = node.Find("by"), clips = node.Find("clips");
    if (!by || !clips) return LogError("blend", "it needs \"by\" and \"clips\"");
    const std::vector<JsonNode> names = by->Elements();
    // "by" may be a plain text or a list; a text has no elements and is used itself.
    state.blendX = FindParameter(TextOf(names.empty() ? *by : names[0]), "blend.by");
    if (names.size() > 1) state.blendY = FindParameter(TextOf(names[1]), "blend.by");
    for (const JsonNode& clip : clips->Elements()) {
      const std::vector<JsonNode> parts = clip.Elements();
      // With one parameter, [1.5, "Clips/Run"] has two parts and lands at (1.5, 0); with two, [0,
      // 1, "Clips/Walk"] has three and lands at (0, 1). Another count leaves out that clip alone.
      if (parts.size() != (names.size() > 1 ? 3 : 2)) {
        LogError("blend.clips", "a clip is written as [value, address], or with one value for each parameter");
        continue;
      }
      AddClip(state, {NumberOf(parts[0]), parts.size() > 2 ? NumberOf(parts[1]) : 0}, parts.back());
    }
  }

  void ReadBehaviour(const JsonNode& node, State& state) {
    const std::optional<JsonNode> name = node.Find("type");
    const TypeInfo* type = name ? TypeRegistry::Shared().FindByName(TextOf(*name)) : nullptr;
    std::unique_ptr<StateBehaviour> behaviour =
        type && type->CanCreate() ? type->Create<StateBehaviour>() : std::unique_ptr<StateBehaviour>();
    if (!behaviour) return LogError("behaviours", "there is no behaviour " + (name ? TextOf(*name) : "without type"));
    // The members are set later, through this address. Moving the pointer into the state below, or
    // growing the lists, leaves the behaviour itself in place, but it must not be destroyed before
    // the Reader is done.
    for (const JsonMember& member : node.Members())
      if (member.name != "type")
        _members.Add(*type, dynamic_cast<void*>(behaviour.get()), nullptr, member.name, member.value);
    state.behaviours.push_back(std::move(behaviour));
  }

  void ReadTransition(const JsonNode& node, Layer& layer) {
    Transition transition;
    // Collects the result instead of returning early, so that all mistakes of a transition are
    // logged in one go.
    bool isFine = node.Find("to").has_value();
    if (!isFine) LogError("transitions", "a transition needs a \"to\"");
    for (const JsonMember& member : node.Members()) {
      const auto& [name, value] = member;
      if (name == "from") {
        // "*" leaves the default in place, just as a transition without "from" does.
        if (value.AsText() == "*") continue;
        transition.from = FindState(layer, TextOf(value), "transitions.from");
        isFine &= transition.from >= 0;
      } else if (name == "to") {
        transition.to = FindState(layer, TextOf(value), "transitions.to");
        isFine &= transition.to >= 0;
      } else if (name == "when") {
        for (const JsonNode& condition : value.Elements()) isFine &= ReadCondition(TextOf(condition), transition);
      } else if (name == "exitTime") {
        transition.exitTime = NumberOf(value);
      } else if (name == "duration") {
        transition.duration = NumberOf(value);
      } else {
        LogError("transitions." + std::string(name), "there is no such field");
      }
    }
    // One bad condition drops the whole transition; without that condition it would happen too
    // easily.
    if (isFine) layer.transitions.push_back(std::move(transition));
  }

  // Reads a condition such as "Reload", "!IsArmed" or "Aiming Angle >= 30".
  bool ReadCondition(std::string_view text, Transition& transition) {
    // Signs of two characters come first. If ">" were tried before ">=", "Aiming Angle >= 30"
    // would leave "= 30", which is no number. As it is, the name becomes "Aiming Angle", blank
    // included, and the value 30.
    static constexpr std::array<std::pair<std::string_view, Test>, 6> kTests = {{{"<=", Test::AtMost},
                                                                                 {">=", Test::AtLeast},
                                                                                 {"==", Test::Equal},
                                                                                 {"!=", Test::NotEqual},
                                                                                 {"<", Test::Less},
                                                                                 {">", Test::Greater}}};
    Condition condition;
    for (const auto& [sign, test] : kTests) {
      const size_t at = text.find(sign);
      if (at == std::string_view::npos) continue;
      const std::optional<double> value = ParseDouble(TrimBlanks(text.substr(at + sign.size())));
      if (!value) {
        LogError("transitions.when", "there is no number in " + std::string(text));
        return false;
      }
      condition.test = test;
      condition.value = *value;
      text = TrimBlanks(text.substr(0, at));
      break;
    }
    // No sign in the table sets On, so a text with a comparison doesn't get here, and the "!" of
    // "!=" isn't taken for a negation.
    if (condition.test == Test::On && text.starts_with('!')) {
      condition.test = Test::Off;
      text.remove_prefix(1);
    }
    condition.parameter = FindParameter(text, "transitions.when");
    transition.conditions.push_back(condition);
    return condition.parameter >= 0;
  }

  AnimatorController& _controller;
  JsonTree _tree;
  TemplateMembers _members;
  std::vector<WantedClip> _wanted;
  std::string _where;  // path of the layer or state being read, for messages
};

void AnimatorController::Read(AssetFile& file) {
  _reader = std::make_unique<Reader>(*this, file);
}

void AnimatorController::Finish(AssetNeeds& needs) {
  // Needs the Reader that Read made, so it may be called again only until the call that finds
  // nothing left to wait for.
  if (_reader->Finish(needs)) _reader.reset();
}

}  // namespace engine
