#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace battle {

// On the collider of a body part: which part it is.
struct BodyPartLink {
  int32_t Id = 0;  // of the part, see BodyPart
  int32_t HitBoxType = 0;
};

// The BodyPartLink for the colliders of a figure's scene objects.
class BodyPartLinkManaged final : public engine::Component {
 public:
  ENGINE_TYPE(BodyPartLinkManaged)
  int32_t Id() const { return _id; }
  int32_t HitBoxType() const { return _hitBoxType; }

 private:
  int32_t _id = 0;
  int32_t _hitBoxType = 0;
};

}  // namespace battle
