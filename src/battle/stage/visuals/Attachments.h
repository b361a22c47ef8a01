#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

// How models are attached to others: one model lists its attach points, and the other is moved below one of these.
namespace battle {

struct AttachPointId {
  ENGINE_RECORD(AttachPointId)
  int32_t Id = 0;

  friend constexpr bool operator==(AttachPointId, AttachPointId) = default;
};

struct AttachPoint {
  ENGINE_RECORD(AttachPoint)
  AttachPointId Id;
  engine::Ref<engine::Transform> Transform;
};

class IAttachmentContext {
 public:
  ENGINE_INTERFACE(IAttachmentContext)
  // Null for an unknown id.
  virtual const AttachPoint* GetAttachPoint(AttachPointId id) const = 0;
};

// On a model that can be attached to others.
class BaseAttachment : public engine::Component {
 public:
  ENGINE_TYPE(BaseAttachment)
  // Both detach the model first. If there is no such point, the model stays detached, and an error is logged.
  virtual void Attach(const IAttachmentContext& context) = 0;
  virtual void Attach(const IAttachmentContext& context, AttachPointId attachPointId) = 0;
  // The model keeps its pose in world space.
  virtual void Detach(const IAttachmentContext& context) = 0;
};

// For rigid models.
class TransformAttachment final : public BaseAttachment {
 public:
  ENGINE_TYPE(TransformAttachment)
  // Uses the last of its possible attach points that exists.
  void Attach(const IAttachmentContext& context) override;
  void Attach(const IAttachmentContext& context, AttachPointId attachPointId) override;
  void Detach(const IAttachmentContext& context) override;

 private:
  bool TryAttach(const IAttachmentContext& context, AttachPointId id);

  std::vector<AttachPointId> _possibleAttachPointIds;
  bool _isAttached = false;
};

}  // namespace battle
