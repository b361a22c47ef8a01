/*
 * Adds the animation types to the registry, together with a reader that turns JSON from templates
 * into a Curve. The reader throws JsonError on malformed input and assigns the curve only at its
 * end, so a failure leaves the curve as it was.
 */
#include "engine/anim/Register.h"

#include "engine/anim/Animator.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/scene/TemplateReader.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

// Reads {"keys": [[time, value, in, out]]}. Keys without slopes get straight lines to their neighbours.
void ReadCurve(const JsonNode& node, Curve& curve) {
  std::vector<CurveKey> keys;
  std::vector<bool> isStraight;
  const std::optional<JsonNode> list = node.Find("keys");
  // A null node is accepted and gives a curve without keys.
  if (!list && !node.IsNull()) throw JsonError("a curve needs \"keys\"");
  for (const JsonNode& element : list ? list->Elements() : std::vector<JsonNode>()) {
    const std::vector<JsonNode> numbers = element.Elements();
    if (numbers.size() != 2 && numbers.size() != 4) throw JsonError("a key is [time, value] or [time, value, in, out]");
    float parts[4] = {};
    for (size_t i = 0; i < numbers.size(); ++i) {
      const std::optional<double> number = numbers[i].AsDouble();
      if (!number) throw JsonError("a number was expected");
      parts[i] = static_cast<float>(*number);
    }
    // Equal times pass, which allows steps.
    if (!keys.empty() && parts[0] < keys.back().time) throw JsonError("keys must be in the order of time");
    keys.push_back({parts[0], parts[1], parts[2], parts[3]});
    isStraight.push_back(numbers.size() == 2);
  }
  // Each segment's slope goes to the keys at its two ends, unless they have their own. For [0, 0],
  // [2, 4], [3, 4] the slopes are 2 and 0, so the middle key gets in = 2 and out = 0. The first
  // key's in and the last key's out stay 0 here; Evaluate doesn't read them.
  for (size_t i = 0; i + 1 < keys.size(); ++i) {
    const Curve line = Curve::Linear(keys[i].time, keys[i].value, keys[i + 1].time, keys[i + 1].value);
    if (isStraight[i]) keys[i].out = line.Keys()[0].out;
    if (isStraight[i + 1]) keys[i + 1].in = line.Keys()[0].out;
  }
  curve = Curve(std::move(keys));
}

}  // namespace

void RegisterAnimationTypes(TypeRegistry& r) {
  r.Module("anim");
  r.Add<Clip>();
  r.Add<ClipPlayer>();
  r.Add<AnimatorController>();
  r.Add<Animator>();
  AddTemplateValue<Curve>(&ReadCurve);
}

}  // namespace engine
