#pragma once

#include "engine/render/Material.h"
#include "engine/tween/Tween.h"

namespace engine {

// Tweens for the values of a material. The material has to live as long as the tween's owner.

inline ValueTween<float> FloatTo(const RefTarget* owner, Material& material, int32_t id, float to, float seconds) {
  return TweenTo<float>(
      owner, [&material, id] { return material.GetFloat(id); },
      [&material, id](float value) { material.SetFloat(id, value); }, to, seconds);
}
inline ValueTween<Color> ColorTo(const RefTarget* owner, Material& material, int32_t id, const Color& to,
                                 float seconds) {
  return TweenTo<Color>(
      owner, [&material, id] { return material.GetColor(id); },
      [&material, id](Color value) { material.SetColor(id, value); }, to, seconds);
}

}  // namespace engine
